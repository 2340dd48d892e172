#include "shell/data/proxy_con_data.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "core/ground.h"
#include "core/tables.h"
#include "platform/app/application.h"
#include "protocol/constants.h"
#include "protocol/request.h"

namespace shell {

using base::Value;

namespace {

// Lists of files go with the version of the program's resources.
std::string WireName(std::string_view name) {
  const bool ofResources =
      name.find("_res") != name.npos || name == "resAll" || name == "packAllNew";
  return std::string(name) + (ofResources ? "_" + std::string(protocol::resVer) : "");
}

bool IsNeeded(std::string_view name) {
  return std::ranges::count(core::Tables::needed(), name) > 0;
}

}  // namespace

ProxyConData::ProxyConData(core::GameManager& game, const Slots& slots)
    : BaseProxy(game), slots_(slots), store_(game.ground.files, game.ground.app.time.workers) {}

const Value& ProxyConData::table(const std::string& name) const {
  const auto found = cfgMap_.find(name);
  return found == cfgMap_.end() ? Value::None() : found->second.data;
}

// ---- One table from the server

// The answer is the table, or null. Who is signed out by it reads so before he reads of the table.
void ProxyConData::Request(const std::string& name, base::Callback<const Value&> answer) {
  const auto obey = game.signedIn.Guard([this](const Value& acts) { game.server.ReturnAct(acts); });
  const auto take = [name, answer, obey](const Value& reply) {
    const Value& table = reply["returndata"][name];
    const bool good = reply["msg"].text() == "ok" && table["finished"].toInt() != 0;
    if (!good) obey(reply["act"]);
    answer(good ? table : Value(nullptr));
  };
  game.server.Call(core::Request::GETINFO_CFG, Value::Record({{"p", Value::List({name + "|"})}}),
                   {this, take});
}

void ProxyConData::Take(const std::string& name, Value table) {
  table.Set("fileName", name);
  cfgMap_[name].data = table;
  game.tables.Set(name, table);
}

void ProxyConData::Keep(const std::string& name, const Value& table) {
  Take(name, table);
  if (table["ver"].toInt() > KeepCfgVer) store_.Write(name, table);
}

std::string ProxyConData::TroubleWith(const std::string& name) const {
  return game.configuration.text("shell", "loadConDataErr") + "(" + name + ")";
}

// ---- All tables, at each start

void ProxyConData::RefreshCfgLib(base::Callback<> asked) {
  if (refresh_.active()) return;
  refresh_ = game.signedIn.Begin();
  for (auto& [name, item] : cfgMap_) item.listed = false;
  const auto ask = [this, asked](const Value& versions) {
    for (const auto& [name, version] : versions.entries()) {
      ConDataItem& item = cfgMap_[std::string(name)];
      item.ver = version.toInt();
      item.refresh = false;
    }
    const auto take = [this](const Value& reply) { OnVersions(reply); };
    game.server.Call(core::Request::GET_ALLCFGVER, Value::Record({{"ne", 1}}),
                     {this, game.signedIn.Guard(take)});
    asked();
  };
  store_.ReadVersions({this, game.signedIn.Guard(ask)});
}

void ProxyConData::OnVersions(const Value& reply) {
  const Value& versions = reply["returndata"]["cfgVerArr"];
  if (reply["msg"].text() != "ok" || !versions.isList()) {
    game.server.ReturnAct(reply["act"]);
    if (!refresh_.active()) return;  // they led back to the title
    return FailRefresh(game.configuration.text("shell", "loadConDataVerErr"));
  }
  for (const Value& entry : versions.items()) {
    const std::string_view text = entry.text();
    const auto bar = text.find('|');
    if (bar == text.npos) continue;
    ConDataItem& item = cfgMap_[std::string(text.substr(0, bar))];
    const int version = Value(text.substr(bar + 1)).toInt();
    item.listed = true;
    if (item.ver == version) continue;
    item = {.ver = version, .refresh = true, .listed = true};
  }
  LoadNext();
}

// What the server doesn't list comes from the copy that it has once sent.
void ProxyConData::LoadNext() {
  const auto next = std::find_if(cfgMap_.begin(), cfgMap_.end(), [this](const auto& entry) {
    const ConDataItem& item = entry.second;
    const bool wanted = item.ver > KeepCfgVer || IsNeeded(entry.first);
    return item.data.isNothing() && wanted &&
           (item.listed || (!item.refresh && !store_.isShipped(entry.first)));
  });
  if (next == cfgMap_.end()) return LoadUnlisted(0);
  const std::string name = next->first;
  if (!next->second.refresh) return ReadCopy(name);
  Request(name, {this, game.signedIn.Guard([this, name](const Value& table) {
                   if (table.isNothing()) return FailRefresh(TroubleWith(name));
                   Keep(name, table);
                   if (name == "language") game.configuration.lanConData = table;
                   LoadNext();
                 })});
}

// Nothing is known of their versions: they are asked for at each start, and not stored. What the
// server doesn't have either leaves its place empty.
void ProxyConData::LoadUnlisted(std::size_t from) {
  const auto names = core::Tables::needed().subspan(from);
  const auto next = std::ranges::find_if(
      names, [this](std::string_view name) { return table(std::string(name)).isNothing(); });
  if (next == names.end()) return EndRefresh();
  const std::string name(*next);
  const std::size_t rest = from + (next - names.begin()) + 1;
  Request(name, {this, game.signedIn.Guard([this, name, rest](const Value& table) {
                   if (!table.isNothing()) Take(name, table);
                   LoadUnlisted(rest);
                 })});
}

void ProxyConData::ReadCopy(const std::string& name) {
  store_.Read(name, {this, game.signedIn.Guard([this, name](const Value& table) {
                       ConDataItem& item = cfgMap_[name];
                       item.data = table.isRecord() ? table : Value();
                       game.tables.Set(name, item.data);
                       item.refresh = item.data.isNone();
                       LoadNext();
                     })});
}

void ProxyConData::EndRefresh() {
  refresh_.Cancel();
  Answer();
  base::Guarded("items for the channel", [this] { slots_.channel.propCfg(table("propsCon")); });
  DispatchEvent(
      core::ModuleConfige::shell, core::ConstShell::cmdAct,
      Value::Record({{"type", core::ConstShell::finishStep}, {"stepName", "loadConData"}}));
}

void ProxyConData::FailRefresh(const std::string& text) {
  refresh_.Cancel();
  AddMsg({.info = text,
          .callBackFun = {this, [this](const core::MsgAnswer&) { game.RestartGame(); }}});
}

// ---- Asks of the screens

void ProxyConData::GetConDataByName(std::vector<std::string> names, TablesCall callBack,
                                    bool quietly) {
  askList_.push_back({std::move(names), std::move(callBack), quietly});
  Answer();
}

void ProxyConData::Answer() {
  while (!answering_ && !refresh_.active() && !fetching_ && !askList_.empty()) {
    Ask ask = std::move(askList_.back());
    askList_.pop_back();
    const auto missing = ask.isCheck ? std::vector<std::string>() : Missing(ask);
    if (!missing.empty()) {
      ask.isCheck = true;
      const bool quietly = ask.quietly;
      askList_.push_back(std::move(ask));
      for (const std::string& name : missing) {
        if (std::find(loadList_.begin(), loadList_.end(), name) == loadList_.end()) {
          loadList_.push_back(name);
        }
      }
      return Fetch(quietly);
    }
    std::vector<Value> tables;
    for (const std::string& name : ask.names) tables.push_back(table(WireName(name)));
    answering_ = true;
    base::Guarded("answer of tables", [&] { ask.callBack(tables); });
    answering_ = false;
  }
}

std::vector<std::string> ProxyConData::Missing(const Ask& ask) const {
  std::vector<std::string> missing;
  for (const std::string& name : ask.names) {
    std::string wire = WireName(name);
    if (table(wire).isNothing()) missing.push_back(std::move(wire));
  }
  return missing;
}

void ProxyConData::Fetch(bool quietly) {
  if (fetching_) return;
  if (game.session.uid.empty()) loadList_.clear();  // after signing out the server gives none
  if (loadList_.empty()) return Answer();
  const std::string name = std::move(loadList_.back());
  loadList_.pop_back();
  fetching_ = true;
  // Tables are nobody's own: the next player has this one, too, but reads of no trouble with it.
  const auto tell = game.signedIn.Guard([this, name] { AddMsg(TroubleWith(name)); });
  Request(name, {this, [this, name, tell, quietly](const Value& table) {
                   fetching_ = false;
                   if (!table.isNothing()) Keep(name, table);
                   if (table.isNothing() && !quietly) tell();
                   Fetch(quietly);
                 }});
}

}  // namespace shell
