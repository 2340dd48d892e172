// What a placement becomes: an object of its class, with its looks and, if it fights, its strength.
#include "control/arcade_input.h"
#include "platform/draw3d/material/method.h"
#include "stage/game_copy_base.h"
#include "stage/level/placements.h"
#include "world/objects/monster.h"
#include "world/objects/things/gold.h"

namespace stage {

using base::MakeRef;
using base::Ref;
using base::Value;
using world::DisplayObject;
using world::SceneObject;

bool Placements::IsThing(const Value& attri) {
  const std::string_view type = attri["type"].text();
  return type == "DisplayObject" || type == "Gold" || type == "PropObject";
}

Ref<DisplayObject> Placements::MakeObject(const writing::Fighter& attri,
                                          const writing::Placement& placed) const {
  world::World& world = stage_.world;
  if (attri.type == "DisplayObject") return MakeRef<DisplayObject>(world);
  if (attri.type == "Gold" || attri.type == "PropObject") {
    const Ref<world::PropObject> prop =
        attri.type == "Gold" ? Ref<world::PropObject>(MakeRef<world::Gold>(world))
                             : MakeRef<world::PropObject>(world);
    prop->SetScore(attri.score);
    return prop;
  }
  const auto monster = MakeRef<world::Monster>(world);
  monster->headPic = attri.headPic;
  monster->attack = monster->attackOrg = attri.attack;
  monster->defence = monster->defenceOrg = attri.defence;
  monster->crit = monster->critOrg = attri.crit;
  monster->critFactor = monster->critFactorOrg = attri.critFactor;
  monster->maxLifeOrg = attri.maxLife.value_or(attri.life);
  monster->SetMaxLife(monster->maxLifeOrg);
  monster->SetLife(attri.life);
  monster->attackedTimeBase = attri.attackedTimeBase;
  monster->hideTimeBase = attri.hideTimeBase;
  monster->isBoss = placed.isBoss;
  monster->fly = placed.fly;
  return monster;
}

// How it looks, as its class says.
void Placements::DressObject(DisplayObject& object, const writing::Fighter& attri) const {
  if (attri.scale != 0) object.SetScale(attri.scale, attri.scale, attri.scale);
  object.angleMode = attri.angleMode.value_or(object.angleMode);
  object.aiValid = attri.aiValid;
  object.SetUseShadow(attri.useShadow);
  if (attri.lightShadows) object.SetLightShadows(*attri.lightShadows);
  if (attri.lightPicker) object.SetLightPicker(*attri.lightPicker);
  object.censusId = attri.censusId;
  object.isShowAll = attri.isShowAll;
  if (attri.colorMatrix.size() == 20) {
    const auto matrix = MakeRef<platform::draw3d::ColorMatrix>();
    std::ranges::copy(attri.colorMatrix, matrix->numbers.begin());
    object.selfColorMatrixMethod = matrix;
  }
  if (const auto& area = attri.heightArea) {
    object.SetHeightArea(world::GroundArea{area->x, area->z, area->width, area->depth});
  }
  object.selfMethodDataArr = stage_.config()["methodArr"];
  if (attri.cartoon && stage_.world.tier.CouldPlay("MasterAttriCartoon")) object.SetCartoon(true);
}

namespace {

world::ActiveArea AreaOf(const writing::ActiveArea& written) {
  world::ActiveArea area;
  area.x = written.x;
  area.y = written.y.value_or(0);
  area.z = written.z;
  area.width = written.width;
  area.height = written.height.value_or(0);
  area.depth = written.depth;
  return area;
}

// Somewhere in one of his areas, which stays his. One without a height leaves him his own.
Vector AnywhereIn(writing::Placement& placed, Vector at, base::Random& random) {
  const int count = static_cast<int>(placed.activeAreas.size());
  if (!placed.activeAreasIndex) placed.activeAreasIndex = random.below(count);
  const auto& area = placed.activeAreas[std::clamp(*placed.activeAreasIndex, 0, count - 1)];
  at.x = area.x + area.width * random.next();
  if (area.y) at.y = *area.y + area.height.value_or(0) * random.next();
  at.z = area.z + area.depth * random.next();
  return at;
}

template <class T>
void Take(T& member, const std::optional<double>& written) {
  if (written) member = static_cast<T>(*written);
}

// What he is worth, and how others may touch him.
void TakeStrength(SceneObject& fighter, const writing::Fighter& attri) {
  if (attri.speed) fighter.speed = fighter.maxSpeed = fighter.maxSpeedOrg = *attri.speed;
  fighter.noHitedLife = attri.noHitedLife;
  fighter.isAttack = attri.isAttack;
  fighter.isBeAttacked = fighter.isBeAttackedOrg = attri.isBeAttacked;
  Take(fighter.breakOffEnemyWeight, attri.breakOffEnemyWeight);
  Take(fighter.attackOutOther, attri.attackOutOther);
  Take(fighter.attackOutSelf, attri.attackOutSelf);
  Take(fighter.wushuangFrameRateFactor, attri.wushuangFrameRateFactor);
  Take(fighter.wushuangGlobalFrameRateFactor, attri.wushuangGlobalFrameRateFactor);
  Take(fighter.wushuangValueAttackFactor, attri.wushuangValueAttackFactor);
  Take(fighter.wushuangValueDefenceFactor, attri.wushuangValueDefenceFactor);
  Take(fighter.wushuangTime, attri.wushuangTime);
  Take(fighter.wushuangMax, attri.wushuangMax);
  Take(fighter.yuanZhuFree, attri.yuanZhuFree);
}

Ref<control::InputBase> DriverFor(const std::string& name) {
  if (name == "ArcadeInput") return MakeRef<control::ArcadeInput>();
  if (name == "GameUserAiInput") return MakeRef<control::GameUserAiInput>();
  return MakeRef<control::InputBase>();
}

void GiveDriver(SceneObject& fighter, const writing::Fighter& attri, const Ref<SceneObject>& hero) {
  const Ref<control::InputBase> driver = DriverFor(attri.input);
  fighter.SetInput(driver);
  driver->Stop();
  const auto handle = driver.as<control::HandleInputBase>();
  if (!handle || !hero) return;
  if (attri.faceToMaster) handle->targetEnemy = hero;
  if (attri.readyToMaster) handle->targetReadyEnemy = hero;
}

}  // namespace

void Placements::SetUpFighter(SceneObject& fighter, const writing::Fighter& attri,
                              writing::Placement& placed) {
  fighter.classID = attri.id;
  fighter.name = attri.name;
  for (const auto& area : placed.activeAreas) fighter.activeAreas.push_back(AreaOf(area));
  if (!placed.character.isNothing()) fighter.SetCharacter(placed.character);
  const bool isAnywhere = placed.isRandom && !placed.activeAreas.empty();
  const Vector own = PlaceOf(placed);
  fighter.SetPosition(isAnywhere ? AnywhereIn(placed, own, stage_.world.random) : own, true);
  fighter.areaID = placed.areaID;
  fighter.SetGroupID(attri.groupID);
  fighter.noAttackGroupID = attri.noAttackGroupID;
  fighter.showLifeMode = attri.showLifeMode;
  fighter.showLifeTime = stage_.world.fight.fightConfig()["showLifeTime"].toInt();
  TakeStrength(fighter, attri);

  const auto hero = stage_.world.master.Lock();
  GiveDriver(fighter, attri, hero);
  if (hero && fighter.groupID() == hero->groupID()) {
    fighter.SetHighLightShadow(hero->highLightShadow());
  }
  if (attri.attackRangeMode != 0) {
    fighter.ShowAttackRange(attri.attackRangeMode, attri.attackRangeAction);
  }
}

}  // namespace stage
