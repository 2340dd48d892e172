#include "core/tables.h"

#include "common/rules/activity_rules.h"

namespace core {

using base::Value;

std::span<const std::string_view> Tables::needed() {
  static constexpr std::string_view kNeeded[] = {
      "activityInstance", "bufferConfig", "dayMission",   "fightConfigNew", "gang",
      "instance",         "keywordNew",   "localPubinfo", "modelCon",       "monsterChar",
      "propsCon",         "propsConFas",  "propsExCon",   "pubinfo",        "roleCon",
      "skillConfig",      "xinshoucun"};
  return kNeeded;
}

const Value& Tables::operator[](std::string_view name) const {
  const auto found = tables_.find(name);
  return found == tables_.end() ? Value::None() : found->second;
}

const Value& Tables::DressAt(std::string_view id, int level) const {
  return (*this)["propsExCon"][std::string(id) + "_" + std::to_string(level)];
}

const Value& Tables::HeroById(int id) const { return hero("role" + std::to_string(id)); }

const Value& Tables::ByVip(std::string_view right, int level) const {
  return common::EntryByLevel(pubinfo()["vip"][right], level);
}

void Tables::Fetch(std::vector<std::string> names, Answer answer) const {
  fetch ? fetch(std::move(names), std::move(answer), false) : answer({});
}

void Tables::FetchIfThere(std::vector<std::string> names, Answer answer) const {
  fetch ? fetch(std::move(names), std::move(answer), true) : answer({});
}

}  // namespace core
