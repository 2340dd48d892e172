#include "net/files/server_home.h"

#include <filesystem>
#include <set>

#include "base/codec/codec.h"
#include "base/codec/object_codec.h"
#include "base/text/text.h"
#include "net/files/cookie.h"
#include "platform/storage/claim.h"
#include "platform/storage/folder.h"
#include "protocol/inside.h"

namespace net {
namespace {

using base::Value;
using platform::storage::Claim, platform::storage::Folder;

constexpr char kRecords[] = "oru", kServerList[] = "res/cfg/serverList.cfg";

// "https://play.example/eu/" of "HTTPS://Play.Example:443/eu/": spellings don't make a server.
std::string Plain(std::string_view address) {
  const std::size_t host = address.find("://") + 3;
  const std::size_t path = std::min(address.find('/', host), address.size());
  std::string origin = base::ToLower(address.substr(0, path));
  const std::string usualPort = origin.starts_with("https") ? ":443" : ":80";
  if (origin.ends_with(usualPort)) origin.resize(origin.size() - usualPort.size());
  return origin + std::string(address.substr(path));
}

std::string OriginOf(std::string_view address) {
  const std::string plain = Plain(address);
  return plain.substr(0, plain.find('/', plain.find("://") + 3));
}

// "play.example-5f3a…" tells a reader whose it is, and keeps two paths of one host apart.
std::string FolderOf(const std::string& server) {
  std::string name = OriginOf(server).substr(server.find("://") + 3, 64);
  for (char& sign : name) {
    if (!std::isalnum(static_cast<unsigned char>(sign)) && sign != '.') sign = '_';
  }
  return name + "-" + base::Sha256Bytes(Plain(server)).substr(0, 16);
}

// What one folder remembers of its players.
struct Memory {
  Memory(base::Time& time, const std::string& place)
      : records(time, Folder(place), kRecords), secrets(Folder(place)), cookie(records, secrets) {}

  platform::storage::RecordStore records;
  platform::storage::SecretStore secrets;
  Cookie cookie;
};

// The ids of this server in the list that lies in the plain folder.
std::set<std::string> IdsAt(const std::string& server, const std::string& storage) {
  const auto bytes = Folder(storage).Read(kServerList);
  const Value list = bytes ? base::ReadObject(*bytes) : Value();
  std::set<std::string> ids;
  for (int i = 0; i < std::min<int>(list["servernum"].toInt(), int(list.size())); ++i) {
    const std::string number = std::to_string(i);
    const bool isInside = list["servercode" + number].textOr("") == protocol::kInside;
    const std::string line = list["server" + number].textOr("");
    const std::string id = list["serverid" + number][0].textOr("");
    if (!isInside && !id.empty() && OriginOf(line) == OriginOf(server)) ids.insert(id);
  }
  return ids;
}

// A newer list may be that of somebody whom the player only looked at.
bool IsListOfLastSignIn(const std::string& storage) {
  const auto timeOf = [&](const std::string& file) {
    std::error_code missing;
    const auto time = std::filesystem::last_write_time(storage + "/" + file, missing);
    return missing ? std::filesystem::file_time_type::min() : time;
  };
  const std::string records = std::string(kRecords) + ".json";
  // Who is killed while he writes leaves the version before alone.
  return std::max(timeOf(records), timeOf(records + ".before")) >= timeOf(kServerList);
}

std::string LastIn(const std::string& place, base::Time& time) {
  return Memory(time, place).cookie.getLastLoginInfo()["uid"].textOr("");
}

// His record is written last, when the memory ends: who has one is there with all that is his.
void Bring(const Value& last, Memory& old, const std::string& home, base::Time& time) {
  Memory his(time, home);
  const std::string uid = last["uid"].textOr(""), account = last["account"].textOr("");
  const auto bring = [&](const std::string& key) {
    const auto secret = old.secrets.Get(key);
    return !secret || his.secrets.Set(key, *secret);
  };
  if (!bring(uid) || (account.empty() && !bring(kGuestKey))) return;  // no room: he stays
  const std::string password = his.cookie.getUsrPwd(uid).value_or("");
  his.cookie.setCurUsr(uid, last["serverid"].textOr(""), account, password);
  Value record = his.cookie.userCookie();
  for (const Value& player : old.cookie.usrsArr().items()) {
    if (player["uid"].textOr("") != uid) continue;
    for (const auto& [key, value] : player.entries()) record.Set(key, value);
  }
}

// Each start takes up what the one before it has left undone.
void MoveIn(const std::string& server, const std::string& storage, const std::string& home,
            base::Time& time) {
  const std::set<std::string> ids = IdsAt(server, storage);
  if (ids.empty() || !IsListOfLastSignIn(storage)) return;
  const Claim there(storage), here(home);
  if (!there.granted() || !here.granted()) return;  // somebody plays there now
  Memory old(time, storage);
  const Value last = old.cookie.getLastLoginInfo();
  const std::string uid = last["uid"].textOr("");
  if (uid.empty() || !ids.contains(last["serverid"].textOr(""))) return;
  if (LastIn(home, time).empty()) Bring(last, old, home, time);
  if (LastIn(home, time) == uid) old.cookie.dltUsr(uid);
}

}  // namespace

std::string HomeOf(const std::string& server, const std::string& storage, base::Time& time) {
  if (server.empty()) return storage;
  const std::string home = storage + "-at/" + FolderOf(server);
  MoveIn(server, storage, home, time);
  return home;
}

}  // namespace net
