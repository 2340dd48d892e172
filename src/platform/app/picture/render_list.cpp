#include "platform/app/picture/render_list.h"

#include <algorithm>

namespace platform::app {

int RenderList::Insert(base::Ref<Renderer> renderer, int index) {
  const int place = index < 0 ? size() : std::min(index, size());
  entries_.insert(entries_.begin() + place, std::move(renderer));
  return place;
}

void RenderList::Remove(const Renderer* renderer) {
  if (const int place = indexOf(renderer); place >= 0) entries_.erase(entries_.begin() + place);
}

int RenderList::indexOf(const Renderer* renderer) const {
  const auto found = std::find_if(entries_.begin(), entries_.end(),
                                  [&](const auto& entry) { return entry.get() == renderer; });
  return renderer && found != entries_.end() ? static_cast<int>(found - entries_.begin()) : -1;
}

base::Ref<Renderer> RenderList::at(int index) const {
  return index >= 0 && index < size() ? entries_[index] : nullptr;
}

}  // namespace platform::app
