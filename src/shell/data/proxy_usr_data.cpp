#include "shell/data/proxy_usr_data.h"

#include <algorithm>

#include "base/codec/json.h"
#include "base/events/guarded.h"
#include "base/value/value_path.h"
#include "common/time/delay_call.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/player/menu_badges.h"
#include "protocol/request.h"

namespace shell {

using base::Value;
using core::ConstShell::cmdDataTypeChange, core::ConstShell::cmdDataTypeDelete;
using core::ModuleConfige::shell;

namespace {

constexpr char kBag[] = "2.props";
// All that a screen may need at once; the others are asked for when somebody looks at them.
constexpr const char* kUsualCategories[] = {"0|", "1|", "2|", "3|", "4|", "6|", "7|"};

// "2|props.p1.num|7", of which the last part is JSON or, failing that, a plain text. A zero comes
// as the text "0".
struct Update {
  std::string path;
  Value value;
};
std::optional<Update> ReadUpdate(std::string_view text) {
  const auto first = text.find('|');
  const auto second = first == text.npos ? first : text.find('|', first + 1);
  if (second == text.npos) return std::nullopt;
  const std::string_view rest = text.substr(second + 1);
  if (rest.empty()) return std::nullopt;
  const Value parsed = base::ParseJson(rest);
  // More strokes belong to a value that is whole only with them.
  if (!parsed.toBool() && rest.find('|') != rest.npos) return std::nullopt;
  return Update{std::string(text.substr(0, first)) + "." +
                    std::string(text.substr(first + 1, second - first - 1)),
                parsed.toBool() ? parsed : Value(rest)};
}

bool TellsOfBag(const Value& paths) {
  return std::any_of(paths.items().begin(), paths.items().end(),
                     [](const Value& path) { return path.text().find(kBag) != path.text().npos; });
}

}  // namespace

void ProxyUsrData::RefreshUsrData(base::Callback<bool> done) {
  const auto load = base::MakeRef<Load>();
  load->uid = game.session.uid;
  load->paths = Value::ListOf({std::begin(kUsualCategories), std::end(kUsualCategories)});
  load->done = [done](const Value& data) { done(data.isRecord()); };
  Add(load);
}

void ProxyUsrData::GetUsrDataByPathArr(const std::string& uid, const Value& pathArr,
                                       const Value& callBack) {
  if (uid.empty() || !pathArr.isList() || callBack.isNothing()) return;
  const auto ask = base::MakeRef<Ask>();
  ask->uid = uid;
  ask->paths = pathArr;
  ask->callBack = callBack;
  asks_.push_back(ask);
  ServeAsks();
}

// ---- Loads, one at a time.

void ProxyUsrData::Add(const base::Ref<Load>& load) {
  load->signIn = signIn_;
  loads_.push_back(load);
  LoadNext();
}

void ProxyUsrData::LoadNext() {
  if (loading_) return;
  if (loads_.empty()) return ServeAsks();
  const auto load = loading_ = loads_.back();
  loads_.pop_back();
  const auto missed = [this, load] { OnLoaded(load, nullptr); };
  Call(core::Request::GETINFO_USER, Value::Record({{"p", load->paths}, {"uid", load->uid}}),
       {this, [this, load](const Value& reply) { OnLoaded(load, reply); }},
       {.failed = {this, missed}});
}

void ProxyUsrData::OnLoaded(const base::Ref<Load>& load, const Value& reply) {
  const bool good = reply["msg"].text() == "ok" && reply["returndata"].isRecord();
  // Of an earlier sign-in: its acts would throw out the player who has just come back.
  if (load->signIn != signIn_) return;
  loading_.reset();
  if (!good) ReturnAct(reply["act"]);
  if (load->signIn != signIn_) return;  // they led back to the title
  Apply(*load, good ? reply["returndata"] : Value(nullptr));
  LoadNext();
}

void ProxyUsrData::Apply(const Load& load, const Value& data) {
  if (data.isRecord() && load.type != LoadType::Callback) {
    Value& record = records_.try_emplace(load.uid, Value::Record()).first->second;
    if (load.type == LoadType::Rewrite) {
      base::path::Delete(record, base::path::ToLocal(load.paths[0].text()));
    }
    const Value changed = base::path::Merge(record, data);
    if (load.type == LoadType::Set) {
      CountItems(true);
    } else {
      Tell(cmdDataTypeChange, changed);
    }
  }
  if (load.done) base::Guarded("player record", [&] { load.done(data); });
}

// ---- Asks, the newest first.

void ProxyUsrData::ServeAsks() {
  while (!asks_.empty() && !loading_ && loads_.empty() && !answering_) {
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
    for (const Value& path : ask->paths.items()) {
      load->paths.Push(base::path::ToWire(path.text()));
    }
    load->done = [this, ask](const Value& data) { Answer(*ask, data); };
    return Add(load);
  }
  const Value missing = ask->isCheck ? Value::List() : MissingCategories(*ask);
  if (missing.size() == 0) return Answer(*ask, record(ask->uid));
  ask->isCheck = true;
  asks_.push_back(ask);
  load->type = LoadType::Refresh;
  load->paths = missing;
  Add(load);
}

const Value& ProxyUsrData::record(const std::string& uid) const {
  const auto known = records_.find(uid);
  return known == records_.end() ? Value::None() : known->second;
}

Value ProxyUsrData::MissingCategories(const Ask& ask) const {
  const Value& record = this->record(ask.uid);
  Value missing = Value::List();
  for (const Value& path : ask.paths.items()) {
    const std::string category(path.text().substr(0, path.text().find('.')));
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
  Value values = Value::List();
  for (const Value& path : ask.paths.items()) {
    values.Push(path.text() == "all" ? record : base::path::Get(record, path.text()));
  }
  answering_ = true;
  base::Guarded("player record", [&] { ask.callBack({ask.paths, values, ask.uid}); });
  answering_ = false;
}

// ---- Changes.

void ProxyUsrData::UpdataArr(const std::string& uid, const Value& updates) {
  const auto record = records_.find(uid);
  if (record == records_.end() || updates.size() == 0) return;
  Value changed = Value::List();
  for (const Value& text : updates.items()) {
    const auto update = ReadUpdate(text.text());
    if (!update) continue;
    const Value paths = base::path::Merge(record->second, update->value, update->path);
    for (const Value& path : paths.items()) changed.Push(path);
  }
  Tell(cmdDataTypeChange, changed);
}

void ProxyUsrData::WriteData(const std::string& path) {
  if (path.empty() || !records_.contains(game.session.uid)) return;
  const auto load = base::MakeRef<Load>();
  load->uid = game.session.uid;
  load->paths = Value::List({base::path::ToWire(path)});
  load->type = LoadType::Rewrite;
  Add(load);
}

void ProxyUsrData::DeleteData(const std::string& path) {
  const auto record = records_.find(game.session.uid);
  if (record == records_.end()) return;
  if (path.empty()) {
    records_.erase(record);
  } else if (base::path::Delete(record->second, path)) {
    Tell(cmdDataTypeDelete, Value::List({path}));
  }
}

void ProxyUsrData::Tell(std::string_view notice, const Value& paths) {
  if (TellsOfBag(paths)) CountItems(false);
  DispatchEvent(shell, notice, paths);
}

// The badge of the bag shines when there is more of anything.
void ProxyUsrData::CountItems(bool quietly) {
  const Value& bag = record(game.session.uid)["2"]["props"];
  if (!bag.isContainer()) return;
  for (auto& [id, count] : items_) count = {0, count.now};
  for (const Value& item : bag.items()) {
    if (item["num"].toNumber() > 0) items_[item["id"].toText()].now += item["num"].toNumber();
  }
  const bool grown = std::any_of(items_.begin(), items_.end(), [](const auto& item) {
    return item.second.now > item.second.before;
  });
  if (quietly || !grown) return;
  Value settings = game.ground.cookie.userCookie();
  settings.Set("bagNewProp", 1);
  game.ground.cookie.FlushCookie();
  DispatchEvent(shell, core::ConstShell::menuNumTipChange,
                Value::Record({{"type", core::ConstShell::menuTypeBag}, {"num", 1}}));
}

// ---- The heartbeat.

void ProxyUsrData::Heartbeat(bool first) {
  if (game.nativeType == "deactivate") return;
  const auto heard = [this, signIn = signIn_](const Value& reply) {
    if (signIn == signIn_) OnHeartbeat(reply);
  };
  Call(core::Request::HEARTBEAT, first ? Value::Record({{"first", 1}}) : Value::Record(),
       {this, heard});
}

void ProxyUsrData::OnHeartbeat(const Value& reply) {
  if (!reply.isRecord()) return;
  const int signIn = signIn_;
  ReturnAct(reply["act"]);
  if (signIn != signIn_) return;  // they led back to the title
  UpdataArr(game.session.uid, reply["update"]);
  game.clock.SetTimestamp(reply["timestamp"]);
  const Value& data = reply["returndata"];
  if (!data.isRecord()) return;
  game.badges.SetPlist(data["plist"]);
  game.SetActvData(reply["activities"]);
  game.badges.RefreshMailNum(data["msgNumber"].toInt(), data["chatisNew"].toInt());
}

void ProxyUsrData::StartHeartbeat() {
  if (!heartbeat_.empty()) return;
  heartbeat_ = game.ground.delayCall.addFun({this, [this] { Heartbeat(); }}, 0, 0, HeartbeatTime);
}

void ProxyUsrData::SaveCookie() {
  const net::Cookie& cookie = game.ground.cookie;
  const Value user = cookie.userCookie().Clone();
  Value(user).Remove("pay");  // a store's receipts are worth money, and for its check server alone
  const Value copy = Value::Record({{"baseCookie", cookie.baseCookie()}, {"userCookie", user}});
  Call(core::Request::SAVE_RECORD_VALUE, Value::Record({{"vi", 9}, {"vk", "cookie"}, {"vv", copy}}),
       [](const Value&) {});
}

void ProxyUsrData::Reset() {
  game.ground.delayCall.dltFun(heartbeat_);
  heartbeat_.clear();
  ++signIn_;
  loading_.reset();
  loads_.clear();
  asks_.clear();
  records_.clear();
}

}  // namespace shell
