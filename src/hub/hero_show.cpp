#include "hub/hero_show.h"

#include <cmath>

#include "core/ground.h"
#include "core/names.h"
#include "platform/app/application.h"

namespace hub {
namespace {

constexpr double kBarAfterMs = 1000;

bool Differ(double a, double b) { return a != b && !(std::isnan(a) && std::isnan(b)); }

}  // namespace

HeroShow::HeroShow(core::GameManager& game, const HouseData& data, base::Ref<Overlay> overlay,
                   base::Ref<Scene> scene)
    : GameCalls(game),
      data_(data),
      overlay_(std::move(overlay)),
      scene_(std::move(scene)),
      list_(data) {
  list_.resetRolesHashMap();
}

void HeroShow::showRole(const std::string& key) {
  if (!curRole_.empty() && key == curRole_) return;
  isMissing_ = false;
  curRole_ = key.empty() ? "role0" : key;
  historyChangeRole_.clear();
  roleChange_ = true;
  if (!list_.getCurRoleData(curRole_) && list_.totalModel()) curRole_ = list_.roleNameArr()[0];
  const auto role = list_.getCurRoleData(curRole_);
  if (!role) return EndChange();
  if (role->state == RoleVo::kAsleep) {
    return scene_->showPMKById(false, role->babyPic, runOut_, runIn_);
  }
  modelId_.clear();
  changePropid_.clear();
  changeDress(role->dress, runOut_, runIn_);
  // Without a model the place stays empty.
  if (modelId_.empty()) scene_->showPMKById(true, "", runOut_, runIn_);
}

void HeroShow::changeDress(const std::string& clothing, Side runOut, Side runIn) {
  const Value& entry = data_.table("propsConFas")[clothing];
  if (!entry.isRecord()) return;
  changePropid_ = clothing;
  modelId_ = entry["id"].textOr("");
  runOut_ = runOut;
  runIn_ = runIn;
  CheckRes();
}

void HeroShow::CheckRes() {
  game.ground.resources.LoadByResCfgName(
      {"house_m" + modelId_ + "_res"},
      {this, [this, check = ++checks_](const net::ResResult& result) {
         if (check == checks_) OnFiles(result);
       }});
}

// Without him the hub goes on: he is asked for again when the player comes back to him.
void HeroShow::OnFiles(const net::ResResult& result) {
  if (result.code == net::CODE_SUCCESS) {
    return scene_->showPMKById(true, modelId_, runOut_, runIn_);
  }
  isMissing_ = true;
  if (result.code != net::CODE_CLOSE) AddMsg("加载文件出错啦！");
  roleChange_ ? scene_->showPMKById(true, "", runOut_, runIn_) : EndChange();
}

void HeroShow::OnComeHome() {
  if (isMissing_) ShowAgain();
}

// He cannot be shown, and nobody waits for him.
void HeroShow::EndChange() {
  scene_->onHideLoadTip();
  scene_->onMoveOver();
}

// ---- The player's hand

void HeroShow::Turn(int step) {
  if (list_.totalModel() <= 1 || scene_->isRunning()) return;
  historyChangeRole_ = list_.Beside(curRole_, step);
  runOut_ = step > 0 ? Side::Left : Side::Right;
  runIn_ = step > 0 ? Side::Right : Side::Left;
  if (!scene_->isPlayAct()) showRole(std::string(historyChangeRole_));
}

void HeroShow::OnModelClick() {
  if (scene_->isStop || scene_->isPlayAct()) return;
  if (scene_->isAwake()) return scene_->ChangeAction();
  DispatchEvent(core::ModuleConfige::safehouse, core::ConstSafeHouse::cmdSafeHouse,
                Value::Record({{"type", core::ConstSafeHouse::cmdTypeGrow}, {"roleId", curRole_}}));
}

// ---- What the scene tells

void HeroShow::OnHideLoadTip() {
  overlay_->LoadingVis(false);
  if (std::exchange(isFirst_, false)) overlay_->guideSprVis(true);
  const auto role = list_.getCurRoleData(curRole_);
  if (!std::exchange(roleChange_, false) || !role) return;
  overlay_->refreshHead("res/nomalRes/atlas/" + std::to_string(role->id) + ".png", role->level,
                        role->state);
}

void HeroShow::OnMoveOver() {
  if (!historyChangeRole_.empty()) showRole(std::string(historyChangeRole_));
}

void HeroShow::AwakeSprVisbie(bool on) {
  const auto role = list_.getCurRoleData(curRole_);
  if (!on) return overlay_->releaseAwakeSpr();
  if (role && role->state == RoleVo::kAsleep) overlay_->refreshAwakeSpr(role->GrowPer());
}

// ---- The player's record

std::string HeroShow::KeyInRecord(std::string_view key) const {
  const auto role = list_.getCurRoleData(key);
  return role ? list_.getKeyFrom1Data(role->id) : "";
}

Value HeroShow::RoleStateObject(std::string_view key) const {
  const auto role = list_.getCurRoleData(key.empty() ? std::string_view(this->role()) : key);
  if (!role) return nullptr;
  return Value::Record({{"state", role->state},
                        {"roleId", list_.getKeyFrom1Data(role->id)},
                        {"name", role->name}});
}

void HeroShow::Refresh() {
  const auto before = list_.getCurRoleData(curRole_);
  const Value hero = data_.roles()[KeyInRecord(curRole_)];
  if (!before || !hero.isRecord()) return;
  if (before->state == RoleVo::kAsleep && hero["state"].toInt() == RoleVo::kAwake) {
    scene_->babyGrowUp();
    game.PlaySound("res/sound/unlockok.mp3");
    ShowAgain();
  }
  if (list_.getCurRoleData(curRole_)->level != hero["level"].toInt() + 1) {
    list_.resetRolesHashMap();
    overlay_->refreshLevel(list_.getCurRoleData(curRole_)->level);
  }
  RefreshGrowth(hero);
  if (curState() != core::STATE_HOUSE) return;
  const std::string dress = hero["dress"]["dress0"]["id"].textOr("");
  if (list_.getCurRoleData(curRole_)->dress != dress) ShowAgain();
  // He has tried something on, and the hub is back.
  const auto role = list_.getCurRoleData(curRole_);
  if (changePropid_.empty() || changePropid_ == role->dress || role->state != RoleVo::kAwake) return;
  ShowAgain();
  changePropid_.clear();
}

void HeroShow::RefreshGrowth(const Value& hero) {
  if (!Differ(list_.getCurRoleData(curRole_)->grow, hero["grow"].toNumber())) return;
  list_.resetRolesHashMap();
  if (list_.getCurRoleData(curRole_)->state != RoleVo::kAsleep) return;
  scope_.Own(game.ground.app.time.timers.After(kBarAfterMs,
                                               {this, [this] { AwakeSprVisbie(true); }}));
}

// Where he stands, without a run.
void HeroShow::ShowAgain() {
  const std::string key = std::exchange(curRole_, "");
  runOut_ = runIn_ = Side::None;
  list_.resetRolesHashMap();
  showRole(key);
}

}  // namespace hub
