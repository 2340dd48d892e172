#include "world/objects/scene_object.h"

#include <algorithm>

#include "base/numbers/expression.h"
#include "base/properties/properties_builder.h"
#include "common/record_tree.h"
#include "world/objects/marks/area_debug.h"
#include "world/world.h"

namespace world {

using base::Ref;
using base::Value;

SceneObject::SceneObject(World& world)
    : DisplayObject(world),
      flashes_(world.tier.CouldPlay("SceneObjectHITED")),
      rangeMarks_(world) {}

SceneObject::~SceneObject() = default;

// What level data, buffers, effects and formulas may name on a fighter.
const base::PropertyTable& SceneObject::Properties() {
  using S = SceneObject;
  static const base::PropertyTable table =
      base::PropertyTable::Of<S>("SceneObject", &DisplayObject::Properties())
          .Number<&S::attack>("attack")
          .Number<&S::attackOrg>("attackOrg")
          .Number<&S::defence>("defence")
          .Number<&S::defenceOrg>("defenceOrg")
          .Number<&S::crit>("crit")
          .Number<&S::critOrg>("critOrg")
          .Number<&S::critFactor>("critFactor")
          .Number<&S::critFactorOrg>("critFactorOrg")
          .Number<&S::life, &S::ChangeLife>("life")
          .Number<&S::maxLife, &S::SetMaxLife>("maxLife")
          .Number<&S::maxLifeOrg>("maxLifeOrg")
          .Number<&S::speed>("speed")
          .Number<&S::maxSpeed>("maxSpeed")
          .Number<&S::maxSpeedOrg>("maxSpeedOrg")
          .Number<&S::speedFactor, &S::SetSpeedFactor>("speedFactor")
          .Number<&S::speedY_>("speedY")
          .Whole<&S::isBeAttacked>("isBeAttacked")
          .Whole<&S::isBeAttackedOrg>("isBeAttackedOrg")
          .Bool<&S::breakOffEnemy>("breakOffEnemy")
          .Bool<&S::breakOffEnemyOrg>("breakOffEnemyOrg")
          .Number<&S::breakOffEnemyWeight>("breakOffEnemyWeight")
          .Whole<&S::isAttack>("isAttack")
          .Number<&S::attackAreaFactor>("attackAreaFactor")
          .Number<&S::defenceAreaFactor>("defenceAreaFactor")
          .Whole<&S::playAttacked>("playAttacked")
          .Whole<&S::attackOutSelf>("attackOutSelf")
          .Whole<&S::attackOutOther>("attackOutOther")
          .Whole<&S::attackedTimeReal>("attackedTimeReal")
          .Whole<&S::attackedTimeBase>("attackedTimeBase")
          .Whole<&S::attackedTimeSelf>("attackedTimeSelf")
          .Whole<&S::attackedTimeOther>("attackedTimeOther")
          .Whole<&S::hideTimeBase>("hideTimeBase")
          .Whole<&S::hideTimeSelf>("hideTimeSelf")
          .Whole<&S::hideTimeOther>("hideTimeOther")
          .Whole<&S::isBeCatch>("isBeCatch")
          .Bool<&S::beThrow>("beThrow")
          .Bool<&S::isBreakOff>("isBreakOff")
          .Bool<&S::playerControlMove>("playerControlMove")
          .Whole<&S::comboHit, &S::SetComboHit>("comboHit")
          .Number<&S::score, &S::SetScore>("score")
          .Whole<&S::propScore, &S::SetPropScore>("propScore")
          .Whole<&S::hitTimes, &S::SetHitTimes>("hitTimes")
          .Whole<&S::hitedTimes>("hitedTimes")
          .Whole<&S::wuShuangTimes>("wuShuangTimes")
          .Whole<&S::yuanZhuTimes>("yuanZhuTimes")
          .Whole<&S::skillTimes>("skillTimes")
          .Whole<&S::yuanZhuFree>("yuanZhuFree")
          .Number<&S::skillBufferNow>("skillBufferNow")
          .Number<&S::skillBufferMax>("skillBufferMax")
          .Number<&S::skillBufferTime>("skillBufferTime")
          .Number<&S::skillBufferSpeed>("skillBufferSpeed")
          .Whole<&S::wushuang, &S::SetWushuang>("wushuang")
          .Number<&S::wushuangValue_>("wushuangValue")
          .Number<&S::wushuangMax>("wushuangMax")
          .Whole<&S::wushuangTime>("wushuangTime")
          .Number<&S::wushuangFrameRateFactor>("wushuangFrameRateFactor")
          .Number<&S::wushuangGlobalFrameRateFactor>("wushuangGlobalFrameRateFactor")
          .Number<&S::wushuangValueAttackFactor>("wushuangValueAttackFactor")
          .Number<&S::wushuangValueDefenceFactor>("wushuangValueDefenceFactor")
          .Number<&S::wushuangSpeedFactor>("wushuangSpeedFactor")
          .Whole<&S::hongxue, &S::SetHongxue>("hongxue")
          .Bool<nullptr, &S::SetIsHited>("isHited")
          .Bool<&S::fly>("fly")
          .Bool<&S::ignoreMapHeight>("ignoreMapHeight")
          .Bool<&S::ignoreLine>("ignoreLine")
          .Whole<&S::level, &S::SetLevel>("level")
          .Whole<&S::vipLevel>("vipLevel")
          .Whole<&S::showLifeMode>("showLifeMode")
          .Whole<&S::showLifeTime>("showLifeTime")
          .Bool<&S::noHitedLife>("noHitedLife")
          .Text<&S::name>("name")
          .Text<&S::headPic>("headPic")
          .Text<&S::classID>("classID")
          .Text<&S::masterID>("masterID")
          .Text<&S::areaID>("areaID")
          .Text<&S::groupID, &S::SetGroupID>("groupID")
          .Text<&S::currentGroupID>("currentGroupID")
          .Text<&S::moveAction>("moveAction")
          .Value<&S::actionParam_>("actionParam")  // "actionParam.NAME": what an action has noted
          .Value<&S::character, &S::SetCharacter>("character")
          .Value<&S::input>("input", base::kScript);
  return table;
}

void SceneObject::SetGroupID(const std::string& id) {
  if (currentGroupID == groupID_) currentGroupID = id;
  groupID_ = id;
}

// ---- Who steers him

void SceneObject::SetInput(const Ref<InputDriver>& input) {
  if (input_ && input_ != input) input_->Release();
  input_ = input;
  if (!input_) return;
  input_->SetTarget(this);
  valid() && !isFalling_ ? input_->Start() : input_->Stop();
}

void SceneObject::SetInputEnabled(bool enabled) {
  if (!valid() || !input_ || (enabled && (restoresInput_ || isFalling_))) return;
  enabled ? input_->Start() : input_->Stop();
}

void SceneObject::SetCharacter(const Value& character) {
  character_ = character;
  if (!character.isRecord()) {
    charCfg = world.monsterCharCfg[character.toText()];
    return;
  }
  const int count = common::PartsOf(character, character["charNum"]);
  charCfg = Value::Record({{"charNum", character["charNum"]}, {"ver", character["ver"]}});
  for (int i = 0; i < count; ++i) {
    const std::string key = "char" + std::to_string(i);
    charCfg.Set(key, world.monsterCharCfg[character[key].toText()]);
  }
}

// ---- Life and counters

void SceneObject::SetLife(double life) {
  life_ = std::max(life, 0.0);
  if (life_ > maxLife_) life_ = maxLife_;
  if (life_ > 0) isFalling_ = false;
  headPlate_.ShowShare(life_, maxLife_);
}

void SceneObject::ChangeLife(double life) {
  if (isFalling_) return;  // else he would lie there with life
  const bool lived = life_ > 0;
  SetLife(life);
  if (lived && life_ <= 0) SetDie();
}

void SceneObject::SetMaxLife(double life) {
  maxLife_ = life;
  headPlate_.ShowShare(life_, maxLife_);
}

void SceneObject::SetSpeedFactor(double factor) {
  const double share = maxSpeed > 0 ? speed / maxSpeed : 1;  // who was held may go on
  speedFactor_ = factor;
  maxSpeed = maxSpeedOrg * factor;
  speed = share * maxSpeed;
}

void SceneObject::SetComboHit(int count) {
  comboHit_ = count;
  world.delay.DeleteDelayAction(comboHitDelayID_);
  const base::Weak<SceneObject> self(this);
  comboHitDelayID_ = world.delay.DelayCall(world.fight.clearComboHitTime(), [self] {
    const auto object = self.Lock();
    if (object && object->valid()) object->SetComboHit(0);
  });
  Dispatch(WorldEvent::COMBOHIT, count);
}

void SceneObject::SetScore(double score) {
  score_ = score;
  Dispatch(WorldEvent::SCORE, score);
}

void SceneObject::SetPropScore(int score) {
  const int gain = score - propScore();
  SetScore(score);
  Dispatch(WorldEvent::PROP_SCORE, gain);
}

void SceneObject::SetActionParam(const std::string& key, const Value& value, int delay) {
  if (delay <= 0) {
    actionParam_.Set(key, value);
    return;
  }
  Value params = actionParam_;
  world.delay.DelayCall(delay, [params, key, value]() mutable { params.Set(key, value); });
}

double SceneObject::GetExpressValue(const base::Expression& expression,
                                    std::span<const base::Name> names) const {
  std::vector<double> values;
  for (const base::Name& name : names) {
    const base::Property* property = Resolve(name.text());
    values.push_back(property && property->get ? property->get(*this).toNumber() : 0);
  }
  return expression.Evaluate(values).value_or(0);
}

// ---- Beginning and end

void SceneObject::ParseResourcePlayOK() {
  if (!valid()) return;
  if (attackedTimeBase == -1) attackedTimeBase = static_cast<int>(role()->attackedTime);
  if (hideTimeBase == -1) hideTimeBase = static_cast<int>(role()->hideTime);
  if (input_) input_->Start();
  DisplayObject::ParseResourcePlayOK();
  if (isFalling_ && !CanFall()) Die();  // he was beaten before his model came
}

void SceneObject::RemoveBody(double keepSeconds) {
  DisplayObject::RemoveBody(keepSeconds);
  if (input_) input_->Stop();
}

void SceneObject::Release(double keepSeconds) {
  if (!valid()) return;
  const Ref<SceneObject> keep(this);
  rangeMarks_.Release();
  if (world.master.get() == this) world.master = {};
  const auto& camera = world.scene.camera();
  if (camera && camera->target() == this) camera->SetTarget(nullptr);
  Drop();  // else whom he carries would hang in the air for ever
  if (catchMaster) catchMaster->CutCatch();
  SetWushuang(0);
  actionParam_ = Value::Record();
  while (!buffers_.empty()) DelBuffer(std::string(buffers_.front()->id));
  SetHongxue(0);
  areaDebug_.reset();
  SetInput({});
  StopAutoMove();
  if (std::exchange(roadEnds_, false)) Dispatch(WorldEvent::ROAD_MOVE_STOP, id);
  sceneLineSet.Release();
  headPlate_.Release();
  world.delay.DeleteDelayAction(hitCallNum_);
  DisplayObject::Release(keepSeconds);
}

}  // namespace world
