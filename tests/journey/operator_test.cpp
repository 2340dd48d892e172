// Other people's servers: one that is written from docs/operators.md, two side by side, and that of
// the player's own first window.
#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

#include "base/codec/json.h"
#include "base/text/text.h"
#include "core/ground.h"
#include "core/player/player.h"
#include "core/tables.h"
#include "platform/draw2d/texture/picture.h"
#include "platform/storage/claim.h"
#include "protocol/constants.h"
#include "shell/account/proxy_user_account.h"
#include "tests/journey/operator/operators_server.h"
#include "tests/journey/players/road_player.h"

namespace {

using base::Value;
using platform::storage::Folder;

// The folder of the built content. Besides "tables" and "packs", which a server is given,
// Workshop::Build finds the tool from here, in "../bin".
std::string BuiltContent() { return platform::storage::Files::UsualPlaces().application; }

void Register(RoadPlayer& player, const std::string& account, const std::string& password) {
  const auto& [module, name] = shell::ProxyUserAccount::kName;
  player.program.game.facade.retrieveProxy(module, name)
      .as<shell::ProxyUserAccount>()
      ->Register({.account = account, .password = password});
}

// The gold shows that a result is paid once. The server's first answer to it is lost, the player
// asks again, and he must have 100 more than before, not 200.
TEST(Operators, TheirServerIsPlayedOnFromTheListToAWonFight) {
  const OperatorsServer server(BuiltContent());
  RoadPlayer player("{}", {1136, 640}, {.at = server.address()});
  ASSERT_TRUE(player.Begin());
  player.Pause(90);
  player.Save("operator_house");
  const double gold = player.Own("0.gameMoney").toNumber();
  ASSERT_TRUE(player.TapButton(kFrontCard));
  ASSERT_TRUE(player.AwaitState(core::STATE_MAP)) << server.log();
  player.Pause(90);
  ASSERT_TRUE(player.Tap("1-1"));
  player.Pause(90);
  ASSERT_TRUE(player.Tap("Btn_war"));
  ASSERT_TRUE(player.AwaitFight());
  bool isLost = false;  // the first answer to the result
  player.http->onReply = [&](const auto& request, platform::net::Response& response) {
    const std::pair<std::string, std::string> result("type", "44445");
    // Only the first answer to a form with type 44445 is spoiled; the repeated request must get
    // through, or he could never go home.
    if (isLost || std::ranges::find(request.form, result) == request.form.end()) return;
    isLost = true;
    // The request has been answered by now, so the server has counted the fight while the player
    // believes that it failed.
    response.ok = false;
  };
  EXPECT_TRUE(player.Play());
  ASSERT_TRUE(player.Tap("btn_y")) << "he may ask again";
  ASSERT_TRUE(player.GoHome());
  EXPECT_EQ(player.Own("0.gameMoney").toNumber(), gold + 100);
  EXPECT_EQ(player.Own("7.war.now_i").toInt(), 0);
  EXPECT_TRUE(player.Fight("level2")) << "the next stage is open";
  // The log holds the error output of python3 too, so an exception that was printed there fails
  // the test even if the player noticed nothing.
  EXPECT_EQ(server.log().find("Traceback"), std::string::npos) << server.log();
}

TEST(Operators, TheirPlayersTalk) {
  const OperatorsServer server(BuiltContent());
  RoadPlayer anna("{}", {1136, 640}, {.at = server.address()});
  RoadPlayer bert("{}", {1136, 640}, {.at = server.address()});
  for (RoadPlayer* player : {&anna, &bert}) {
    ASSERT_TRUE(player->AwaitState(core::STATE_LOGIN));
    Register(*player, player == &anna ? "anna@example.org" : "bert@example.org", "abc123");
    ASSERT_TRUE(player->AwaitState(core::STATE_HOUSE));
    // Both streams must be open before anybody types, or the line could be spoken while one of
    // them isn't listening yet.
    ASSERT_TRUE(player->Await([&] { return player->program.social.chat.stream.IsActive(); }));
    player->program.game.slots.guide.GuideRelease();  // who is new is led to his first fight
    ASSERT_TRUE(player->Tap("chatSpr"));
  }
  ASSERT_TRUE(anna.Tap("input"));
  anna.driver.Type("有人在吗");
  anna.driver.Key(platform::app::key::kEnter);
  for (RoadPlayer* player : {&anna, &bert}) {
    EXPECT_TRUE(player->Await([&] { return player->Shows("[世界] anna: 有人在吗"); }));
  }
}

// An operator with content of his own: our sources, which he changes, and our tool.
struct Workshop {
  Workshop() {
    std::filesystem::create_directories(folder.path(""));
    // The path is relative, so the tests have to run from the top of the source tree. Sources and
    // built content are copied, and changes stay in the temporary folder.
    std::filesystem::copy("content/src", sources.place(), std::filesystem::copy_options::recursive);
    std::filesystem::copy(BuiltContent(), content(), std::filesystem::copy_options::recursive);
  }
  std::string content() const { return folder.path("content"); }
  // Replaces every occurrence of `from`. If there is none, the file is written back as it was,
  // without an error, so `from` must match the source to the letter.
  void Change(const std::string& file, const char* from, const char* to) const {
    Folder(sources).Write(file, base::ReplaceAll(sources.Read(file)->view(), from, to));
  }
  // One colour on 512 by 512 pixels. 0xFF00FF00 is green whichever end red and blue are at, as
  // both are 0.
  void Paint(const std::string& file, std::uint32_t colour) const {
    Folder(sources).Write(file, platform::draw2d::EncodePng({512, 512, colour})->view());
  }
  // Files that come to everybody at his next sign-in, as a list in JSON.
  void Send(const std::string& files) const {
    // For the file "a", `"packs": {` becomes `"packs": {"mine": ["a"],`. The comma at the end
    // requires that another entry follows, here and in "shell_res".
    Change("plan.json", R"("packs": {)", (R"("packs": {"mine": [)" + files + "],").c_str());
    Change("plan.json", R"("shell_res": [)", (R"("shell_res": [)" + files + ",").c_str());
  }
  bool Build() const {
    const std::string tool = BuiltContent() + "/../bin/make_content";
    return std::system((tool + " build " + sources.place() + " " + content()).c_str()) == 0;
  }

  Temporary folder;
  // Must stay below `folder`: members are initialised in the order of their declaration, and this
  // one asks for its path.
  const Folder sources{folder.path("src")};
};

// Four bytes a pixel, row by row: in a picture 1136 wide, (230, 420) begins at 4 * (420 * 1136 +
// 230) = 1909400. The limits leave room for blending at the edges and for shading.
bool IsGreen(const platform::app::Pixels& picture, int x, int y) {
  const std::uint8_t* colour = &picture.rgba[4 * (y * picture.width + x)];
  return colour[0] < 50 && colour[1] > 100 && colour[2] < 50;
}

// A failed ASSERT leaves only this function; the test is marked as failed, but its caller goes on.
void OpenMap(RoadPlayer& player) {
  ASSERT_TRUE(player.TapButton(kFrontCard));
  ASSERT_TRUE(player.AwaitState(core::STATE_MAP));
  player.Pause(90);
}

// The content changes under a player who is in the middle of a fight. He ends it on the old
// content and is paid for it, is asked to sign in at the next heartbeat, and from then on must see
// the new life, pictures and map without a new start of his program.
TEST(Operators, WhatTheyChangeReachesWhoHasBeenThere) {
  constexpr char kItem[] = "pictures/built/props/1.png";
  const Workshop workshop;
  workshop.Send(R"("res/nomalRes/props/1.png", "res/nomalRes/uicfg/worldMap.cfg")");
  // Item 1 first gets the picture of item 2, so the green one later replaces a file that the
  // operator had already sent in another form.
  Folder(workshop.sources)
      .Write(kItem, workshop.sources.Read("pictures/built/props/2.png")->view());
  ASSERT_TRUE(workshop.Build());
  OperatorsServer server(workshop.content());
  RoadPlayer player("{}", {1136, 640}, {.at = server.address()});
  ASSERT_TRUE(player.Begin());
  OpenMap(player);
  const double lamp = player.where.Is("1-1")->x;
  ASSERT_TRUE(player.Tap("1-1") && player.Tap("Btn_war"));
  ASSERT_TRUE(player.AwaitFight());

  workshop.Change("world/gamelevel/level1/data.json", "\"life\": 60", "\"life\": 61");
  workshop.Paint("figures/built/hero0.png", 0xFF00FF00);
  workshop.Paint(kItem, 0xFF00FF00);
  // The first place on the map moves by 236 - 176 = 60 to the right; below, more than 50 are
  // expected of "1-1".
  workshop.Change("files/res/nomalRes/uicfg/worldMap.cfg", "[[176, 356]", "[[236, 356] ");
  ASSERT_TRUE(workshop.Build());
  // Comes back at the same address, which the running player still uses, and with the same file of
  // players.
  server.Restart();
  const double gold = player.Own("0.gameMoney").toNumber();
  EXPECT_TRUE(player.Play());
  ASSERT_TRUE(player.GoHome());
  EXPECT_EQ(player.Own("0.gameMoney").toNumber(), gold + 100) << "he has not noticed it";

  player.program.game.Heartbeat();
  ASSERT_TRUE(player.Tap("btn_y")) << "now he is asked to sign in";
  ASSERT_TRUE(player.Begin());
  ASSERT_TRUE(player.Tap("btn_Down") && player.Tap("btn_OK"));
  player.Pause(90);
  player.Save("operator_green");
  EXPECT_TRUE(IsGreen(player.driver.Picture(), 230, 420)) << "the hero in the house";
  OpenMap(player);
  EXPECT_GT(player.where.Is("1-1")->x, lamp + 50);
  ASSERT_TRUE(player.Tap("1-1") && player.Tap("btn_Down") && player.Tap("btn_OK"));
  player.Pause(90);
  player.Save("operator_stage");
  EXPECT_TRUE(IsGreen(player.driver.Picture(), 370, 280)) << "what he may take along";
  ASSERT_TRUE(player.Tap("Btn_war"));
  ASSERT_TRUE(player.AwaitFight());
  EXPECT_EQ(player.program.fights.world.scene.GetObject<world::SceneObject>("a1")->life(), 61);
}

// Somebody who has changed our content a little, and counts its versions from 1.
struct Operator {
  Operator(const char* name, int price) : name(name), price(price) {
    const std::string built = BuiltContent();
    std::filesystem::create_directories(folder.path(""));
    std::filesystem::copy(built + "/tables", folder.path("tables"));
    // The packs are only linked since nothing here writes to them; the tables are real copies
    // because Change does.
    std::filesystem::create_directory_symlink(built + "/packs", folder.path("packs"));
    Change("language", [&](const Value& texts) { Value(texts["base"]).Set("btn_ok", name); });
    Change("propsCon", [&](const Value& items) { Value(items["prop1"]).Set("buyPrice", price); });
  }
  std::string account() const { return std::string(name) + "@example.org"; }
  std::string password() const { return std::string(name) + "123"; }

  Temporary folder;
  // Only the pointer is kept, so the name must outlive the operator, as a literal does.
  const char* const name;
  const int price;

 private:
  template <class F>
  void Change(const std::string& table, F change) {
    Folder tables(folder.path("tables"));
    Value content = base::ParseJson(tables.Read(table + ".json")->view());
    // Both operators count from 1, so the same version stands for different content at each.
    // Whoever went by the number alone would show one server's tables at the other.
    content.Set("ver", 1);
    change(content);
    tables.Write(table + ".json", base::WriteJson(content).value());
  }
};

// Four visits from one home, at the first and the second server in turn. The first two register;
// the last two use the quick start and must find the account that belongs to the server they are
// at.
TEST(Operators, APlayerWhoGoesToAndFroBringsNothingAlong) {
  const Operator operators[] = {{"anna", 11}, {"bert", 22}};
  // Declared after the operators, so the servers end before the folders they read from are
  // removed.
  const OperatorsServer servers[] = {OperatorsServer(operators[0].folder.path("")),
                                     OperatorsServer(operators[1].folder.path(""))};
  const Temporary home;
  std::set<std::string> secrets[2];
  for (const int visit : {0, 1, 2, 3}) {
    const int here = visit % 2;
    const Operator& his = operators[here];
    RoadPlayer player("{}", {1136, 640}, {.home = home.path(""), .at = servers[here].address()});
    core::GameManager& game = player.program.game;
    player.http->onFetch = [&](const platform::net::Request& request) {
      const bool isOfDevice = request.address.starts_with("file:");
      EXPECT_TRUE(isOfDevice || request.address.starts_with(servers[here].address()))
          << request.address;
      for (const auto& [key, value] : request.form) {
        const bool isSecret = key == "username" || key == "pwd" || key == "password" ||
                              key == "maccode" || key == "mark";
        // Empty values are left out, since an empty string is found in any log.
        if (isSecret && !value.empty()) secrets[here].insert(value);
      }
    };
    ASSERT_TRUE(player.AwaitState(core::STATE_LOGIN));
    if (visit < 2) {
      Register(player, his.account(), his.password());
    } else {
      ASSERT_TRUE(player.Tap(RoadPlayer::kQuickStart));
    }
    ASSERT_TRUE(player.AwaitState(core::STATE_HOUSE)) << visit;
    // Both servers give their first player the same number, so the uid can't tell the two accounts
    // apart; name, text and price have to.
    EXPECT_EQ(game.session.uid, "10001");
    EXPECT_EQ(game.player.profile.name(), his.name);
    EXPECT_EQ(game.configuration.text("base", "btn_ok"), his.name);
    EXPECT_EQ(game.tables.item("prop1")["buyPrice"].toInt(), his.price);
  }
  for (const int here : {0, 1}) {
    // Without this, the search below would also succeed if no secrets had been collected.
    EXPECT_GE(secrets[here].size(), 5u) << "name, password, device, two sessions";
    const std::string log = servers[1 - here].log();
    for (const std::string& secret : secrets[here]) {
      EXPECT_EQ(log.find(secret), std::string::npos) << secret;
    }
  }
}

TEST(Windows, TwoOnOneDeviceAreTwoPlayersAlsoWhenTheyComeBack) {
  for (const bool isGuest : {true, false}) {
    const Temporary home;
    std::string uids[2];
    const auto play = [&](RoadPlayer& player, int window, int start) {
      ASSERT_TRUE(player.AwaitState(core::STATE_LOGIN));
      // Only the first start of a registered player fills in an account. Guests use the quick
      // start each time, and so does everybody who comes back.
      if (isGuest || start > 0) {
        ASSERT_TRUE(player.Tap(RoadPlayer::kQuickStart));
      } else {
        Register(player, std::to_string(window) + "@example.org", "abc123");
      }
      ASSERT_TRUE(player.AwaitState(core::STATE_HOUSE)) << window << start;
      const std::string uid = player.program.game.session.uid;
      if (start == 0) uids[window] = uid;
      EXPECT_EQ(uid, uids[window]) << start;
    };
    // At start 1 the second window signs in before the first, so who is who must not depend on the
    // order of signing in.
    for (const int start : {0, 1, 2}) {
      RoadPlayer first("{}", {1136, 640}, {.home = home.path("")});
      // Taken before the second window is made and released at the end of the round, so the second
      // one finds the storage claimed at each start.
      const platform::storage::Claim claim(first.places.storage);  // as the program has it
      if (start != 1) play(first, 0, start);
      RoadPlayer second("{}", {1136, 640}, {.home = home.path(""), .at = first.server.address()});
      play(second, 1, start);
      if (start == 1) play(first, 0, start);
    }
    // Needed besides the checks in `play`, which would also hold if both windows were the same
    // player.
    EXPECT_NE(uids[0], uids[1]);
  }
}

// Who writes a server has nothing but the page.
TEST(Operators, ReadTheNumbersThatTheGameUses) {
  const Folder house(".");
  const std::string page(house.Read("docs/operators.md")->view());
  const std::string requests(house.Read("src/protocol/request.h")->view());
  const auto tells = [&](std::string_view what) {
    EXPECT_NE(page.find("`" + std::string(what) + "`"), std::string::npos) << what;
  };
  for (const auto what : {protocol::BASE64_CHARS_Encode, protocol::MD5_CHARS_Encode,
                          protocol::phpLogic, protocol::kServerList, protocol::resVer}) {
    tells(what);
  }
  for (const std::string_view table : core::Tables::needed()) tells(table);
  // A line such as "  SOME_NAME = 12," in the header must be told as `12 SOME_NAME` on the page.
  // Names with digits or small letters don't match.
  const std::regex entry(R"(\n  ([A-Z_]+) = (\d+),)"), told(R"(`\d+ [A-Z_]+`)");
  const auto count = [](const std::string& text, const std::regex& what) {
    return std::distance(std::sregex_iterator(text.begin(), text.end(), what), {});
  };
  for (std::sregex_iterator each(requests.begin(), requests.end(), entry), end; each != end;
       ++each) {
    tells((*each)[2].str() + " " + (*each)[1].str());
  }
  // The loop finds numbers that the page lacks; the equal count finds those that only the page
  // still has, or has twice.
  EXPECT_EQ(count(page, told), count(requests, entry)) << "one that is gone";
}

}  // namespace
