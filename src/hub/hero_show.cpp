/*
 * Keeps the hero in the scene in step with the player's choice and record. showRole picks him: a
 * sleeper goes straight to the scene, while one who is awake goes through changeDress and
 * CheckRes, and reaches the scene when his files have been loaded. The scene then reports back,
 * which updates the head picture and starts a turn that had to wait. Refresh compares the new
 * record with the last one shown and changes only what differs.
 */
#include "hub/hero_show.h"

#include <algorithm>
#include <cmath>

#include "core/ground.h"
#include "core/player/player.h"
#include "platform/app/application.h"

namespace hub {
namespace {

constexpr double kBarAfterMs = 1000;

// NaN is unequal even to itself; without the second test two unknown values would count as a
// change at each refresh.
bool Differ(double a, double b) { return a != b && !(std::isnan(a) && std::isnan(b)); }

}  // namespace

HeroShow::HeroShow(core::GameManager& game, base::Ref<Overlay> overlay, base::Ref<Scene> scene)
    : GameCalls(game),
      doors_(game),
      overlay_(std::move(overlay)),
      scene_(std::move(scene)),
      list_(game) {}

void HeroShow::showRole(const std::string& key) {
  // An empty curRole_ gets past this test, which is how ShowAgain has the same hero shown once
  // more.
  if (!curRole_.empty() && key == curRole_) return;
  isMissing_ = false;
  curRole_ = key.empty() ? "role0" : key;
  historyChangeRole_.clear();
  roleChange_ = true;
  if (!list_.getCurRoleData(curRole_) && list_.totalModel()) curRole_ = list_.roleNameArr()[0];
  const auto role = shown_ = list_.getCurRoleData(curRole_);
  if (!role) return EndChange();
  if (role->state == RoleVo::kAsleep) {
    return scene_->showPMKById(false, role->babyPic, runOut_, runIn_);
  }
  // Emptied first, because changeDress returns early for an unknown clothing; an empty modelId_
  // afterwards tells that no model was found.
  modelId_.clear();
  changePropid_.clear();
  changeDress(role->dress, runOut_, runIn_);
  // Without a model the place stays empty.
  if (modelId_.empty()) scene_->showPMKById(true, "", runOut_, runIn_);
}

void HeroShow::changeDress(const std::string& clothing, Side runOut, Side runIn) {
  changePropid_ = clothing;
  const Value& entry = game.tables.dress(clothing);
  if (!entry.isRecord()) return;
  modelId_ = entry["id"].textOr("");
  runOut_ = runOut;
  runIn_ = runIn;
  CheckRes();
}

void HeroShow::CheckRes() {
  // Each request keeps its own number. If a second one starts before the first is answered,
  // checks_ is 2 and the answer to number 1 is dropped, so a late answer cannot bring back an
  // earlier clothing.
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
  // For a new hero the place is emptied; if only the clothing was to change, the model on show
  // stays and the change is just ended.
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
  if (scene_->isRunning()) return;
  if (list_.totalModel() <= 1) return;
  // Remembered first, so that it can wait: if the scene is busy, OnMoveOver shows him later. A
  // second turn in the meantime counts on from the one remembered only if Beside is given his key,
  // and here it is given curRole_, so the steps do not add up.
  historyChangeRole_ = list_.Beside(curRole_, step);
  runOut_ = step > 0 ? Side::Left : Side::Right;
  runIn_ = step > 0 ? Side::Right : Side::Left;
  if (!scene_->isPlayAct()) showRole(std::string(historyChangeRole_));
}

void HeroShow::ShowAwake() {
  const auto isAwake = [this](const std::string& key) {
    const auto role = list_.getCurRoleData(key);
    return role && role->state == RoleVo::kAwake;
  };
  // Asks for role(), so a hero who is still to come counts as the one on show.
  if (isAwake(role())) return;
  const auto keys = list_.roleNameArr();
  const auto awake = std::ranges::find_if(keys, isAwake);
  if (awake != keys.end()) PutThere(*awake);
}

void HeroShow::PutThere(const std::string& key) {
  DropTurn();
  runOut_ = runIn_ = Side::None;
  showRole(key);
}

void HeroShow::OnModelClick() {
  if (scene_->isStop || scene_->isPlayAct()) return;
  // A touch moves a hero who is awake; for a sleeper it opens the way to his growing.
  if (scene_->isAwake()) return scene_->ChangeAction();
  doors_.Grow(curRole_);
}

// ---- What the scene tells

void HeroShow::OnHideLoadTip() {
  overlay_->LoadingVis(false);
  if (std::exchange(isFirst_, false)) overlay_->guideSprVis(true);
  const auto role = list_.getCurRoleData(curRole_);
  // The flag is cleared even when the hero is unknown, as the exchange is evaluated first. A mere
  // change of clothing leaves it false and the head picture alone.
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
  return game.player.heroes.OfType(key).key;
}

Value HeroShow::RoleStateObject(std::string_view key) const {
  const std::string_view who = key.empty() ? std::string_view(this->role()) : key;
  const auto role = list_.getCurRoleData(who);
  if (!role) return nullptr;
  return Value::Record(
      {{"state", role->state}, {"roleId", KeyInRecord(who)}, {"name", role->name}});
}

void HeroShow::Refresh() {
  const auto now = list_.getCurRoleData(curRole_);
  if (!shown_ || !now || !now->isExist) return;
  // From here shown_ is the new record, so the same change is not reported twice.
  const auto before = std::exchange(shown_, now);
  if (before->state == RoleVo::kAsleep && now->state == RoleVo::kAwake) {
    scene_->babyGrowUp();
    game.PlaySound("res/sound/unlockok.mp3");
    ShowAgain();
  }
  if (before->level != now->level) overlay_->refreshLevel(now->level);
  if (Differ(before->grow, now->grow) && now->state == RoleVo::kAsleep) {
    // The bar follows a second later, and AwakeSprVisbie asks again who is on show, so a player
    // who has turned to a hero who is awake gets no bar.
    scope_.Own(
        game.ground.app.time.timers.After(kBarAfterMs, {this, [this] { AwakeSprVisbie(true); }}));
  }
  // What he has tried on elsewhere, he takes off at home.
  const bool isDressed = now->state != RoleVo::kAwake || changePropid_ == now->dress;
  if (curState() == core::STATE_HOUSE && !isDressed) ShowAgain();
}

// Where he stands, without a run.
void HeroShow::ShowAgain() {
  // Taken out before the call, since showRole ignores the key that is already in curRole_.
  const std::string key = std::exchange(curRole_, "");
  runOut_ = runIn_ = Side::None;
  showRole(key);
}

}  // namespace hub
