/*
 * Moves screens between closed, working and sleeping, and keeps the shown ones stacked by pow.
 * showUi puts a screen into the container and the array at the same index before starting it,
 * while hideUi ends it first and takes it out afterwards. Both must change together, because an
 * index in the array serves as the place in the container.
 */
#include "core/mvc/view.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace core {

void ViewItem::SetState(State state) {
  if (state == state_) return;
  // Changed before the screen is told, so a call that comes back from init or release already sees
  // the new state.
  const State before = std::exchange(state_, state);
  base::Guarded("screen " + name, [&] {
    if (state == STATE_CLOSE) Close();
    if (state == STATE_SLEEP && before == STATE_WORK) ui->sleep();
    if (state == STATE_WORK) before == STATE_SLEEP ? ui->wakeup() : ui->init();
  });
}

void ViewItem::Close() {
  ui->opening.Clear();
  base::Guarded("screen " + name, [&] { ui->release(); });
  ui->opening.Clear();
}

bool View::registerUi(std::string_view name, const base::Ref<CUi>& ui, int pow) {
  if (name.empty() || !ui) return false;
  uiMap_.try_emplace(std::string(name), std::string(name), ui, pow);
  return true;
}

ViewItem* View::retrieveUi(std::string_view name) {
  const auto found = uiMap_.find(name);
  return found == uiMap_.end() ? nullptr : &found->second;
}

void View::showUi(std::string_view name) {
  ViewItem* item = retrieveUi(name);
  if (!item) return;
  if (item->state() == ViewItem::STATE_WORK) return refreshUi(name);
  std::erase(showUIArr_, item);  // one that is just being closed
  // The first screen of higher pow marks the place, so an equal one ends up below: with 0, 10 and
  // 1000 shown, a new 10 goes to index 2.
  const auto above = std::find_if(showUIArr_.begin(), showUIArr_.end(),
                                  [&](const ViewItem* shown) { return shown->pow > item->pow; });
  contain_->AddAt(item->ui, static_cast<int>(above - showUIArr_.begin()));
  showUIArr_.insert(above, item);
  item->SetState(ViewItem::STATE_WORK);
}

void View::hideUi(std::string_view name, bool sleep) {
  ViewItem* item = retrieveUi(name);
  if (!item || item->state() != ViewItem::STATE_WORK) return;
  item->SetState(sleep ? ViewItem::STATE_SLEEP : ViewItem::STATE_CLOSE);
  if (item->state() == ViewItem::STATE_WORK) return;  // its end has shown it again
  std::erase(showUIArr_, item);
  contain_->Remove(item->ui);
}

void View::refreshUi(std::string_view name) {
  ViewItem* item = retrieveUi(name);
  if (!item || item->state() != ViewItem::STATE_WORK) return;
  base::Guarded("screen " + item->name, [&] { item->ui->refresh(); });
}

void View::removeUi(std::string_view name) {
  hideUi(name);
  const auto found = uiMap_.find(name);
  if (found == uiMap_.end()) return;
  // hideUi passes over a sleeping screen, so it is released here; one already closed is not told
  // twice.
  found->second.SetState(ViewItem::STATE_CLOSE);  // one that sleeps
  uiMap_.erase(found);
}

}  // namespace core
