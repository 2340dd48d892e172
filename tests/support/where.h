// where.h
// Where things stand, asked of the screen itself: a panel may be laid out anew, and no test minds.
//
//   const Where where{driver, maker};
//   driver.Tap(*where.Is("btn_jia"));             // by an item's key, or by its text
//   driver.Tap(*where.Part("MainSelectTab", 1));  // the second tab of a bar
//   driver.Tap(*where.Cell(0));                   // the first cell of the list in front
//
// Players have it in hand: `Tap`, `TapItem` and `TapCell` of `WholeGame`. A bare place is for tests
// of places.
#pragma once

#include <optional>
#include <ranges>

#include "platform/app/driver.h"
#include "ui/modules/modules.h"
#include "ui/sl_ui_maker.h"
#include "ui/widgets/lists/cell_list.h"

class Where {
 public:
  using Place = platform::app::SurfacePoint;

  Where(const platform::app::Driver& driver, const ui::SLUIMaker& maker)
      : driver_(driver), maker_(maker) {}

  // Beside everything that can be touched, on each screen.
  static constexpr Place kBeside{20, 620};

  // The middle of what shows; none when nothing does. Of several the one behind the others, or the
  // one in front of them.
  std::optional<Place> Is(std::string_view nameOrText) const {
    for (const auto& each : driver_.Find(nameOrText)) {
      if (each.visible) return MiddleOf(each.area);
    }
    return {};
  }
  std::optional<Place> Front(std::string_view nameOrText) const {
    for (const auto& each : driver_.Find(nameOrText) | std::views::reverse) {
      if (each.visible) return MiddleOf(each.area);
    }
    return {};
  }
  std::optional<Place> Part(std::string_view bar, int tab) const {
    return InFront([&](const ui::ModuleRecord& module) -> std::optional<Place> {
      const ui::ModuleItem* item = module.Find(bar);
      if (!item || !IsSeen(*item->node)) return {};
      return MiddleOf(maker_.GetItemArea(module.moduleName, bar, tab));
    });
  }
  // What of it lies in the list's window; its button, if it has one.
  std::optional<Place> Cell(int entry) const {
    return InFront([&](const ui::ModuleRecord& module) -> std::optional<Place> {
      for (const auto& item : module.items) {
        const auto* list = dynamic_cast<const ui::CellList*>(item->node.get());
        const auto cell = list && IsSeen(*list) ? list->CellOf(entry) : nullptr;
        if (cell) return MiddleOf(SeenOf(list->buttonOf ? *list->buttonOf(*cell) : *cell));
      }
      return {};
    });
  }

 private:
  template <class Area>
  static Place MiddleOf(const Area& area) {
    return {area.x + area.width / 2, area.y + area.height / 2};
  }
  static bool IsSeen(const ui::Node& node) {
    return node.visible() && (!node.parent() || IsSeen(*node.parent()));
  }
  static ui::Rect SeenOf(const ui::Node& node) {
    ui::Rect area = node.Bounds();
    for (const ui::Node* above = node.parent(); above; above = above->parent()) {
      area = area.Intersect(above->Bounds());
    }
    return area;
  }
  // Of the module that was made last and knows it.
  template <class Look>
  std::optional<Place> InFront(Look look) const {
    for (const auto& module : maker_.modules.all() | std::views::reverse) {
      if (const auto place = look(*module)) return place;
    }
    return {};
  }

  const platform::app::Driver& driver_;
  const ui::SLUIMaker& maker_;
};
