// accounts.h
// Who may play: accounts with a password, guests known by their device, and one session for each.
#pragma once

#include <optional>
#include <string>

#include "base/value/value.h"
#include "platform/storage/folder.h"

namespace localserver {

class Accounts {
 public:
  explicit Accounts(const std::string& folder);

  enum class Registered { Yes, NameTaken, BrokenRule };
  Registered Register(const std::string& username, const std::string& password);

  struct Login {
    std::string uid, username, password, device;
  };
  struct Session {
    std::string uid, mark;
  };
  // Ends the player's older session. Nothing when the player is not who the form says.
  std::optional<Session> Enter(const Login& login);

  bool isIn(const std::string& uid, const std::string& mark) const;

 private:
  std::string Find(const Login& login);
  std::string NewPlayer();
  void Save();

  platform::storage::Folder folder_;
  std::string saved_;  // as it stands on the disk
  // {next, accounts: {name: {uid, hash}}, guests: {device: uid}, sessions: {uid: digest}}
  base::Value data_;
};

}  // namespace localserver
