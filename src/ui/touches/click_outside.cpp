/*
 * Keeps a list of areas with callbacks and finds out which taps fell beside them. `OnBegan` marks
 * the entries whose area does not hold the point, and `OnEnded` calls the marked ones if the end
 * is outside too, so the two must come in that order for each touch. Both leave out entries that
 * are off or below the highest `pow` of those that are on.
 */
#include "ui/touches/click_outside.h"

#include "base/events/guarded.h"

namespace ui {

// Whole numbers, the edges included.
bool ClickOutside::Entry::Holds(double x, double y) const {
  // Each value is cut before adding: left 10.6 and width 20.7 give 10 and 20, so the last column
  // inside is 30, and 30.9 still counts.
  const int px = int(x), py = int(y), left = int(area.x), top = int(area.y);
  return px >= left && py >= top && px <= left + int(area.width) && py <= top + int(area.height);
}

ClickOutside::Entry* ClickOutside::Find(Text key) const {
  const auto list = entries_.now();
  const auto found =
      std::ranges::find_if(*list, [&](const auto& entry) { return entry->key == key; });
  return found == list->end() ? nullptr : found->get();
}

std::string ClickOutside::SetContainClickCall(const Rect& area, const Call& call, std::string key,
                                              const Value& param, bool stopEvent, int pow) {
  if (key.empty()) key = "slmaker_clickCall" + std::to_string(made_++);
  Ref<Entry> entry(Find(key));
  if (!entry) {
    entry = base::MakeRef<Entry>();
    entry->key = key;
    entries_.Add(entry);
  }
  entry->area = area;
  entry->call = call;
  if (!param.isNothing()) entry->param = param;
  entry->stopEvent = stopEvent;
  entry->pow = pow;
  entry->on = true;
  return key;
}

void ClickOutside::RemoveClickCall(Text key) {
  if (Entry* entry = Find(key)) entry->on = false;  // also for a touch on its way
  entries_.RemoveIf([&](const auto& entry) { return entry->key == key; });
}

void ClickOutside::SetClickCallState(Text key, bool on) {
  if (Entry* entry = Find(key)) entry->on = on;
}

bool ClickOutside::GetClickCallState(Text key) const {
  const Entry* entry = Find(key);
  return entry && entry->on;
}

// At least 0: who has less is never asked.
int ClickOutside::highestPow() const {
  int highest = 0;
  const auto list = entries_.now();
  for (const auto& entry : *list) {
    // Entries that are off do not count: with 5 off and 2 on the result is 2, and the lower one
    // gets its turn.
    if (entry->on) highest = std::max(highest, entry->pow);
  }
  return highest;
}

void ClickOutside::OnBegan(double x, double y) const {
  const int pow = highestPow();
  const auto list = entries_.now();
  for (const auto& entry : *list) {
    if (entry->on && entry->pow >= pow) entry->touchBegan = !entry->Holds(x, y);
  }
}

bool ClickOutside::OnEnded(double x, double y) const {
  const int pow = highestPow();
  const auto list = entries_.now();
  bool taken = false;
  for (const auto& entry : *list) {
    // `on` is read anew for each entry, so one that an earlier callback removed or switched off is
    // passed over.
    if (!entry->on || entry->pow < pow || !entry->touchBegan || entry->Holds(x, y)) continue;
    taken = entry->stopEvent;
    // Cleared before the call, so that a callback which leads back here does not fire the same
    // entry twice.
    entry->touchBegan = false;
    base::Guarded("tap beside", [&] { entry->call(entry->param); });
  }
  return taken;
}

}  // namespace ui
