// accounts.h
// Who may play: accounts with a password, guests known by their device, and one session for each.
// Safe on all threads.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "base/value/value.h"
#include "platform/storage/kept_files.h"

namespace localserver {

class Accounts {
 public:
  // Throws when all that is left of them is damaged.
  explicit Accounts(const std::string& folder);

  enum class Registered { Yes, NameTaken, BrokenRule };
  // Throws a Refusal, as does `Find`, when a new player cannot be kept.
  Registered Register(const std::string& username, const std::string& password);

  // What a new password needs. It takes long, so it is made before a call begins: whoever holds up
  // that one holds up everybody.
  struct NewPassword {
    std::string hash;  // "": it breaks a rule
    std::string old;   // the hash that the old password fits, or else the new; "": none
  };
  NewPassword Prepare(const std::string& username, const std::string& old,
                      const std::string& password);
  // Gives a guest an account, and his device a new guest from then on.
  enum class Bound { Yes, NameTaken, BrokenRule, HasOne };
  Bound Bind(const std::string& uid, const std::string& username, const NewPassword& password);
  // False when the account is not the player's own, or the old password is wrong.
  bool ChangePassword(const std::string& uid, const std::string& username,
                      const NewPassword& password);

  struct Login {
    std::string uid, username, password, device;
    bool anew = false;  // a guest whom the device does not know any more
  };
  // His uid; empty when the player is not who the form says.
  std::string Find(const Login& login);
  // Has he ever been in?
  bool hasPlayed(const std::string& uid) const;
  // Ends the player's older session, and gives the token of the new one. Who is known comes in on a
  // full disk too: the session then ends with the program.
  std::string Begin(const std::string& uid);

  bool isIn(const std::string& uid, const std::string& mark) const;
  // The digest of his session's token; "" without one.
  std::string ProofOf(const std::string& uid) const;

 private:
  // The hash that the password fits; "" when it is wrong.
  std::string HashOf(const std::string& username, const std::string& password);
  std::string GuestOf(const Login& login);
  std::string NewPlayer();
  bool Owns(const std::string& uid, const std::string& account) const;
  bool wasGivenOut(const std::string& uid) const;
  // Who is whom never goes back to an older version; a session may.
  bool Save(bool twice = true);

  platform::storage::Folder folder_;
  platform::storage::KeptFiles files_;
  mutable std::mutex proofLock_;  // of the next: nobody's call waits until the disk has an account
  std::map<std::string, std::string> proofs_;  // of the sessions, by uid
  mutable std::mutex lock_;                    // of what follows
  // {next, accounts: {name: {uid, hash}}, guests: {device: uid}, sessions: {uid: digest}}
  base::Value data_;
};

}  // namespace localserver
