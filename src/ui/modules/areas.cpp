/*
 * Measures items and modules, and adds what is laid out around them: a close button at the corner
 * of a module and plain coloured quads behind a container. The button is an ordinary item of its
 * module, built and changed through the maker. The quads belong to no module; they are kept by
 * name in `backs_` until they are removed by that name.
 */
#include "ui/modules/areas.h"

#include <array>

#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "ui/modules/modules.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

using platform::draw2d::Quad;

constexpr double kOverhang = 15;  // of the close button, and how far around it a finger counts

// What stands in a container, without one or two of its children; `space` as in `Node::Bounds`.
Rect BoundsWithout(const Container& container, const Node* space,
                   std::array<const Node*, 2> without) {
  Rect bounds;
  for (const Ref<Node>& child : container.children()) {
    // Compared by address, so a null entry leaves out nothing.
    if (child.get() == without[0] || child.get() == without[1]) continue;
    bounds = bounds.Union(child->Bounds(space));
  }
  return bounds;
}

Value CloseButton() {
  return Value::Record({{"type", "button"},
                        {"key", SLUIMaker::CloseButtonKey},
                        {"event", 1},
                        {"autoSize", false},
                        {"upState", "CPublic_closeButton"},
                        {"shadowState", "CPublic_btn_shadow_circle"},
                        {"shadowSize", 18}});
}

}  // namespace

Rect Areas::GetItemArea(Text module, Text key, int tab, bool gameUnits) const {
  const Modules::Place place = maker_.modules.FindItem(module, key);
  if (!place) return {};
  Ref<Node> node = place->found();
  // A negative `tab`, or a node without tabs to select, measures the whole item.
  if (tab >= 0 && node->HasProperty("GetSelectItem")) {
    node = node->CallMethod("GetSelectItem", std::array<Value, 1>{tab}).hostAs<Node>();
    if (!node) return {};
  }
  const Rect area = node->Bounds();
  if (!gameUnits) return area;
  // With a scale of 2, an area at x 100 and 50 wide is told as x 50 and 25 wide.
  const platform::app::Size scale = maker_.game.ground.app.surface.gameScale();
  return {area.x / scale.width, area.y / scale.height, area.width / scale.width,
          area.height / scale.height};
}

std::optional<Rect> Areas::GetModuleArea(Text name) const {
  const Ref<Container> container = maker_.GetModuleParent(name);
  if (!container) return {};
  return Rect{container->x(), container->y(), container->width(), container->height()};
}

std::optional<Rect> Areas::GetModuleParentArea(Text name) const {
  const ModuleRecord* module = maker_.modules.Find(name);
  if (!module || !module->parent) return {};
  // Only the size of `shown` is used, measured in the space of the container's parent; the
  // position is the container's own.
  const Container& container = *module->parent;
  const Rect shown =
      BoundsWithout(container, container.parent(), {module->eventBack.get(), nullptr});
  return Rect{container.x(), container.y(), shown.width, shown.height};
}

void Areas::SetCloseButVisible(Text name, bool visible, const Ref<Container>& given) {
  const Ref<ModuleRecord> module(maker_.modules.Find(name));
  if (!module || !module->initUI) return;
  const Text key = SLUIMaker::CloseButtonKey;
  const auto change = [&](std::initializer_list<std::pair<std::string_view, Value>> members) {
    Value record = Value::Record(members);
    record.Set("key", key);
    maker_.ResetItemShow(name, record);
  };
  if (!visible) {
    change({{"visible", false}});
    // Out of the tree, but still an item of the module, so showing it again finds it by key and
    // builds nothing.
    if (const Modules::Place button = maker_.modules.FindItem(name, key)) {
      button->node->RemoveFromParent();
    }
    return;
  }

  const Ref<Container> container = given ? given : module->parent;
  if (!module->Find(key)) maker_.MakeSLUIItemByCfg(name, CloseButton(), container);
  const Ref<Node> button = module->Find(key)->node;
  container->Add(button);  // on top
  // The button itself must not count, or each call would push it further out.
  const Rect shown =
      BoundsWithout(*container, container.get(), {module->eventBack.get(), button.get()});
  const double width = button->width(), height = button->height();
  // The overhang is divided by the scale so that it stays 15 in the container's parent. With
  // contents from y 0 to a right edge of 400, scale 1 and a button of 40 by 40, it stands at 375,
  // -15 and takes touches from 360, -30 over 70 by 70.
  const double x = shown.right() + kOverhang / container->scaleX() - width;
  const double y = shown.y - kOverhang / container->scaleY();
  change({{"visible", true},
          {"noResetBase", true},
          {"x", x},
          {"y", y},
          {"eventArea", Value::Record({{"x", x - kOverhang},
                                       {"y", y - kOverhang},
                                       {"w", width + 2 * kOverhang},
                                       {"h", height + 2 * kOverhang}})}});
}

std::string Areas::AddContainBack(const Ref<Container>& container, std::uint32_t rgb, double width,
                                  double height, std::string name, double alpha) {
  if (!container) return name;
  // The caller needs the returned name to remove the back; the first generated one ends in 0.
  if (name.empty()) name = "slmaker_containBack" + std::to_string(madeBacks_++);
  Ref<Quad>& back = backs_[name];
  // A back that still stands somewhere is kept with its old size and colour; one that has lost its
  // parent is replaced below.
  if (back && back->parent()) return name;
  back = base::MakeRef<Quad>(width, height, rgb);
  back->SetAlpha(alpha);
  container->AddAt(back, 0);
  return name;
}

void Areas::RemoveContainBack(Text name) {
  const auto found = backs_.find(name);
  if (found == backs_.end()) return;
  found->second->Dispose();
  backs_.erase(found);
}

}  // namespace ui
