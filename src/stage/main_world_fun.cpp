/*
 * Runs one 3D world for fight after fight and turns what happens there into a result string for
 * whoever asked for the fight. The constructor wires the world to sound, texts, cookie and stage
 * creation once; EnterGameLevel then clears what the last fight left, stores the new callback and
 * enters the stage. Stage events reach the callback through listening_, while initialisation
 * errors and the watchdog use hooks that outlast a fight. Leaving waits on a timer held in
 * leaving_, so both entering and leaving cancel an earlier one.
 */
#include "stage/main_world_fun.h"

#include <fmt/format.h>

#include "base/codec/json.h"
#include "base/fields/field_check.h"
#include "camera/camera.h"
#include "core/ground.h"
#include "core/scripts.h"
#include "core/server/error_log.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "device/system/equipment.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/sl_ui_maker.h"
#include "writing/character.h"

namespace stage {

using base::Value;
using world::WorldEvent;

MainWorldFun::MainWorldFun(core::GameManager& game, ui::SLUIMaker& maker)
    : world({.time = game.ground.app.time,
             .files = game.ground.files,
             .view = game.ground.device.layers.view,
             .scripts = game.ground.scripts.stages,
             .random = game.ground.random,
             .performance = [&game] { return game.ground.device.equipment.performance(); }}),
      desk{.game = game,
           .world = world,
           .picture = [&maker](std::string_view name) { return maker.atlas.GetTexture(name); }},
      game_(game) {
  camera::AddCameras(world);
  world.scene.stages[""] = [this](const auto& level, const world::FightOrder& order) {
    return base::MakeRef<GameCopyBase>(desk, level, order);
  };
  device::SoundManager& sounds = game.ground.device.sounds;
  world.PlayMusic = [&sounds](const std::string& file) { sounds.PlayBgm(file); };
  world.StopMusic = [&sounds] { sounds.StopBgm(); };
  world.SetNoise = [&sounds](const std::string& file) { sounds.SetNoise(file); };
  world.text = [&game](std::string_view key) { return game.configuration.text("fight", key); };
  world.heroMoved = [&cookie = game.ground.cookie](const world::Vector& place, const world::Vector&) {
    Value record = cookie.userCookie();  // where the player stands, for his next start
    if (!record.isRecord()) return;
    record.Set("x", place.x);
    record.Set("y", place.y);
    record.Set("z", place.z);
  };
  world.addTitles = [this](double progress) {
    if (desk.addTitles) desk.addTitles(progress);
  };
  world.watchdog.forceQuit = [this](const std::string& message) { ForceQuitGame(message); };
  world.scene.Listen(WorldEvent::GAME_INIT_ERROR, {this, [this](base::Event& event) {
    constexpr const char* kWhy[] = {VERSIONLOW, VERSIONUP, UNREADABLE};
    // The event's number picks the result: 0 gives VERSIONLOW, 1 VERSIONUP, 2 UNREADABLE. The
    // clamp keeps a number such as 7 inside the table.
    result_(kWhy[std::clamp(event.data.toInt(), 0, 2)]);
  }});
}

void MainWorldFun::EnterGameLevel(const world::FightOrder& order, Result result) {
  // An exit that still waits is dropped together with its done callback, which would otherwise run
  // during the new fight.
  leaving_.Cancel();
  listening_.Clear();
  world.Empty();  // of a fight that was left a moment ago
  // Set after the old stage is emptied and before EnterCopy, because an initialisation error calls
  // result_ through a listener that listening_ does not hold.
  result_ = std::move(result);
  world.fight.Init();
  // Characters brought by an order stay in the world for later orders that bring none. The file is
  // read while the world has no table; if that fails, the next fight tries again.
  if (order.brief.rules.characters.size() > 0) {
    world.monsterCharCfg = order.brief.rules.characters;
    for (const auto& [name, data] : world.monsterCharCfg.entries()) {
      // A slip is traced, and the fight goes on with the table as it came.
      for (const std::string& slip : base::SlipsOf(base::TableOf<writing::CharacterGroup>(), data))
        world.Trace(fmt::format("character {}: {}", name, slip));
    }
  } else if (world.monsterCharCfg.size() == 0) {
    const auto table = world.files.Read("res/world/config/monsterChar");
    if (table) world.monsterCharCfg = base::ParseJson(table->view());
  }
  FillScreen();
  world.scene.EnterCopy(
      world::SceneManager::GetResourcePath(world::SceneManager::OBJECTTYPE_GAME, order.level),
      order);
  OnStage();
}

void MainWorldFun::FillScreen() {
  const device::Equipment& equipment = game_.ground.device.equipment;
  const auto screen = equipment.realSize();
  world.view->SetArea({0, 0, float(screen.width), float(screen.height),
                       device::MostPixelsOfPlay(equipment.performance())});
  world.view->enabled = true;
}

void MainWorldFun::OnStage() {
  const auto stage = currentGame();
  if (!stage) return;
  // The inner callback copies result, a pointer to one of the class's constant arrays, so it stays
  // valid after this function returns.
  const auto tell = [&](const char* event, const char* result) {
    listening_.Own(stage->Listen(event, {this, [this, result](base::Event&) { result_(result); }}));
  };
  tell(WorldEvent::GAME_COMPLETE, ENTER);
  tell(WorldEvent::GAME_QUIT, QUIT);
  tell(WorldEvent::GAME_WIN, WIN);
  tell(WorldEvent::GAME_FAILED, FALED);
}

void MainWorldFun::ExitGameLevel(base::Callback<> done) {
  listening_.Clear();
  leaving_.Cancel();
  // The timer keeps this reference to compare with, so a different stage that is current by then
  // is left alone. done runs even if there was no stage.
  const auto stage = currentGame();
  // The caller may be the stage itself: it goes when its call is over.
  leaving_ = game_.ground.app.time.timers.After(1, {this, [this, stage, done = std::move(done)] {
    if (stage && currentGame() == stage) world.Empty();
    done();
  }});
}

Value MainWorldFun::GetFightResult() const {
  const auto stage = currentGame();
  return stage ? stage->GetFightResult() : Value();
}

void MainWorldFun::GiveBackData(const Value& reward) {
  const auto stage = currentGame();
  if (!stage) return;
  // Listeners hear the reward before the stage handles it; the local reference keeps the stage
  // alive through both calls.
  stage->Dispatch(WorldEvent::FIGHTOVERDATA, reward);
  stage->GiveBackData(reward);
}

void MainWorldFun::Relife() {
  const auto hero = world.master.Lock();
  if (!hero) return;
  hero->SetLife(hero->maxLifeOrg);
  hero->PlayAction("readySide", {.force = true});
  if (hero->input()) hero->input()->Start();
}

void MainWorldFun::ForceQuitGame(const std::string& message) {
  const auto stage = currentGame();
  const world::FightOrder order = stage ? stage->order : world::FightOrder();
  // Logged as 999-999 when the order carries no place.
  constexpr common::StagePlace kNoStory{999, 999};
  const common::StagePlace place = order.brief.place.value_or(kNoStory);
  game_.errorLog.PushErrMsg(fmt::format(
      "{}uid:{}设备性能:{} 关卡:{}-{}", message.empty() ? "关卡卡死，进入强退界面 " : message,
      order.hero.id, game_.ground.device.equipment.performance(), place.group, place.instance));
  // The stage is not ended here; that is left to the caller, who hears FORCEQUIT.
  result_(FORCEQUIT);
}

}  // namespace stage
