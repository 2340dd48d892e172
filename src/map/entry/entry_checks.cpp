#include "map/entry/entry_checks.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "base/text/text.h"
#include "common/record_tree.h"
#include "common/time/time_windows.h"
#include "protocol/constants.h"

namespace map {
namespace {

using base::ReplaceFirst;
using protocol::Goods;

struct Asked {
  const MapData& data;
  const core::Player& player;
  const Choice& choice;
  const Value& stage;
  Entry& entry;

  std::string text(const char* key) const { return data.text(key); }
  std::string named(const char* key) const {
    return ReplaceFirst(text(key), "@name@", stage["name"].textOr(""));
  }
};
using Answer = std::optional<Refusal>;

Answer CheckVersion(const Asked& asked) {
  const std::string highest = asked.stage["maxVer"].textOr(""),
                    lowest = asked.stage["minVer"].textOr("");
  if (common::JudgeVer(protocol::ver, highest) > 0) return Refusal{asked.text("verTip0")};
  if (common::JudgeVer(lowest, protocol::ver) > 0) return Refusal{asked.text("verTip1")};
  return {};
}

// ---- Activities

Answer CheckTime(const Asked& asked) {
  if (common::InTimeArr(asked.data.now(), asked.stage["joinTime"])) return {};
  const std::string when = asked.stage["jointTimeIntr"].textOr("");
  return Refusal{asked.named("cantGoinfb_time") + asked.data.WithOpening(when, asked.stage)};
}

Answer CheckDemand(const Asked& asked) {
  if (asked.player.Meets(asked.stage["joinDemand"])) return {};
  return Refusal{asked.named("cantGoinfb_demand") + asked.stage["joinDemandIntr"].textOr("")};
}

std::string NameOf(const Asked& asked, const core::Amount& cost) {
  if (cost.kind == Goods::Item) {
    return asked.data.game.tables.item(cost.item)["name"].textOr(cost.item);
  }
  return asked.data.language()["costArr"][int(cost.kind)].textOr("");
}

Answer CheckCosts(const Asked& asked) {
  std::vector<std::string> lacking;
  bool onlyStamina = true;
  for (const Value& row : asked.stage["cost"][0].items()) {
    const core::Amount cost = core::Amount::Of(row);
    if (cost.kind == Goods::Stamina) asked.entry.sltLife = row["num"].toText();
    if (!asked.player.Lacks(cost)) continue;
    lacking.push_back(NameOf(asked, cost));
    onlyStamina &= cost.kind == Goods::Stamina;
  }
  if (lacking.empty()) return {};
  return Refusal{ReplaceFirst(asked.named("cantGoinfb_cost"), "@cost@", base::Join(lacking, ",")),
                 onlyStamina ? Refusal::Hungry : Refusal::Closing};
}

Answer CheckPlays(const Asked& asked) {
  const int most = asked.stage["maxTimes"].toInt();
  const int used = asked.data.usedPlays(asked.choice.stage);
  if (most <= 0 || used < most) return {};
  const Value& prices = asked.stage["buyTimesCost"];
  if (prices.size() > 0) {
    const std::string price = common::EntryByLevel(prices, used - most).toText();
    return Refusal{ReplaceFirst(asked.text("buyFBtime"), "@cost@", price), Refusal::MorePlays};
  }
  const std::string type = asked.stage["type"].toText();
  const char* key = type == "0" ? "fbtimeOver0" : type == "1" ? "fbtimeOver1" : "fbtimeOver";
  return Refusal{asked.data.WithOpening(asked.text(key), asked.stage), Refusal::Plain};
}

Answer CheckSharedPlays(const Asked& asked) {
  if (asked.stage["type"].toText() != "0") return {};
  const common::SharedPlays plays = asked.data.sharedPlays();
  if (plays.left > 0) return {};
  return Refusal{ReplaceFirst(asked.text("buyFBtime0"), "@money@", std::to_string(plays.price)),
                 Refusal::OnePlay};
}

// ---- The story, and stages of other screens

Answer CheckStamina(const Asked& asked) {
  const int cost = asked.stage["costLife"].toInt();
  if (cost <= asked.player.Owns(Goods::Stamina)) {
    asked.entry.sltLife = std::to_string(cost);
    return {};
  }
  const Selection& stage = asked.choice.stage;
  const bool isStory = stage.group != MapData::kHandedIn;
  const Value& named = isStory ? asked.data.mapCfg["group" + stage.group] : asked.stage;
  const std::string text =
      ReplaceFirst(asked.text("cantGoinWar"), "@name@", named["name"].textOr(""));
  return Refusal{ReplaceFirst(text, "@instance@", std::to_string(stage.place().instance + 1)),
                 Refusal::Hungry};
}

// ---- The hero

// How far his sum of properties is below what the stage suggests.
double DegreeOf(const Value& suggested, const core::Worth& worth) {
  double wanted = 0, owned = 0;
  for (const auto& [key, value] : suggested.entries()) {
    if (!core::Worth::has(key)) return 0;  // nobody can be measured by it
    wanted += value.toNumber();
    owned += worth[key].total();
  }
  return wanted > 0 ? std::min(std::max((wanted - owned) / wanted * 0.3, 0.0), 1.0) : 0;
}

Answer CheckHero(const Asked& asked) {
  const auto roles = asked.stage["roles"].items();
  const std::string& named = asked.choice.sltRole;
  asked.entry.sltRole = named.empty() ? asked.choice.role : named;
  if (roles.empty() || asked.entry.sltRole.empty()) return {};
  std::size_t place = Value(asked.choice.role).toInt();
  if (!named.empty()) {
    const auto found =
        std::ranges::find(roles, named, [](const Value& key) { return key.toText(); });
    if (found == roles.end()) return {};
    place = found - roles.begin();
  }
  if (place >= roles.size()) return Refusal{asked.text("roleClock")};
  asked.entry.sltRole = roles[place].toText();
  const core::Hero hero = asked.player.heroes.OfType(asked.entry.sltRole);
  if (!hero.isAwake()) return Refusal{asked.text("roleClock")};
  const Value& suggested = asked.stage["suggest"][place];
  if (suggested.isRecord()) {
    asked.entry.sltBattlePower = DegreeOf(suggested, asked.player.heroes.WorthOf(hero));
  }
  return {};
}

using Check = Answer (*)(const Asked&);
constexpr Check kActivity[] = {CheckVersion, CheckTime,        CheckDemand, CheckCosts,
                               CheckPlays,   CheckSharedPlays, CheckHero};
constexpr Check kOther[] = {CheckVersion, CheckStamina, CheckHero};

}  // namespace

Answer CheckEntry(const MapData& data, const Choice& choice, Entry& entry) {
  const Asked asked{data, data.player, choice, data.getNowIns(choice.stage), entry};
  const bool isActivity = choice.stage.group == MapData::kActivity;
  for (const Check check : isActivity ? std::span<const Check>(kActivity) : kOther) {
    if (Answer refusal = check(asked)) return refusal;
  }
  return {};
}

}  // namespace map
