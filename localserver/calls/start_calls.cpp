// The calls of start-up and sign-in.
#include "base/codec/json.h"
#include "base/text/text.h"
#include "base/value/value_path.h"
#include "localserver/calls/call.h"
#include "localserver/players/letters.h"
#include "protocol/constants.h"

namespace localserver {
namespace {

// "0|" or "2|props.p1" as dotted path; a refusal when it is no part of a record.
std::string PathOf(const base::Value& wire) {
  const std::string path = base::path::ToLocal(wire.textOr(""));
  // A category is a single digit: "4" and "2.props.p1" pass, but "12.x" is refused because its
  // second character is no dot.
  if (path.empty() || path[0] < '0' || path[0] > '9' || (path.size() > 1 && path[1] != '.')) {
    throw Refusal("没有这份资料。");
  }
  return path;
}

// Apart from category 4, which is open with everything below it, paths have to match whole:
// "0.vipLevel" is given out, but asking for all of "0" is refused.
bool isPublic(const std::string& path) {
  // The last three tell a guild who wants to come in.
  return path == "4" || path.starts_with("4.") || path == "0.vipLevel" ||
         path == "0.analytics.days" || path == "7.war.now_g" || path == "7.war.now_i";
}

}  // namespace

void Versions(Call& call) { call.returndata().Set("cfgVerArr", call.world.tables.versions()); }

void OneTable(Call& call) {
  for (const base::Value& wanted : call.payload["p"].items()) {
    std::string name = wanted.textOr("");
    // "hero|" asks for the table "hero". One unknown name is enough to refuse the call.
    if (name.ends_with('|')) name.pop_back();
    const base::Value& table = call.world.tables.Get(name);
    if (table.isNone()) throw Refusal("没有配置表 " + name + "。");
    call.returndata().Set(name, table);
  }
}

void Heartbeat(Call& call) {
  call.Set("timestamp", call.world.now());
  call.Set("activities", base::Value::Record({{"ico", ""}, {"btns", base::Value::Record()}}));
  base::Value data = call.returndata();
  data.Set("plist", GoodsOnSale(call.world));
  const Letters letters(call.world, call.player);
  data.Set("msgNumber", letters.count());
  data.Set("chatisNew", letters.heard());
  call.world.orders.TellOfPurchase(call);
}

// Without a uid the caller reads his own record, where the public list does not apply. Each part
// is merged in under its own path, so one call can ask for several.
void Record(Call& call) {
  const std::string uid = call.payload["uid"].textOr(call.player.uid());
  const bool own = uid == call.player.uid();
  if (!own && !call.world.isPlayer(uid)) throw Refusal("没有这位玩家。");
  for (const base::Value& wanted : call.payload["p"].items()) {
    const std::string path = PathOf(wanted);
    if (!own && !isPublic(path)) throw Refusal("这份资料不公开。");
    base::Value part = own ? call.player.Get(path) : call.world.PartOf(uid, path);
    // Each category that was asked for is there.
    if (part.isNothing() && path.size() == 1) part = base::Value::Record();
    // A missing part deeper down, such as "2.props.p1", is left out of the answer.
    if (!part.isNothing()) base::path::Merge(call.returndata(), part, path);
  }
}

void Store(Call& call) {
  constexpr std::size_t kLongest = 256 << 10;  // bytes of a client's local store
  const int category = call.payload["vi"].toInt();
  const std::string key = call.payload["vk"].textOr("");
  const base::Value& value = call.payload["vv"];
  if (category == 9 && key == "cookie") {
    if (!value.isRecord()) throw Refusal("不能保存。");
    if (base::WriteJson(value).value_or("").size() > kLongest) throw Refusal("内容太长。");
    return call.player.Keep("9.cookie", value);
  }
  constexpr std::string_view kGuide = "guideRemember.";
  // substr throws when it starts behind the end, hence the min: a key shorter than the prefix
  // gives an empty step, which is refused below.
  const std::string step = key.substr(std::min(key.size(), kGuide.size()));
  // With no dot or bar in the step, what is written below lands directly under "0.guideRemember".
  if (category != 0 || !key.starts_with(kGuide) || step.empty() || step.size() > 64 ||
      step.find_first_of(".|") != step.npos) {
    throw Refusal("不能保存。");
  }
  if (step == protocol::kFirstFightWon || step == protocol::kFirstFightLeft) {
    call.world.EndFirstFight(call.player, step == protocol::kFirstFightWon);
  }
  // Whatever value the client sent, a step is remembered as 1.
  call.player.Set("0." + key, 1);
  call.player.Repeat("0." + key);
}

void Count(Call&) {}

}  // namespace localserver
