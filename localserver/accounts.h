// accounts.h
// Who may play: accounts with a password, guests known by their device, and one session for each.
// Safe on all threads: a password takes long to check, and nobody waits for another one's.
#pragma once

#include <mutex>
#include <optional>
#include <semaphore>
#include <string>

#include "base/value/value.h"
#include "platform/storage/folder.h"

namespace localserver {

class Accounts {
 public:
  // Throws when all that is left of them is damaged.
  explicit Accounts(const std::string& folder);

  enum class Registered { Yes, NameTaken, BrokenRule };
  // Throws a Refusal, as does `Enter`, when a new player cannot be kept.
  Registered Register(const std::string& username, const std::string& password);

  // Gives a guest an account, and his device a new guest from then on.
  enum class Bound { Yes, NameTaken, BrokenRule, HasOne };
  Bound Bind(const std::string& uid, const std::string& username, const std::string& password);
  // False when the account is not the player's own, or the old password is wrong.
  bool ChangePassword(const std::string& uid, const std::string& username, const std::string& old,
                      const std::string& password);

  struct Login {
    std::string uid, username, password, device;
  };
  struct Session {
    std::string uid, mark;
  };
  // Ends the player's older session. Nothing when the player is not who the form says. Who is known
  // comes in on a full disk too: the session then ends with the program.
  std::optional<Session> Enter(const Login& login);

  bool isIn(const std::string& uid, const std::string& mark) const;

 private:
  template <class Work>
  auto Hash(Work work);
  bool HasPassword(const Login& login);
  std::string GuestOf(const Login& login);
  std::string NewPlayer();
  bool Owns(const std::string& uid, const std::string& account) const;
  bool wasGivenOut(const std::string& uid) const;
  bool Save();

  platform::storage::Folder folder_;
  std::counting_semaphore<> hashing_{2};  // each takes 64 MB and all of a core
  mutable std::mutex lock_;               // of what follows
  // {next, accounts: {name: {uid, hash}}, guests: {device: uid}, sessions: {uid: digest}}
  base::Value data_;
};

}  // namespace localserver
