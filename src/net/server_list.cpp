#include "net/server_list.h"

#include <algorithm>

#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "base/events/guarded.h"
#include "net/safe_address.h"
#include "protocol/constants.h"

namespace net {
namespace {

using base::Value;

constexpr int MAX_LEVEL = 4;  // badges 0 to 3 can be the default server's

// What a developer's build plays on, whatever the mirrors say.
Value DevelopmentList() {
  const std::string line = "http://127.0.0.1:8080/";
  return Value::Record({{"servernum", "1"},
                        {"server0", line},
                        {"server0back0", line},
                        {"server0back1", line},
                        {"getsession0", line + "getsession.php"},
                        {"socketURL0", line + "socket.xml"},
                        {"servername0", "开发"},
                        {"cutinto0", "3"},
                        {"serverid0", Value::List({"100"})},
                        {"servercode0", "wrxo01"},
                        {"opendate0", "2015-04-01"}});
}

ServerList::Server MakeServer(const Value& data, int position) {
  const std::string i = std::to_string(position);
  const auto text = [&](const std::string& key) { return data[key].textOr(""); };
  const auto server = base::MakeRef<ServerItem>();
  server->name = text("servername" + i);
  server->code = text("servercode" + i);
  server->cutinto = data["cutinto" + i].toInt();
  for (const Value& id : data["serverid" + i].items()) server->idArr.push_back(id.textOr(""));
  server->domainList = {text("server" + i), text("server" + i + "back0"),
                        text("server" + i + "back1")};
  server->getSessionUrl = text("getsession" + i);
  server->socketURL = text("socketURL" + i);
  server->msgbox = text("msgbox" + i);
  return server;
}

void Answer(std::vector<ServerList::Done>& waiting, bool ok) {
  for (const auto& done : std::exchange(waiting, {})) {
    base::Guarded("answer of the server list", [&] { done(ok); });
  }
}

}  // namespace

const std::string& ServerItem::id() const {
  static const std::string none;
  return idArr.empty() ? none : idArr.front();
}

ServerList::ServerList(CNet& net, platform::storage::Files& files, const Cookie& cookie,
                       base::Random random)
    : net_(net), files_(files), cookie_(cookie), random_(random) {}

void ServerList::SetUrlArr(std::vector<std::string> mirrors) {
  if (!mirrors.empty()) urlArr_ = std::move(mirrors);
}

// With a number that no cache on the way has seen.
std::string ServerList::FreshUrl(const std::string& url) {
  return url + "?k=" + base::NumberToText(random_.next());
}

void ServerList::refreshList(Done callback) {
  if (!callback) return;
  if (urlArr_.empty()) return callback(false);
  refreshing_.push_back(std::move(callback));
  if (refreshing_.size() == 1) TryMirror(0);
}

void ServerList::TryMirror(std::size_t mirror) {
  if (mirror >= urlArr_.size()) {
    const auto kept = files_.Read(kLocalUrl);
    return Answer(refreshing_, kept && refresh(base::ReadObject(*kept), urlArr_.front()));
  }
  const auto take = [this, mirror](const Value& text, const Request&) {
    const Value data = protocol::localDebug ? DevelopmentList() : base::ParseJson(text.text());
    if (!refresh(data, urlArr_[mirror])) return TryMirror(mirror + 1);
    Answer(refreshing_, true);
    files_.WriteAsync(kLocalUrl, base::WriteObject(data));
  };
  const auto goOn = [this, mirror](const std::string&, const Request&) { TryMirror(mirror + 1); };
  net_.LoadURL({.address = FreshUrl(urlArr_[mirror])}, TYPE_TEXT, {this, take}, {this, goOn},
               {.style = STYLE_LOADER, .delay = 2000});
}

// False, and nothing changes, when the data is no server list.
bool ServerList::refresh(const Value& data, const std::string& source) {
  if (data["servernum"].isNothing()) return false;
  list_.clear();
  source_ = source;
  const int entries = static_cast<int>(data.size());  // no list has more servers than entries
  const int count = std::min(data["servernum"].toInt(), entries);
  for (int i = 0; i < count; ++i) list_.push_back(MakeServer(data, i));
  if (sltServer_) sltServer_ = GetServerById(sltServer_->id());
  return true;
}

ServerList::Server ServerList::GetServerById(std::string_view id) const {
  if (id.empty()) return nullptr;
  for (const Server& server : list_) {
    const auto& ids = server->idArr;
    if (std::find(ids.begin(), ids.end(), id) != ids.end()) return server;
  }
  return nullptr;
}

ServerList::Server ServerList::GetDefaultServer() {
  if (Server last = GetServerById(cookie_.getLastLoginInfo()["serverid"].text())) return last;
  for (int level = 0; level < MAX_LEVEL; ++level) {
    std::vector<Server> servers;
    std::copy_if(list_.begin(), list_.end(), std::back_inserter(servers),
                 [&](const Server& server) { return server->cutinto == level; });
    if (!servers.empty()) return servers[random_.below(static_cast<int>(servers.size()))];
  }
  return nullptr;
}

bool ServerList::MayHearPasswords(std::string_view address) const {
  return net::MayHearPasswords(address, source_);
}

void ServerList::SetSltServer(Server server, bool usrSlt) {
  if (!server) return;
  sltServer_ = std::move(server);
  sltServer_->sltLine.clear();
  usrSlt_ = usrSlt;
}

void ServerList::SltLine(Done callback) {
  if (!callback) return;
  probing_.push_back(std::move(callback));
  if (probing_.size() == 1) TryLine(0);
}

void ServerList::TryLine(std::size_t line) {
  if (std::exchange(probed_, sltServer_) != sltServer_) line = 0;  // another was picked meanwhile
  if (!probed_ || line >= probed_->domainList.size()) return Answer(probing_, false);
  const std::string& address = probed_->domainList[line];
  if (address.empty()) return TryLine(line + 1);

  const auto take = [this, line](const Value& text, const Request&) {
    const bool good = text.text().find("ok") != std::string_view::npos;
    if (!good || probed_ != sltServer_) return TryLine(line + 1);
    probed_->sltLine = probed_->domainList[line];
    net_.SetDomainUrl(probed_->sltLine);
    Answer(probing_, true);
  };
  const auto goOn = [this, line](const std::string&, const Request&) { TryLine(line + 1); };
  net_.LoadURL({.address = FreshUrl(address + "ok.txt")}, TYPE_TEXT, {this, take}, {this, goOn},
               {.style = STYLE_LOADER});
}

}  // namespace net
