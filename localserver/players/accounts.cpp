/*
 * Keeps accounts, guests and sessions in one JSON record, data_, which is read at the start and
 * written whole after a change. Find turns a login into a uid, and Begin turns a uid into a
 * session token; isIn checks such a token against proofs_, a copy of the session digests under a
 * lock of its own. Passwords are hashed and matched outside lock_, so what was learned there is
 * checked again under it. When a change to accounts or guests cannot be saved, it is taken back in
 * memory and NotKept is thrown.
 */
#include "localserver/players/accounts.h"

#include <algorithm>
#include <stdexcept>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/text.h"
#include "common/rules/account_rules.h"
#include "localserver/calls/refusal.h"
#include "localserver/players/player.h"
#include "platform/storage/password.h"

namespace localserver {
namespace {

constexpr const char* kFile = "accounts.json";
constexpr const char* kOlderCopy = "accounts.copy.json";
constexpr int kFirstPlayer = 10001;

// Addresses are the same in capitals.
std::string NameOf(const std::string& username) { return base::ToLower(username); }

// What older programs wrote beside the accounts serves as the version before. It must not lie about
// for ever, since it helps to guess passwords.
void TakeOlderCopy(platform::storage::Folder& folder) {
  const auto copy = folder.Read(kOlderCopy);
  const std::string before = std::string(kFile) + ".before";
  // The older copy goes only when a version before exists, be it there already or just written
  // from this copy. If that write fails, the copy stays for the next start.
  if (!copy || (!folder.Exists(before) && !folder.Write(before, copy->view()))) return;
  folder.Remove(kOlderCopy);
}

}  // namespace

// files_ is built from folder_, so folder_ has to stay declared before it.
Accounts::Accounts(const std::string& folder) : folder_(folder), files_(folder_) {
  TakeOlderCopy(folder_);
  const auto take = [this](std::string_view text) {
    data_ = base::ParseJson(text);
    return data_["accounts"].isRecord() && data_["guests"].isRecord() &&
           data_["sessions"].isRecord();
  };
  using Found = platform::storage::KeptFiles::Found;
  const Found found = files_.Read(kFile, take);
  for (const auto& [uid, proof] : data_["sessions"].entries()) {
    proofs_.emplace(uid, proof.textOr(""));
  }
  if (found == Found::Whole) return;
  // Beginning anew would lock everybody out of what they own.
  if (found == Found::Damaged) {
    throw std::runtime_error("the accounts in " + folder + " cannot be read");
  }
  data_ = base::ParseJson(R"({"accounts":{},"guests":{},"sessions":{}})");
}

bool Accounts::Save(bool twice) {
  return files_.Write({{kFile, base::WriteJson(data_).value(), twice}});
}

// Accounts may get lost, and the records of their players still be there: nobody inherits them.
std::string Accounts::NewPlayer() {
  // The caller holds lock_. Without a "next" the count starts at 10001; if a record of 10001
  // exists, 10002 is given out and "next" becomes 10003.
  int next = std::max(data_["next"].toInt(), kFirstPlayer);
  while (folder_.Exists(RecordFileOf(std::to_string(next)))) ++next;
  data_.Set("next", next + 1);
  return std::to_string(next);
}

Accounts::Registered Accounts::Register(const std::string& username, const std::string& password) {
  if (!common::isAccount(username) || !common::isPassword(password)) return Registered::BrokenRule;
  if (!HashOf(username, password).empty()) return Registered::Yes;  // the first answer was lost
  const std::string name = NameOf(username);
  const std::string hash = platform::storage::HashPassword(password);
  const std::lock_guard hold(lock_);
  base::Value accounts = data_["accounts"];
  // Another thread may have taken the name while the hash was being made, so only this look under
  // the lock decides.
  if (accounts.has(name)) return Registered::NameTaken;
  accounts.Set(name, base::Value::Record({{"uid", NewPlayer()}, {"hash", hash}}));
  if (Save()) return Registered::Yes;
  // "next" stays raised, so the number is skipped rather than given out again.
  accounts.Remove(name);
  throw NotKept(folder_);
}

// ---- Accounts of those who play already

bool Accounts::Owns(const std::string& uid, const std::string& account) const {
  return data_["accounts"][account]["uid"].text() == uid;
}

// An empty hash in the result makes Bind and ChangePassword refuse: the new password breaks a
// rule, or an old one was given and neither it nor the new one fits the account. An empty old with
// a hash is usual for a guest who binds a name nobody has yet.
Accounts::NewPassword Accounts::Prepare(const std::string& username, const std::string& old,
                                        const std::string& password) {
  NewPassword made;
  if (!common::isPassword(password)) return made;
  if (!old.empty()) made.old = HashOf(username, old);
  // He has it already when the first answer was lost.
  if (made.old.empty()) made.old = HashOf(username, password);
  if (!old.empty() && made.old.empty()) return made;
  made.hash = platform::storage::HashPassword(password);
  return made;
}

Accounts::Bound Accounts::Bind(const std::string& uid, const std::string& username,
                               const NewPassword& password) {
  if (!common::isAccount(username) || password.hash.empty()) return Bound::BrokenRule;
  const std::string name = NameOf(username);
  const std::lock_guard hold(lock_);
  base::Value accounts = data_["accounts"], guests = data_["guests"];
  // Who asks for the same again has missed the answer.
  if (Owns(uid, name) && accounts[name]["hash"].text() == password.old) return Bound::Yes;
  // A player has one account at most, so all names are searched for his uid before the new one is
  // looked at.
  for (const std::string& known : accounts.keys()) {
    if (Owns(uid, known)) return Bound::HasOne;
  }
  if (accounts.has(name)) return Bound::NameTaken;
  // This has to be a clone: guests shares its record with data_, and the removals below would
  // otherwise reach the saved state too.
  const base::Value before = guests.Clone();
  accounts.Set(name, base::Value::Record({{"uid", uid}, {"hash", password.hash}}));
  // Were the device still tied to this uid, it could go on signing in to the account without a
  // password.
  for (const std::string& device : guests.keys()) {
    if (guests[device].text() == uid) guests.Remove(device);
  }
  if (Save()) return Bound::Yes;
  accounts.Remove(name);
  data_.Set("guests", before);
  throw NotKept(folder_);
}

bool Accounts::ChangePassword(const std::string& uid, const std::string& username,
                              const NewPassword& password) {
  const std::lock_guard hold(lock_);
  base::Value account = data_["accounts"][NameOf(username)];
  // Prepare ran without the lock. If the hash has changed since, it no longer equals password.old
  // and the change is refused.
  const bool isOwn = Owns(uid, NameOf(username)) && account["hash"].text() == password.old;
  if (!isOwn || password.old.empty() || password.hash.empty()) return false;
  const base::Value before = account["hash"];
  account.Set("hash", password.hash);
  if (Save()) return true;
  account.Set("hash", before);
  throw NotKept(folder_);
}

// ---- Sign-in

// Numbers are given out in order. Who brings another one has played on a server that is no more.
bool Accounts::wasGivenOut(const std::string& uid) const {
  // The way back to text lets only the plain spelling pass. With "next" at 10004, "10003" was
  // given out, while "10004" and "010001" were not.
  const int number = base::Value(uid).toInt();
  return std::to_string(number) == uid && number >= kFirstPlayer && number < data_["next"].toInt();
}

std::string Accounts::HashOf(const std::string& username, const std::string& password) {
  std::string hash;
  {
    const std::lock_guard hold(lock_);
    // The hash is copied out so that the slow match below runs without the lock. The mutex is not
    // recursive, so callers must not hold lock_.
    hash = data_["accounts"][NameOf(username)]["hash"].textOr("");
  }
  const bool fits = !hash.empty() && platform::storage::MatchesPassword(password, hash);
  return fits ? hash : "";
}

// The uid of the device's guest; empty when the form names another one.
std::string Accounts::GuestOf(const Login& login) {
  constexpr std::size_t kLongestDevice = 200;
  if (login.device.empty() || login.device.size() > kLongestDevice) return "";
  base::Value guests = data_["guests"];
  const std::string known = guests[login.device].textOr("");
  // Say the device's guest is 10005. A form with 10005 gets it, one with 10003, given out to
  // another, gets "", and one with a number never given out gets 10005 all the same. With anew
  // set, the form's uid does not count.
  if (wasGivenOut(login.uid) && !login.anew) return login.uid == known ? known : "";
  if (!known.empty()) return known;
  const std::string uid = NewPlayer();
  guests.Set(login.device, uid);
  if (Save()) return uid;
  guests.Remove(login.device);
  throw NotKept(folder_);
}

std::string Accounts::Find(const Login& login) {
  const bool named = !login.username.empty();
  // This comes before the lock because HashOf takes lock_ itself; GuestOf, in contrast, expects it
  // held.
  if (named && HashOf(login.username, login.password).empty()) return "";
  const std::lock_guard hold(lock_);
  return named ? data_["accounts"][NameOf(login.username)]["uid"].toText() : GuestOf(login);
}

bool Accounts::hasPlayed(const std::string& uid) const {
  const std::lock_guard hold(lock_);
  // Begin replaces a player's entry and nothing here removes one, so an entry also tells of
  // sessions long past.
  return data_["sessions"].has(uid);
}

std::string Accounts::Begin(const std::string& uid) {
  // Only the digest is kept. The token itself leaves with the return value and cannot be had again
  // from the file.
  const std::string mark = platform::storage::RandomToken(), proof = base::Sha256Bytes(mark);
  const std::lock_guard hold(lock_);
  base::Value(data_["sessions"]).Set(uid, proof);
  if (!Save(false)) {
    std::fprintf(stderr, "local server: the session of %s cannot be saved\n", uid.c_str());
  }
  // Taken only after the disk write, so isIn does not wait for the disk. The order is lock_ first,
  // then proofLock_; taking them the other way round elsewhere could deadlock.
  const std::lock_guard open(proofLock_);
  // Overwriting the digest is what ends the older session: its token matches nothing any more.
  proofs_[uid] = proof;
  return mark;
}

bool Accounts::isIn(const std::string& uid, const std::string& mark) const {
  const std::string proof = ProofOf(uid);
  // A player without a session has an empty proof and is turned away before any comparison.
  return !proof.empty() && proof == base::Sha256Bytes(mark);
}

std::string Accounts::ProofOf(const std::string& uid) const {
  const std::lock_guard hold(proofLock_);
  const auto known = proofs_.find(uid);
  return known == proofs_.end() ? "" : known->second;
}

}  // namespace localserver
