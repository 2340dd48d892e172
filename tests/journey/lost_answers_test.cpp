// On a phone answers get lost though the server has done what was asked. The game finds out by
// itself, shows what is true, and pays nothing twice.
#include <gtest/gtest.h>

#include <set>

#include "base/codec/json.h"
#include "common/encoding.h"
#include "core/server/game_server.h"
#include "core/states/state_records.h"
#include "tests/journey/line.h"
#include "tests/journey/players/player.h"
#include "tests/journey/players/road_player.h"
#include "tests/support/winner.h"

namespace {

using base::Value;
using protocol::Request;

// Who has something of everything, so that nothing is refused.
std::string Rich() {
  // The won chapter's two strings are spliced in between braces that stand below already, so each
  // has to be the inside of a JSON object and not a whole one.
  const ChapterWon won;
  return R"({
  "0":{"guideRemember":{"first":1},"gameMoney":90000,"userMoney":5000,"tl":2,"vipLevel":3,"lxjl":1},
  "1":{"roles":{"role0":{"level":20,"dress":{"dress0":{"soul":5000,"level":2,"fixed":0}}},
    "role1":{"grow":80}}},
  "2":{"props":{"p3":{"id":"prop2","num":99},"p4":{"id":"prop4","num":99},
    "p5":{"id":"prop3","num":99},"p6":{"id":"prop7","num":99},"p7":{"id":"prop8","num":99},
    "p8":{"id":"prop5","num":99},"p9":{"id":"prop6","num":99}}},
  "4":{"nickName":"5aSc"},
  "6":{"story":{)" +
         won.story + R"(},"actwar":{"a0":{"nowScoce":100}}},
  "7":{"war":{)" +
         won.war + "}}}";
}

// What he wants, as a screen orders it or, without a module, as a panel of the server's asks for
// it.
struct Wish {
  Request request;
  const char *module, *command, *body;
  // How the answer gets lost. A row that names nothing here gets HangsUp.
  Line::Trouble trouble = Line::HangsUp;
  // A plain function pointer, so the lambdas in the table can't capture anything and work with
  // constants such as kOwnGuild. It runs before the first look at the server, so its effects
  // aren't taken for those of the wish.
  void (*before)(journey::Player& other) = nullptr;  // what somebody else does first
};
// The table counts on this id for the first guild founded, and on "8" for the second, which the
// other player founds further down. Another founding put in between would shift them.
constexpr char kOwnGuild[] = "7";  // that he founds on the way
// One player goes through the rows on one server, so each row starts from what the earlier ones
// left: the guild is founded before it is levelled, edited and dissolved, and the other player
// joins before he is appointed and expelled. A fight test below also takes row 0 to fill his
// stamina, so that row has to stay first.
const Wish kWishes[] = {
    // House and map
    {Request::FILL_STAMINA, "safehouse", "cmdSafeHouse", R"({"type":"cmdTypeFillLife"})"},
    // Bag and shop
    {Request::BUY_NORMAL_PROP, "shop", "cmdShop", R"({"type":"cmdTypeBuy","id":"prop1","num":2})",
     Line::Cut},
    {Request::SELL_NORMAL_PROP, "bag", "cmdBag", R"({"type":"sellBagProp","id":"p4"})"},
    {Request::THROW_PROP, "bag", "cmdBag", R"({"type":"throwBagProp","id":"p4","num":3})"},
    {Request::USE_PROP, "bag", "cmdBag", R"({"type":"useBagProp","id":"p1"})", Line::Damaged},
    {Request::OEPN_BAG_CELL, "bag", "cmdBag", R"({"type":"openBagCell","tabIndex":1})"},
    // Heroes
    {Request::CLOTH_GETFIXPROPERTY, "role", "cmdRole",
     R"({"type":"cmdTypeGetFixProperty","roleId":"role0","dressId":"dress0"})"},
    {Request::CLOTH_BUY, "role", "cmdRole", R"({"type":"cmdTypeBuyCloth","dressId":"fas2"})",
     Line::Cut},
    {Request::CLOTH_EQUIP, "role", "cmdRole",
     R"({"type":"cmdTypeClothEquip","propId":"f1","roleId":"role0","equipId":"fas0"})"},
    {Request::CLOTH_FORGE, "role", "cmdRole",
     R"({"type":"cmdTypeForgeCloth","roleId":"role0","propId":"dress0"})"},
    {Request::SKILL_LEVEL, "role", "cmdRole",
     R"({"type":"cmdTypeUpSkillLevel","roleId":"role0","skillId":"wsL"})"},
    {Request::ROLE_GROW, "grow", "cmdGrow", R"({"type":"cmdTypeAwake","roleId":"role1"})"},
    {Request::ROLE_UNLOCK, "grow", "cmdGrow", R"({"type":"cmdTypeUnlock","roleId":"role1"})"},
    {Request::OPEN_JUMP_SKILL, "role", "cmdRole",
     R"({"type":"cmdTypeJumpSkillOpen","roleId":"role1"})"},
    // House and map
    {Request::OFFLINE_AWARD, "safehouse", "cmdSafeHouse", R"({"type":"cmdTypeOfflineAward"})"},
    {Request::SWEEP, "map", "cmdMap",
     R"({"type":"sendGoSweep","roleid":"role0","gr_id":"0","in_id":"1"})", Line::Damaged},
    {Request::BUY_PLAYS, "map", "cmdMap", R"({"type":"sendBuyFBTime"})"},
    {Request::CHAPTER_BEST_REWARD, "map", "cmdMap",
     R"({"type":"sendGetBestJudgeReword","groupid":"0"})"},
    {Request::CHAPTER_PASS_REWARD, "map", "cmdMap",
     R"({"type":"sendGetAllPasssReword","groupid":"0"})"},
    {Request::ACTIVITY_REWARD, "map", "cmdMap",
     R"({"type":"sendGetBestJudgeReword","groupid":"0","mapType":1})"},
    {Request::DAILY_MISSION, "dayMission", "cmdDayMission",
     R"({"type":"missionComplete","index":5})"},
    {Request::SAVE_RECORD_VALUE, "", "", R"({"vi":0,"vk":"guideRemember.soup","vv":1})"},
    // Himself and others
    {Request::BIND_ACCOUNT, "gameSet", "cmdGameSet",
     R"({"type":"cmdTypeBoundEmail","Account":"Me@b.cc","passWord":"abc123"})"},
    {Request::CHANGE_NICKNAME, "gameSet", "cmdGameSet",
     R"({"type":"cmdTypeNickName","nickName":"小雨"})"},
    {Request::CHANGE_HEAD_SYSTEM, "gameSet", "cmdGameSet",
     R"({"type":"cmdTypeChangeHeadSystem","headId":3})"},
    {Request::CHANGE_HEAD_CUSTOM, "", "", R"({"headData":"FTJF"})"},
    {Request::SEND_BULLET_COMMENT, "", "",
     R"({"level":"level1","subtitle":"{\"text\":\"好\"}","size":0})"},
    {Request::VOICE_FEE, "", "", R"({"k":0.5})"},
    {Request::USER_BLACKLIST, "", "", R"({"uid":"102","act":0})"},
    {Request::USER_ATTENTION, "chatroom", "cmdChatroom",
     R"({"type":"eventType_attention","uid":"101"})"},
    {Request::MAIL_GETMSGPROP, "mail", "cmdMail", R"({"type":"proxyGetMsgProp","eid":1})",
     Line::Cut},
    {Request::MAIL_GETMSG, "mail", "cmdMail", R"({"type":"proxyDeleteMsg","eid":[1]})"},
    {Request::MAIL_SENDCHATMSG, "mail", "cmdMail",
     R"({"type":"proxySendMsg","uid":"10002","msg":"你好"})"},
    // Guilds
    {Request::GUILD_CREATE, "gang", "cmdGang",
     R"({"type":"cmdTypeCreateGang","name":"灯塔","pic":"1"})"},
    {Request::ACTIVITY_PANEL, "", "", R"({"atype":"gangGift","gift":0})"},
    {Request::GUILD_ANSWER_APPLICATION, "gang", "cmdGang",
     R"({"type":"cmdTypeProcessingApplication","auid":"10002","dt":0})", Line::HangsUp,
     [](journey::Player& other) {
       // Puts an application from 10002 on the table, which is what the wish then answers.
       other.Call(Request::GUILD_APPLY, Value::Record({{"gang_id", kOwnGuild}}));
     }},
    {Request::GUILD_ACTION, "gang", "cmdGang", R"({"type":"gangLvlUp","Channel":23})", Line::Cut,
     [](journey::Player& other) {
       // Three gifts to the guild ahead of its level-up, given by the other member, so that the
       // player's own record isn't touched by his doing so.
       const Value gift = Value::Record({{"atype", "gangGift"}, {"gift", 2}});
       for (int i = 0; i < 3; ++i) other.Call(Request::ACTIVITY_PANEL, gift);
     }},
    {Request::GUILD_WELFARE, "gang", "cmdGang", R"({"type":"cmdTypeGangWelfare","welfareLevel":1})",
     Line::Cut},
    {Request::GUILD_APPOINT, "gang", "cmdGang",
     R"({"type":"cmdTypeAppointElders","uid":"10002","job":10})"},
    {Request::GUILD_EXPEL, "gang", "cmdGang", R"({"type":"cmdTypeTMember","auid":"10002"})"},
    {Request::GUILD_ACTION, "gang", "cmdGang", R"({"type":"gangPWZGift"})"},
    {Request::GUILD_ACTION, "gang", "cmdGang",
     R"({"type":"cmdTypeSendGangEmail","title":"t","msg":"m"})"},
    {Request::GUILD_EDIT, "gang", "cmdGang",
     R"({"type":"cmdTypeEditGangInfo","gangNode":"all","gangChildNode":"name","value":"灯笼"})"},
    {Request::GUILD_DISSOLVE, "gang", "cmdGang", R"({"type":"cmdTypeDissolveGang"})"},
    {Request::GUILD_APPLY, "gang", "cmdGang",
     R"({"type":"cmdTypeRequestGang","gang_id":"8","joinText":"你好"})", Line::HangsUp,
     [](journey::Player& other) {
       // By now 10002 has been expelled and guild 7 dissolved, so he founds a guild of his own, to
       // which the player can apply as "8".
       other.Call(Request::GUILD_CREATE, Value::Record({{"name", "茶馆"}, {"pic", "1"}}));
     }},
    {Request::GUILD_LEAVE, "gang", "cmdGang", R"({"type":"cmdTypeExitGang"})", Line::HangsUp,
     [](journey::Player& other) {
       // Lets the player in with the same dt of 0 that he used himself for 10002. Without it he
       // would have no guild to leave.
       other.Call(Request::GUILD_ANSWER_APPLICATION, Value::Record({{"auid", "10001"}, {"dt", 0}}));
     }},
};

class Passenger : public RoadPlayer {
 public:
  // The caller hands in a null pointer by reference and gets the line through it, to order losses
  // on it later.
  explicit Passenger(Line*& line) : RoadPlayer(Rich(), {1136, 640}, {.between = Line::Make(line)}) {
    // Keeps a copy of the latest request to the game's logic address. Ask() uses it as a pattern,
    // so at least one such request must have gone out before, which signing in sees to.
    http->onFetch = [this](const platform::net::Request& request) {
      if (request.address.find(protocol::phpLogic) != std::string::npos) last_ = request;
    };
  }
  core::GameManager& game = program.game;

  void Make(const Wish& wish) {
    const Value body = base::ParseJson(wish.body);
    // Without a module the request goes straight to the server object; otherwise the same command
    // is dispatched that a screen would send. The cast drops the result, as the function returns
    // nothing.
    if (!*wish.module) return void(game.server.CallCB(wish.request, body));
    game.facade.DispatchEvent(wish.module, wish.command, body);
  }
  // Needs a fight that is under way, since the locked master is dereferenced without a check.
  world::SceneObject& hero() const { return *program.fights.world.master.Lock(); }
  // Until nothing is on its way and every message is read.
  void Rest() {
    const auto isQuiet = [&] { return !http->busy() && !game.loadingTip.isShow(); };
    // Each round closes the message box, gives the game a moment and waits for quiet. A message
    // that comes up during the wait sends it round again, and so does a wait that ran out. This is
    // also where the game gets its time to find out about a lost answer.
    do {
      game.facade.DispatchEvent("msgbox", "cmdMsg", Value::Record({{"type", "reset"}}));
      Pause(3);
    } while (!Await(isQuiet) || game.facade.GetStateItem<core::StateMsgBox>().msgItem);
  }
  // What the server knows, asked for behind the game's back.
  struct Truth {
    // The record is what the game holds a copy of; the other three are lists which the server
    // gives out separately and which a wish may change without touching the record.
    Value record, guild, letters, talk;
  };
  // Four requests, one after the other, each waited for. The record comes first because the
  // guild's id is read from it; without a guild the id asked for is "".
  Truth Ask() {
    const Value record =
        Ask(Request::GETINFO_USER, R"({"p":["0|","1|","2|","3|","4|","5|","6|","7|"]})");
    const std::string guild = record["0"]["gang"]["id"].textOr("");
    return {.record = record,
            .guild = Ask(Request::GUILD_INFO, R"({"gang_id":")" + guild + "\"}")["list_man"],
            .letters = Ask(Request::MAIL_GETMSG, R"({"pageNum":0,"pageIndex":70,"delID":-1})"),
            .talk = Ask(Request::MAIL_CHATWITHOTHERMSG, R"({"num":20,"uid":"10002"})")};
  }

  // Takes the last real request and swaps just its type and payload, so the other form fields go
  // along as the game filled them in. The answer comes to this function and not to the game, which
  // therefore learns nothing from it. The payload must be valid JSON.
  Value Ask(Request type, const std::string& payload) {
    platform::net::Request request = last_;
    for (auto& [field, value] : request.form) {
      if (field == "type") value = std::to_string(int(type));
      if (field == "info") value = *common::PhpStringify(base::ParseJson(payload));
    }
    // Empty until the answer is there, so that an answer without returndata still ends the wait.
    std::optional<Value> told;
    const auto take = [&](const platform::net::Response& response) {
      told = common::PhpParse(*response.bytes)["returndata"];
    };
    // The callback writes into a local, so the handle is kept until the wait is over and goes out
    // of scope before that local does.
    const auto asked = http->Fetch(request, take, {});
    Await([&] { return told.has_value(); });
    // If the wait runs out the result is a null value, which shows up as a difference against a
    // filled tree.
    return told.value_or(Value());
  }

 private:
  platform::net::Request last_;
};

// The first path at which the trees differ; "" when they are alike. Stamina comes back by itself.
std::string Difference(const Value& one, const Value& other, const std::string& path = "") {
  // These two move with the clock between two looks. It also means that a wish that fills stamina
  // has to show by something else, such as its price.
  if (path.ends_with(".tl") || path.ends_with(".lastaddTime")) return "";
  if (!one.isContainer() && !other.isContainer()) {
    // Compares loosely, and takes two values that both count as false for alike, so that a field
    // which is missing on one side and 0 on the other makes no difference.
    const bool alike = base::LooseEqual(one, other) || (!one.toBool() && !other.toBool());
    return alike ? "" : path + ": " + one.toText() + ", " + other.toText();
  }
  // The keys of both sides, each once, so that something added is found as well as something gone.
  // They are sorted as text, which decides what "first" means here.
  std::set<std::string> keys;
  for (const Value& each : {one, other}) {
    for (const std::string& key : each.keys()) keys.insert(key);
  }
  for (const std::string& key : keys) {
    // The path grows by one key at each level: "record", then "record.0", then
    // "record.0.userMoney". With 5000 and 4995 there the text is "record.0.userMoney: 5000, 4995".
    const std::string found = Difference(one[key], other[key], path + "." + key);
    if (!found.empty()) return found;
  }
  return "";
}

// Joins the first difference of each part, so it is "" just when all four parts are alike.
std::string Difference(const Passenger::Truth& one, const Passenger::Truth& other) {
  return Difference(one.record, other.record, "record") +
         Difference(one.guild, other.guild, "guild") +
         Difference(one.letters, other.letters, "letters") +
         Difference(one.talk, other.talk, "talk");
}

// For each wish the server is looked at three times: before, after the lost answer, and after the
// same wish made again over a whole line. The first two must differ, or the server did nothing;
// the last two must not.
TEST(LostAnswers, AreMadeUpForAndNothingIsPaidTwice) {
  Line* line = nullptr;
  Passenger player(line);
  ASSERT_TRUE(player.Begin());
  player.Rest();
  const Temporary home;
  // Shares the first player's clock and lets him do the waiting, so both move in one time, but
  // keeps his files in a folder of his own.
  journey::Player other(player.driver.time, player.WaitOfOther(),
                        {player.content, home.path("other")});
  ASSERT_TRUE(other.FindServer({player.server.address() + "servers.json"}));
  // The table names 10002 and 10001 outright, so the test stops here if the ids came out
  // otherwise.
  ASSERT_EQ(other.SignIn()["uid"][0].toText(), "10002") << other.trouble();
  for (const auto& wish : kWishes) {
    SCOPED_TRACE(std::string(wish.command) + " " + wish.body);
    if (wish.before) wish.before(other);
    const auto before = player.Ask();
    // Ordered before the wish is made, so that its answer is the one that meets the trouble.
    line->Lose(wish.request, wish.trouble);
    player.Make(wish);
    // Without this a wish whose request was never sent, or was answered as usual, could pass for
    // one that was made up for.
    ASSERT_TRUE(player.Await([&] { return line->lost(); }));
    player.Rest();
    const auto once = player.Ask();
    EXPECT_NE(Difference(before, once), "") << "it was refused";
    player.Make(wish);
    player.Rest();
    EXPECT_EQ(Difference(once, player.Ask()), "") << "it was done twice";
    // Compares what the game itself holds with the server's record from before the repetition.
    // Guild, letters and talk are left out, as Own() reads the record.
    EXPECT_EQ(Difference(once.record, player.Own("all")), "") << "it is not shown";
  }
}

// He can't begin without the answer, and asks again.
TEST(LostAnswers, AFightIsPaidOnce) {
  Line* line = nullptr;
  Passenger player(line);
  ASSERT_TRUE(player.Begin());
  player.Rest();
  player.Make({Request::GUILD_CREATE, "gang", "cmdGang",
               R"({"type":"cmdTypeCreateGang","name":"灯塔","pic":"1"})"});
  player.Rest();
  // Read after the guild is founded, so that what the founding may cost isn't counted as the price
  // of the fight.
  const int diamonds = player.Own("0.userMoney").toInt();
  // at() throws on an empty list, so there has to be a guild to choose.
  const std::string other = player.Ask(Request::GUILD_LIST, "{}")["list_gang"]["gang"].keys().at(0);
  const std::string order = R"({"type":"cmdStartGame","request":{
      "upload":{"check":1,"gameType":3,"roleid":"role0","a_gang_id":")" +
                            other + R"("},
      "local":{"gameId":"hall","gameType":3}}})";
  // The wish keeps a bare pointer into the order's text, so the string has to live as long as the
  // wish does.
  const Wish wish{Request::FIGHT_TICKET, "game", "cmdGame", order.c_str()};
  line->Lose(wish.request);
  player.Make(wish);
  ASSERT_TRUE(player.Await([&] { return line->lost(); }));
  player.Rest();
  player.Make(wish);
  ASSERT_TRUE(player.AwaitFight());
  // One ticket costs 5 diamonds. Both requests reached the server, so a second payment would show
  // as 10.
  EXPECT_EQ(player.Own("0.userMoney").toInt(), diamonds - 5);
}

// He stands up at once, and each fall costs once. The result is told again, and rewarded once.
TEST(LostAnswers, AFallAndAVictoryCountOnce) {
  Line* line = nullptr;
  Passenger player(line);
  ASSERT_TRUE(player.Begin());
  player.Rest();
  const auto coins = [&] { return player.game.player.items.Count("prop535"); };
  const auto fall = [&] {
    // Counted anew at each fall, so the helper can be used again in the second fight.
    const int before = coins();
    line->Lose(Request::FIGHT_ASK);
    player.hero().SetDie();
    player.Await([&] { return player.Shows("sure"); });
    player.Pause(60);  // he reads the offer
    player.Tap("sure");
    // Checked right after the tap with no wait in between: he must be up before any answer could
    // come.
    EXPECT_GT(player.hero().life(), 0);
    player.game.Heartbeat();
    // The game's own count has to come down by one although the answer that would have told it was
    // lost.
    EXPECT_TRUE(player.Await([&] { return coins() == before - 1; }));
    EXPECT_TRUE(line->lost());
  };
  ASSERT_TRUE(player.Fight());
  fall();
  line->Lose(Request::FIGHT_RESULT);
  EXPECT_TRUE(player.Play());
  ASSERT_TRUE(player.Await([&] { return line->lost(); }));
  // Taken when the server has the result and the game has not heard so. Telling it again on the
  // way home must add nothing to this.
  const auto once = player.Ask();
  ASSERT_TRUE(player.GoHome());
  player.Rest();
  EXPECT_EQ(Difference(once, player.Ask()), "");
  EXPECT_EQ(Difference(once.record, player.Own("all")), "");
  player.Make(kWishes[0]);  // he is tired
  player.Rest();
  ASSERT_TRUE(player.Fight());
  // A new fall in a new fight has to be paid for again; it must not be taken for a repetition of
  // the first.
  fall();
}

// Whoever has bound an address is no guest any more, and is told so.
TEST(LostAnswers, AnAccountIsKnown) {
  Line* line = nullptr;
  Passenger player(line);
  ASSERT_TRUE(player.Begin());
  player.Rest();
  line->Lose(Request::BIND_ACCOUNT);
  player.Make({Request::BIND_ACCOUNT, "gameSet", "cmdGameSet",
               R"({"type":"cmdTypeBoundEmail","Account":"Me@b.cc","passWord":"abc123"})"});
  ASSERT_TRUE(player.Await([&] { return line->lost(); }));
  player.Rest();
  player.game.Heartbeat();
  EXPECT_TRUE(player.Await([&] { return player.game.session.account == "Me@b.cc"; }));
  // The stored login must know the address too, not just the running session.
  EXPECT_EQ(player.game.ground.cookie.getLastLoginInfo()["account"].text(), "Me@b.cc");
}

// What isn't in the player's record is asked for anew while it is looked at.
TEST(LostAnswers, TheOpenListFollows) {
  Line* line = nullptr;
  Passenger player(line);
  ASSERT_TRUE(player.Begin());
  player.Rest();
  const struct {
    int state;
    const char* tab;
    Wish wish;
    // Two texts on the open list that tell the old state from the new. The rows build on each
    // other: the guild that the second one founds is renamed by the third.
    const char *before, *after;
  } kLists[] = {
      {core::STATE_MAIL,
       "tab_off_礼物",
       {Request::MAIL_GETMSG, "mail", "cmdMail", R"({"type":"proxyDeleteMsg","eid":[1]})"},
       "欢迎住进来",
       "暂无邮件"},
      {core::STATE_GANG,
       "",
       {Request::GUILD_CREATE, "gang", "cmdGang",
        R"({"type":"cmdTypeCreateGang","name":"灯塔","pic":"1"})"},
       "createGang",
       "Btn_gangList"},
      {core::STATE_GANG,
       "",
       {Request::GUILD_EDIT, "gang", "cmdGang",
        R"({"type":"cmdTypeEditGangInfo","gangNode":"all","gangChildNode":"name","value":"灯笼"})"},
       "灯塔",
       "灯笼"},
  };
  for (const auto& [state, tab, wish, before, after] : kLists) {
    SCOPED_TRACE(wish.body);
    player.game.SetState(state);
    if (*tab) player.Tap(tab);
    // The old text must be there first, or its absence later would prove nothing.
    ASSERT_TRUE(player.Await([&] { return player.Shows(before); }));
    line->Lose(wish.request, wish.trouble);
    player.Make(wish);
    ASSERT_TRUE(player.Await([&] { return line->lost(); }));
    player.Rest();
    player.game.Heartbeat();
    // Both at once, since a list that merely grew would still show the old text.
    EXPECT_TRUE(player.Await([&] { return player.Shows(after) && !player.Shows(before); }));
    player.Save("lost_" + std::to_string(int(wish.request)));
    player.Make(wish);
    player.Rest();
    EXPECT_TRUE(player.Shows(after) && !player.Shows(before)) << "he has heard that it was done";
  }

  // What he sees stays when the new doesn't come.
  line->Lose(Request::GUILD_ACTION);
  player.Make({Request::GUILD_ACTION, "gang", "cmdGang",
               R"({"type":"cmdTypeSendGangEmail","title":"t","msg":"m"})"});
  ASSERT_TRUE(player.Await([&] { return line->lost(); }));
  // Now the answer to the fresh question about the guild gets lost as well, so the panel has
  // nothing new to draw. The name from the last row must still stand there.
  line->Lose(Request::GUILD_INFO);
  player.game.Heartbeat();
  ASSERT_TRUE(player.Await([&] { return line->lost(); }));
  player.Rest();
  EXPECT_TRUE(player.Shows("灯笼"));
}

}  // namespace
