#include "core/player/items.h"

#include "common/rules/hero_formulas.h"
#include "protocol/record.h"

namespace core {

using protocol::record::kItems;

int Items::Count(std::string_view id) const {
  return common::GetPropsNum(id, record_[kItems]["props"]);
}

std::vector<Item> Items::all() const {
  std::vector<Item> items;
  for (const auto& [key, pile] : record_[kItems]["props"].entries()) {
    const int count = pile["num"].toInt();
    if (count > 0) items.push_back({std::string(key), pile["id"].toText(), count});
  }
  return items;
}

int Items::cells(int tab) const { return record_[kItems]["chushiPropNum"][tab].toInt(); }

}  // namespace core
