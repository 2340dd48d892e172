#include "localserver/accounts.h"

#include <stdexcept>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/text.h"
#include "common/rules/account_rules.h"
#include "platform/storage/password.h"

namespace localserver {
namespace {

constexpr const char* kFile = "accounts.json";
constexpr const char* kEmpty = R"({"next":10001,"accounts":{},"guests":{},"sessions":{}})";

// Addresses are the same in capitals.
std::string NameOf(const std::string& username) { return base::ToLower(username); }

}  // namespace

Accounts::Accounts(const std::string& folder) : folder_(folder) {
  const auto bytes = folder_.Read(kFile);
  saved_ = bytes ? bytes->view() : folder_.Exists(kFile) ? "" : kEmpty;
  data_ = base::ParseJson(saved_);
  // Beginning anew would lock everybody out of what they own.
  if (!data_["accounts"].isRecord()) throw std::runtime_error("the accounts cannot be read");
}

void Accounts::Save() {
  std::string text = base::WriteJson(data_).value();
  if (!folder_.Write(kFile, text)) {
    data_ = base::ParseJson(saved_);
    throw std::runtime_error("the accounts cannot be saved");
  }
  saved_ = std::move(text);
}

std::string Accounts::NewPlayer() {
  const int next = data_["next"].toInt();
  data_.Set("next", next + 1);
  return std::to_string(next);
}

Accounts::Registered Accounts::Register(const std::string& username, const std::string& password) {
  if (!common::isAccount(username) || !common::isPassword(password)) return Registered::BrokenRule;
  const std::string name = NameOf(username);
  base::Value accounts = data_["accounts"];
  if (accounts.has(name)) return Registered::NameTaken;
  accounts.Set(name, base::Value::Record({{"uid", NewPlayer()},
                                          {"hash", platform::storage::HashPassword(password)}}));
  Save();
  return Registered::Yes;
}

// The uid that the form may enter; empty when it may not.
std::string Accounts::Find(const Login& login) {
  if (!login.username.empty()) {
    const base::Value account = data_["accounts"][NameOf(login.username)];
    const bool good = account.isRecord() &&
                      platform::storage::MatchesPassword(login.password, account["hash"].toText());
    return good ? account["uid"].toText() : "";
  }
  constexpr std::size_t kLongestDevice = 200;
  if (login.device.empty() || login.device.size() > kLongestDevice) return "";
  base::Value guests = data_["guests"];
  const std::string known = guests[login.device].textOr("");
  if (!login.uid.empty()) return login.uid == known ? known : "";
  if (known.empty()) guests.Set(login.device, NewPlayer());
  return guests[login.device].toText();
}

std::optional<Accounts::Session> Accounts::Enter(const Login& login) {
  const std::string uid = Find(login);
  if (uid.empty()) return std::nullopt;
  const Session session{uid, platform::storage::RandomToken()};
  base::Value(data_["sessions"]).Set(uid, base::Sha256Bytes(session.mark));
  Save();
  return session;
}

bool Accounts::isIn(const std::string& uid, const std::string& mark) const {
  return data_["sessions"].has(uid) && data_["sessions"][uid].text() == base::Sha256Bytes(mark);
}

}  // namespace localserver
