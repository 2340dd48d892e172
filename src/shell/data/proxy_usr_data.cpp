#include "shell/data/proxy_usr_data.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "base/value/value_path.h"
#include "core/ground.h"
#include "core/player/menu_badges.h"
#include "core/player/player.h"
#include "core/server/ask.h"
#include "platform/app/application.h"
#include "protocol/record.h"
#include "protocol/request.h"

namespace shell {

using base::Value;

namespace {

// All that a screen may need at once; the others are asked for when somebody looks at them.
const Value kUsualParts = [] {
  using namespace protocol::record;
  Value parts = Value::List();
  for (const auto part : {kAccount, kHeroes, kItems, kReserve, kProfile, kProgress, kFight}) {
    parts.Push(base::path::ToWire(part));
  }
  return parts;
}();

}  // namespace

void ProxyUsrData::RefreshUsrData(base::Callback<bool> done) {
  const auto load = base::MakeRef<Load>();
  load->uid = game.session.uid;
  load->paths = kUsualParts;
  load->done = [done](const Value& data) { done(data.isRecord()); };
  Add(load);
}

void ProxyUsrData::GetUsrDataByPathArr(const std::string& uid, std::vector<std::string> paths,
                                       PartsCall callBack) {
  if (uid.empty()) return;
  const auto ask = base::MakeRef<Ask>();
  ask->uid = uid;
  ask->paths = std::move(paths);
  ask->callBack = std::move(callBack);
  asks_.push_back(ask);
  ServeAsks();
}

// ---- Loads, one at a time.

void ProxyUsrData::Add(const base::Ref<Load>& load) {
  loads_.push_back(load);
  LoadNext();
}

void ProxyUsrData::LoadNext() {
  if (loading_.active()) return;
  if (loads_.empty()) return ServeAsks();
  const auto load = loads_.back();
  loads_.pop_back();
  loading_ = game.signedIn.Own(base::Handle<Load>(load));
  game.server.Call(
      core::Request::GETINFO_USER, Value::Record({{"p", load->paths}, {"uid", load->uid}}),
      {this, game.signedIn.Guard([this, load](const Value& reply) { OnLoaded(load, reply); })});
}

void ProxyUsrData::OnLoaded(const base::Ref<Load>& load, const Value& reply) {
  const bool good = core::IsSuccess(reply) && reply["returndata"].isRecord();
  if (!good) {
    game.server.ReturnUpdata(reply["update"]);
    game.server.ReturnAct(reply["act"]);
  }
  if (!load->active()) return;  // they led back to the title
  loading_.Cancel();
  Apply(*load, good ? reply["returndata"] : Value(nullptr));
  LoadNext();
}

void ProxyUsrData::Apply(const Load& load, const Value& data) {
  core::Player& player = game.player;
  if (data.isRecord() && load.type == LoadType::Rewrite) player.Replace(load.paths, data);
  if (data.isRecord() && load.type == LoadType::Set) player.Merge(data, true);
  if (data.isRecord() && load.type == LoadType::Refresh) player.Merge(data);
  if (load.done) base::Guarded("player record", [&] { load.done(data); });
}

// ---- Asks, the newest first.

void ProxyUsrData::ServeAsks() {
  while (!asks_.empty() && !loading_.active() && loads_.empty() && !answering_) {
    const auto ask = asks_.back();
    asks_.pop_back();
    Serve(ask);
  }
}

void ProxyUsrData::Serve(const base::Ref<Ask>& ask) {
  const auto load = base::MakeRef<Load>();
  load->uid = ask->uid;
  if (ask->uid != game.session.uid) {
    load->type = LoadType::Callback;
    load->paths = Value::List();
    for (const std::string& path : ask->paths) load->paths.Push(base::path::ToWire(path));
    load->done = [this, ask](const Value& data) { Answer(*ask, data); };
    return Add(load);
  }
  const Value missing = ask->isCheck ? Value::List() : MissingCategories(*ask);
  if (missing.size() == 0) return Answer(*ask, game.player.record());
  ask->isCheck = true;
  asks_.push_back(ask);
  load->type = LoadType::Refresh;
  load->paths = missing;
  Add(load);
}

Value ProxyUsrData::MissingCategories(const Ask& ask) const {
  const Value& record = game.player.record();
  Value missing = Value::List();
  for (const std::string& path : ask.paths) {
    const std::string category = path.substr(0, path.find('.'));
    if (category == "all" || record[category].toBool()) continue;
    const Value wire = category + "|";
    const auto listed = missing.items();
    if (std::none_of(listed.begin(), listed.end(), [&](const Value& v) { return v.same(wire); })) {
      missing.Push(wire);
    }
  }
  return missing;
}

void ProxyUsrData::Answer(const Ask& ask, const Value& record) {
  std::vector<Value> parts;
  for (const std::string& path : ask.paths) {
    parts.push_back(path == "all" ? record : base::path::Get(record, path));
  }
  answering_ = true;
  base::Guarded("player record", [&] { ask.callBack(parts); });
  answering_ = false;
}

// ---- Changes.

void ProxyUsrData::WriteData(const std::string& path) {
  if (!path.empty()) Rewrite(Value::List({base::path::ToWire(path)}));
}

void ProxyUsrData::Renew(base::Callback<bool> done) {
  Value parts = Value::List();
  for (const std::string& part : game.player.record().keys()) {
    parts.Push(base::path::ToWire(part));
  }
  Rewrite(parts, std::move(done));
}

void ProxyUsrData::Rewrite(const Value& paths, base::Callback<bool> done) {
  if (!game.player.record().isRecord()) return done(false);
  const auto load = base::MakeRef<Load>();
  load->uid = game.session.uid;
  load->paths = paths;
  load->type = LoadType::Rewrite;
  load->done = [done = std::move(done)](const Value& data) { done(data.isRecord()); };
  Add(load);
}

void ProxyUsrData::DeleteData(const std::string& path) {
  if (path.empty()) return Rewrite(kUsualParts);
  const bool isPart = path.find('.') == path.npos;
  isPart ? WriteData(path) : game.player.Delete(path);
}

// ---- The heartbeat.

void ProxyUsrData::Heartbeat(bool first) {
  if (game.nativeType == "deactivate") return;
  const auto heard = [this](const Value& reply) { OnHeartbeat(reply); };
  game.server.Call(core::Request::HEARTBEAT,
                   first ? Value::Record({{"first", 1}}) : Value::Record(),
                   {this, game.signedIn.Guard(heard)});
}

void ProxyUsrData::OnHeartbeat(const Value& reply) {
  if (!reply.isRecord()) return;
  const auto rest = game.signedIn.Guard([&] { TakeNews(reply); });
  game.server.ReturnAct(reply["act"]);  // they may lead back to the title
  rest();
}

void ProxyUsrData::TakeNews(const Value& reply) {
  game.player.Apply(reply["update"]);
  game.clock.SetTimestamp(reply["timestamp"]);
  const Value& data = reply["returndata"];
  if (!data.isRecord()) return;
  game.badges.SetPlist(data["plist"]);
  game.SetActvData(reply["activities"]);
  game.badges.RefreshMailNum(data["msgNumber"].toInt(), data["chatisNew"].toInt());
  onHeartbeat();
}

void ProxyUsrData::StartHeartbeat() {
  if (heartbeat_.active()) return;
  heartbeat_ = game.ground.app.time.timers.Every(HeartbeatTime, {this, [this] { Heartbeat(); }},
                                                 {.first = 0});
}

void ProxyUsrData::SaveCookie() {
  const net::Cookie& cookie = game.ground.cookie;
  Value user = cookie.userCookie().Clone();
  user.Remove("pay");  // a store's receipts are worth money, and for its check server alone
  const Value copy = Value::Record({{"baseCookie", cookie.baseCookie()}, {"userCookie", user}});
  game.server.Call(core::Request::SAVE_RECORD_VALUE,
                   Value::Record({{"vi", 9}, {"vk", "cookie"}, {"vv", copy}}), [](const Value&) {});
}

void ProxyUsrData::Reset() {
  heartbeat_.Cancel();
  loading_.Cancel();
  loads_.clear();
  asks_.clear();
  game.player.Clear();
}

}  // namespace shell
