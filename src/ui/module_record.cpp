/*
 * Keeps one module's items and the touch order of their click areas. `items` owns the items, while
 * `byKey_` only points at them and views their key strings, so Add and Remove change both
 * together. An item's key must stay as it is while the item is registered.
 */
#include "ui/module_record.h"

#include <algorithm>

#include "base/properties/properties_builder.h"

namespace ui {

ModuleItem* ModuleRecord::Find(Text key) const {
  const auto found = byKey_.find(key);
  return found == byKey_.end() ? nullptr : found->second;
}

ModuleItem& ModuleRecord::Add(std::string key, Ref<Node> node) {
  // The former goes first: its map entry views its own key string, which dies with it.
  if (ModuleItem* former = Find(key)) Remove(*former);
  const auto item = base::MakeRef<ModuleItem>();
  item->key = std::move(key);
  item->node = std::move(node);
  byKey_[item->key] = item.get();
  items.push_back(item);
  return *item;
}

void ModuleRecord::Remove(ModuleItem& item) {
  if (item.area) {
    item.area->touchCall = {};  // the widget may soon live another life
    std::erase(clickArea, item.area);
  }
  // Before the next line, which may free the item and the key with it.
  byKey_.erase(item.key);
  std::erase_if(items, [&](const auto& each) { return each.get() == &item; });
}

void ModuleRecord::AddArea(const Ref<ClickArea>& area) {
  std::erase(clickArea, area);
  // Equal ones keep their order of arrival: a new 3 among 5, 3, 1 lands before the 1.
  const auto below = std::ranges::find_if(
      clickArea, [&](const auto& other) { return other->evtPow < area->evtPow; });
  clickArea.insert(below, area);
}

const base::PropertyTable& ModuleRecord::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<ModuleRecord>("module")
          .Whole<&ModuleRecord::parentEvtPow>("parentEvtPow")
          .Bool<&ModuleRecord::stopEvent>("stopEvent")
          .Bool<&ModuleRecord::canTouch>("canTouch")
          .Bool<&ModuleRecord::needEvent>("needEvent")
          .Value<&ModuleRecord::touchCallParam>("touchCallParam")
          .Bool<&ModuleRecord::resetBasePos>("resetBasePos")
          .Number<&ModuleRecord::baseX>("baseX")
          .Number<&ModuleRecord::baseY>("baseY");
  return table;
}

}  // namespace ui
