// What a fight feels like, one moment after the other: the hero strikes who stands before him.
//
//   showroom effects                                      all in turn
//   showroom effects heavy                                one alone, again and again
//   showroom effects heavy left                           to the other side
//   showroom effects heavy --picture heavy.png --frames 40   it begins after 30
//
// Moments are those of the table below. Other words are names of particle effects.
#include "showroom/fight/stage_page.h"

#include "base/codec/json.h"
#include "world/objects/monster.h"

namespace showroom {
namespace {

using base::Value;
using world::WorldEvent;

// Nothing here is owned. For a row of the table the pointers lead to literals; for a lone particle
// `records` leads into `alone_`, see `Next`. It stays JSON text until it is played.
struct Moment {
  const char *name, *action, *records;
};
constexpr Moment kMoments[] = {
    {"light", "attack0", "[]"},
    {"heavy", "attack2", "[]"},
    {"skill", "K1", "[]"},
    {"charge", "gather",
     R"([{"id": "particle", "className": "juqiFireX", "angle": "same", "y": 60, "duration": 60}])"},
    {"guard", "readySide", R"([{"id": "sound", "className": "res/sound/block.mp3"},
      {"id": "particle", "className": "guard", "x": 45, "y": 70, "angle": "same", "isShowAll": 1}])"},
    {"landing", "readySide", R"([{"id": "sound", "className": "res/sound/fall.mp3"},
      {"id": "particle", "className": "dust", "angle": 0}])"},
    {"slam", "readySide", R"([{"id": "sound", "className": "res/sound/heavy.mp3"},
      {"id": "particle", "className": "slam", "angle": "same"},
      {"id": "scene", "duration": 12, "power": 28, "type": 1}])"},
    {"special", "readySide",
     R"([{"id": "stelviIMG", "type": "wushuang", "oneTime": 30, "time": 60, "power": 50}])"},
    {"danger", "readySide",
     R"([{"id": "stelviIMG", "type": "hongxue", "oneTime": 30, "time": 60, "power": 40}])"},
};

class EffectsPage : public StagePage {
 public:
  explicit EffectsPage(platform::app::Application& app) : StagePage(app, "practice") {
    const auto& words = app.device.facts.arguments;
    if (!words.empty()) only_ = words[0];
    isLeft_ = words.size() > 1 && words[1] == "left";
  }

 private:
  void OnStage(stage::GameCopyBase&) override {
    // The count starts over with the stage, so that a new one gets its full wait before the first
    // moment. `next_` is left alone: after a restart the round goes on where it was.
    tick_ = 0;
    ticks_ = fights_.world.scene.Listen(WorldEvent::ENTER_FRAME,
                                        {this, [this](base::Event&) { OnTick(); }});
  }
  void OnTick() {
    constexpr int kEach = 90, kFirst = 30;  // ticks
    const auto hero = fights_.world.master.Lock();
    const auto stage = fights_.currentGame();
    if (!hero || !stage || !stage->initOk()) return;
    // Counted only once the stage is ready. A round has 90 ticks: at 0 the opponent is put in
    // place, at 30 he is put back and the moment plays, and 60 ticks are left for it to run out.
    // Tick 120 is 30 again.
    const int tick = tick_++ % kEach;
    if (tick == 0 || tick == kFirst) FaceOpponent(*hero);
    if (tick != kFirst) return;
    // `Next` moves on with each call, so it is asked only here, once a round.
    const Moment moment = Next();
    hero->PlayAction(moment.action, {.angle = isLeft_ ? 180 : 0, .force = true, .times = 0});
    fights_.world.effects().Play(base::ParseJson(moment.records), {.effectPos = hero->place()},
                                 hero.get());
  }

  Moment Next() {
    // Nine rows: when `next_` is 9 the remainder is 0, and "light" follows "danger".
    if (only_.empty()) return kMoments[next_++ % std::size(kMoments)];
    for (const Moment& moment : kMoments) {
      if (moment.name == only_) return moment;
    }
    // Not in the table, so the word is taken for a particle's class name. The text is kept in a
    // member because the returned `Moment` only points at it; a local string would be gone before
    // `OnTick` parses it.
    alone_ = base::WriteJson(
                 Value::List({Value::Record(
                     {{"id", "particle"}, {"className", only_}, {"angle", "same"}, {"y", 60}})}))
                 .value();
    return {"", "readySide", alone_.c_str()};
  }

  // He stands still until he is hit.
  void FaceOpponent(const world::SceneObject& hero) {
    constexpr double kApart = 75;
    const world::Vector before = hero.place() + world::Vector{isLeft_ ? -kApart : kApart, 0, 0};
    world::Monster* opponent = nullptr;
    fights_.world.scene.Each([&](world::DisplayObject& object) {
      // Each object overwrites the last result, so the walk has to end at the first monster: a
      // non-null pointer makes the callback return false.
      opponent = dynamic_cast<world::Monster*>(&object);
      return !opponent;
    });
    if (!opponent) {
      // This call only brings the grunt; life, stance and pause are set when a later call finds
      // him. That is why `OnTick` calls at tick 0 and again at 30.
      const writing::Place place{.x = int(before.x), .z = int(before.z)};
      fights_.currentGame()->placements.ShowObject("grunt", place);
      return;
    }
    opponent->SetLife(opponent->maxLife());
    opponent->SetPosition(before, true);
    // The opposite of the angle the hero strikes at, 180 against his 0, so that the two look at
    // each other.
    opponent->PlayAction("readySide", {.angle = isLeft_ ? 0 : 180, .force = true});
    opponent->pause = true;
  }

  std::string only_, alone_;
  bool isLeft_ = false;
  int tick_ = 0;
  std::size_t next_ = 0;
  base::Handle<> ticks_;
};

const Page page("effects", "What blows, charges and falls feel like, one after the other",
                OpenStagePage<EffectsPage>);

}  // namespace
}  // namespace showroom
