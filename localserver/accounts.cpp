#include "localserver/accounts.h"

#include <algorithm>
#include <stdexcept>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/text.h"
#include "common/rules/account_rules.h"
#include "localserver/player.h"
#include "localserver/refusal.h"
#include "platform/storage/password.h"

namespace localserver {
namespace {

constexpr const char* kFile = "accounts.json";
constexpr const char* kCopy = "accounts.copy.json";  // for the day on which the file is damaged
constexpr int kFirstPlayer = 10001;

// Addresses are the same in capitals.
std::string NameOf(const std::string& username) { return base::ToLower(username); }

// Null when the file is missing or damaged.
base::Value ReadAccounts(const platform::storage::Folder& folder, const char* file) {
  const auto bytes = folder.Read(file);
  const base::Value data = bytes ? base::ParseJson(bytes->view()) : base::Value();
  const bool whole =
      data["accounts"].isRecord() && data["guests"].isRecord() && data["sessions"].isRecord();
  return whole ? data : nullptr;
}

}  // namespace

Accounts::Accounts(const std::string& folder) : folder_(folder) {
  data_ = ReadAccounts(folder_, kFile);
  if (data_.isRecord()) return;
  data_ = ReadAccounts(folder_, kCopy);
  if (data_.isRecord()) {
    std::fprintf(stderr, "local server: %s/%s is damaged or gone, its last good copy is used\n",
                 folder.c_str(), kFile);
    return;
  }
  // Beginning anew would lock everybody out of what they own.
  if (folder_.Exists(kFile) || folder_.Exists(kCopy)) {
    throw std::runtime_error("the accounts in " + folder + " cannot be read");
  }
  data_ = base::ParseJson(R"({"accounts":{},"guests":{},"sessions":{}})");
}

// When only the copy cannot be written, the older one stays.
bool Accounts::Save() {
  const std::string text = base::WriteJson(data_).value();
  if (!folder_.Write(kFile, text)) return false;
  folder_.Write(kCopy, text);
  return true;
}

// Accounts may get lost, and the records of their players still be there: nobody inherits them.
std::string Accounts::NewPlayer() {
  int next = std::max(data_["next"].toInt(), kFirstPlayer);
  while (folder_.Exists(RecordFileOf(std::to_string(next)))) ++next;
  data_.Set("next", next + 1);
  return std::to_string(next);
}

template <class Work>
auto Accounts::Hash(Work work) {
  struct Turn {
    explicit Turn(std::counting_semaphore<>& all) : all(all) { all.acquire(); }
    ~Turn() { all.release(); }
    std::counting_semaphore<>& all;
  } turn(hashing_);
  return work();
}

Accounts::Registered Accounts::Register(const std::string& username, const std::string& password) {
  if (!common::isAccount(username) || !common::isPassword(password)) return Registered::BrokenRule;
  const std::string name = NameOf(username);
  const std::string hash = Hash([&] { return platform::storage::HashPassword(password); });
  const std::lock_guard hold(lock_);
  base::Value accounts = data_["accounts"];
  if (accounts.has(name)) return Registered::NameTaken;
  accounts.Set(name, base::Value::Record({{"uid", NewPlayer()}, {"hash", hash}}));
  if (Save()) return Registered::Yes;
  accounts.Remove(name);
  throw Refusal(kNoRoom);
}

// ---- Accounts of those who play already

bool Accounts::Owns(const std::string& uid, const std::string& account) const {
  return data_["accounts"][account]["uid"].text() == uid;
}

Accounts::Bound Accounts::Bind(const std::string& uid, const std::string& username,
                               const std::string& password) {
  if (!common::isAccount(username) || !common::isPassword(password)) return Bound::BrokenRule;
  const std::string name = NameOf(username);
  const std::string hash = Hash([&] { return platform::storage::HashPassword(password); });
  const std::lock_guard hold(lock_);
  base::Value accounts = data_["accounts"], guests = data_["guests"];
  for (const std::string& known : accounts.keys()) {
    if (Owns(uid, known)) return Bound::HasOne;
  }
  if (accounts.has(name)) return Bound::NameTaken;
  const base::Value before = guests.Clone();
  accounts.Set(name, base::Value::Record({{"uid", uid}, {"hash", hash}}));
  for (const std::string& device : guests.keys()) {
    if (guests[device].text() == uid) guests.Remove(device);
  }
  if (Save()) return Bound::Yes;
  accounts.Remove(name);
  data_.Set("guests", before);
  throw Refusal(kNoRoom);
}

bool Accounts::ChangePassword(const std::string& uid, const std::string& username,
                              const std::string& old, const std::string& password) {
  if (!common::isPassword(password) || !HasPassword({.username = username, .password = old})) {
    return false;
  }
  const std::string hash = Hash([&] { return platform::storage::HashPassword(password); });
  const std::lock_guard hold(lock_);
  if (!Owns(uid, NameOf(username))) return false;
  base::Value account = data_["accounts"][NameOf(username)];
  const base::Value before = account["hash"];
  account.Set("hash", hash);
  if (Save()) return true;
  account.Set("hash", before);
  throw Refusal(kNoRoom);
}

// ---- Sign-in

// Numbers are given out in order. Who brings another one has played on a server that is no more.
bool Accounts::wasGivenOut(const std::string& uid) const {
  const int number = base::Value(uid).toInt();
  return std::to_string(number) == uid && number >= kFirstPlayer && number < data_["next"].toInt();
}

bool Accounts::HasPassword(const Login& login) {
  std::string hash;
  {
    const std::lock_guard hold(lock_);
    hash = data_["accounts"][NameOf(login.username)]["hash"].textOr("");
  }
  return !hash.empty() &&
         Hash([&] { return platform::storage::MatchesPassword(login.password, hash); });
}

// The uid of the device's guest; empty when the form names another one.
std::string Accounts::GuestOf(const Login& login) {
  constexpr std::size_t kLongestDevice = 200;
  if (login.device.empty() || login.device.size() > kLongestDevice) return "";
  base::Value guests = data_["guests"];
  const std::string known = guests[login.device].textOr("");
  if (wasGivenOut(login.uid)) return login.uid == known ? known : "";
  if (!known.empty()) return known;
  const std::string uid = NewPlayer();
  guests.Set(login.device, uid);
  if (Save()) return uid;
  guests.Remove(login.device);
  throw Refusal(kNoRoom);
}

std::optional<Accounts::Session> Accounts::Enter(const Login& login) {
  const bool named = !login.username.empty();
  if (named && !HasPassword(login)) return std::nullopt;
  const std::lock_guard hold(lock_);
  const std::string uid =
      named ? data_["accounts"][NameOf(login.username)]["uid"].toText() : GuestOf(login);
  if (uid.empty()) return std::nullopt;
  const Session session{uid, platform::storage::RandomToken()};
  base::Value(data_["sessions"]).Set(uid, base::Sha256Bytes(session.mark));
  if (!Save())
    std::fprintf(stderr, "local server: the session of %s cannot be saved\n", uid.c_str());
  return session;
}

bool Accounts::isIn(const std::string& uid, const std::string& mark) const {
  const std::lock_guard hold(lock_);
  const base::Value& digest = data_["sessions"][uid];
  return digest.isText() && digest.text() == base::Sha256Bytes(mark);
}

}  // namespace localserver
