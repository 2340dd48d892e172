// road_player.h
// A player of the whole program, against a server of his own: he taps, waits and fights.
//
//   RoadPlayer player;
//   ASSERT_TRUE(player.Begin());          // in the hub
//   player.Tap("Btn_war");
#pragma once

#include <algorithm>
#include <chrono>
#include <thread>

#include "base/value/value_path.h"
#include "common/rules/story_rules.h"
#include "core/ground_options.h"
#include "core/names.h"
#include "core/overlay/loading_tip.h"
#include "core/player/player.h"
#include "core/tables.h"
#include "localserver/local_server.h"
#include "net/files/server_home.h"
#include "platform/app/driver.h"
#include "program.h"
#include "tests/journey/players/beginner.h"
#include "tests/journey/players/player.h"
#include "tests/support/hub_button.h"
#include "tests/support/media/pretended_media.h"
#include "tests/support/net/watched_http.h"
#include "tests/support/save_picture.h"
#include "tests/support/temporary.h"
#include "tests/support/where.h"

struct RoadHouse {
  bool firstFight = false;  // new players learn to fight first
  std::string home = "";  // where server and program keep what they know; "": gone with the player
  // What lies between the game and the net: it is given the net.
  using Http = std::unique_ptr<platform::net::Http>;
  using Between = std::function<Http(base::Time&, Http)>;
  Between between = {};
  std::string signer = "";  // what the server sends to sign results, in place of the usual
  std::string at = "";      // the address of somebody else's server, where he plays instead
};

class RoadPlayer {
 public:
  // By the hand leads him the tutorial, unless he knows the way.
  explicit RoadPlayer(std::string record = R"({"0":{"guideRemember":{"first":1}}})",
                      platform::app::Size screen = {1136, 640}, const RoadHouse& house = {})
      : home(house.home.empty() ? folder.path("") : house.home),
        record(std::move(record)),
        between(house.between),
        at(house.at),
        server({.data = home + (at.empty() ? "server" : "idle"),
                .content = content,
                .firstFight = house.firstFight,
                .newcomer = this->record,
                .signer = house.signer}),
        driver(screen) {
    driver.time.workers.onWaiting = [this] { wake.Call(); };
    program.game.init();
  }

  // For who looks on while he waits.
  std::function<void()> onFrame;

  // Lets the game run; true when it came about. Players who talk need a little real time.
  bool Await(const std::function<bool()>& there, int frames = 900) {
    for (int i = 0; i < frames && !there(); ++i) {
      driver.Step();
      driver.time.workers.Settle();
      http->AwaitAnswers(driver, wake, server);
      if (onFrame) onFrame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return there();
  }
  // For a second player, whose answers the first one's net knows nothing of.
  journey::Player::Wait WaitOfOther() {
    return [this](const std::function<bool()>& done) {
      WatchedHttp::AwaitServer(driver, wake, server, done);
      return true;
    };
  }
  void Pause(int frames = 60) {
    Await([] { return false; }, frames);
  }
  bool Shows(std::string_view nameOrText) const {
    const auto found = driver.Find(nameOrText);
    return std::ranges::any_of(found, [](const auto& each) { return each.visible; });
  }
  // What shows, once it does.
  bool Tap(std::string_view nameOrText) {
    return TapOnce([&] { return where.Is(nameOrText); });
  }
  // A button of the hub, or the card that stands in front there.
  bool TapButton(std::string_view key) {
    return TapOnce([&] { return HubButton(program.game, key); });
  }
  // Where only the tap counts.
  void TapAnywhere() { driver.Tap({900, 600}); }
  bool AwaitState(int state) {
    return Await(
        [&] { return program.game.facade.curState() == state && !program.game.facade.hasBase(); });
  }
  // From the title to the hub.
  bool Begin() { return SignIn() && AwaitState(core::STATE_HOUSE); }
  bool SignIn() {
    if (!AwaitState(core::STATE_LOGIN)) return false;
    return Tap(kQuickStart);
  }
  // Of his record as the game has it; "all" is the whole.
  base::Value Own(std::string_view path) const {
    const base::Value& record = program.game.player.record();
    return path == "all" ? record : base::path::Get(record, path);
  }
  struct Stage {
    common::StagePlace place;
    std::string level;
  };
  // All of the story, in the order in which they are won.
  std::vector<Stage> Story() const {
    const base::Value& chapters = program.game.tables["instance"];
    std::vector<Stage> stages;
    for (int group = 0; group < common::ChapterCount(chapters); ++group) {
      for (int i = 0; i < common::StageCount(chapters, group); ++i) {
        stages.push_back({{group, i}, common::StageOf(chapters, {group, i})["id"].toText()});
      }
    }
    return stages;
  }
  // A stage of the story, as the map asks for it; true when the fight has begun.
  bool Fight(const std::string& level = "level1") {
    using base::Value;
    const std::vector<Stage> story = Story();
    const auto stage = std::ranges::find(story, level, &Stage::level);
    if (stage == story.end()) return false;
    const Value upload = Value::Record({{"roleid", "role0"},
                                        {"propAddArr", Value::List()},
                                        {"gameType", 0},
                                        {"gr_id", std::to_string(stage->place.group)},
                                        {"in_id", std::to_string(stage->place.instance)}});
    const Value local = Value::Record({{"gameId", level}, {"gameType", 0}, {"msg", level}});
    program.game.facade.DispatchEvent(
        core::ModuleConfige::game, core::ConstGame::cmdGame,
        Value::Record({{"type", core::ConstGame::cmdStartGame},
                       {"request", Value::Record({{"upload", upload}, {"local", local}})}}));
    return AwaitFight();
  }
  bool AwaitFight() {
    return Await([this] {
      const auto running = program.fights.currentGame();
      return running && running->initOk();
    });
  }
  // True when a beginner wins who has learnt what marked ground means. His fight needs no server,
  // so nothing waits.
  bool Play() {
    Beginner beginner(driver, program.fights.world, Beginner::Habit::StepsAside);
    const auto stage = program.fights.currentGame();
    for (int frames = 0; frames < 30 * 300 && !stage->isOver(); ++frames) {
      beginner.Act();
      driver.Step();
      driver.time.workers.Settle();
    }
    beginner.Rest();
    return stage->isOver() && stage->win;
  }
  // Taps hurry the result on, one part after the other.
  bool GoHome(int home = core::STATE_MAP) {
    constexpr int kMost = 20;
    for (int taps = 0; taps < kMost; ++taps) {
      const auto isHome = [&] { return program.game.facade.curState() == home; };
      if (Await(isHome, 45)) return true;  // a further tap would open a door there
      Save("result" + std::to_string(taps));
      TapAnywhere();
    }
    return false;
  }
  // What a player sees, for whoever looks into it.
  void Save(const std::string& name) { SavePicture(driver, "JOURNEY_PICTURES", name); }

  static constexpr const char* kQuickStart = "快速开始1";  // of the title

  Temporary folder;
  const std::string home;
  const std::string content = platform::storage::Files::UsualPlaces().application;
  const std::string record;
  const RoadHouse::Between between;
  const std::string at;
  localserver::LocalServer server;
  WakeUp wake;  // called by the program's threads until their end
  platform::app::Driver driver;
  const std::shared_ptr<PretendedCameras> cameras = std::make_shared<PretendedCameras>();
  const platform::storage::Files::Places places{content,
                                                net::HomeOf(at, home + "player", driver.time)};
  WatchedHttp* const http = new WatchedHttp(driver.time, places);  // belongs to the program
  Program program{
      driver.app,
      {.places = places,
       .http = between ? between(driver.time, RoadHouse::Http(http)) : RoadHouse::Http(http),
       .sound = platform::media::Mixer::Output::Clock,
       .cameras = cameras},
      at.empty() ? server.address() : at};
  const Where where{driver, program.maker};

 private:
  bool TapOnce(const std::function<std::optional<Where::Place>()>& stands) {
    if (!Await([&] { return stands().has_value(); })) return false;
    Pause(20);
    Await([&] { return !program.game.loadingTip.isShow(); });
    const auto at = stands();
    if (!at) return false;
    driver.Tap(*at);
    Pause(10);
    return true;
  }
};
