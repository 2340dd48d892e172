#include "common/rules/hero_formulas.h"

#include <fmt/format.h>

#include <algorithm>

#include "protocol/goods.h"
#include "protocol/record.h"

namespace common {
namespace {

using base::Value;
using protocol::Goods, protocol::GoodsRow;

// Under their own names, and as parts of longer ones.
constexpr struct {
  const char* key;
  const char* part;
} kProperties[] = {{"atk", "Atk"}, {"def", "Def"}, {"crit", "Crit"}, {"life", "Life"}};

const Value& BonusOf(const Value& slot, const Value& clothing) {
  return clothing[fmt::format("{}_{}", slot["id"].toText(), slot["level"].toInt())];
}

// A hero above the table's end keeps its last entry.
double AtLevel(const Value& list, int level) {
  const int last = static_cast<int>(list.size()) - 1;
  return list[std::min(level, last)].toInt();
}

}  // namespace

Value CalculateRoleProperty(const Value& hero, const Value& levels, const Value& clothing) {
  const bool known = !hero.isNothing() && !levels.isNothing() && !clothing.isNothing();
  const Value& table = levels[fmt::format("role{}", hero["id"].toInt())];
  const Value& bonus = BonusOf(hero["dress"]["dress0"], clothing);
  Value result = Value::Record();
  for (const auto& property : kProperties) {
    const std::string key = property.key;
    const double base = hero[key].toInt() + AtLevel(table[key + "Arr"], hero["level"].toInt());
    const double add = bonus[key].toInt();
    result.Set(key, known ? base + add : 0);
    result.Set(key + "Base", known ? base : 0);
    result.Set(key + "Add", known ? add : 0);
  }
  return result;
}

Value CalculateExpandProperty(const Value& slots, const Value& clothing, const Value& fixed) {
  Value result = Value::Record();
  for (const auto& [key, part] : kProperties) {
    double dress = 0;
    for (const Value& slot : slots.items()) dress += BonusOf(slot, clothing)[key].toInt();
    const double fix = fixed[key].toInt();
    result.Set(std::string("dress") + part, dress);
    result.Set(std::string("fix") + part, fix);
    result.Set(key, dress + fix);
  }
  return result;
}

void NoteStats(Value target, const Value& hero, const Value& type, bool after) {
  constexpr struct {
    const char *key, *before, *after;
  } kStats[] = {{"level", "curLevel", "nextLevel"},
                {"atk", "curAttack", "nextAttack"},
                {"def", "curDefense", "nextDefense"},
                {"crit", "curCrit", "nextCrit"},
                {"life", "curBlood", "nextBlood"}};
  const int level = hero["level"].toInt();
  for (const auto& stat : kStats) {
    const double byLevel = AtLevel(type[std::string(stat.key) + "Arr"], level);
    const double more = stat.key == std::string_view("level") ? 0 : byLevel;
    target.Set(after ? stat.after : stat.before, hero[stat.key].toInt() + more);
  }
}

Value CalculatePropsNum(const Value& costs, const Value& record, const Value& extra) {
  if (costs.isNothing() || record.isNothing()) return nullptr;
  const auto owned = [&](const GoodsRow& goods, const Value& id) -> std::int64_t {
    if (goods.isOwned) return record[protocol::record::kAccount][goods.key].toInt64();
    if (goods.kind == Goods::Souls) return extra["soul"].toInt64();
    return GetPropsNum(id.toText(), record[protocol::record::kItems]["props"]);
  };
  Value result = Value::Record();
  Value lack = Value::Record();
  for (const Value& cost : costs.items()) {
    const GoodsRow* goods = protocol::GoodsOf(Goods(cost["type"].toInt()));
    if (!goods || goods->lacking.empty()) continue;
    if (goods->kind == Goods::Souls && extra.isNothing()) continue;
    const std::int64_t missing = cost["num"].toInt64() - owned(*goods, cost["id"]);
    if (missing <= 0) continue;
    const std::string key(goods->key);
    result.Set(key + "Mes", fmt::format(fmt::runtime(goods->lacking), missing));
    lack.Set(goods->kind == Goods::Item ? cost["id"].toText() : key, missing);
  }
  if (lack.size() > 0) result.Set("lack", lack);
  return result;
}

int GetPropsNum(std::string_view id, const Value& items) {
  int count = 0;
  for (const Value& item : items.items()) {
    if (item["id"].toText() == id) count += std::max(item["num"].toInt(), 0);
  }
  return count;
}

}  // namespace common
