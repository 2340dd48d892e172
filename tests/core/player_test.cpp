// The player's record by types, how a reply is taken, and how answers fall silent.
#include "core/player/player.h"

#include <gtest/gtest.h>

#include "core/module_parts.h"
#include "core/msg_item.h"
#include "core/mvc/facade.h"
#include "core/mvc/notice.h"
#include "core/overlay/loading_tip.h"
#include "core/patterns/base_command.h"
#include "core/server/configuration.h"
#include "core/server/game_server.h"
#include "core/tables.h"
#include "protocol/request.h"
#include "tests/support/game.h"

namespace core {
namespace {

using base::ParseJson;
using base::Value;
using protocol::Goods;
using Log = std::vector<std::string>;

// Reads a player's record through its typed parts, then follows server replies into it. PlayerTest
// fills the tables and merges this record; AskTest adds commands and a listener that write into
// one log, so the order in which a reply is carried out can be compared as a whole. The record
// mixes numbers and numeric text on purpose of the checks, since both must read alike. The last
// test covers only the scopes that silence callbacks.
constexpr const char* kRecord = R"({
  "0": {"gameMoney": "5000", "userMoney": 100, "tl": 60, "gang": {"id": "g7"},
        "guideRemember": {"first": 1}},
  "1": {"roles": {"role0": {"id": 0, "state": 1, "level": 2, "wuShuang": 1, "wsL": 3,
                            "dress": {"dress0": {"id": "fas0", "level": 1, "soul": 9}}},
                  "role7": {"id": 1, "state": 0, "grow": 12.5}}},
  "2": {"props": {"a": {"id": "prop4", "num": 2}, "b": {"id": "prop4", "num": 3},
                  "c": {"id": "prop5", "num": 0}}, "fas": {"f1": {"id": "fas1", "level": 4}}},
  "4": {"nickName": "5aSc"},
  "6": {"story": {"g0_i1": {"bastJudge": "2"}}}, "7": {"war": {"now_g": 0, "now_i": 1}}})";

struct PlayerTest : testing::Test {
  TestGame test;
  GameManager& game = test.game;
  Player& player = game.player;

  PlayerTest() {
    // "x" is missing from the clothes table below, so it serves as the piece the tables don't
    // know.
    game.tables.Set("roleCon", ParseJson(R"({"role0": {"id": 0, "dress": ["fas0", "fas1", "x"]},
                                             "role1": {"id": 1, "dress": []}})"));
    game.tables.Set("propsConFas", ParseJson(R"({"fas0": {}, "fas1": {}})"));
    player.Merge(ParseJson(kRecord), true);
  }
};

TEST_F(PlayerTest, ReadsWithTypes) {
  EXPECT_EQ(player.Owns(Goods::Gold), 5000);
  EXPECT_EQ(player.account.guild(), "g7");
  EXPECT_TRUE(player.account.knowsGuide("first"));
  // Two stacks of the same item are added up: 2 + 3.
  EXPECT_EQ(player.items.Count("prop4"), 5);
  EXPECT_EQ(player.items.all().size(), 2u);
  // The name is stored as Base64 of its UTF-8 bytes.
  EXPECT_EQ(player.profile.name(), "夜");
  EXPECT_EQ(player.progress.grade({0, 1}), 2);
  EXPECT_FALSE(player.progress.wasAt({0, 0}));
  // Six are asked for and five are there. Having exactly the amount is enough, as the next line
  // shows.
  EXPECT_TRUE(player.Lacks({protocol::Goods::Item, 6, "prop4"}));
  EXPECT_FALSE(player.Lacks({protocol::Goods::Gold, 5000}));
  EXPECT_FALSE(player.Lacks({protocol::Goods::Souls, 99})) << "those are paid by what a hero wears";

  const Hero hero = player.heroes.Find("role0");
  EXPECT_TRUE(hero && hero.isAwake() && hero.skills.burns);
  EXPECT_EQ(hero.worn.souls, 9);
  const auto clothes = player.heroes.ClothesOf(hero);
  // The unknown piece keeps its place as an empty entry, so positions still match the table's
  // list.
  ASSERT_EQ(clothes.size(), 3u);
  EXPECT_TRUE(clothes[0].worn && !clothes[1].worn && clothes[1].owned());
  EXPECT_TRUE(clothes[2].id.empty()) << "the table doesn't know it";
  // The two are matched by id: role1 in the table and role7 in the record both have id 1.
  EXPECT_EQ(player.heroes.OfType("role1").key, "role7") << "table and record have keys of their own";
  EXPECT_FALSE(player.heroes.Find("role3") || player.heroes.OfType("nobody"));
}

TEST_F(PlayerTest, WhatIsMissingOrDamagedReadsAsNothing) {
  // Wrong shapes at the top and inside the sections. The record is cleared before each one, so no
  // value of the one before can hide a failure.
  for (const char* record : {R"([])", R"({"0": [], "1": 7, "2": "x", "4": null, "6": [1]})"}) {
    player.Clear();
    player.Merge(ParseJson(record), true);
    EXPECT_EQ(player.Owns(Goods::Diamonds) + player.items.Count("prop4"), 0);
    EXPECT_EQ(player.account.guild() + player.profile.name(), "");
    EXPECT_TRUE(player.heroes.all().empty());
    EXPECT_EQ(player.progress.grade({0, 0}), 0);
  }
}

TEST_F(PlayerTest, ListenersHearOnceOfAReply) {
  Log heard;
  base::Scope scope;
  const auto note = [&](const char* name) { return [&heard, name] { heard.push_back(name); }; };
  scope.Own(player.Listen(Player::kAccount | Player::kItems, note("money or bag")));
  player.Listen(Player::kHeroes, note("heroes"));
  // Three changes touch both the account and the items, yet the listener for the two is called
  // once, after the whole reply.
  game.server.CarryOut(ParseJson(R"(["0|gameMoney|5110", "0|tl|3", "2|props.a.num|9"])"), {});
  EXPECT_EQ(heard, Log{"money or bag"});
  EXPECT_EQ(player.Owns(Goods::Gold), 5110);
  player.Delete("1.roles.role7");
  // Ends the listener the scope owns. The next change is still applied, as the gold shows, but
  // nobody writes it down.
  scope.Clear();
  player.Apply(ParseJson(R"(["0|gameMoney|0"])"));
  EXPECT_EQ(heard, (Log{"money or bag", "heroes"}));
  EXPECT_EQ(player.Owns(Goods::Gold), 0);
}

// ---- Asking the server

struct AskTest : PlayerTest {
  Log heard;

  struct MessageBox : BaseCommand {
    MessageBox(GameManager& game, Log& log) : BaseCommand(game), log(log) {}
    void execute(NoticeEvent& event) override {
      log.push_back("says " + event.body["msgItem"].hostAs<MsgItem>()->info);
    }
    Log& log;
  };
  struct Acts : BaseCommand {
    Acts(GameManager& game, Log& log) : BaseCommand(game), log(log) {}
    void execute(NoticeEvent& event) override {
      for (const Value& act : event.body.items()) {
        log.push_back(act.toText());
        // Signs out in the middle of a reply, which lets a test see what of the rest is still
        // carried out.
        if (act.text() == "relogin") game.signedIn.Clear();
      }
    }
    Log& log;
  };

  AskTest() {
    // Both commands get the fixture's log by reference, so messages, acts, record changes and
    // replies line up in one list.
    game.Module(ModuleConfige::msgbox).Command<MessageBox>(ConstMsgBox::cmdMsg, heard);
    game.Module(ModuleConfige::shell).Command<Acts>(ConstShell::cmdReturnAct, heard);
    game.configuration.lanConData =
        ParseJson(R"({"base": {"net_err": "no net", "net_return_err": "damaged"}})");
    player.Listen(Player::kAccount, [this] { heard.push_back("record"); });
  }
  void Ask(Manner manner = {}) {
    heard.clear();
    game.Ask(Request::SWEEP, Value::Record(),
             {&player,
              [this](const Reply& reply) {
                // Indexed by reply.kind, so the words must stay in the order of that enumeration.
                constexpr const char* kKinds[] = {"done", "refused", "damaged", "silent"};
                heard.push_back(std::string(kKinds[reply.kind]) + (reply.told ? ", told" : ""));
              }},
             std::move(manner));
  }
};

TEST_F(AskTest, AReplyIsTakenInOneOrder) {
  Ask({.busy = ""});
  test.Answer(R"({"msg": "ok", "act": ["msg|hi", "delobj|2.props.a"], "update": ["0|tl|1"]})");
  // The order differs from that in the reply: the object is deleted first, then the record
  // changes, then the message is shown, and the asker hears last.
  EXPECT_EQ(heard, (Log{"delobj|2.props.a", "record", "msg|hi", "done, told"}));
}

TEST_F(AskTest, ARefusalIsReadOnce) {
  // What is told depends on the manner. A message among the acts replaces the error text, so a
  // refusal isn't shown twice; Nothing drops the message but still carries out "x"; Refusals keeps
  // quiet about a success. An update is applied even when the server refuses, and text that is no
  // record shows the configured "damaged".
  const struct {
    const char* reply;
    Manner::Speaks speaks;
    Log heard;
  } cases[] = {
      {R"({"msg": "err", "error": "too poor", "update": ["0|tl|1"]})", Manner::Everything,
       {"record", "says too poor", "refused, told"}},
      {R"({"msg": "err", "error": "too poor", "act": ["msg|buy some"]})", Manner::Refusals,
       {"msg|buy some", "refused, told"}},
      {R"({"msg": "err", "error": "too poor", "act": ["msg|buy some", "x"]})", Manner::Nothing,
       {"x", "refused"}},
      {R"({"msg": "ok", "act": ["msg|bought"]})", Manner::Refusals, {"done"}},
      {"no record", Manner::Everything, {"says damaged", "damaged, told"}},
  };
  for (const auto& each : cases) {
    Ask({.speaks = each.speaks});
    test.Answer(each.reply);
    EXPECT_EQ(heard, each.heard) << each.reply;
  }
  // The asker's own words replace the configured "no net" when the call fails.
  Ask({.lost = "try again"});
  test.calls().at(0)->Fail("gone");
  EXPECT_EQ(heard, (Log{"says try again", "silent, told"}));
}

TEST_F(AskTest, WhoHasSignedOutIsLeftInPeace) {
  Ask();
  test.Answer(R"({"msg": "err", "error": "x", "act": ["relogin"]})");
  // After the sign-out neither the error text nor the reply itself is passed on.
  EXPECT_EQ(heard, Log{"relogin"});
  Ask({.busy = ""});
  game.signedIn.Clear();
  // Signing out also takes down the busy tip, without waiting for the answer.
  EXPECT_FALSE(game.loadingTip.isShow());
  test.Answer(R"({"msg": "err", "error": "x", "update": ["0|tl|9"], "act": ["msg|x"]})");
  // The late reply is dropped whole: its update, its message and its result all go unheard.
  EXPECT_EQ(heard, Log{});
}

TEST(ScopeTest, AnswersFallSilentWithTheirScope) {
  base::Scope scope;
  int heard = 0;
  const base::Callback<int> before = scope.Guard([&](int more) { heard += more; });
  before(1);
  scope.Clear();
  const base::Callback<int> after = scope.Guard([&](int more) { heard += more; });
  before(10);
  after(100);
  scope.Cancel();
  after(1000);
  // Only 1 and 100 got through. Clear() silences the callbacks handed out so far but lets the
  // scope guard new ones; the 1000 comes after Cancel() and is lost. The powers of ten show which
  // calls were heard.
  EXPECT_EQ(heard, 101);
}

}  // namespace
}  // namespace core
