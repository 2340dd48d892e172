// One row for each name that data may use of a fight.
#include <algorithm>
#include <cmath>

#include "stage/order/order.h"

namespace stage {

using base::Value;
using world::FightOrder;
using B = world::StageBrief;
using H = world::Fighter;

namespace {

// ---- A member's way to and from data

template <class T>
void Read(const Value& value, base::Ref<T>& member) {
  member = value.hostAs<T>();
}
void Read(const Value& value, Value& member) { member = value; }
void Read(const Value& value, std::string& member) { member = value.toText(); }
void Read(const Value& value, double& member) {
  // Data that is not a number leaves the member as it was, so a default survives a bad entry.
  const double number = value.toNumber();
  if (!std::isnan(number)) member = number;
}
void Read(const Value& value, int& member) { member = value.toInt(); }
void Read(const Value& value, bool& member) { member = value.toInt() != 0; }
void Read(const Value& value, protocol::GameType& member) {
  // The number is cast without a range check, so the member can hold a value that has no
  // enumerator.
  member = protocol::GameType(value.toInt());
}
template <class T>
void Read(const Value& value, std::optional<T>& member) {
  // The optional is filled before reading, so it counts as set even when the value turns out not
  // to be a number; a double is then 0.
  Read(value, member.emplace());
}

template <class T>
Value Tell(const T& member) {
  return member;
}
// Flags travel as 1 and 0, which is also what Read expects. This overload is preferred to the
// template for a bool.
Value Tell(bool member) { return member ? 1 : 0; }
Value Tell(protocol::GameType member) { return int(member); }
template <class T>
Value Tell(const std::optional<T>& member) {
  return member ? Tell(*member) : Value();
}

// ---- The names

// Whose word counts: that of who asks for the fight, or what the player brings unless he is told
// otherwise.
enum class Of { Asker, Player };

// Plain function pointers suffice because the lambdas capture nothing, and they let the table be
// constexpr.
struct Row {
  std::string_view name;
  Of whose;
  void (*read)(const Value& value, FightOrder& order);
  Value (*tell)(const FightOrder& order);
};

// `kPath` leads to the member, from the order on: &FightOrder::brief, &StageBrief::title.
template <auto... kPath>
constexpr Row Named(std::string_view name, Of whose = Of::Asker) {
  // The fold applies the member pointers from left to right: kBrief, &B::title becomes
  // (order.*kBrief).*(&B::title). Each path gets its own pair of functions.
  return {name, whose,
          [](const Value& value, FightOrder& order) { Read(value, (order.*....*kPath)); },
          [](const FightOrder& order) { return Tell((order.*....*kPath)); }};
}

constexpr auto kBrief = &FightOrder::brief;
constexpr auto kHero = &FightOrder::hero;

// The stage's own record in its table.
void ReadInstance(const Value& stage, FightOrder& order) {
  // Keeps a missing key apart from a 0: the first gives an empty optional, the second a set one.
  const auto kind = [&](const char* key) {
    return stage[key].isNothing() ? std::nullopt : std::optional(stage[key].toInt());
  };
  order.brief.ending = {kind("fightType"), kind("quitType"), stage["timeOutMsg"].textOr("")};
  // A missing relifeCd keeps the seconds already there, whereas the ending above is replaced as a
  // whole.
  order.brief.revival.seconds = stage["relifeCd"].intOr(order.brief.revival.seconds);
  order.brief.revival.isFree = stage["relifeNoCost"].toInt() == 1;
}

// The mark decides when a name takes effect. Asker rows go straight into the order in ReadNames;
// Player rows wait among the facts until Fill has set its defaults. Names must be unique, since
// Find stops at the first match.
constexpr Row kRows[] = {
    Named<&FightOrder::level>("gameId"),
    Named<&FightOrder::type>("gameType"),
    Named<&FightOrder::isReady>("upLoad"),
    Named<kBrief, &B::wasHere>("everIn"),
    Named<kBrief, &B::title>("msg"),
    Named<kBrief, &B::stamina>("constLife"),
    Named<kBrief, &B::difficulty>("difDegree"),
    Named<kBrief, &B::changes>("combineObject"),
    Named<kBrief, &B::comments>("danmu"),
    Named<kBrief, &B::asked>("returnData"),
    Named<kBrief, &B::revival, &world::Revival::times>("relife"),
    Named<kBrief, &B::revival, &world::Revival::costs>("relifeCost"),
    {"insObj", Of::Asker, ReadInstance, [](const FightOrder&) { return Value(); }},
    Named<kBrief, &B::banner, &world::Banner::name>("nameTexture"),
    Named<kBrief, &B::banner, &world::Banner::kind>("typeTexture"),
    Named<kBrief, &B::banner, &world::Banner::level>("level"),
    Named<kBrief, &B::banner, &world::Banner::file>("namePicture"),
    Named<kBrief, &B::look, &world::Look::arrow>("arrow"),
    Named<kBrief, &B::look, &world::Look::noRetreat>("hideRetreat"),
    Named<kBrief, &B::look, &world::Look::noAutoFight>("type"),
    Named<kBrief, &B::look, &world::Look::deafAutoFight>("isAutoButtonCanListen"),
    Named<kHero, &H::url>("fightClass"),

    Named<kBrief, &B::look, &world::Look::lifeBar>("pct", Of::Player),
    Named<kBrief, &B::look, &world::Look::specialBar>("wspct", Of::Player),
    Named<kBrief, &B::look, &world::Look::buttons>("gameBtn", Of::Player),
    Named<kBrief, &B::look, &world::Look::comments>("gameMsg", Of::Player),
    Named<kBrief, &B::look, &world::Look::floatingStick>("gameCtl", Of::Player),
    Named<kBrief, &B::assists, &world::Assists::most>("yuanZhuMax", Of::Player),
    Named<kBrief, &B::assists, &world::Assists::free>("yuanZhuFree", Of::Player),
    Named<kBrief, &B::factors, &world::Factors::skill>("skillAckFactor", Of::Player),
    Named<kBrief, &B::factors, &world::Factors::assist>("yuanZhuAckFactor", Of::Player),
    Named<kBrief, &B::factors, &world::Factors::special>("wuShuangAckFactor", Of::Player),
    Named<kHero, &H::vip>("vipLevel", Of::Player),
    Named<kHero, &H::jumps>("jump", Of::Player),
    Named<kHero, &H::character>("masterChar", Of::Player),
    Named<kHero, &H::special, &H::Special::gauge>("wushuangMax", Of::Player),
    Named<kHero, &H::special, &H::Special::attack>("wushuangValueAttackFactor", Of::Player),
    Named<kHero, &H::special, &H::Special::defence>("wushuangValueDefenceFactor", Of::Player),
};

const Row* Find(std::string_view name) {
  const auto row = std::ranges::find(kRows, name, &Row::name);
  return row == std::end(kRows) ? nullptr : row;
}

}  // namespace

// Sorts the asker's data: gameId sets the level at once, while pct, a Player name, and names
// without a row are kept as facts. A value that is nothing is skipped, so the member keeps its
// default.
void ReadNames(const Value& names, FightOrder& order) {
  for (const auto& [name, value] : names.entries()) {
    if (value.isNothing()) continue;
    const Row* row = Find(name);
    if (row && row->whose == Of::Asker) {
      row->read(value, order);
    } else {
      // Setting a Player name directly would be lost, because Fill computes many of those members
      // afresh. Facts without a row remain readable through Told.
      order.brief.facts.Set(name, value);
    }
  }
}

// Lays the kept facts over the defaults, so it has to run after these are set. No row writes to
// the facts themselves, so the loop does not change what it walks through.
void ReadWishes(FightOrder& order) {
  for (const auto& [name, value] : order.brief.facts.entries()) {
    if (const Row* row = Find(name)) row->read(value, order);
  }
}

// Needs both upload and local as records, or there is no order. The upload is kept whole, and Fill
// later takes the story place from it, not from the names in local.
std::optional<FightOrder> OrderOf(const Value& request) {
  const Value &upload = request["upload"], &local = request["local"];
  if (!upload.isRecord() || !local.isRecord()) return std::nullopt;
  FightOrder order{.upload = upload, .closeOpen = request["closeOpen"]};
  ReadNames(local, order);
  return order;
}

// A name with a row is answered from the order's member, even if a fact of that name exists; until
// ReadWishes has run, the two may differ. insObj has a row but tells nothing back.
Value Told(const FightOrder& order, std::string_view name) {
  const Row* row = Find(name);
  return row ? row->tell(order) : order.brief.facts[name];
}

}  // namespace stage
