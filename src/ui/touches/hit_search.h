// hit_search.h
// What of a module lies under a finger: its click areas from the highest down, those of child
// modules in their place, up to one that stops the search.
#pragma once

#include <vector>

#include "ui/modules/modules.h"

namespace ui {

struct Hit {
  Ref<ModuleRecord> module;  // the module itself or a child
  Ref<ClickArea> area;

  // Callbacks may have changed everything since it was found.
  bool stands() const;
};

// Neither it nor anything around it is hidden.
bool IsSeen(const Node& node);

class HitSearch {
 public:
  explicit HitSearch(SLUIMaker& maker) : maker_(maker) {}

  // `onStage` in surface units. Adds to `hits`.
  void Find(ModuleRecord& module, Point onStage, SLMouseEvent::Type type,
            std::vector<Hit>& hits) const;

 private:
  // False: what is found last stops the search.
  bool FindIn(ModuleRecord& module, Point onStage, std::vector<Hit>& hits,
              const SLMouseEvent::Type* type) const;
  bool FindInChild(const ModuleRecord& module, const ClickArea& area, Point onStage,
                   std::vector<Hit>& hits) const;

  SLUIMaker& maker_;
};

}  // namespace ui
