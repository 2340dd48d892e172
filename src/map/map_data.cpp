#include "map/map_data.h"

#include "base/codec/codec.h"
#include "common/rules/hero_formulas.h"

namespace map {

const Value& MapData::getNowIns(const Selection& stage) const {
  if (stage.group == kHandedIn) return mapCfg;
  if (stage.group == kActivity) return mapCfg["instance" + stage.instance];
  return mapCfg["group" + stage.group]["instance"]["instance" + stage.instance];
}

std::string MapData::getRole(const std::string& hero) const {
  const Value& type = tables["roleCon"][hero];
  if (type.isRecord()) {
    for (const auto& [key, owned] : roleAll["1"]["roles"].entries()) {
      if (owned["id"].toText() == type["id"].toText()) return std::string(key);
    }
  }
  return "role0";
}

const Value& MapData::HeroOf(const std::string& hero) const {
  const Value& owned = roleAll["1"]["roles"][getRole(hero)];
  const Value& type = tables["roleCon"][hero];
  const bool his = type.isRecord() && owned["id"].toText() == type["id"].toText();
  return his ? owned : Value::None();
}

std::string MapData::getRoleState(const std::string& hero) const {
  return HeroOf(hero)["state"].textOr("0");
}

Value MapData::WorthOf(const std::string& hero) const {
  return common::CalculateRoleProperty(HeroOf(hero), tables["roleCon"], tables["propsExCon"]);
}

int MapData::getBuffNum(const std::string& item) const {
  return common::GetPropsNum(item, roleAll["2"]["props"]);
}

std::string MapData::nickName() const {
  const std::string name = roleAll["4"]["nickName"].textOr("0");
  return name == "0" ? "" : base::DecodeBase64(name);
}

std::uint32_t MapData::NameColour(int vipLevel) const {
  const int rank = vipLevel == 0 ? 0 : vipLevel <= 4 ? 1 : 2;
  return base::ColourOf(language()["vipNameColor"][rank]);
}

int MapData::grade(const Selection& stage) const {
  return Value(common::getGrade(story(), stage.place())).toInt();
}

}  // namespace map
