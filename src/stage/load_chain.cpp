// From the title card to the first blow, in steps. Those that wait for files run under the
// watchdog, and a stage may be left at any of them.
#include "camera/effects/camera_over_look.h"
#include "common/maths/math_ex.h"
#include "core/ground.h"
#include "core/server/statistics.h"
#include "device/system/equipment.h"
#include "platform/draw3d/material/method.h"
#include "protocol/fight_names.h"
#include "stage/game_copy_base.h"

namespace stage {

using base::MakeRef;
using base::Ref;
using base::Value;
using world::SceneManager;
using world::WorldEvent;

void GameCopyBase::Load() {
  using S = GameCopyBase;
  enum When { AtOnce, NextTick };  // a paused world holds the second kind
  const std::string comes =
      config_["gameLevel"]["scene"]["strong"]["master"]["showType"].textOr("");
  const bool hasHero = comes.empty() || comes == "now";
  const std::string_view last = order.brief.isFirstVisit() ? "effects" : "monsters";
  const struct {
    std::string_view name;
    std::vector<std::string_view> after;
    When when;
    void (S::*begin)();
    std::array<int, 3> counts = {};  // for the statistics: its beginning, and its end
    const char* event = nullptr;     // tells that it is done
  } rows[] = {
      {"scene", {}, NextTick, &S::InitMap, {0, 102}, WorldEvent::MAP_COMPLETE},
      {"hud", {"scene"}, AtOnce, &S::InitHud},
      {"hero", {"hud"}, NextTick, &S::InitMaster, {103, 104}, WorldEvent::MASTER_COMPLETE},
      {"card", {"hud", "hero"}, AtOnce, &S::HideTextBeforeInitMonster},
      {"models", {"card"}, AtOnce, &S::InitResourceCache, {105, 106}},
      {"monsters", {"models"}, NextTick, &S::InitMonster, {0, 107}, WorldEvent::MONSTER_COMPLETE},
      {"curtain", {last}, NextTick, &S::InitHideProcessBar, {0, 111}},
      {"effects", {"monsters"}, NextTick, &S::InitParticle, {108, 109, 110}},
      {"swing", {"curtain"}, AtOnce, &S::Swing},
      {"name", {"curtain"}, AtOnce, &S::ShowName},
      {"fight", {"swing", "name"}, AtOnce, &S::InitFinish, {112, 113}},
  };
  std::vector<common::Steps::Step> steps;
  for (const auto& row : rows) {
    if (row.name == "hero" && !hasHero) continue;
    const auto begin = [this, row] {
      TongJi(row.counts[0]);
      (this->*row.begin)();
    };
    const auto wait = [this, begin] { world.delay.DelayCall(1, loading_.Await(begin)); };
    const auto ended = [this, row] {
      if (row.event) Dispatch(row.event);
      TongJi(row.counts[1]);
      TongJi(row.counts[2]);
    };
    steps.push_back({row.name, row.after, begin, ended});
    if (row.when == NextTick) steps.back().begin = wait;
  }
  loading_.Begin(std::move(steps));
}

void GameCopyBase::TongJi(int step) {
  constexpr int kStages = 3, kSteps = 20;
  const world::StageBrief& brief = order.brief;
  const auto [chapter, stage] = brief.place.value_or(common::StagePlace{-1, 0});
  if (step == 0 || chapter != 0 || stage >= kStages) return;
  const bool isNew = stage == 0 ? brief.isFirstFight : brief.needsHints();
  if (isNew) desk.game.statistics.Count(step + stage * kSteps);
}

void GameCopyBase::ShowPct(double more) {
  const bool isFirst = initPercent_ == 0;
  initPercent_ += more;
  isScreened_ = true;
  desk.game.ShowPct({.percent = std::floor(initPercent_),
                     .seconds = isFirst ? 1 : 0.1,
                     .info = world.text ? world.text("LOAD_MAP") : "",
                     .picture = isFirst ? -1 : 0,
                     .tween = isFirst ? -1 : 0});
}

// ---- The scene

void GameCopyBase::InitMap() {
  Value scene = config_["gameLevel"]["scene"];
  if (!scene["strong"].isRecord()) scene.Set("strong", Value::Record());
  Value strong = scene["strong"];
  if (!config_["methodArr"].isNothing()) strong.Set("methodArr", config_["methodArr"]);
  world.resources.shine = {config_["specular"].numberOr(1), config_["gloss"].numberOr(0)};
  const std::string id = scene["id"].textOr("");
  world.watchdog.Start("[GameCopyBase] InitMap() 初始化地图错误" + id);
  world.map.Init(SceneManager::GetResourcePath(SceneManager::OBJECTTYPE_SCENE, id),
                 loading_.Await([this] { OnEnterMapOk(); }), strong,
                 loading_.Await([this] { GiveUp(); }));
}

void GameCopyBase::OnEnterMapOk() {
  world.Trace("[GameCopyBase] OnEnterMapOk() 初始化地图完毕");
  world.watchdog.Stop();
  if (!config_["stage3DBackColor"].isNothing()) {
    world.view->surfaceColor = base::ColourOf(config_["stage3DBackColor"]);
  }
  loading_.Finish("scene");
}

void GameCopyBase::InitHud() {
  if (InitUI()) InitDiffuse();
}

void GameCopyBase::InitDiffuse() {
  HideUI();
  const auto done = loading_.Ending("hud");
  if (!world.tier.CouldPlay("ReflectionMap")) return done();
  environmentMaps_.Load(*configInfo_, config_, world.time.workers, done);
}

// ---- The hero

void GameCopyBase::SetMasterForMap(world::SceneObject& object) const {
  const Value& place = world.map.data()["master"];
  object.SetPosition(common::ReadVector(place), true);
  object.Snap();
  object.angleMode = place["angleMode"].textOr(object.angleMode);
  if (!place["useShadow"].isNothing()) object.SetUseShadow(place["useShadow"].toInt());
  if (!place["lightShadows"].isNothing()) object.SetLightShadows(place["lightShadows"].toBool());
  if (!place["lightPicker"].isNothing()) object.SetLightPicker(place["lightPicker"].toBool());
  object.SetHighLightShadow(place["highLightShadow"].intOr(1));
}

void GameCopyBase::ForbidRetreat(bool on) {
  const bool alongX = on && config_["xNoRetreat"].toBool();
  const bool alongZ = on && config_["zNoRetreat"].toBool();
  if (hero_) {
    hero_->xNoRetreat = alongX;
    hero_->zNoRetreat = alongZ;
  }
  if (const auto& camera = world.scene.camera()) {
    camera->xNoRetreat = alongX;
    camera->zNoRetreat = alongZ;
  }
}

void GameCopyBase::InitMaster() {
  const Value& entry = config_["gameLevel"]["scene"]["strong"]["master"];
  const std::string& url = order.hero.url;
  ShowPct(20);
  world.watchdog.Start("[GameCopyBase] 初始化主角错误" + url);
  hero_ = MakeRef<world::Master>(world);
  world::Master& hero = *hero_;
  hero.Take(order.hero);
  hero.yuanZhuFree = order.brief.assists.free;
  for (const Value& group : entry["noAttackGroupID"].items()) {
    hero.noAttackGroupID.push_back(group.toText());
  }
  hero.TakeHeightArea(entry);
  if (world.tier.CouldPlay("MasterCartoon")) hero.SetCartoon(true);
  hero.attackAreaFactor = 1 - 0.1 * order.brief.difficulty;
  SetMasterForMap(hero);
  hero.showMoveDir = order.brief.look.arrow;
  hero.Listen(WorldEvent::COMPLETE, loading_.Await([this](base::Event&) { OnInitMasterOk(); }), 2);
  Watch(hero);
  hero.SetURL(url.find('/') == url.npos
                  ? SceneManager::GetResourcePath(SceneManager::OBJECTTYPE_ROLE, url)
                  : url);
  world.scene.AddObject(hero_);
}

void GameCopyBase::OnInitMasterOk() {
  if (loading_.isDone("hero")) return;  // he has another body now
  world.watchdog.Stop();
  world.SetHero(*hero_);
  const std::string input = config_["userInput"].textOr("");
  hero_->SetInput(GetInput(input));
  if (input == "GameUserAiInput") hero_->SetAutoFight(true);
  if (world.tier.CouldPlay("XRayMethod")) hero_->AddMethod(MakeRef<platform::draw3d::XRay>());
  if (const auto handle = hero_->input().as<control::HandleInputBase>()) {
    handle->ChangeButtonPeriod("attack", world.fight.fightConfig()["attackPeriod"].toInt());
    const Value& entry = config_["gameLevel"]["scene"]["strong"]["master"];
    if (!entry["slide"].isNothing()) handle->SetSlide(entry["slide"].toBool());
  }
  hero_->input()->Stop();
  ForbidRetreat(true);
  hero_->input()->Listen(WorldEvent::GUIDE_PLAY_SKILL_OVER,
                         {this, [this](base::Event&) {
                            Dispatch(WorldEvent::GUIDE_PLAY_SKILL_OVER);
                            events.Fire(protocol::kEventGuidePlaySkillOver, "");
                          }});
  OnHeroReady();
  loading_.Finish("hero");
}

void GameCopyBase::HideTextBeforeInitMonster() {
  HideUI();
  titleCard_.FadeOut(loading_.Ending("card"));
}

// ---- Models of all who may come, so that nobody makes the fight stop later

void GameCopyBase::InitResourceCache() {
  world.map.Expose();
  const double share = order.brief.isFirstVisit() ? 30 : 70;
  std::vector<std::pair<std::string, Value>> classes;
  for (const auto& [key, attri] : config_["monsters"].entries()) {
    if (attri["preload"].intOr(1) != 0) classes.emplace_back(std::string(key), attri);
  }
  if (classes.empty()) {
    ShowPct(share);
    return OnResourceCacheOK();
  }
  const auto watch = [this] { world.watchdog.Start("[GameCopyBase] 初始化怪物缓存错误"); };
  const double each = share / double(classes.size());
  const auto done = loading_.Await(
      [this, watch, each, left = std::make_shared<std::size_t>(classes.size())](base::Event&) {
        watch();
        ShowPct(each);
        if (--*left == 0) OnResourceCacheOK();
      });
  watch();
  for (const auto& [key, attri] : classes) {
    const auto object = MakeRef<world::DisplayObject>(world);
    const std::string url = ResourceOf(attri);
    object->id = "cache_" + key;
    object->Listen(WorldEvent::COMPLETE, done);
    if (Placements::IsThing(attri)) {
      object->Listen(WorldEvent::LOAD_ERROR, done);
    } else {
      object->Listen(WorldEvent::LOAD_ERROR, loading_.Await([this](base::Event&) { GiveUp(); }));
    }
    if (hero_) {
      object->SetX(hero_->x());
      object->SetZ(hero_->z());
    }
    object->SetUseShadow(world::DisplayObject::kNone);
    monsterCache_.push_back(object);
    object->SetURL(url, configInfo_->zip, configInfo_->url);
  }
}

void GameCopyBase::OnResourceCacheOK() {
  world.watchdog.Stop();
  if (const auto camera = world.scene.camera().as<camera::Camera>()) camera->JumpThere();
  loading_.Finish("models");
}

// Without its scene, its hero or an opponent a fight would be none, or won at once. What failed has
// been told.
void GameCopyBase::GiveUp() {
  if (std::exchange(isOver_, true)) return;
  loading_.Leave();
  world.watchdog.Stop();
  constexpr int kUnreadable = 2;
  world.scene.Dispatch(WorldEvent::GAME_INIT_ERROR, kUnreadable);
}

// ---- Monsters and effects

void GameCopyBase::InitMonster() {
  world.map.RestoreFromExpose();
  for (const auto& object : monsterCache_) object->SetVisible(false);
  world.watchdog.Start("[GameCopyBase] 初始化怪物错误");
  placements.Init(loading_.Await([this] {
    world.watchdog.Stop();
    ShowPct(10);
    loading_.Finish("monsters");
  }));
}

void GameCopyBase::InitParticle() {
  if (desk.openComments) desk.openComments(*this);
  world::DisplayObject::Census census;
  if (hero_) hero_->CountEffect(census);
  if (hero_) effectsKnown_.insert(hero_->url());
  for (const auto& object : monsterCache_) {
    object->CountEffect(census);
    effectsKnown_.insert(object->url());
  }
  census.particles.push_back("juqiFireX");
  for (const Value& name : config_["perLoadParticleArr"].items()) {
    census.particles.push_back(name.toText());
  }
  if (order.brief.isFirstVisit()) ShowPct(39);
  world.effects().Prepare(census.effects, !census.imageEffects.empty(),
                          loading_.Await([this, particles = census.particles] {
                            world.effects().Preload(particles, loading_.Ending("effects"));
                          }));
}

void GameCopyBase::PreloadEffects(const world::DisplayObject& object) {
  const MonsterData* data = placements.GetMonsterDataFromID(object.id);
  if (effectsKnown_.empty() || !data || data->attri["preloadParticle"].intOr(1) != 1) return;
  if (!effectsKnown_.insert(object.url()).second) return;
  world::DisplayObject::Census census;
  object.CountEffect(census);
  if (!census.particles.empty()) world.effects().Preload(census.particles, {});
}

// ---- The curtain

namespace {

constexpr int kSwingWaits = 15, kSwingTicks = 40;

}  // namespace

void GameCopyBase::PrepareSwing() {
  const auto camera = world.scene.camera().as<camera::Camera>();
  if (!camera) return;
  camera->JumpThere();
  const Value& swing = config_["gameLevel"]["scene"]["strong"]["camera"];
  if (!swing["effect"].toBool()) return;
  const auto place = [&](const char* key, const world::Vector& usual) {
    const Value& at = swing[key];
    return at.isRecord() ? world::Vector{at["x"].numberOr(usual.x), at["y"].numberOr(usual.y),
                                         at["z"].numberOr(usual.z)}
                         : usual;
  };
  const world::Vector looks = camera->lookAt() - world::Vector{camera->lookAtOffsetX, 0, 0};
  const world::Vector stands = camera->position();
  swing_ = MakeRef<camera::CameraOverLook>(*camera, place("lookStart", looks),
                                           place("lookEnd", looks), place("postionStart", stands),
                                           place("postionEnd", stands), kSwingTicks);
}

void GameCopyBase::InitHideProcessBar() {
  isScreened_ = false;
  PrepareSwing();
  const auto hidden = loading_.Ending("curtain");
  if (desk.game.slots.HidePct.filled()) {
    desk.game.HidePct(0.06, {.onHidden = hidden}, 0);
  } else {
    world.delay.DelayCall(1, hidden);
  }
  Happen(WorldEvent::GAME_INIT_PROCESS_BAR_HIDE, protocol::kEventProcessBarHide, "");
}

void GameCopyBase::Swing() {
  if (!swing_) return loading_.Finish("swing");
  world.delay.DelayCall(kSwingWaits, [swing = swing_] { swing->Play(); });
  world.delay.DelayCall(kSwingWaits + kSwingTicks, loading_.Ending("swing"));
}

void GameCopyBase::ShowName() { PictureFly(loading_.Ending("name")); }

void GameCopyBase::InitFinish() {
  swing_ = {};
  scope_.Own(world.scene.Listen(WorldEvent::ENTER_FRAME,
                                {this, [this](base::Event&) { OnEnterFrame(); }}));
  for (const auto& data : placements.all()) {
    auto* fighter = data->displayObj ? data->displayObj->AsSceneObject() : nullptr;
    if (fighter && fighter->role()) fighter->SetInputEnabled(true);
  }
  desk.mind.Start(*this);
  if (hero_) hero_->SetInputEnabled(true);
  if (isInScript()) {
    desk.mind.Stop();
  } else {
    ShowUI();
  }
  startTime_ = world.scene.GetTimer();
  world.scene.currentFrame = 1;
  returnData_.Fill(ReturnData::kStart, *this);
  loading_.Finish("fight");
  Dispatch(WorldEvent::GAME_COMPLETE);
  events.Fire(protocol::kEventGameInit, "");
  if (isInScript()) {
    gameReadyWaitStory_ = true;
  } else {
    Dispatch(WorldEvent::GAME_READY);
  }
  TellEarlyOutcome();
}

}  // namespace stage
