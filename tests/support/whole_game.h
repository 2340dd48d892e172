// whole_game.h
// The game as a player has it, from the start logo on, against a game server inside the test. No
// time passes while something is really on its way, so a busy machine changes nothing.
//
//   WholeGame test;
//   test.Start();                        // to the title
//   test.Tap(WholeGame::kQuickStart);
//   ASSERT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }));
//
// Tests of screens begin with `SignIn`, which does all that.
#pragma once

#include <algorithm>
#include <cstdlib>

#include "base/value/value_path.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/ground_options.h"
#include "core/mvc/facade.h"
#include "core/names.h"
#include "core/player/player.h"
#include "core/states/state_records.h"
#include "core/tables.h"
#include "localserver/local_server.h"
#include "net/server_list.h"
#include "platform/app/driver.h"
#include "protocol/constants.h"
#include "shell/shell.h"
#include "tests/support/media/pretended_media.h"
#include "tests/support/net/watched_http.h"
#include "tests/support/save_picture.h"
#include "tests/support/temporary.h"
#include "tests/support/where.h"
#include "ui/widgets/widgets.h"

struct WholeGame {
  using Places = platform::storage::Files::Places;
  // The buttons of the title.
  static constexpr const char *kQuickStart = "快速开始1", *kMyAccount = "我的账号1";

  // `home` keeps the player's device and the server's players: a second game there is a second
  // start of the same program.
  explicit WholeGame(localserver::LocalServer::Options options = {}, std::string home = "")
      : home(home.empty() ? temporary.path("home") : std::move(home)),
        places{Places(platform::storage::Files::UsualPlaces().application, this->home)},
        server(WithPlaces(std::move(options))) {
    driver.time.workers.onWaiting = [this] { wake.Call(); };
    ui::RegisterWidgets(maker);
    // No store is in the way out.
    game.slots.channel.DoLogout = [this] {
      game.facade.DispatchEvent(core::ModuleConfige::shell, core::ConstShell::cmdAct,
                                base::Value::Record({{"type", "relogin"}}));
    };
    ground.servers.SetUrlArr({server.address() + std::string(protocol::kServerList)});
  }

  // Frames go by until `done`; false when it does not come within these minutes of the game.
  template <class Done>
  bool Until(Done done, double minutes = 2) {
    for (int frames = int(minutes * 60 * 30); frames > 0; --frames) {
      if (done()) return true;
      Step();
    }
    return false;
  }
  // For what comes over other connections than HTTP: no time passes meanwhile. False when nothing
  // comes any more.
  template <class Done>
  bool Await(Done done) {
    constexpr double kPatience = 20'000;  // real ms
    while (!done()) {
      if (!wake.Sleep(kPatience)) return false;
      driver.clock.RunDue();
    }
    return true;
  }
  void Step(int frames = 1) {
    for (; frames > 0; --frames) {
      driver.time.workers.Settle();
      http->AwaitAnswers(driver, wake, server);
      driver.Step();
    }
  }

  bool Shows(std::string_view nameOrText) const {
    const auto found = driver.Find(nameOrText);
    return std::any_of(found.begin(), found.end(), [](const auto& each) { return each.visible; });
  }
  // By their names, wherever they stand: what shows, a tab of a bar, a cell of the list in front.
  // False when there is nothing.
  bool Tap(std::string_view nameOrText) { return TapThere(where.Is(nameOrText)); }
  bool TapItem(std::string_view bar, int tab) { return TapThere(where.Part(bar, tab)); }
  bool TapCell(int entry) { return TapThere(where.Cell(entry)); }
  void TapAt(Where::Place at) {
    driver.Tap(at);
    Step(2);
  }
  bool TapThere(const std::optional<Where::Place>& at) {
    if (at) TapAt(*at);
    return at.has_value();
  }
  void TapBeside() { TapAt(Where::kBeside); }

  // What the message box says; "" without one.
  std::string message() {
    const auto item = game.facade.GetStateItem<core::StateMsgBox>().msgItem;
    return item ? item->info : "";
  }

  // The living record, by a path such as "0.userMoney" or "all" of it, and the living tables: a
  // change is seen by everybody.
  base::Value Own(std::string_view path) const {
    const base::Value& record = game.player.record();
    return path == "all" ? record : base::path::Get(record, path);
  }
  base::Value Table(const std::string& name) const {
    base::Value table;
    game.tables.Fetch({name}, [&](const auto& tables) { table = tables.at(0); });
    return table;
  }

  // What a player sees, for whoever looks into it: saved when SAFEHOUSE_PICTURES names a folder.
  void Save(const std::string& name) { SavePicture(driver, "SAFEHOUSE_PICTURES", name); }

  // To the title; from there to the hub as a guest.
  bool Start() {
    game.init();
    return Until([this] { return Shows(kQuickStart); });
  }
  bool SignIn() {
    return Start() && Tap(kQuickStart) &&
           Until([this] { return game.facade.curState() == core::STATE_HOUSE; });
  }

  Temporary temporary;
  const std::string home;
  const Places places;
  localserver::LocalServer server;
  WakeUp wake;  // called by the program's threads until their end
  platform::app::Driver driver;
  const std::shared_ptr<PretendedMicrophone> microphone =
      std::make_shared<PretendedMicrophone>(driver.time.clock);
  WatchedHttp* http = new WatchedHttp(driver.time, places);  // belongs to the ground
  core::Ground ground{driver.app,
                      {.places = places,
                       .http = std::unique_ptr<platform::net::Http>(http),
                       .sound = platform::media::Mixer::Output::Clock,
                       .microphone = microphone}};
  core::GameManager game{ground};
  ui::SLUIMaker maker{game};
  shell::Shell shell{game, maker};
  const Where where{driver, maker};

 private:
  localserver::LocalServer::Options WithPlaces(localserver::LocalServer::Options options) const {
    options.data = home + "-server";
    if (options.content.empty()) options.content = places.application;
    // Nobody leads him by the hand, unless a test wants that.
    if (options.newcomer.empty()) options.newcomer = R"({"0":{"guideRemember":{"first":1}}})";
    return options;
  }
};
