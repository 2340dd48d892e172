#include "map/entry/fight_request.h"

#include <fmt/format.h>

#include "base/text/text.h"
#include "stage/order/order.h"

namespace map {

using protocol::GameType;
using world::FightOrder;

namespace {

// What the loading card says.
std::string LoadingText(const MapData& data, const Selection& stage, const Value& record) {
  constexpr int kActivityName = 3;
  const Value& types = data.language()["typeString"];
  std::string level = record["name"].textOr("");
  if (stage.group == MapData::kActivity) {
    level = types[kActivityName].textOr("") + level;
  } else if (stage.group != MapData::kHandedIn) {
    const common::StagePlace place = stage.place();
    level = fmt::format("{} {}-{}", types[record["type"].toInt()].textOr(""), place.group + 1,
                        place.instance + 1);
  }
  return base::ReplaceFirst(data.text("tryconnect"), "@level@", level);
}

// What the stage's table tells of its fight.
void ReadTable(const Value& record, const std::string& hero, FightOrder& order) {
  stage::ReadNames(Value::Record({{"insObj", record},
                                  {"type", record["hideAuto"]},
                                  {"relife", record["relife"]},
                                  {"relifeCost", record["relifeCost"]},
                                  {"arrow", record["arrow"]},
                                  {"namePicture", record["namePicture"]},
                                  {"fightClass", record["fightClassMap"][hero]}}),
                   order);
}

void TellStory(const MapData& data, const Selection& stage, world::Banner banner,
               FightOrder& order) {
  const common::StagePlace place = stage.place();
  const core::Progress& progress = data.player.progress;
  order.upload.Set("gr_id", stage.group);
  order.upload.Set("in_id", stage.instance);
  banner.level =
      base::ReplaceFirst(data.text("level"), "@instance@", std::to_string(place.instance + 1));
  order.brief.banner = std::move(banner);
  order.brief.wasHere = progress.wasAt(place);
  order.brief.facts.Set("won", int(progress.grade(place) > 0));
}

}  // namespace

std::optional<FightOrder> SltInstance(const MapData& data, const Choice& choice,
                                      const Entry& entry, world::Banner banner) {
  if (entry.sltRole.empty() && data.mapType != MapData::OTHERS) return std::nullopt;
  const Selection& chosen = choice.stage;
  const Value record = data.getNowIns(chosen);
  FightOrder order{.level = record["id"].textOr(""),
                   .type = GameType(data.mapType),
                   .brief = {.title = LoadingText(data, chosen, record),
                             .stamina = Value(entry.sltLife).toInt(),
                             .difficulty = entry.sltBattlePower},
                   .upload = Value::Record(),
                   .closeOpen = record["closeOpen"]};
  ReadTable(record, entry.sltRole, order);
  Value& upload = order.upload;
  if (!entry.sltRole.empty()) {
    const core::Hero hero = data.player.heroes.OfType(entry.sltRole);
    upload.Set("roleid", hero ? hero.key : "role0");
  }
  Value buffs = Value::List();
  for (const std::string& buff : choice.buffs) buffs.Push(buff);
  upload.Set("propAddArr", choice.buffs.empty() ? Value(nullptr) : buffs);
  upload.Set("gameType", data.mapType);
  if (chosen.group == MapData::kActivity) {
    upload.Set("actid", chosen.instance);
  } else if (chosen.group == MapData::kHandedIn) {
    for (const auto& [key, value] : record["upload"].entries()) upload.Set(key, value);
    stage::ReadNames(record["local"], order);
  } else {
    TellStory(data, chosen, std::move(banner), order);
  }
  return order;
}

}  // namespace map
