// render_list.h
// What is drawn, from the back to the front. The list may change while it is walked: its length is
// read afresh at each step.
#pragma once

#include <vector>

#include "platform/app/picture/renderer.h"

namespace platform::app {

class RenderList {
 public:
  // Before the entry at `index`; below 0 or past the end: on top. Answers the new place.
  int Insert(base::Ref<Renderer> renderer, int index = -1);
  // The first occurrence; nothing happens when it is not there.
  void Remove(const Renderer* renderer);
  // -1 when it is not there.
  int indexOf(const Renderer* renderer) const;
  // Empty when there is none.
  base::Ref<Renderer> at(int index) const;
  int size() const { return static_cast<int>(entries_.size()); }

  // Always in front of the list: the classic layer.
  base::Ref<Renderer> top;

  // Calls `visit(renderer)` for the entries and then for `top`.
  template <class Visit>
  void ForEach(Visit&& visit) const {
    for (int i = 0; i < size(); ++i) {
      const base::Ref<Renderer> entry = entries_[i];  // may remove itself
      visit(*entry);
    }
    if (const base::Ref<Renderer> last = top) visit(*last);
  }

 private:
  std::vector<base::Ref<Renderer>> entries_;
};

}  // namespace platform::app
