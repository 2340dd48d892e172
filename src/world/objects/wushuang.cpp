// The special mode: for a while he strikes harder, runs faster and cannot be thrown, and all others
// move at another pace. And the red picture that warns of low life.
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace world {

using base::Ref;
using base::Value;

void SceneObject::AddWuShuangValue(double amount, bool force) {
  if (wushuang_ != 0 && !force) return;
  wushuangValue_ = std::min(wushuangValue_ + amount, wushuangMax);
  Dispatch(WorldEvent::WUSHUANG_POWER, amount);
}

void SceneObject::SetWushuang(int on) {
  if (on == wushuang_) return;
  const bool begins = wushuang_ == 0, ends = on == 0;
  wushuang_ = on;
  if (!begins && !ends) return;
  world.effects().IgnoreSlowMotion(begins);
  playAttacked = attackOutSelf = begins ? 0 : 1;
  begins ? BeginWushuang() : EndWushuang();
}

void SceneObject::BeginWushuang() {
  const Value& config = world.fight.fightConfig();
  AddWuShuangValue(-wushuangMax, true);
  enemyFocusAction = {{"pickUp", "hit"}, {"pickUp1", "hit"}};
  ScaleForWushuang(true);
  const auto rateOf = [&](const std::string& ofRole, const char* key) {
    return world.fight.RateOf(*this, ofRole.empty() ? config[key].textOr("1") : ofRole);
  };
  const std::string none;
  const double global =
      rateOf(role() ? role()->wushuangGlobalFrameRate : none, "wushuangGlobalFrameRate");
  const double own = rateOf(role() ? role()->wushuangFrameRate : none, "wushuangFrameRate");
  if (global > 0) {
    world.globalFrameRate = global;
    frameRate = own / global;
  }
  SetSpeedFactor(speedFactor_ * wushuangSpeedFactor);
  const Value picture = Value::Record({{"id", "stelviIMG"},
                                       {"oneTime", 30},
                                       {"type", "wushuang"},
                                       {"time", wushuangTime},
                                       {"power", 50},
                                       {"soundName", "wushuang"}});
  world.effects().Play(Value::List({picture}), {}, nullptr);
  const base::Weak<SceneObject> self(this);
  wushuangEndID_ = world.delay.DelayCall(wushuangTime, [self] {
    if (const auto object = self.Lock()) object->SetWushuang(0);
  });
  Dispatch(WorldEvent::WUSHUANGMINUS);
}

void SceneObject::EndWushuang() {
  world.delay.DeleteDelayAction(std::exchange(wushuangEndID_, 0));
  enemyFocusAction.clear();
  ScaleForWushuang(false);
  world.globalFrameRate = world.constants.realFrameRate;
  frameRate = 1;
  SetSpeedFactor(speedFactor_ / wushuangSpeedFactor);
  Dispatch(WorldEvent::WUSHUANGMINUSOK);
}

// What the fight's table doesn't name stays as it is.
void SceneObject::ScaleForWushuang(bool up) {
  const auto scale = [&](double& strength, const char* key) {
    const double factor = 1 + world.fight.fightConfig()[key].numberOr(0);
    strength = up ? strength * factor : strength / factor;
  };
  scale(attack, "wushuangAddAtk");
  scale(defence, "wushuangAddDef");
}

void SceneObject::SetHongxue(int level) {
  if (level == hongxue_) return;
  hongxue_ = level;
  if (level == 0) {
    if (warning_) warning_->Release();
    warning_ = {};
    return;
  }
  if (!warning_) warning_ = world.effects().ShowOverlay("hongxue");
  if (warning_) warning_->ChangeEffect(0.1, level == 1 ? 0.6 : 1);
}

}  // namespace world
