// A month of a player who does what comes to his mind, beside a plain list of what he should own.
// His client hears of it as a real one does, and the server often starts anew.
#include <map>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/numbers/random.h"
#include "base/text/text.h"
#include "base/value/value_path.h"
#include "common/rules/mission_rules.h"
#include "common/rules/story_rules.h"
#include "localserver/calls/call.h"
#include "localserver/players/letters.h"
#include "platform/storage/files.h"
#include "protocol/goods.h"
#include "tests/support/temporary.h"

namespace localserver {
namespace {

using base::Value;
using protocol::Goods, protocol::Request;

// By the names of tables: money, items, clothes, and whom he follows or blocks.
using Owned = std::map<std::string, int>;

// Plays thirty days of random acts against a World in the same program and keeps three accounts of
// one player: the server's record, client_ as the replies have built it, and owned_ as the test
// reckons it. An act sends its request through Ask(), which lets Hear() bring client_ up to date;
// if it is granted, the act books price and gain in owned_ with Pay() and this function. The
// accounts must agree after every act and after each restart in SignIn(). An entry that comes to 0
// is erased, or the maps would differ where one lacks the item.
void Add(Owned& owned, const std::string& what, int number) {
  if ((owned[what] += number) == 0) owned.erase(what);
}

// Counts by id, wherever a thing lies: two places with 3 and 4 of an item make 7, and a dress worn
// by a role counts like one in the wardrobe. Keys of the two lists bring their own u, as in
// attentionu101.
Owned OwnedBy(const Value& record) {
  Owned owned;
  for (const char* money : {"gameMoney", "userMoney"})
    Add(owned, money, record["0"][money].toInt());
  for (const Value& hero : record["1"]["roles"].items()) {
    Add(owned, hero["dress"]["dress0"]["id"].toText(), 1);
  }
  for (const Value& item : record["2"]["props"].items()) {
    Add(owned, item["id"].toText(), item["num"].toInt());
  }
  for (const Value& clothing : record["2"]["fas"].items()) Add(owned, clothing["id"].toText(), 1);
  for (const char* list : {"attention", "goout"}) {
    for (const std::string& uid : record["5"][list].keys()) Add(owned, list + uid, 1);
  }
  return owned;
}

class Month : public testing::Test {
 protected:
  void SignIn() {
    // The old World goes first, so that the new one has the data folder to itself.
    world_.reset();
    world_ = std::make_unique<World>(
        World::Options{.data = folder_.path("data"),
                       .content = platform::storage::Files::UsualPlaces().application,
                       .epochMs = [this] { return now_; },
                       .newcomer = R"({"0":{"gameMoney":90000,"userMoney":900,"tl":9000}})"},
        "");
    // He is made at the first sign-in only; later he is found in the data folder, and the
    // newcomer's money is not given again.
    if (!world_->Find(kMe)) world_->Make(kMe);
    world_->Welcome(kMe);
    client_ = Read(R"(["0|","1|","2|","4|","5|","6|","7|"])");
  }

  // ---- What he does

  void Buy() {
    const std::string id = "prop" + Any(GoodsOnSale(*world_)).toText();
    const int number = 1 + random_.below(3);
    if (!Ask(Request::BUY_NORMAL_PROP, {{"id", id}, {"num", number}})) return;
    const Value& item = Table("propsCon")[id];
    // Reckoned from the table, not from the reply, so a wrong price on the server shows: 3 at 10
    // cost 30.
    Pay(protocol::MoneyOf(item["buyMoney"].toInt()), number * item["buyPrice"].toInt());
    Add(owned_, id, number);
  }
  // He uses, sells or throws away, often the last one.
  void Part() {
    const Value& bag = client_["2"]["props"];
    if (bag.size() == 0) return;
    const std::string place = bag.keys()[random_.below(int(bag.size()))];
    // Copied before Ask(), since Hear() may delete this very place from client_ while bag still
    // refers to it.
    const std::string id = bag[place]["id"].toText();
    const int number = random_.below(3) ? bag[place]["num"].toInt() : 1;
    constexpr Request kWays[] = {Request::USE_PROP, Request::SELL_NORMAL_PROP, Request::THROW_PROP};
    const Request way = kWays[random_.below(3)];
    if (!Ask(way, {{"id", place}, {"num", number}})) return;
    Add(owned_, id, -number);
    if (way == Request::SELL_NORMAL_PROP) {
      // A negative price is a gain: 2 sold at 5 are Pay(Gold, -10), which adds 10.
      Pay(Goods::Gold, -number * Table("propsCon")[id]["price"].toInt());
    }
  }
  void Fight() {
    const int stage = random_.below(common::StageCount(Table("instance"), 0));
    Value form = Value::Record(
        {{"gameType", 0}, {"roleid", "role0"}, {"gr_id", "0"}, {"in_id", stage}});
    if (!Ask(Request::FIGHT_TICKET, form)) return;
    const Value signer = reply_["returndata"]["algorithmParam"];
    // Ties the report to this fight: now_s_rand reached client_ through Hear(), and the text 9000
    // has to equal ctime below.
    const std::string proof = base::Md5(client_["7"]["war"]["now_s_rand"].toText() + "9000");
    const Value report = Value::Record({{"ctime", 9000},
                                        {"combo", 30},
                                        {"isWin", 1},
                                        {"now_s_rand_md5", proof},
                                        {"algorithm", base::Md5(proof + signer.toText())}});
    // Once a ticket is granted the report must be too. What was won is known only from the reply,
    // so the books take it from there.
    ASSERT_TRUE(Ask(Request::FIGHT_RESULT, report)) << reply_["error"].toText();
    const Value& won = reply_["returndata"];
    Pay(Goods::Gold, -won["gameMoney"].toInt());
    Pay(Goods::Diamonds, -won["userMoney"].toInt());
    for (const auto& [id, item] : won["props"].entries()) {
      Add(owned_, std::string(id), item["num"].toInt());
    }
  }
  void Claim() {
    // Judged by client_, so what he sees as complete the server must grant.
    const Value done =
        Value::ListOf(common::MissionsOf(Table("dayMission"), client_, world_->today()).complete);
    const Value mission = Any(done);
    if (!mission.isRecord()) return;
    ASSERT_TRUE(Ask(Request::DAILY_MISSION, {{"index", mission["index"]}, {"doType", 1}}));
    Pay(Goods::Gold, -mission["reward"]["gameMoney"].toInt());
    Pay(Goods::Diamonds, -mission["reward"]["userMoney"].toInt());
    for (const Value& item : mission["reward"]["props"].items()) {
      Add(owned_, item[0].toText(), item[1].toInt());
    }
  }
  void Train() {
    const std::string skill = random_.below(2) ? "wsL" : "ssL";
    // Read before Ask(), since a granted lesson raises the level, and the price is that of the
    // level he had.
    const std::string level = "n" + client_["1"]["roles"]["role0"][skill].toText();
    if (!Ask(Request::SKILL_LEVEL, {{"roleid", "role0"}, {"ski", skill}})) return;
    PayAll(Table("roleCon")["role0"]["skillLevelUpCon"][skill][level]["need"]);
  }
  void Wake() {
    const bool feeds = random_.below(8);
    if (!Ask(feeds ? Request::ROLE_GROW : Request::ROLE_UNLOCK, {{"roleid", "role1"}})) return;
    for (const Value& item : Table("roleCon")["role1"][feeds ? "growProp" : "unlockProp"].items()) {
      Add(owned_, item["id"].toText(), -item["num"].toInt());
    }
  }
  void Dress() {
    const std::string id = "fas" + std::to_string(random_.below(8));
    if (!Ask(Request::CLOTH_BUY, {{"id", id}, {"num", 1}})) return;
    const Value& clothing = Table("propsConFas")[id];
    Pay(protocol::MoneyOf(clothing["buyMoney"].toInt()), clothing["buyPrice"].toInt());
    Add(owned_, id, 1);
  }
  // The chapter's two chests: one for all stages won, one for the best grades.
  void OpenChests() {
    if (Ask(Request::CHAPTER_PASS_REWARD, {{"gr_id", "0"}})) Pay(Goods::Diamonds, -20);
    if (!Ask(Request::CHAPTER_BEST_REWARD, {{"gr_id", "0"}})) return;
    Pay(Goods::Diamonds, -50);
    Add(owned_, "fas6", 1);
  }
  // On the page of the web; his client hears of it with the next heartbeat.
  void PayForDiamonds() {
    const std::string pack = "prop" + std::to_string(601 + random_.below(3));
    Form wish = {{"uid", kMe}, {"propsid", pack}, {"num", "1"}};
    // Paid past Ask(), so client_ knows nothing until the heartbeat; without it the comparison of
    // client_ with the books would fail.
    world_->orders.Pay(*world_, world_->orders.Enter(*world_, wish).id);
    Ask(Request::HEARTBEAT, {});
    Pay(Goods::Diamonds, -Table("propsCon")[pack]["userMoney"].toInt());
  }
  void Meet() {
    const std::string uid =
        world_->neighbours.keys()[random_.below(int(world_->neighbours.size()))];
    const bool follows = random_.below(2), ends = random_.below(2);
    ASSERT_TRUE(Ask(follows ? Request::USER_ATTENTION : Request::USER_BLACKLIST,
                    {{"uid", uid}, {"act", int(ends)}}));
    const std::string entry = (follows ? "attentionu" : "gooutu") + uid;
    // Set or erased, not added: following twice is still one entry, and ending what never began is
    // allowed. The casts give both branches one type.
    ends ? void(owned_.erase(entry)) : void(owned_[entry] = 1);
  }
  void Unpack() {
    const std::string id = std::to_string(1 + random_.below(3));
    // Cloned before Ask(), since the letter lives in the same program and may lose its gifts when
    // they are taken.
    const Value gifts = Letters(*world_, *world_->Change(kMe)).Find(id)["props"].Clone();
    if (!Ask(Request::MAIL_GETMSGPROP, {{"eid", id}})) return;
    for (const Value& gift : gifts.items()) Add(owned_, gift["id"].toText(), gift["num"].toInt());
  }
  void ComeBack() {
    if (Ask(Request::OFFLINE_AWARD, {})) Pay(Goods::Gold, -500);
  }
  void LookRound() { Ask(Request::PLAYER_LOOKUP, {{"uidArr", Value::List({"101"})}}); }

  void Live() {
    // An act listed more often comes more often: of 17 entries Part has three, Buy and Meet two
    // each.
    constexpr void (Month::*kActs[])() = {
        &Month::Buy,           &Month::Buy,      &Month::Part,      &Month::Part,
        &Month::Part,          &Month::Fight,    &Month::Claim,     &Month::Train,
        &Month::Wake,          &Month::Dress,    &Month::Meet,      &Month::Meet,
        &Month::Unpack,        &Month::ComeBack, &Month::LookRound, &Month::OpenChests,
        &Month::PayForDiamonds};
    (this->*kActs[random_.below(std::size(kActs))])();
  }

  // The daily tasks in his list.
  std::string TasksOf(const Value& record) {
    const auto [complete, open] = common::MissionsOf(Table("dayMission"), record, world_->today());
    std::string tasks;
    for (const Value& mission : complete) tasks += mission["title"].toText() + "! ";
    for (const Value& mission : open) tasks += mission["title"].toText() + " ";
    return tasks;
  }

  static constexpr const char* kMe = "10001";
  std::int64_t now_ = 1'767'223'800'000;  // half an hour later a day begins, as he plays
  // A fixed seed: a failure comes back on the same day and at the same act.
  base::Random random_{1};
  std::unique_ptr<World> world_;
  Value client_, reply_;
  Owned owned_;

 private:
  const Value& Table(const char* name) const { return world_->tables.Get(name); }
  Value Any(const Value& list) { return list[random_.below(int(list.size()))]; }

  void Pay(Goods money, int number) {
    Add(owned_, std::string(protocol::GoodsOf(money)->key), -number);
  }
  void PayAll(const Value& costs) {
    for (const Value& cost : costs.items()) {
      const auto kind = static_cast<Goods>(cost["type"].toInt());
      if (kind == Goods::Item) Add(owned_, cost["id"].toText(), -cost["num"].toInt());
      if (kind == Goods::Gold || kind == Goods::Diamonds) Pay(kind, cost["num"].toInt());
    }
  }

  // True when it was granted. Of a look-up the client reads nothing but what it asked for.
  bool Ask(Request request, const Value& form) {
    reply_ = Answer(*world_, kMe, int(request), form);
    // Heard even when refused, as a refusal too may bring acts or updates.
    if (request > Request::PLAYER_LOOKUP) Hear();
    return reply_["msg"].text() == "ok";
  }
  bool Ask(Request request, std::initializer_list<std::pair<std::string_view, Value>> form) {
    return Ask(request, Value::Record(form));
  }
  // A copy: the server lives in the same program.
  Value Read(const std::string& parts) {
    // Goes round Ask(), so reply_ stays as it was when Hear() reads a part anew.
    const Value form = Value::Record({{"p", base::ParseJson(parts)}});
    return Answer(*world_, kMe, int(Request::GETINFO_USER), form)["returndata"].Clone();
  }
  void Hear() {
    const Value acts = reply_["act"], updates = reply_["update"];
    for (const Value& act : acts.items()) {
      const auto words = base::Split(act.text(), "|");
      if (words[0] != "delobj" && words[0] != "refobj") continue;
      // For refobj too: merged over the old part, the fresh one would leave standing what the
      // server has dropped.
      base::path::Delete(client_, words[1]);
      if (words[0] == "refobj") {
        base::path::Merge(client_, Read("[\"" + base::path::ToWire(std::string(words[1])) + "\"]"));
      }
    }
    for (const Value& update : updates.items()) {
      const auto words = base::Split(update.text(), "|");
      // 0|gameMoney|150 sets 0.gameMoney to 150. A plain word is no JSON and parses to nothing, so
      // its text is kept.
      const Value value = base::ParseJson(words[2]);
      base::path::Merge(client_, value.toBool() ? value : Value(words[2]),
                        std::string(words[0]) + "." + std::string(words[1]));
    }
  }

  const Temporary folder_;
};

TEST_F(Month, EndsWithWhatHeHasEarned) {
  constexpr std::int64_t kHour = 3'600'000;
  SignIn();
  // Taken over once; from here on only the acts change it, through all restarts.
  owned_ = OwnedBy(client_);
  for (int day = 0; day < 30; ++day) {
    for (int i = 0; i < 60; ++i) {
      Live();
      now_ += kHour / 60;
      // If this one fails, the server reckoned an act differently; if only the next, the reply
      // kept something from the client.
      ASSERT_EQ(OwnedBy(world_->Find(kMe)->record()), owned_) << "day " << day << ", act " << i;
      ASSERT_EQ(OwnedBy(client_), owned_) << "as he sees it; day " << day << ", act " << i;
      ASSERT_EQ(TasksOf(client_), TasksOf(world_->Find(kMe)->record())) << "day " << day;
    }
    // With the 60 minutes of acts that makes 24 hours, so each day turns after the thirtieth act.
    now_ += 23 * kHour;
    SignIn();
    ASSERT_EQ(OwnedBy(client_), owned_) << "after day " << day;
  }
  EXPECT_TRUE(owned_.contains("fas6")) << "no chest was opened";
}

}  // namespace
}  // namespace localserver
