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

Ref<DisplayObject> Placements::MakeObject(const MonsterData& data) const {
  world::World& world = stage_.world;
  const std::string type = data.attri["type"].textOr("");
  if (type == "DisplayObject") return MakeRef<DisplayObject>(world);
  if (type == "Gold" || type == "PropObject") {
    const Ref<world::PropObject> prop =
        type == "Gold" ? Ref<world::PropObject>(MakeRef<world::Gold>(world))
                       : MakeRef<world::PropObject>(world);
    prop->SetScore(data.attri["score"].numberOr(0));
    return prop;
  }
  const auto monster = MakeRef<world::Monster>(world);
  const Value& attri = data.attri;
  monster->headPic = attri["headPic"].textOr("");
  monster->attack = monster->attackOrg = attri["attack"].toNumber();
  monster->defence = monster->defenceOrg = attri["defence"].toNumber();
  monster->crit = monster->critOrg = attri["crit"].numberOr(5);
  monster->critFactor = monster->critFactorOrg = attri["critFactor"].numberOr(1.2);
  const double life = attri["life"].toNumber();
  monster->maxLifeOrg = attri["maxLife"].numberOr(life);
  monster->SetMaxLife(monster->maxLifeOrg);
  monster->SetLife(life);
  monster->attackedTimeBase = attri["attackedTimeBase"].toInt();
  monster->hideTimeBase = attri["hideTimeBase"].toInt();
  monster->isBoss = data.gameData["isBoss"].toBool();
  monster->fly = data.gameData["fly"].toBool();
  return monster;
}

// How it looks, as its class says.
void Placements::DressObject(DisplayObject& object, const Value& attri) const {
  if (const double scale = attri["scale"].numberOr(0); scale != 0) {
    object.SetScale(scale, scale, scale);
  }
  object.angleMode = attri["angleMode"].textOr(object.angleMode);
  object.aiValid = attri["aiValid"].boolOr(true);
  object.SetUseShadow(attri["useShadow"].intOr(1));
  if (!attri["lightShadows"].isNothing()) object.SetLightShadows(attri["lightShadows"].toBool());
  if (!attri["lightPicker"].isNothing()) object.SetLightPicker(attri["lightPicker"].toBool());
  object.censusId = attri["censusId"].textOr("");
  object.isShowAll = attri["isShowAll"].toBool();
  if (const auto numbers = attri["colorMatrix"].items(); numbers.size() == 20) {
    const auto matrix = MakeRef<platform::draw3d::ColorMatrix>();
    for (std::size_t i = 0; i < numbers.size(); ++i) {
      matrix->numbers[i] = float(numbers[i].toNumber());
    }
    object.selfColorMatrixMethod = matrix;
  }
  object.TakeHeightArea(attri);
  object.selfMethodDataArr = stage_.config()["methodArr"];
  const bool wantsToon = attri["cartoon"].boolOr(true);
  if (wantsToon && stage_.world.tier.CouldPlay("MasterAttriCartoon")) object.SetCartoon(true);
}

namespace {

world::ActiveArea AreaOf(const Value& record) {
  world::ActiveArea area;
  area.x = record["x"].toNumber();
  area.y = record["y"].numberOr(0);
  area.z = record["z"].toNumber();
  area.width = record["width"].toNumber();
  area.height = record["height"].numberOr(0);
  area.depth = record["depth"].toNumber();
  return area;
}

// Somewhere in one of his areas, which stays his. One without a height leaves him his own.
Vector AnywhereIn(const std::vector<world::ActiveArea>& areas, Value& placed, Vector at,
                  base::Random& random) {
  const int count = static_cast<int>(areas.size());
  if (placed["activeAreasIndex"].isNothing()) placed.Set("activeAreasIndex", random.below(count));
  const int index = std::clamp(placed["activeAreasIndex"].toInt(), 0, count - 1);
  const world::ActiveArea& area = areas[index];
  at.x = area.x + area.width * random.next();
  if (!placed["activeAreas"][index]["y"].isNothing()) at.y = area.y + area.height * random.next();
  at.z = area.z + area.depth * random.next();
  return at;
}

template <class T>
void Take(T& member, const Value& value) {
  if (!value.isNothing()) member = static_cast<T>(value.toNumber());
}

// What he is worth, and how others may touch him.
void TakeStrength(SceneObject& fighter, const Value& attri) {
  if (!attri["speed"].isNothing()) {
    fighter.speed = fighter.maxSpeed = fighter.maxSpeedOrg = attri["speed"].toNumber();
  }
  fighter.noHitedLife = attri["noHitedLife"].toBool();
  fighter.isAttack = attri["isAttack"].toInt();
  fighter.isBeAttacked = fighter.isBeAttackedOrg = attri["isBeAttacked"].toInt();
  Take(fighter.breakOffEnemyWeight, attri["breakOffEnemyWeight"]);
  Take(fighter.attackOutOther, attri["attackOutOther"]);
  Take(fighter.attackOutSelf, attri["attackOutSelf"]);
  Take(fighter.wushuangFrameRateFactor, attri["wushuangFrameRateFactor"]);
  Take(fighter.wushuangGlobalFrameRateFactor, attri["wushuangGlobalFrameRateFactor"]);
  Take(fighter.wushuangValueAttackFactor, attri["wushuangValueAttackFactor"]);
  Take(fighter.wushuangValueDefenceFactor, attri["wushuangValueDefenceFactor"]);
  Take(fighter.wushuangTime, attri["wushuangTime"]);
  Take(fighter.wushuangMax, attri["wushuangMax"]);
  Take(fighter.yuanZhuFree, attri["yuanZhuFree"]);
}

Ref<control::InputBase> DriverFor(const Value& attri) {
  const std::string name = attri["input"].textOr("");
  if (name == "ArcadeInput") return MakeRef<control::ArcadeInput>();
  if (name == "GameUserAiInput") return MakeRef<control::GameUserAiInput>();
  return MakeRef<control::InputBase>();
}

void GiveDriver(SceneObject& fighter, const Value& attri, const Ref<SceneObject>& hero) {
  const Ref<control::InputBase> driver = DriverFor(attri);
  fighter.SetInput(driver);
  driver->Stop();
  const auto handle = driver.as<control::HandleInputBase>();
  if (!handle || !hero) return;
  if (attri["faceToMaster"].toBool()) handle->targetEnemy = hero;
  if (attri["readyToMaster"].toBool()) handle->targetReadyEnemy = hero;
}

}  // namespace

void Placements::SetUpFighter(SceneObject& fighter, MonsterData& data, Vector at) {
  const Value& attri = data.attri;
  Value& placed = data.gameData;
  fighter.classID = attri["id"].textOr("");
  fighter.name = attri["name"].textOr("");
  for (const Value& area : placed["activeAreas"].items()) {
    fighter.activeAreas.push_back(AreaOf(area));
  }
  if (!placed["character"].isNothing()) fighter.SetCharacter(placed["character"]);
  if (placed["isRandom"].toBool() && !fighter.activeAreas.empty()) {
    at = AnywhereIn(fighter.activeAreas, placed, at, stage_.world.random);
  }
  fighter.SetPosition(at, true);
  fighter.areaID = placed["areaID"].textOr("");
  fighter.SetGroupID(attri["groupID"].textOr(""));
  for (const Value& group : attri["noAttackGroupID"].items()) {
    fighter.noAttackGroupID.push_back(group.toText());
  }
  fighter.showLifeMode = attri["showLifeMode"].toInt();
  fighter.showLifeTime = stage_.world.fight.fightConfig()["showLifeTime"].toInt();
  TakeStrength(fighter, attri);

  const auto hero = stage_.world.master.Lock();
  GiveDriver(fighter, attri, hero);
  if (hero && fighter.groupID() == hero->groupID()) {
    fighter.SetHighLightShadow(hero->highLightShadow());
  }
  if (attri["attackRangeMode"].toBool()) {
    fighter.ShowAttackRange(attri["attackRangeMode"].toInt(), attri["attackRangeAction"].textOr(""));
  }
}

}  // namespace stage
