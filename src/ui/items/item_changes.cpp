#include "ui/items/item_changes.h"

#include <array>
#include <unordered_map>

#include "base/text/text.h"
#include "ui/items/item_contents.h"
#include "ui/items/item_pictures.h"
#include "ui/items/item_tweens.h"
#include "ui/modules/scroll_areas.h"
#include "ui/modules/sl_child_pow_manager.h"
#include "ui/pictures/sl_filters_manager.h"
#include "ui/place/layout.h"
#include "ui/sl_ui_maker.h"
#include "ui/touches/touch_router.h"

namespace ui {
namespace {

// One change of one item, key by key.
class Change {
 public:
  Change(SLUIMaker& maker, ModuleRecord& module, ModuleItem& item, const Value& change,
         bool toScroll, bool building)
      : maker_(maker),
        module_(&module),
        item_(&item),
        change_(change),
        toScroll_(toScroll),
        building_(building) {}

  void Apply() {
    const Point size = ContentSize();
    // A setter may call back, and the callback may add to the record.
    for (std::size_t i = 0; i < change_.size(); ++i) {
      const auto [key, value] = change_.entries()[i];
      Take(key, Value(value));
    }
    Place();
    KeepInStep(size);
    Follow();
  }

 private:
  using Taking = void (Change::*)(const Value&);
  // Keys that are no properties of the item, or more than that.
  static const std::unordered_map<std::string_view, Taking>& Special() {
    static const std::unordered_map<std::string_view, Taking> special = {
        {"key", &Change::Skip},
        {"type", &Change::Skip},
        {"resetSize", &Change::Skip},
        {"x", &Change::MeasureAgain},
        {"y", &Change::MeasureAgain},
        {"text", &Change::TakeText},
        {"label", &Change::Skip},
        {"backW", &Change::Skip},
        {"backH", &Change::Skip},
        {"clickArea", &Change::MeasureAgain},
        {"width", &Change::TakeWidth},
        {"height", &Change::TakeHeight},
        {"pivotX", &Change::TakePivotX},
        {"pivotY", &Change::TakePivotY},
        {"rotation", &Change::TakeRotation},
        {"visible", &Change::TakeVisible},
        {"event", &Change::TakeEvent},
        {"newKey", &Change::TakeNewKey},
        {"className", &Change::TakeClassName},
        {"url", &Change::TakeUrl},
        {"showFilters", &Change::TakeFilters},
        {"getFun", &Change::TakeGetFun},
    };
    return special;
  }

  void Take(Text key, const Value& value) {
    const auto special = Special().find(key);
    if (special != Special().end()) return (this->*special->second)(value);
    if (item_->node->HasProperty(key)) {
      item_->node->SetProperty(key, value);
    } else if (item_->scrollItem) {
      TakeForScroll(key, value);
    }
  }

  void Skip(const Value&) {}
  void MeasureAgain(const Value&) { measure_ = true; }
  void TakeText(const Value&) { anew_ = measure_ = true; }  // shown once all else is set
  void TakeWidth(const Value& size) { TakeSize("width", size); }
  void TakeHeight(const Value& size) { TakeSize("height", size); }
  void TakeSize(Text side, const Value& size) {
    item_->node->SetProperty(side, SizeOf(size));
    anew_ = measure_ = true;
  }
  void TakePivotX(const Value& pivot) { item_->node->SetPivotX(SizeOf(pivot)); }
  void TakePivotY(const Value& pivot) { item_->node->SetPivotY(SizeOf(pivot)); }
  void TakeRotation(const Value& degrees) {
    item_->node->SetDegrees(degrees.numberOr(0));
    if (item_->area) item_->area->rotation = degrees.numberOr(0);
  }
  void TakeVisible(const Value& visible) {
    item_->node->SetVisible(visible.toBool());
    if (item_->area) item_->area->hide = !visible.toBool();
    maker_.scrolls.SetAwake(*item_, visible.toBool());
  }
  void TakeEvent(const Value& on) {
    if (item_->area) item_->area->disenabled = !on.toBool();
  }
  void TakeNewKey(const Value& key) {
    if (item_->area) item_->area->newKey = key.textOr("");
  }
  void TakeClassName(const Value& name) {
    if (building_ || !item_->node->HasProperty("texture")) return;
    if (!change_.has("url")) maker_.itemPictures.Back(*item_);  // one on its way comes too late
    maker_.itemPictures.ShowClass(*module_, *item_, name.textOr(""), change_["resetSize"].toBool());
    anew_ = true;
  }
  void TakeUrl(const Value& url) {
    maker_.itemPictures.SetUrl(*item_, url.textOr(""), change_["pngFormat"].textOr("bgra"));
  }
  void TakeFilters(const Value& config) {
    item_->node->SetProperty("filter", maker_.filters.GetFilterByConfig(config));
  }
  void TakeGetFun(const Value&) { maker_.itemContents.Ask(*module_, *item_, change_); }

  void TakeForScroll(Text key, const Value& value) {
    measure_ |= key == "showWidth" || key == "showHeight";
    static constexpr std::array<std::string_view, 4> kPlaces = {"itemW", "itemH", "itemX", "itemY"};
    const bool place = std::ranges::find(kPlaces, key) != kPlaces.end();
    item_->scrollItem->SetProperty(
        key, place ? Value(maker_.layout.GetTruePosition(module_->moduleName, value,
                                                         item_->scrollItem.get()))
                   : value);
  }

  double SizeOf(const Value& expression) const {
    return maker_.layout.GetTruePosition(module_->moduleName, expression, item_->node.get(),
                                         Layout::Axis::None, true);
  }

  // Where it stands, once it has its size.
  void Place() {
    // A button's label works out its size, which the last two may set.
    for (const Text key : {"text", "label", "backW", "backH"}) {
      if (change_.has(key)) item_->node->SetProperty(key, change_[key]);
    }
    for (const Text side : {"width", "height"}) {  // the label has undone them
      if (change_.has("label") && change_.has(side)) TakeSize(side, change_[side]);
    }
    const Ref<Node> node = toScroll_ ? item_->outer() : item_->node;
    const bool noReset = change_["noResetBase"].toBool();
    const auto place = [&](const Value& expression, Layout::Axis axis) {
      return maker_.layout.GetTruePosition(module_->moduleName, expression, node.get(), axis,
                                           noReset);
    };
    if (change_.has("x")) node->SetX(place(change_["x"], Layout::Axis::X));
    if (change_.has("y")) node->SetY(place(change_["y"], Layout::Axis::Y));
    if (anew_) node->Snap();
  }

  void KeepInStep(Point formerSize) {
    if (measure_) {
      maker_.scrolls.MeasureAgain(*item_);
      if (item_->area && !building_) maker_.changes.Measure(*module_, *item_, change_);
      maker_.changes.ChildChanged(*module_);
    }
    if (!item_->scrollItem) return;
    const Point size = ContentSize();
    if (change_.has("resetScroll") || int(size.x) != int(formerSize.x) ||
        int(size.y) != int(formerSize.y)) {
      maker_.scrolls.FitContent(*item_);
    }
  }

  void Follow() {
    if (change_.has("url") && (!building_ || change_["forceLoad"].toBool())) {
      maker_.itemPictures.Load(*module_, *item_);
    }
    const bool newChild = building_ && item_->area && item_->area->child;  // came with it already
    if (const Value& tween = change_["tweenCfg"]; tween.isRecord() && !newChild) {
      maker_.itemTweens.Start(*module_, *item_, tween, tween["show"].toBool());
    }
    maker_.order.SetPow(*module_, *item_, change_["showPow"]);
  }

  Point ContentSize() const {
    if (!item_->scrollItem) return {};
    return {item_->scrollItem->GetProperty("itemTrueWidth").numberOr(0),
            item_->scrollItem->GetProperty("itemTrueHeight").numberOr(0)};
  }

  SLUIMaker& maker_;
  const Ref<ModuleRecord> module_;
  const Ref<ModuleItem> item_;
  const Value change_;
  const bool toScroll_, building_;
  bool measure_ = false;  // the click area is another one
  bool anew_ = false;     // it looks different: it must not glide to its place
};

}  // namespace

void ItemChanges::ResetItemShow(Text module, const Value& change, bool toScroll) {
  const Modules::Place place = maker_.modules.FindItem(module, change["key"].toText());
  if (place) Change(maker_, *place.module, *place.item, change, toScroll, false).Apply();
}

void ItemChanges::Complete(ModuleRecord& module, ModuleItem& item, const Value& description) {
  Change(maker_, module, item, description, true, true).Apply();
}

void ItemChanges::Adopt(ModuleRecord& module, ModuleItem& item, const Value& description,
                        bool toScroll) {
  Change(maker_, module, item, description, toScroll, false).Apply();
}

void ItemChanges::RefreshSLUI(Text module, const Value& changes) {
  const Ref<ModuleRecord> record(maker_.modules.Find(module));
  if (!record || !record->initUI) return;
  bool ownSettings = false;
  const Value list = changes;
  for (std::size_t i = 0; i < list.size(); ++i) {
    const Value change = list[i];
    const std::string key = change["key"].textOr("");
    if (key.find('#') == key.npos) {
      ResetItemShow(module, change);
    } else {
      record->SetProperty(base::ReplaceFirst(key, "#", ""), change["val"]);
      ownSettings = true;
    }
  }
  if (ownSettings) maker_.touches.CheckParentEvtPow();
}

void ItemChanges::Measure(ModuleRecord& module, ModuleItem& item, const Value& description) {
  ClickArea& area = *item.area;
  const int evtPow = area.evtPow;
  maker_.layout.GetEventArea(area, description, *item.outer(), module.moduleName);
  if (area.evtPow != evtPow) module.AddArea(item.area);  // to its new place among the others
  if (!item.scrollItem) return;
  const Value& own = description["eventArea"];  // else the window of the scroll area
  if (!own.has("w")) area.w = item.scrollItem->width();
  if (!own.has("h")) area.h = item.scrollItem->height();
}

void ItemChanges::Resized(ModuleRecord& module, ModuleItem& item) {
  if (item.area && !item.area->described) Measure(module, item, Value::None());
  ChildChanged(module);
}

void ItemChanges::ChildChanged(const ModuleRecord& child) {
  const Modules::Place place = maker_.modules.ItemOf(child);
  if (!place || !place->area || place->area->stale) return;
  place->area->stale = true;
  ChildChanged(*place.module);
}

void ItemChanges::MeasureChild(const ModuleRecord& module, ClickArea& area) {
  area.stale = false;
  const ModuleItem* item = module.Find(area.key);
  if (!item) return;
  const Rect shown = item->found()->Bounds(module.parent.get());
  area.x = shown.x;
  area.y = shown.y;
  area.w = shown.width;
  area.h = shown.height;
}

}  // namespace ui
