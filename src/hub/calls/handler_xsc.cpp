#include "hub/calls/handler_xsc.h"

#include "base/numbers/random.h"
#include "core/ground.h"
#include "core/tables.h"
#include "hub/calls/proxy_safe_house.h"

namespace hub {

// The table stays as it is: what one fight adds must not show in the next.
void HandlerXSC::initStart(const std::string& roleId, const std::string& fightClass,
                           base::Callback<> failed) {
  if (std::exchange(isRun_, true)) return;
  roleId_ = roleId;
  fightClass_ = fightClass;
  callBackFun_ = std::move(failed);
  busy_ = HoldLoadTip("加载中。。。");
  stage_ = game.tables["xinshoucun"]["xscinstance"].Clone();
  Value local = stage_["local"];
  const Value choice = local["gameIdArr"];
  if (choice.size() > 0) {
    local.Set("gameId", choice[game.ground.random.below(static_cast<int>(choice.size()))]);
  }
  const std::string gameId = local["gameId"].textOr("");
  if (gameId.empty()) return Fail("新手村初始失败");
  game.tables.Fetch({gameId + "_res"}, preparing_.Guard([this](const std::vector<Value>& lists) {
    OnFiles(lists.empty() ? Value() : lists[0]);
  }));
}

void HandlerXSC::OnFiles(const Value& list) {
  if (!list.isRecord()) return Fail("新手村初始失败");
  files_ = list.Clone();
  GetProxy<ProxySafeHouse>()->fightData(
      roleId_, preparing_.Guard([this](const Value& result) { OnFightData(result); }));
}

void HandlerXSC::OnFightData(const Value& result) {
  if (!result.toBool()) return Fail("获取战斗数据失败");
  Value local = stage_["local"];
  local.Set("combineObject", result);
  local.Set("fightClass", fightClass_);
  GetProxy<ProxySafeHouse>()->danmuData(
      local["gameId"].textOr(""),
      preparing_.Guard([this](const Value& comments) { OnDanmu(comments); }));
}

// A fight is one without comments too.
void HandlerXSC::OnDanmu(const Value& comments) {
  Value local = stage_["local"];
  if (comments.toBool()) local.Set("danmu", comments);
  isRun_ = false;
  doors_.GoFight(std::exchange(stage_, {}), std::exchange(files_, {}));
  busy_.Cancel();  // the map has its own by now
}

void HandlerXSC::Fail(const char* text) {
  isRun_ = false;
  stage_ = files_ = {};
  busy_.Cancel();
  AddMsg(text);
  callBackFun_();
}

void HandlerXSC::Release() {
  preparing_.Clear();
  busy_.Cancel();
  isRun_ = false;
  callBackFun_ = {};
  stage_ = files_ = {};
}

}  // namespace hub
