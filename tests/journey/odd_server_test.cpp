// A server that is right, and as odd as it may be: the player sees all that an honest one shows
// him, and nobody is locked out.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>

#include "core/mvc/facade.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "platform/draw2d/text/text_field.h"
#include "tests/journey/players/road_player.h"
#include "tests/journey/storm/odd_server.h"

namespace {

using base::Value;

// Somebody with a name, who has won a chapter, and can pay for a guild.
constexpr const char* kRecord = R"({
  "0": {"guideRemember": {"first": 1}, "userMoney": 500, "gameMoney": 5000},
  "1": {"roles": {"role0": {"level": 5}}},
  "4": {"nickName": "5aSc"}})";

// Two guests share the same record and differ only in `odd`, which puts storm::AnswerOddly on the
// replies, so what one of them reads can be held against the other.
struct Guest : RoadPlayer {
  explicit Guest(bool odd) : RoadPlayer(kRecord) {
    if (odd) http->onReply = storm::AnswerOddly;
  }

  // What stands above the screens is read and closed.
  void CloseAll() {
    // A panel that neither button closes must not hang the test: after 20 rounds with two waits of
    // 15 frames each, 600 in all, he gives up.
    for (int i = 0; i < 20 && program.game.facade.hasBase(); ++i) {
      for (const char* way : {"btn_y", "stelvo_closeBut"}) {
        if (const auto at = where.Front(way)) driver.Tap(*at);
        Pause(15);
      }
    }
  }
  // He strikes hard: not the fight counts here, but what comes over it.
  bool WinBetweenPanels() {
    const auto stage = program.fights.currentGame();
    stage->hero()->attack = stage->hero()->attackOrg = 1000;
    Beginner beginner(driver, program.fights.world, Beginner::Habit::StepsAside);
    // The limit is 9000 frames of fighting; those that pass inside CloseAll are not counted. A
    // fight that is still going on by then returns `win` as it stands.
    for (int frames = 0; frames < 30 * 300 && !stage->isOver(); ++frames) {
      beginner.Act();
      Pause(1);
      if (!program.game.facade.hasBase()) continue;
      // The beginner and CloseAll work through the same driver, so he rests before the panels are
      // tapped.
      beginner.Rest();
      CloseAll();
    }
    beginner.Rest();
    return stage->win;
  }
  // All that can be read, without the numbers: time goes by.
  std::set<std::string> Read() const {
    std::set<std::string> texts;
    const auto& layers = program.ground.device.layers;
    for (const auto& stage : {layers.houseStelvo, layers.stelvo, layers.classic}) {
      if (stage) Gather(*stage->root, texts);
    }
    return texts;
  }

 private:
  static void Gather(const platform::draw2d::Node& node, std::set<std::string>& texts) {
    // A hidden or fully transparent node takes its children with it, even if they are visible
    // themselves.
    if (!node.visible() || node.alpha() == 0) return;
    if (const auto* field = dynamic_cast<const platform::draw2d::TextField*>(&node)) {
      std::string text = field->text();
      // "5 of 20" and "6 of 20" both become " of ", so they count as one text. The cast is needed
      // for UTF-8: bytes above 127 may be negative as char, which isdigit must not be given.
      std::erase_if(text, [](char c) { return std::isdigit(static_cast<unsigned char>(c)); });
      texts.insert(text);
    }
    const auto* container = dynamic_cast<const platform::draw2d::Container*>(&node);
    if (!container) return;
    for (const auto& child : container->children()) Gather(*child, texts);
  }
};

struct Room {
  const char* name;
  int state;
  // May be empty. Each way gets an entry of its own in what Walk returns, such as
  // "mail_tab_off_礼物".
  std::vector<const char*> ways;  // what is tapped there, one after the other
};
const Room kRooms[] = {
    {"hub", core::STATE_HOUSE, {}},
    {"map", core::STATE_MAP, {}},
    {"bag", core::STAGE_BAG, {}},
    {"shop", core::STATE_SHOP, {}},
    {"hero", core::STATE_ROLE, {}},
    {"heroes", core::STATE_GROW, {}},
    {"chat", core::STATE_CHARROOM, {}},
    {"guild", core::STATE_GANG, {"tab_off_活动", "tab_off_消息", "Btn_memberList", "Btn_gangList"}},
    {"mail", core::STATE_MAIL, {"tab_off_礼物", "tab_off_朋友"}},
    {"missions", core::STATE_DAYMISSION, {}},
    {"settings", core::STATE_GAMESET, {}}};

// What he reads on his way through all rooms.
std::map<std::string, std::set<std::string>> Walk(bool odd) {
  std::map<std::string, std::set<std::string>> seen;
  Guest guest(odd);
  EXPECT_TRUE(guest.SignIn());
  core::GameManager& game = guest.program.game;
  const auto isHome = [&] { return game.facade.curState() == core::STATE_HOUSE; };
  // Who never gets home has read nothing. If that happens on the odd walk, every text of the
  // honest one is reported as missing.
  if (!guest.Await(isHome)) return seen;
  guest.Pause();
  guest.CloseAll();
  const auto found =
      Value::Record({{"type", core::ConstGang::cmdTypeCreateGang}, {"name", "灯塔"}, {"pic", "1"}});
  game.facade.DispatchEvent(core::ModuleConfige::gang, core::ConstGang::cmdGang, found);
  guest.Pause();
  guest.CloseAll();
  for (const Room& room : kRooms) {
    // The order matters: panels are closed before the picture is saved and the texts are read, or
    // theirs would be counted as the room's.
    const auto look = [&](const std::string& name) {
      guest.Pause(90);
      guest.CloseAll();
      guest.Save((odd ? "odd_" : "even_") + name);
      seen[name] = guest.Read();
    };
    game.SetState(room.state);
    look(room.name);
    for (const char* way : room.ways) {
      // A way that isn't there is not tapped, but the screen is still read under its name, so both
      // walks have the same keys.
      if (const auto at = guest.where.Is(way)) guest.driver.Tap(*at);
      look(std::string(room.name) + "_" + way);
    }
    game.SetState(core::STATE_HOUSE);
    EXPECT_TRUE(guest.Await([&] { return isHome() && !game.facade.hasBase(); })) << room.name;
  }
  return seen;
}

TEST(OddServer, ShowsAllThatAnHonestOneShows) {
  // Compared in one direction only: the odd server may show more than the honest one, but nothing
  // less.
  const auto honest = Walk(false), odd = Walk(true);
  for (const auto& [room, texts] : honest) {
    for (const std::string& text : texts) {
      EXPECT_TRUE(odd.contains(room) && odd.at(room).contains(text)) << room << ": " << text;
    }
  }
}

TEST(OddServer, LetsThePlayerFightHisWayThroughTheStory) {
  Guest guest(true);
  core::GameManager& game = guest.program.game;
  // Its panels come behind the loading screen, too.
  int loading = 0;  // frames
  // Set before he signs in, so that the first loading screen counts as well. The counter stands
  // still unless he is logged in and the loading screen is up; every tenth such frame sends a
  // heartbeat.
  guest.onFrame = [&] {
    if (game.session.isLogin && game.pctShown() && ++loading % 10 == 0) game.Heartbeat();
  };
  ASSERT_TRUE(guest.SignIn());
  ASSERT_TRUE(guest.Await([&] { return game.facade.curState() == core::STATE_HOUSE; }));
  for (const RoadPlayer::Stage& stage : guest.Story()) {
    guest.Pause();
    guest.CloseAll();
    game.SetState(core::STATE_MAP);
    guest.Pause();
    guest.CloseAll();
    ASSERT_TRUE(guest.Fight(stage.level)) << stage.level;
    ASSERT_TRUE(guest.WinBetweenPanels()) << stage.level;
    ASSERT_TRUE(guest.GoHome()) << stage.level;
    const std::string record = "6.story." + common::StageKey(stage.place) + ".bastJudge";
    EXPECT_GT(guest.Own(record).toInt(), 0) << stage.level;
  }
  // More than 10 means that the tenth frame was reached, so at least one heartbeat did go out
  // behind a loading screen.
  EXPECT_GT(loading, 10);
}

}  // namespace
