// From the title card to the first blow. Each step begins in a tick of its own, under the watchdog
// where it waits for files, and a stage may be left at any of them.
#include "core/ground.h"
#include "device/system/equipment.h"
#include "platform/draw3d/material/method.h"
#include "protocol/fight_names.h"
#include "stage/game_copy_base.h"

#include "camera/effects/camera_over_look.h"
#include "core/server/statistics.h"

namespace stage {

using base::MakeRef;
using base::Ref;
using base::Value;
using world::SceneManager;
using world::WorldEvent;

void GameCopyBase::Next(void (GameCopyBase::*step)()) {
  const base::Weak<GameCopyBase> self(this);
  world.delay.DelayCall(1, [self, step] {
    const auto stage = self.Lock();
    if (stage && !stage->released_) (stage.get()->*step)();
  });
}

void GameCopyBase::TongJi(int step) {
  constexpr int kStages = 3, kSteps = 20;
  const world::StageBrief& brief = order.brief;
  if (!brief.place || brief.place->group != 0 || brief.place->instance >= kStages) return;
  const int stage = brief.place->instance;
  const bool isNew = stage == 0 ? brief.isFirstFight : brief.needsHints();
  if (isNew) desk.game.statistics.Count(step + stage * kSteps);
}

void GameCopyBase::ShowPct(double more) {
  const bool isFirst = initPercent_ == 0;
  initPercent_ += more;
  isScreened_ = true;
  desk.game.ShowPct(std::floor(initPercent_), isFirst ? 1 : 0.1,
                    world.text ? world.text("LOAD_MAP") : "", isFirst ? -1 : 0, {}, false,
                    isFirst ? -1 : 0);
}

// ---- The scene

void GameCopyBase::InitMap() {
  Value scene = config_["gameLevel"]["scene"];
  if (!scene["strong"].isRecord()) scene.Set("strong", Value::Record());
  Value strong = scene["strong"];
  if (!strong["master"].isRecord()) strong.Set("master", Value::Record());
  Value master = strong["master"];
  if (master["showType"].textOr("").empty()) master.Set("showType", "now");
  if (!config_["methodArr"].isNothing()) strong.Set("methodArr", config_["methodArr"]);
  world::ResourceData::specular = config_["specular"].numberOr(1);
  world::ResourceData::gloss = config_["gloss"].numberOr(0);
  const std::string id = scene["id"].textOr("");
  world.watchdog.Start("[GameCopyBase] InitMap() 初始化地图错误" + id);
  world.map.Init(SceneManager::GetResourcePath(SceneManager::OBJECTTYPE_SCENE, id),
                 {this, [this] { OnEnterMapOk(); }}, strong);
}

void GameCopyBase::OnEnterMapOk() {
  world.Trace("[GameCopyBase] OnEnterMapOk() 初始化地图完毕");
  TongJi(102);
  world.watchdog.Stop();
  Dispatch(WorldEvent::MAP_COMPLETE);
  if (const auto& camera = world.scene.camera()) {
    camera->xNoRetreat = config_["xNoRetreat"].toBool();
    camera->zNoRetreat = config_["zNoRetreat"].toBool();
  }
  if (!config_["stage3DBackColor"].isNothing()) {
    world.view->surfaceColor = base::ColourOf(config_["stage3DBackColor"]);
  }
  if (InitUI()) InitDiffuse();
}

void GameCopyBase::InitDiffuse() {
  HideUI();
  Next(&GameCopyBase::InitMaster);
}

// ---- The hero

void GameCopyBase::SetMasterForMap(world::SceneObject& object) const {
  const Value& place = world.map.data()["master"];
  object.SetPosition(
      {place["x"].numberOr(0), place["y"].numberOr(0), place["z"].numberOr(0)}, true);
  object.Snap();
  object.angleMode = place["angleMode"].textOr(object.angleMode);
  if (!place["useShadow"].isNothing()) object.SetUseShadow(place["useShadow"].toInt());
  if (!place["lightShadows"].isNothing()) object.SetLightShadows(place["lightShadows"].toBool());
  if (!place["lightPicker"].isNothing()) object.SetLightPicker(place["lightPicker"].toBool());
  object.SetHighLightShadow(place["highLightShadow"].intOr(1));
}

void GameCopyBase::InitMaster() {
  TongJi(103);
  const Value& entry = config_["gameLevel"]["scene"]["strong"]["master"];
  if (entry["showType"].text() != "now") {
    titleCard_.FadeOut([this] { InitResourceCache(); });
    return;
  }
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
  if (const Value& area = entry["heightArea"]; area.isRecord()) {
    hero.SetHeightArea(world::GroundArea{area["x"].toNumber(), area["z"].toNumber(),
                                         area["width"].toNumber(), area["depth"].toNumber()});
  }
  if (world.tier.CouldPlay("MasterCartoon")) hero.SetCartoon(true);
  hero.attackAreaFactor = 1 - 0.1 * order.brief.difficulty;
  SetMasterForMap(hero);
  hero.showMoveDir = order.brief.look.arrow;
  hero.Listen(WorldEvent::COMPLETE, {this, [this](base::Event&) { OnInitMasterOk(); }}, 2);
  hero.Listen(WorldEvent::LOAD_ERROR, {this, [this](base::Event&) {
                                         if (world.watchdog.forceQuit)
                                           world.watchdog.forceQuit("the hero cannot be read");
                                       }});
  Watch(hero);
  hero.SetURL(url.find('/') == url.npos
                  ? SceneManager::GetResourcePath(SceneManager::OBJECTTYPE_ROLE, url)
                  : url);
  world.scene.AddObject(hero_);
}

void GameCopyBase::OnInitMasterOk() {
  if (initOk_ || cacheLeft_ > 0) return;
  world.watchdog.Stop();
  world.SetHero(*hero_);
  const std::string input = config_["userInput"].textOr("");
  hero_->SetInput(GetInput(input));
  if (input == "GameUserAiInput") hero_->SetAutoFight(true);
  if (world.tier.CouldPlay("XRayMethod")) hero_->AddMethod(MakeRef<platform::draw3d::XRay>());
  if (const auto handle = hero_->input().as<control::HandleInputBase>()) {
    handle->ChangeButtonPeriod("attack", world.fight.fightConfig()["attackPeriod"].toInt());
    order.hero.jumps ? handle->EnableButton("jump") : handle->DisableButton("jump");
    const Value& entry = config_["gameLevel"]["scene"]["strong"]["master"];
    if (!entry["slide"].isNothing()) handle->SetSlide(entry["slide"].toBool());
  }
  hero_->input()->Stop();
  if (const auto& camera = world.scene.camera()) {
    hero_->xNoRetreat = camera->xNoRetreat;
    hero_->zNoRetreat = camera->zNoRetreat;
  }
  hero_->input()->Listen(WorldEvent::GUIDE_PLAY_SKILL_OVER,
                         {this, [this](base::Event&) {
                            Dispatch(WorldEvent::GUIDE_PLAY_SKILL_OVER);
                            events.Fire(protocol::kEventGuidePlaySkillOver, "");
                          }});
  OnHeroReady();
  Dispatch(WorldEvent::MASTER_COMPLETE);
  TongJi(104);
  HideUI();
  titleCard_.FadeOut([self = base::Weak<GameCopyBase>(this)] {
    if (const auto stage = self.Lock()) stage->InitResourceCache();
  });
}

// ---- Models of all who may come, so that nobody makes the fight stop later

void GameCopyBase::InitResourceCache() {
  if (released_) return;
  TongJi(105);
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
  cacheLeft_ = static_cast<int>(classes.size());
  const double each = share / cacheLeft_;
  world.watchdog.Start("[GameCopyBase] 初始化怪物缓存错误");
  for (const auto& [key, attri] : classes) {
    const auto object = MakeRef<world::DisplayObject>(world);
    const std::string url = ResourceOf(attri);
    object->id = "cache_" + key;
    const base::Callback<base::Event&> done{this,
                                            [this, each](base::Event&) { OnCacheObject(each); }};
    object->Listen(WorldEvent::COMPLETE, done);
    object->Listen(WorldEvent::LOAD_ERROR, done);
    if (hero_) {
      object->SetX(hero_->x());
      object->SetZ(hero_->z());
    }
    object->SetUseShadow(world::DisplayObject::kNone);
    monsterCache_.push_back(object);
    object->SetURL(url, configInfo_->zip, configInfo_->url);
  }
}

void GameCopyBase::OnCacheObject(double share) {
  if (released_) return;
  world.watchdog.Start("[GameCopyBase] 初始化怪物缓存错误");
  ShowPct(share);
  if (--cacheLeft_ == 0) OnResourceCacheOK();
}

void GameCopyBase::OnResourceCacheOK() {
  world.watchdog.Stop();
  if (const auto camera = world.scene.camera().as<camera::Camera>()) camera->JumpThere();
  TongJi(106);
  Next(&GameCopyBase::InitMonster);
}

// ---- Monsters and effects

void GameCopyBase::InitMonster() {
  world.map.RestoreFromExpose();
  for (const auto& object : monsterCache_) object->SetVisible(false);
  const base::Weak<GameCopyBase> self(this);
  world.watchdog.Start("[GameCopyBase] 初始化怪物错误");
  placements.Init([self] {
    if (const auto stage = self.Lock()) stage->OnInitMonsterOk();
  });
}

void GameCopyBase::OnInitMonsterOk() {
  if (released_) return;
  world.watchdog.Stop();
  Dispatch(WorldEvent::MONSTER_COMPLETE);
  ShowPct(10);
  TongJi(107);
  Next(&GameCopyBase::InitGuideOK);
}

void GameCopyBase::InitGuideOK() {
  TongJi(108);
  if (!order.brief.isFirstVisit()) InitHideProcessBar();
  InitParticle();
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
                          {this, [this, particles = census.particles] {
                             world.effects().Preload(particles, {this, [this] { OnParticles(); }});
                           }});
}

void GameCopyBase::PreloadEffects(const world::DisplayObject& object) {
  const MonsterData* data = placements.GetMonsterDataFromID(object.id);
  if (effectsKnown_.empty() || !data || data->attri["preloadParticle"].intOr(1) != 1) return;
  if (!effectsKnown_.insert(object.url()).second) return;
  world::DisplayObject::Census census;
  object.CountEffect(census);
  if (!census.particles.empty()) world.effects().Preload(census.particles, {});
}

void GameCopyBase::OnParticles() {
  TongJi(109);
  TongJi(110);
  if (!released_ && order.brief.isFirstVisit()) InitHideProcessBar();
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
  const base::Callback<> hidden{this, [this] { PctHideOK(); }};
  if (desk.game.slots.HidePct.filled()) {
    desk.game.HidePct(0.06, {.onHidden = hidden}, 0);
  } else {
    Next(&GameCopyBase::PctHideOK);
  }
  Happen(WorldEvent::GAME_INIT_PROCESS_BAR_HIDE, protocol::kEventProcessBarHide, "");
}

void GameCopyBase::PctHideOK() {
  if (released_) return;
  TongJi(111);
  const auto over = [self = base::Weak<GameCopyBase>(this)] {
    if (const auto stage = self.Lock()) stage->OpeningOver();
  };
  openings_ = swing_ ? 2 : 1;
  if (swing_) {
    world.delay.DelayCall(kSwingWaits, [swing = swing_] { swing->Play(); });
    world.delay.DelayCall(kSwingWaits + kSwingTicks, over);
  }
  PictureFly(over);
}

void GameCopyBase::OpeningOver() {
  if (--openings_ > 0 || released_ || initOk_) return;
  swing_ = {};
  InitFinish();
}

void GameCopyBase::InitFinish() {
  TongJi(112);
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
  initOk_ = true;
  world.scene.currentFrame = 1;
  returnData_.Fill(ReturnData::kStart, *this);
  TongJi(113);
  Dispatch(WorldEvent::GAME_COMPLETE);
  events.Fire(protocol::kEventGameInit, "");
  if (isInScript()) {
    gameReadyWaitStory_ = true;
  } else {
    Dispatch(WorldEvent::GAME_READY);
  }
  if (const auto outcome = std::exchange(earlyOutcome_, {})) {
    GameOver(outcome->first, outcome->second);
  }
}

}  // namespace stage
