#include "map/entry/fight_request.h"

#include <fmt/format.h>

#include "base/text/text.h"

namespace map {
namespace {

void Copy(const Value& from, Value to) {
  for (const auto& [key, value] : from.entries()) to.Set(key, value);
}

Value LocalOf(const MapData& data, const Entry& entry, const Value& stage) {
  Value local = Value::Record({{"gameId", stage["id"]},
                               {"constLife", entry.sltLife},
                               {"difDegree", entry.sltBattlePower},
                               {"type", stage["hideAuto"].toInt()},
                               {"gameType", data.mapType},
                               {"newPlayer", false},
                               {"relife", stage["relife"].toInt()},
                               {"insObj", stage}});
  for (const char* key : {"relifeCost", "arrow"}) {
    if (stage.has(key)) local.Set(key, stage[key]);
  }
  const Value& fightClass = stage["fightClassMap"][entry.sltRole];
  if (!fightClass.isNothing()) local.Set("fightClass", fightClass);
  return local;
}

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

void TellStory(const MapData& data, const Selection& stage, const BannerPictures& pictures,
               Value upload, Value local) {
  const common::StagePlace place = stage.place();
  upload.Set("gr_id", stage.group);
  upload.Set("in_id", stage.instance);
  // Without its name the fight looks for the picture itself.
  if (pictures.name) local.Set("nameTexture", pictures.name);
  if (pictures.type) local.Set("typeTexture", pictures.type);
  local.Set("everIn", int(data.player.progress.wasAt(place)));
  local.Set("won", int(data.player.progress.grade(place) > 0));
  local.Set("level", base::ReplaceFirst(data.text("level"), "@instance@",
                                        std::to_string(place.instance + 1)));
}

}  // namespace

Value SltInstance(const MapData& data, const Choice& choice, const Entry& entry,
                  const BannerPictures& pictures) {
  const Selection& stage = choice.stage;
  const Value record = data.getNowIns(stage);
  Value local = LocalOf(data, entry, record);
  Value upload = Value::Record();
  if (!entry.sltRole.empty()) {
    const core::Hero hero = data.player.heroes.OfType(entry.sltRole);
    upload.Set("roleid", hero ? hero.key : "role0");
  } else if (data.mapType != MapData::OTHERS) {
    return nullptr;
  }
  Value buffs = Value::List();
  for (const std::string& buff : choice.buffs) buffs.Push(buff);
  upload.Set("propAddArr", choice.buffs.empty() ? Value(nullptr) : buffs);
  upload.Set("gameType", data.mapType);
  local.Set("msg", LoadingText(data, stage, record));
  if (stage.group == MapData::kActivity) {
    upload.Set("actid", stage.instance);
  } else if (stage.group == MapData::kHandedIn) {
    Copy(record["upload"], upload);
    Copy(record["local"], local);
  } else {
    TellStory(data, stage, pictures, upload, local);
  }
  Value request = Value::Record({{"upload", upload}, {"local", local}});
  if (record.has("closeOpen")) request.Set("closeOpen", record["closeOpen"]);
  return request;
}

}  // namespace map
