#include "shell/data/proxy_con_data.h"

#include <algorithm>

#include "base/codec/object_codec.h"
#include "base/events/guarded.h"
#include "base/text/text.h"
#include "core/ground.h"
#include "core/names.h"
#include "protocol/constants.h"

namespace shell {

using base::Value;

namespace {

// Files that lie beside the tables and are none: a server must not replace them.
constexpr std::string_view kNoTables[] = {"version",    "operators", "platforms",
                                          "serverList", "cfgVer",    "help"};
constexpr std::string_view kDescriptions[] = {"ui", "cfg", "config", "Icon"};

bool isPlain(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

}  // namespace

// Where a table is kept; "" for a name that is none of a file here.
std::string ProxyConData::PathOf(const std::string& name) {
  if (name.empty() || !std::all_of(name.begin(), name.end(), isPlain)) return "";
  if (std::find(std::begin(kNoTables), std::end(kNoTables), name) != std::end(kNoTables)) return "";
  for (const std::string_view start : kDescriptions) {
    if (name.starts_with(start)) return "";
  }
  return LocalCfgPath + name + ".cfg";
}

// Lists of files belong to a version of the program's resources.
std::string ProxyConData::ServerName(const std::string& name) {
  const bool list = name.find("_res") != name.npos || name == "resAll" || name == "packAllNew";
  return list ? name + "_" + std::string(protocol::resVer) : name;
}

std::string ProxyConData::MissingText(const std::string& name) const {
  return game.configuration.text("shell", "loadConDataErr") + "(" + name + ")";
}

// ---- Refresh

void ProxyConData::RefreshCfgLib() {
  if (isRefresh_) return;
  isRefresh_ = true;
  const auto versions =
      game.ground.files.Read(std::string(LocalCfgPath) + LocalVerCfgName + ".cfg");
  const Value known = versions ? base::ReadObject(*versions) : Value();
  localVerCfg_ = known.isRecord() ? known : Value::Record();
  for (const auto& [name, ver] : localVerCfg_.entries()) {
    ConDataItem& item = cfgMap_[std::string(name)];
    item.ver = ver.toInt();
    item.refresh = false;
  }
  const auto answer = [this, refresh = ++refreshes_](const Value& reply) {
    if (refresh == refreshes_) OnVersions(reply);
  };
  Call(core::Request::GET_ALLCFGVER, Value::Record({{"ne", 1}}), {this, answer},
       {.failed = {this, [answer] { answer(nullptr); }}});
}

void ProxyConData::OnVersions(const Value& reply) {
  const Value& versions = reply["returndata"]["cfgVerArr"];
  if (reply["msg"].text() != "ok" || !versions.isList()) {
    return FailRefresh(game.configuration.text("shell", "loadConDataVerErr"));
  }
  for (const Value& line : versions.items()) {
    const std::string_view text = line.text();
    const auto end = text.find('|');
    if (end == text.npos) continue;
    ConDataItem& item = cfgMap_[std::string(text.substr(0, end))];
    const int ver = Value(text.substr(end + 1)).toInt();
    if (item.ver != ver) item = {.ver = ver};
  }
  ReadLocal();
}

// All copies of this device, beside the frames.
void ProxyConData::ReadLocal() {
  struct Copy {
    std::string name, path;
    Value data;
  };
  const auto copies = std::make_shared<std::vector<Copy>>();
  for (const auto& [name, item] : cfgMap_) {
    if (item.data.isNone() && !item.refresh) copies->push_back({name, PathOf(name), {}});
  }
  const auto read = [copies, &files = game.ground.files] {
    for (Copy& copy : *copies) {
      const auto bytes = copy.path.empty() ? nullptr : files.Read(copy.path);
      if (bytes) copy.data = base::ReadObject(*bytes);
    }
  };
  const auto take = [this, copies, refresh = refreshes_] {
    if (refresh != refreshes_) return;
    for (const Copy& copy : *copies) {
      ConDataItem& item = cfgMap_[copy.name];
      item.refresh = !copy.data.isRecord();
      if (!item.refresh) item.data = copy.data;
    }
    LoadNext();
  };
  reading_.Own(game.ground.app.time.workers.Run(read, take));
}

void ProxyConData::LoadNext() {
  const auto missing = std::find_if(cfgMap_.begin(), cfgMap_.end(), [](const auto& entry) {
    return entry.second.data.isNone() && entry.second.ver > KeepCfgVer;
  });
  if (missing == cfgMap_.end()) return EndRefresh();
  Fetch(missing->first,
        [this, name = missing->first, refresh = refreshes_](const Value& table) {
          if (refresh != refreshes_) return;
          if (!table.isRecord()) return FailRefresh(MissingText(name));
          Keep(name, table);
          Store(name, table);
          if (name == "language") game.configuration.lanConData = table;
          LoadNext();
        });
}

void ProxyConData::EndRefresh() {
  isRefresh_ = false;
  ServeAsks();
  if (onGoods) onGoods(cfgMap_["propsCon"].data);
  DispatchEvent(core::ModuleConfige::shell, core::ConstShell::cmdAct,
                Value::Record({{"type", core::ConstShell::finishStep}, {"stepName", "loadConData"}}));
}

void ProxyConData::FailRefresh(const std::string& text) {
  isRefresh_ = false;
  AddMsg({.info = text,
          .callBackFun = {this, [this](const core::MsgAnswer&) { RestartGame(); }}});
}

void ProxyConData::Reset() {
  isRefresh_ = false;
  ++refreshes_;
  reading_.Clear();
}

// ---- Asks, the newest first.

void ProxyConData::GetConDataByName(const Value& names, const Value& callBack) {
  AskDataItem ask{.names = names, .wanted = {}, .callBack = callBack};
  for (const Value& name : names.items()) ask.wanted.push_back(ServerName(name.toText()));
  askList_.push_back(std::move(ask));
  ServeAsks();
}

void ProxyConData::ServeAsks() {
  while (!askList_.empty() && !answering_ && !isRefresh_ && !fetching_) {
    AskDataItem ask = std::move(askList_.back());
    askList_.pop_back();
    std::vector<std::string> missing;
    for (const std::string& name : ask.wanted) {
      if (!ask.isCheck && cfgMap_[name].data.isNone()) missing.push_back(name);
    }
    if (!missing.empty()) {
      ask.isCheck = true;
      askList_.push_back(std::move(ask));
      for (const std::string& name : missing) {
        if (std::find(loadList_.begin(), loadList_.end(), name) == loadList_.end()) {
          loadList_.push_back(name);
        }
      }
      FetchNext();
      continue;
    }
    Value tables = Value::List();
    for (const std::string& name : ask.wanted) tables.Push(cfgMap_[name].data);
    answering_ = true;
    base::Guarded("tables", [&] { ask.callBack({ask.names, tables}); });
    answering_ = false;
  }
}

void ProxyConData::FetchNext() {
  if (fetching_) return;
  if (loadList_.empty()) return ServeAsks();
  const std::string name = loadList_.back();
  loadList_.pop_back();
  fetching_ = true;
  Fetch(name, [this, name](const Value& table) {
    fetching_ = false;
    if (table.isRecord()) {
      Keep(name, table);
      if (table["ver"].toInt() > KeepCfgVer) Store(name, table);
    } else {
      AddMsg(MissingText(name));
    }
    FetchNext();
  });
}

// ---- Single tables

void ProxyConData::Fetch(const std::string& name, std::function<void(const Value&)> done) {
  const auto answer = [name, done](const Value& reply) {
    const Value& table = reply["returndata"][name];
    const bool good = reply["msg"].text() == "ok" && table["finished"].toInt() != 0;
    done(good ? table : Value(nullptr));
  };
  Call(core::Request::GETINFO_CFG, Value::Record({{"p", Value::List({name + "|"})}}),
       {this, answer}, {.failed = {this, [done] { done(nullptr); }}});
}

void ProxyConData::Keep(const std::string& name, const Value& table) {
  Value named = table;
  named.Set("fileName", name);
  cfgMap_[name].data = named;
}

// First the table and then its version: whoever is interrupted fetches it once more.
void ProxyConData::Store(const std::string& name, const Value& table) {
  const std::string path = PathOf(name);
  if (path.empty()) return;
  const auto stored = [this, name, ver = table["ver"].toInt()](bool written) {
    if (!written) return;
    localVerCfg_.Set(name, ver);
    game.ground.files.WriteAsync(std::string(LocalCfgPath) + LocalVerCfgName + ".cfg",
                                 base::WriteObject(localVerCfg_));
  };
  game.ground.files.WriteAsync(path, base::WriteObject(table), {this, stored});
}

}  // namespace shell
