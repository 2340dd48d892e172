// Who belongs to which guild: founding, applying, answering, jobs and leaving.
#include <fmt/format.h>

#include "localserver/guilds/guild_desk.h"
#include "localserver/players/goods.h"
#include "localserver/players/names.h"

namespace localserver {

using base::Value;

namespace {

constexpr std::size_t kLongestText = 100;  // of notices, declarations and applications
constexpr std::size_t kMostApplications = 50;  // that wait for an answer

void CheckName(const GuildDesk& desk, const std::string& name) {
  const int most = desk.rules()["maxGangName"].intOr(8);
  if (!IsName(name, 2, std::size_t(most))) {
    throw Refusal(fmt::format("联盟的名字要用2到{}个汉字、字母或数字。", most));
  }
  for (const Value& other : desk.book["all"].items()) {
    if (other["name"].toText() == name) throw Refusal("已经有联盟叫这个名字了。");
  }
}

std::string PictureNumber(const GuildDesk& desk, const Value& wanted) {
  const int number = wanted.toInt();
  if (wanted.isNothing() || number < 0 || number >= desk.rules()["maxGangPicNum"].toInt()) {
    throw Refusal("没有这个徽章。");
  }
  return std::to_string(number);
}

std::string TextOf(const Value& given) {
  const std::string text = given.textOr("");
  if (base::Utf16Length(text) > kLongestText) throw Refusal("写得太长了。");
  return text;
}

// Another member of the caller's guild.
std::string OtherMember(const GuildDesk& desk, const Value& uid) {
  const std::string who = uid.toText();
  if (who == desk.me() || !desk.guild["man"].has(MemberKey(who))) {
    throw Refusal("他已经不在联盟里了。");
  }
  return who;
}

}  // namespace

// ---- Looking

void GuildList(Call& call) {
  const Value& book = call.world.guilds.data();
  Value guilds = Value::Record();
  for (const auto& [id, guild] : book["all"].entries()) {
    guilds.Set(id, Value::Record({{"id", id},
                                  {"name", guild["name"]},
                                  {"level", guild["level"]},
                                  {"num", guild["man"].size()},
                                  {"pic", guild["pic"]}}));
  }
  Value ranks = Value::List();
  for (const Value& id : book["ranks"].items()) ranks.Push(Value::List({ranks.size(), id}));
  call.returndata().Set("list_gang", Value::Record({{"gang", guilds}}));
  call.returndata().Set("list_pws", ranks);
}

void GuildInfo(Call& call) {
  const Value guild = call.world.guilds.data()["all"][call.payload["gang_id"].toText()];
  if (!guild.isRecord()) throw Refusal("没有这个联盟。");
  const bool isMember = guild["man"].has(MemberKey(call.player.uid()));
  call.returndata().Set("list_man", PictureOfGuild(call.world, guild, isMember));
}

void GuildNews(Call& call) {
  const Value guild = GuildOf(call.world.guilds.data(), call.player.uid());
  Value days = Value::Record();
  for (const Value& line : guild["log"].items()) {
    const std::string time = line[0].toText(), day = time.substr(0, 10);
    if (!days.has(day)) days.Set(day, Value::List());
    Value(days[day]).Push(Value::List({time.substr(std::min<std::size_t>(11, time.size())), line[1]}));
  }
  call.returndata().Set("gang_log_arr", days);
}

// ---- Coming and going

void CreateGuild(Call& call) {
  GuildDesk desk(call);
  if (desk.guild.isRecord()) throw Refusal("你已经有联盟了。");
  if (call.player.Get("0.vipLevel").toInt() < desk.rules()["makeVip"].toInt()) {
    throw Refusal("VIP等级还不够。");
  }
  const std::string name = call.payload["name"].textOr("");
  CheckName(desk, name);
  const int number = desk.book["next"].toInt();
  const std::string id = std::to_string(number);
  desk.book.Set("next", number + 1);
  desk.guild = Value::Record({{"id", id},
                              {"name", name},
                              {"level", 0},
                              {"pic", PictureNumber(desk, call.payload["pic"])},
                              {"info", "新开的联盟，灯还热着。"},
                              {"tip", "欢迎回家。"},
                              {"exp", 0},
                              {"founded", call.world.now()}});
  for (const char* part : {"man", "apply", "record", "pwstime"}) desk.guild.Set(part, Value::Record());
  Value(desk.book["all"]).Set(id, desk.guild);
  Join(desk.book, desk.guild, desk.me(), kLeader);
  if (desk.book["ranks"].size() < kFoughtRanks) Value(desk.book["ranks"]).Push(id);
  desk.Tell(desk.MyName() + " 开了「" + name + "」的门");
  desk.Keep(desk.rules()["makeNeed"]);
}

void ApplyToGuild(Call& call) {
  GuildDesk desk(call);
  if (desk.guild.isRecord()) throw Refusal("你已经有联盟了。");
  const Value wanted = desk.book["all"][call.payload["gang_id"].toText()];
  if (!wanted.isRecord()) throw Refusal("这个联盟已经解散了。");
  if (int(wanted["man"].size()) >= desk.Room(wanted)) throw Refusal("这个联盟已经住满了。");
  const bool hasAsked = wanted["apply"].has(MemberKey(desk.me()));
  if (!hasAsked && wanted["apply"].size() >= kMostApplications) {
    throw Refusal("申请的人太多了，等长老们看完再来吧。");
  }
  const std::string text = TextOf(call.payload["apMsg"]);
  Withdraw(desk.book, desk.me());
  Value(wanted["apply"]).Set(MemberKey(desk.me()),
                             Value::Record({{"at", call.world.nowText()}, {"apMsg", text}}));
  desk.Keep();
}

void AnswerApplication(Call& call) {
  GuildDesk desk(call);
  desk.Need(kElder);
  const std::string who = call.payload["auid"].toText();
  const bool isWelcome = call.payload["dt"].toText() == "0";
  if (!desk.guild["apply"].has(MemberKey(who))) throw Refusal("他已经不想来了。");
  if (isWelcome && int(desk.guild["man"].size()) >= desk.Room(desk.guild)) {
    throw Refusal("联盟已经住满了，升级以后再来吧。");
  }
  if (isWelcome) {
    Join(desk.book, desk.guild, who, kMember);
    desk.Tell(call.world.NameOf(who) + " 住进来了");
  } else {
    Withdraw(desk.book, who);
  }
  desk.Keep();
  desk.Show();
}

void LeaveGuild(Call& call) {
  GuildDesk desk(call);
  desk.Need();
  if (desk.job() == kLeader) throw Refusal("帮主不能丢下大家。");
  desk.Tell(desk.MyName() + " 搬走了");
  Value(desk.guild["man"]).Remove(MemberKey(desk.me()));
  desk.Keep();
}

void DissolveGuild(Call& call) {
  GuildDesk desk(call);
  desk.Need(kLeader);
  EndGuild(desk.book, desk.guild["id"].toText());
  desk.Keep(desk.rules()["dissolveNeed"]);
}

// ---- Jobs

void AppointMember(Call& call) {
  GuildDesk desk(call);
  desk.Need(kLeader);
  const std::string who = OtherMember(desk, call.payload["uid"]);
  const int job = call.payload["job"].toInt();
  if (job != kMember && job != kElder) throw Refusal("没有这个职位。");
  Value(desk.guild["man"][MemberKey(who)]).Set("job", std::to_string(job));
  desk.Tell(desk.MyName() + " 把 " + call.world.NameOf(who) +
            (job == kElder ? " 升为长老" : " 改为成员"));
  desk.Keep();
  desk.Show();
}

void ExpelMember(Call& call) {
  GuildDesk desk(call);
  desk.Need(kElder);
  const std::string who = OtherMember(desk, call.payload["auid"]);
  if (JobOf(desk.guild, who) >= desk.job()) throw Refusal("你不能请他离开。");
  Value(desk.guild["man"]).Remove(MemberKey(who));
  desk.Tell(call.world.NameOf(who) + " 离开了联盟");
  desk.Keep(desk.rules()["TmemberNeed"]);
  desk.Show();
}

void SeizeGuild(Call&) { throw Refusal("还没有开放。"); }

// ---- What officers change

namespace {

struct Editable {
  const char *node, *child, *key;
  // Of what has its price: the counter of changes, and the keys of its costs.
  const char *times, *cost, *costType;
};
constexpr Editable kEditable[] = {
    {"all", "name", "name", "nameChangTimes", "changeNameCost", "changeNameCostType"},
    {"all", "pic", "pic", "picChangTimes", "changePicCost", "changePicCostType"},
    {"sel", "tip", "tip", nullptr, nullptr, nullptr},
    {"all", "info", "info", nullptr, nullptr, nullptr},
};

const Editable& EditableOf(const Value& payload) {
  for (const Editable& row : kEditable) {
    if (payload["ekey"].text() == row.node && payload["kt"].text() == row.child) return row;
  }
  throw Refusal("这里不能改。");
}

}  // namespace

void EditGuild(Call& call) {
  GuildDesk desk(call);
  desk.Need(kElder);
  const Editable& edited = EditableOf(call.payload);
  const std::string key = edited.key;
  Value value = call.payload["info"].toText();
  if (key == "name") CheckName(desk, value.toText());
  else if (key == "pic") value = PictureNumber(desk, value);
  else value = TextOf(value);
  desk.guild.Set(key, value);
  Value costs = Value::List();
  if (edited.times) {
    Value record = desk.guild["record"];
    const int times = record[edited.times].toInt();
    const int cost = desk.rules()[edited.cost][times].toInt();
    const Goods type = static_cast<Goods>(desk.rules()[edited.costType].toInt());
    record.Set(edited.times, times + 1);
    if (cost > 0) {
      costs.Push(Amount(type, cost));
      const protocol::GoodsRow* goods = protocol::GoodsOf(type);
      const std::string paid = fmt::format("花了{}{}", cost, goods ? goods->name : "");
      call.returndata().Set("takeInfo", Value::List({paid}));
    }
  }
  desk.Keep(costs);
  desk.Show();
}

void GuildWelfare(Call& call) {
  constexpr struct {
    int gold, diamonds;
  } kGifts[] = {{100, 5}, {300, 15}, {800, 40}};
  GuildDesk desk(call);
  desk.Need(kElder);
  const int level = call.payload["ft"].toInt();
  if (level < 0 || level >= int(std::size(kGifts))) throw Refusal("没有这种福利。");
  const auto [gold, diamonds] = kGifts[level];
  Value me = desk.guild["man"][MemberKey(desk.me())];
  if (me["welfare"].textOr("") == call.world.today()) throw Refusal("今天已经发过福利了，明天再来吧。");
  me.Set("welfare", call.world.today());
  int count = 0;
  for (const auto& [key, member] : desk.guild["man"].entries()) {
    if (member["job"].toInt() >= desk.job()) continue;
    ++count;
    Player* player = call.world.Change(std::string(key.substr(1)));
    if (player) player->Add("0.gameMoney", gold);
  }
  if (count == 0) throw Refusal("还没有人能收福利。");
  desk.Tell(fmt::format("{} 给大家发了福利，每人{}金币", desk.MyName(), gold));
  desk.Keep(Value::List({Amount(Goods::Diamonds, diamonds)}));
}

}  // namespace localserver
