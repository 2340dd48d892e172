/*
 * Collects the click areas under a point, in the order of each module's list, going down into
 * child modules where an area stands for one. The search returns false as soon as something stops
 * the touch, and that ends it in the parents too. The point is passed on in stage units, as each
 * module turns it into its own.
 */
#include "ui/touches/hit_search.h"

#include <algorithm>

#include "common/maths/collision.h"
#include "ui/items/item_changes.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

// Whole numbers, the edges included.
bool Holds(const ClickArea& area, Point point) {
  const int x = int(point.x), y = int(point.y);
  if (area.rotation != 0) {
    return common::HitPoint2D(area.x, area.y, area.w, area.h, area.rotation, x, y);
  }
  // The sum is cut, not its parts: 10.6 and 20.7 make 31.3, so 31 is still inside.
  return x >= int(area.x) && y >= int(area.y) && x <= int(area.x + area.w) &&
         y <= int(area.y + area.h);
}

}  // namespace

// Asks again about a hit found earlier, since the area may have been hidden, disabled or taken
// from its module in the meantime.
bool Hit::stands() const {
  return !area->hide && !area->disenabled &&
         std::ranges::find(module->clickArea, area) != module->clickArea.end();
}

bool IsSeen(const Node& node) {
  for (const Node* each = &node; each; each = each->parent()) {
    if (!each->visible()) return false;
  }
  return true;
}

void HitSearch::Find(ModuleRecord& module, Point onStage, SLMouseEvent::Type type,
                     std::vector<Hit>& hits) const {
  FindIn(module, onStage, hits, &type);
}

// Only the areas of the module itself choose which touches they take.
bool HitSearch::FindIn(ModuleRecord& module, Point onStage, std::vector<Hit>& hits,
                       const SLMouseEvent::Type* type) const {
  const Point local = module.parent->ToLocal(onStage);
  for (const Ref<ClickArea>& area : module.clickArea) {
    if (area->hide || area->disenabled || (type && !area->eventType.has(*type))) continue;
    // A stale area must be measured before the test below, which would otherwise use its old
    // place.
    if (area->stale) maker_.changes.MeasureChild(module, *area);
    if (!Holds(*area, local)) continue;

    if (area->child) {
      if (!FindInChild(module, *area, onStage, hits)) return false;
      continue;
    }
    // The hit holds counted references, so module and area live as long as it does.
    hits.push_back({Ref<ModuleRecord>(&module), area});
    if (area->stopEvent) return false;
  }
  return true;
}

bool HitSearch::FindInChild(const ModuleRecord& module, const ClickArea& area, Point onStage,
                            std::vector<Hit>& hits) const {
  ModuleRecord* child = maker_.modules.Find(area.key);
  const ModuleItem* item = module.Find(area.key);
  if (!child || !child->initUI || !child->isRunning || !item) return true;
  // A finger that drags a list presses nothing in it.
  if (item->scrollItem && item->scrollItem->GetProperty("moved").toBool()) return true;
  const std::size_t before = hits.size();
  if (!FindIn(*child, onStage, hits, nullptr)) return false;
  // A child without a new hit lets the search go on. With 2 hits before and 3 after, its own
  // `stopEvent` decides.
  return hits.size() == before || !child->stopEvent;
}

}  // namespace ui
