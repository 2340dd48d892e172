#include "localserver/players/letters.h"

#include <algorithm>
#include <tuple>

#include "base/codec/json.h"
#include "base/time/dates.h"
#include "localserver/calls/refusal.h"
#include "localserver/players/goods.h"

namespace localserver {
namespace {

using base::Value;

constexpr std::size_t kLettersKept = 100;  // no client is told of more
constexpr std::size_t kTalksKept = 100;
constexpr std::size_t kMessagesKept = 50;  // of each talk
constexpr std::int64_t kDay = 24 * 3'600'000;
constexpr int kSoonest = 15'000, kLatest = 60'000;  // ms until a neighbour answers

std::string Json(const Value& value) { return base::WriteJson(value).value_or("{}"); }

// Without the marks of the server's own.
std::string ContentOf(const Value& letter) {
  Value content = letter.Clone();
  content.Remove("id");
  content.Remove("ptime");
  return Json(content);
}

// Nothing is lost with it: it holds no gift, and the house does not want it kept.
bool MayGo(const Value& letter) { return letter["props"].size() == 0 && letter["nd"].toInt() == 0; }

}  // namespace

Letters::Letters(World& world, Player& player)
    : world_(world), player_(player), box_(player.Get("letters")) {
  if (!box_.isRecord()) Welcome();
  DropOutdated();
  TakeAnswers();
}

void Letters::Welcome() {
  box_ = base::ParseJson(R"({"count":0,"heard":0,"list":[],"talks":{},"answers":[]})");
  const auto texts = world_.content.Read("server/letters.json");
  Value list = box_["list"];
  const Value all = base::ParseJson(texts ? texts->view() : "");
  for (const Value& text : all.items()) {
    Value letter = text.Clone();
    letter.Set("id", list.size() + 1);
    letter.Set("ptime", world_.nowText());
    if (const int days = text["days"].toInt())
      letter.Set("endT", TimeText(world_.now() + days * kDay));
    letter.Remove("days");
    list.Push(letter);
  }
  box_.Set("count", list.size());
  Keep();
}

// The device's clock may be wrong for an evening: a letter with a gift loses its date alone.
void Letters::DropOutdated() {
  Value list = box_["list"];
  for (int i = int(list.size()) - 1; i >= 0; --i) {
    Value letter = list[i];
    const std::string end = letter["endT"].textOr("");
    if (end.empty() || end > world_.nowText()) continue;
    letter["props"].size() > 0 ? letter.Remove("endT") : list.Remove(std::to_string(i));
    Keep();
  }
}

Value Letters::All(int most) const {
  Value all = Value::List();
  const auto letters = box_["list"].items();
  for (auto letter = letters.rbegin(); letter != letters.rend() && int(all.size()) < most;
       ++letter) {
    const Value envelope =
        Value::Record({{"pushTime", (*letter)["ptime"]}, {"msgStr", ContentOf(*letter)}});
    all.Push(Value::Record({{"id", (*letter)["id"]}, {"msg", Json(envelope)}}));
  }
  return all;
}

void Letters::Receive(Value letter) {
  const int number = count() + 1;
  letter.Set("id", number);
  letter.Set("ptime", world_.nowText());
  Value list = box_["list"];
  list.Push(letter);
  if (list.size() > kLettersKept) {
    const auto letters = list.items();
    list.Remove(std::to_string(std::ranges::find_if(letters, MayGo) - letters.begin()));
  }
  box_.Set("count", number);
  Keep();
}

Value Letters::Find(const std::string& id) const {
  const auto letters = box_["list"].items();
  const auto found = std::ranges::find_if(
      letters, [&](const Value& letter) { return letter["id"].toText() == id; });
  return found == letters.end() ? Value() : *found;
}

void Letters::Delete(const std::string& id) {
  const Value letter = Find(id);
  if (!letter.isRecord()) return;
  if (letter["nd"].toInt() != 0) throw Refusal("这封信要留着。");
  Value list = box_["list"];
  for (std::size_t i = 0; i < list.size(); ++i) {
    if (list[i].same(letter)) list.Remove(std::to_string(i--));
  }
  Keep();
}

Value Letters::TakeGifts(const std::string& id) {
  Value letter = Find(id);
  if (letter["props"].size() == 0) throw Refusal("这封信里没有礼物了。");
  for (const Value& prop : letter["props"].items()) {
    Give(world_, player_, "", Amount(Goods::Item, prop["num"].toInt(), prop["id"].toText()),
         Value::Record());
  }
  letter.Remove("props");
  letter.Remove("endT");
  const Value answer = Value::Record({{"id", letter["id"]},
                                      {"msgObj", Value::Record({{"msgStr", ContentOf(letter)}})},
                                      {"del", letter["msg"].toBool() ? 0 : 1}});
  Keep();
  if (!letter["msg"].toBool()) Delete(id);
  return answer;
}

// ---- Other players

// The one that is missed least: with nobody whom the player follows or has written to, read
// already, or the oldest.
std::string Letters::LeastTalk(const std::string& except) const {
  std::tuple<bool, bool, bool, std::string, std::string> least{true, true, true, "~", ""};
  for (const auto& [key, talk] : box_["talks"].entries()) {
    const std::string uid(key);
    const auto isOwn = [&](const Value& message) { return message["who"].text() == player_.uid(); };
    const bool isFriend = player_.Get("5.attention.u" + uid).isRecord();
    const bool hasSpoken = std::ranges::any_of(talk.items(), isOwn);
    const std::string latest = talk[talk.size() - 1]["ptime"].toText();
    if (uid == except) continue;
    least = std::min(least, {isFriend, hasSpoken, box_["unread"].has(uid), latest, uid});
  }
  return std::get<4>(least);
}

void Letters::MarkAsRead(const std::string& uid) {
  if (!box_["unread"].has(uid)) return;
  Value(box_["unread"]).Remove(uid);
  Keep();
}

void Letters::Hear(const std::string& uid, const std::string& who, const std::string& text) {
  Value talks = box_["talks"];
  if (!talks[uid].isList()) talks.Set(uid, Value::List());
  Value talk = talks[uid];
  talk.Push(Value::Record({{"who", who}, {"ptime", world_.nowText()}, {"msg", text}}));
  while (talk.size() > kMessagesKept) talk.Remove("0");
  if (!box_["unread"].isRecord()) box_.Set("unread", Value::Record());
  Value unread = box_["unread"];
  if (who == player_.uid()) {
    unread.Remove(uid);
  } else {
    unread.Set(uid, 1);
    box_.Set("heard", heard() + 1);
  }
  while (talks.size() > kTalksKept) {
    const std::string least = LeastTalk(uid);
    talks.Remove(least);
    unread.Remove(least);
  }
  Keep();
}

Value Letters::Talks(int most) const {
  std::vector<std::pair<std::string, std::string>> latest;
  for (const auto& [uid, talk] : box_["talks"].entries()) {
    latest.emplace_back(talk[talk.size() - 1]["ptime"].toText(), uid);
  }
  std::ranges::sort(latest, std::greater());
  Value talks = Value::Record();
  for (const auto& [time, uid] : latest) {
    if (int(talks.size()) == most) break;
    const Value& talk = box_["talks"][uid];
    talks.Set(uid, Value::Record({{"ptime", time},
                                  {"userName", world_.NameOf(uid)},
                                  {"msg", talk[talk.size() - 1]["msg"]},
                                  {"userHead", ""}}));
  }
  return talks;
}

Value Letters::Talk(const std::string& uid, int most) const {
  Value texts = Value::List();
  const auto messages = box_["talks"][uid].items();
  const std::size_t count = std::min<std::size_t>(messages.size(), std::max(most, 0));
  for (const Value& message : messages.last(count)) texts.Push(Json(message));
  return texts;
}

void Letters::AwaitAnswer(const std::string& uid) {
  const std::int64_t at = world_.now() + kSoonest + world_.random.below(kLatest - kSoonest);
  Value(box_["answers"]).Push(Value::Record({{"uid", uid}, {"at", at}}));
  Keep();
}

void Letters::TakeAnswers() {
  Value answers = box_["answers"];
  for (int i = int(answers.size()) - 1; i >= 0; --i) {
    const std::int64_t wait = answers[i]["at"].toInt64() - world_.now();
    if (wait > 0 && wait <= kLatest) continue;  // nobody takes longer: the clock was wrong then
    const std::string uid = answers[i]["uid"].toText();
    answers.Remove(std::to_string(i));
    const Value& texts = world_.neighbours[uid]["answers"];
    if (texts.size() > 0) Hear(uid, uid, texts[world_.random.below(int(texts.size()))].toText());
  }
}

}  // namespace localserver
