#include "hub/calls/handler_xsc.h"

#include "core/ground.h"

namespace hub {

using namespace core::ConstSafeHouse;
using core::ModuleConfige::safehouse;

void HandlerXSC::initStart(const std::string& roleId, const std::string& fightClass,
                           base::Callback<> failed) {
  if (std::exchange(isRun_, true)) return;
  roleId_ = roleId;
  fightClass_ = fightClass;
  callBackFun_ = std::move(failed);
  ShowLoadTip("加载中。。。");
  if (xscData_.isRecord()) return OnTable(xscData_);
  GetConData({"xinshoucun"}, {this, [this](const Value&, const Value& tables) {
                                if (isRun_) OnTable(tables[0]);
                              }});
}

// The table stays as it is: what one fight adds must not show in the next.
void HandlerXSC::OnTable(const Value& table) {
  xscData_ = table;
  const Value instance = table["xscinstance"].Clone();
  Value local = instance["local"];
  const Value choice = local["gameIdArr"];
  if (choice.size() > 0) {
    local.Set("gameId", choice[game.ground.random.below(static_cast<int>(choice.size()))]);
  }
  const std::string gameId = local["gameId"].textOr("");
  if (gameId.empty()) return Fail("新手村初始失败");
  gameObj_ = Value::Record({{"type", core::ConstMap::showGameCfg}, {"instanceCfg", instance}});
  GetConData({gameId + "_res"}, {this, [this](const Value&, const Value& tables) {
                                   if (isRun_) OnFiles(tables[0]);
                                 }});
}

void HandlerXSC::OnFiles(const Value& list) {
  if (!list.isRecord()) return Fail("新手村初始失败");
  gameObj_.Set("resListCfg", list.Clone());
  AddEventListener(safehouse, proxyFightData, {this, &HandlerXSC::OnFightData});
  Send(cmdTypeFightData, "roleId", roleId_);
}

void HandlerXSC::OnFightData(core::NoticeEvent& event) {
  const Value result = event.body["result"];
  RemoveEventListener(safehouse, proxyFightData, {this, &HandlerXSC::OnFightData});
  if (!result.toBool()) return Fail("获取战斗数据失败");
  Value local = gameObj_["instanceCfg"]["local"];
  local.Set("combineObject", result);
  local.Set("fightClass", fightClass_);
  AddEventListener(safehouse, proxyDanmuData, {this, &HandlerXSC::OnDanmu});
  Send(cmdTypeDanmuData, "gameId", local["gameId"]);
}

// A fight is one without comments too.
void HandlerXSC::OnDanmu(core::NoticeEvent& event) {
  const Value comments = event.body["danmu"];
  RemoveEventListener(safehouse, proxyDanmuData, {this, &HandlerXSC::OnDanmu});
  if (comments.toBool()) Value(gameObj_["instanceCfg"]["local"]).Set("danmu", comments);
  const Value fight = std::exchange(gameObj_, {});
  isRun_ = false;
  Send(cmdTypeGoFight, "gameObj", fight);
}

void HandlerXSC::Send(core::Text type, std::string_view key, const Value& value) {
  DispatchEvent(safehouse, cmdSafeHouse, Value::Record({{"type", type}, {key, value}}));
}

void HandlerXSC::Fail(const char* text) {
  isRun_ = false;
  gameObj_ = {};
  HideLoadTip();
  AddMsg(text);
  callBackFun_();
}

void HandlerXSC::Release() {
  if (std::exchange(isRun_, false)) HideLoadTip();
  callBackFun_ = {};
  roleId_.clear();
  fightClass_.clear();
  xscData_ = gameObj_ = {};
  RemoveEventListener(safehouse, proxyFightData, {this, &HandlerXSC::OnFightData});
  RemoveEventListener(safehouse, proxyDanmuData, {this, &HandlerXSC::OnDanmu});
}

}  // namespace hub
