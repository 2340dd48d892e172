// What the maker does to single items of its modules.
#include "ui/sl_ui_maker.h"

#include <array>

#include "base/events/guarded.h"
#include "ui/descriptions/sl_ui_maker_const_info.h"
#include "ui/items/item_pictures.h"
#include "ui/modules/module_showing.h"
#include "ui/modules/modules.h"
#include "ui/modules/scroll_areas.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/touches/touch_router.h"

namespace ui {

// ---- Items

int SLUIMaker::GetModuleState(Text module) const {
  // Three things are needed for 1: a record, `initUI` and `isRunning`. So 0 does not tell an
  // unknown module from one that is built but not running.
  const ModuleRecord* record = modules.Find(module);
  return record && record->initUI && record->isRunning ? 1 : 0;
}

void SLUIMaker::ResetItemSrcTexture(Text module, Text key, const Ref<Texture>& texture,
                                    bool resize) {
  const Modules::Place place = modules.FindItem(module, key);
  // An item with a scroll is left as it is; only one without goes on to the pictures service.
  if (place && !place->scroll) itemPictures.Show(*place.module, *place.item, texture, resize);
}

void SLUIMaker::ResetAddItemSrc(Text module, Text key, const Ref<Bitmap>& bitmap, bool resize) {
  // `Back` comes before the new picture, and the item is looked up again for that. `Back` also
  // runs for an item in a scroll, which the second step then leaves alone. A null bitmap goes on
  // as a null texture, which stands for the transparent picture.
  if (const Modules::Place place = modules.FindItem(module, key)) itemPictures.Back(*place.item);
  ResetItemSrcTexture(module, key, bitmap ? Texture::Make(bitmap) : nullptr, resize);
}

void SLUIMaker::ResetAddItemTexture(Text module, Text key, const Ref<base::Bytes>& file,
                                    bool resize, double scale, const std::optional<Rect>& region) {
  if (const Modules::Place place = modules.FindItem(module, key)) itemPictures.Back(*place.item);
  // The scale is applied while decoding, and the part is cut from the decoded texture afterwards.
  // Without a file the texture stays null, the region is not looked at, and the item gets the
  // transparent picture.
  Ref<Texture> texture = file ? Texture::Decode(file, {.scale = scale}) : nullptr;
  if (texture && region) texture = texture->Sub(*region);
  ResetItemSrcTexture(module, key, texture, resize);
}

Ref<Node> SLUIMaker::GetItemByKey(Text module, Text key) const {
  const Modules::Place place = modules.FindItem(module, key);
  // The flag is read from the module in the place, not from the one that was named: with an item
  // of a child module these may differ. Until that module is built the item counts as not found.
  return place && place.module->initUI ? place->found() : nullptr;
}

Value SLUIMaker::GetItemAttri(Text module, Text key, std::initializer_list<Text> properties) const {
  const Modules::Place place = modules.FindItem(module, key);
  if (!place) return {};
  Value values = Value::Record();
  for (const Text name : properties) {
    // Position comes from the outer node, everything else from the found one. Asking for "x" and
    // "text" may thus read two nodes and put both into one record. A property that the node lacks
    // is left out of the record, not set to nothing. Unlike `GetItemByKey`, this does not wait for
    // `initUI`.
    const Ref<Node> node = name == "x" || name == "y" ? place->outer() : place->found();
    if (node->HasProperty(name)) values.Set(name, node->GetProperty(name));
  }
  return values;
}

Value SLUIMaker::CallItemFun(Text module, Text key, Text method,
                             std::initializer_list<Value> arguments) const {
  const Ref<Node> item = GetItemByKey(module, key);
  Value result;
  if (item) {
    // The result is declared outside, so it stays nothing when the method does not come to its
    // end. The lambda holds references to locals and must not be kept beyond this call.
    base::Guarded("item method", [&] {
      result = item->CallMethod(method, {arguments.begin(), arguments.size()});
    });
  }
  return result;
}

std::string SLUIMaker::GetModuleInputTextVal(Text module, Text key) const {
  const Ref<Node> item = GetItemByKey(module, key);
  return item ? item->GetProperty("text").textOr("") : "";
}

Value SLUIMaker::GetModuleSenderFun(Text module, const Value& callback) const {
  const ModuleRecord* record = modules.Find(module);
  // The name is looked up with the sender that the record holds, so the answer follows the
  // module's present sender. An unknown module gives nothing.
  return record ? fun.GetSenderCallback(record->sender, callback) : Value();
}

Ref<Container> SLUIMaker::GetModuleParent(Text module) const {
  const ModuleRecord* record = modules.Find(module);
  return record ? record->parent : nullptr;
}

void SLUIMaker::SetCloseButtonPos(Text module, double x, double y) {
  // The close button is an item like others, under a fixed key, so its place changes by the same
  // path as any item change.
  ResetItemShow(module, Value::Record({{"key", CloseButtonKey}, {"x", x}, {"y", y}}));
}

void SLUIMaker::SwapChildren(Text module, Text one, Text other) {
  const Modules::Place first = modules.FindItem(module, one);
  const Modules::Place second = modules.FindItem(module, other);
  if (!first || !second) return;
  // Both must stand in the same container, as only the parent of the first is asked. The outer
  // nodes change places, the same ones that give x and y in `GetItemAttri`.
  if (Container* parent = first->outer()->parent()) parent->Swap(first->outer(), second->outer());
}

bool SLUIMaker::SetItemToSelect(Text module, Text tabs, int index, Text key, Text itemModule) {
  // The tabs item does the work in its own method. An empty `itemModule` means that the item lives
  // in the same module as the tabs.
  return CallItemFun(module, tabs, "SetItemToTab",
                     {index, itemModule.empty() ? module : itemModule, key})
      .toBool();
}

void SLUIMaker::SetItemsToSelectTab(Text module, Text tabs, const Value& items) {
  // Each record brings "index", "key" and "moduleName"; an empty module name falls back to
  // `module`. Results are dropped, so one refusal does not stop the rest.
  for (const Value& item : items.items()) {
    SetItemToSelect(module, tabs, item["index"].toInt(), item["key"].text(),
                    item["moduleName"].text());
  }
}

// ---- Touches and scrolling

void SLUIMaker::ResetClickCallback(Text module, const TouchFun& touchFun) {
  if (ModuleRecord* record = modules.Find(module)) record->touchFun = touchFun;
}

void SLUIMaker::ResetModuleEvtPow(Text module, int evtPow, bool stopEvent) {
  ModuleRecord* record = modules.Find(module);
  if (!record) return;
  record->parentEvtPow = evtPow;
  record->stopEvent = stopEvent;
  // This call gets no arguments, so both new values must stand in the record before it.
  touches.CheckParentEvtPow();
}

void SLUIMaker::SetModuleClick(Text module, bool on) {
  ModuleRecord* record = modules.Find(module);
  if (record && record->isRunning) showing.SetTouches(*record, on);
}

void SLUIMaker::SetItemClickState(Text module, Text key, bool on) {
  const Modules::Place place = modules.FindItem(module, key);
  // Only the click area changes, not whether the item is seen. `HitSearch` passes over areas with
  // `hide` set. An item without an area is left alone.
  if (place && place->area) place->area->hide = !on;
}

Ref<Widget> SLUIMaker::GetModuleScrollItem(Text module, Text key) const {
  const Modules::Place place = modules.FindItem(module, key);
  return place ? place->scrollItem : nullptr;
}

Ref<Container> SLUIMaker::GetModuleScroll(Text module, Text key) const {
  const Modules::Place place = modules.FindItem(module, key);
  return place ? place->scroll : nullptr;
}

void SLUIMaker::ResetScrollShowSize(Text module, Text key, double width, double height) {
  const Modules::Place place = modules.FindItem(module, key);
  if (!place || !place->scrollItem) return;
  place->scrollItem->SetProperty("showWidth", width);
  place->scrollItem->SetProperty("showHeight", height);
  // The click area has to follow the visible size, else touches would be held against the old one.
  // After 300 by 200, an unrotated area at 0, 0 takes points up to 300, 200.
  if (!place->area) return;
  place->area->w = width;
  place->area->h = height;
}

void SLUIMaker::ResetScrollItemSize(Text module, Text key, double width, double height) {
  const Ref<Widget> area = GetModuleScrollItem(module, key);
  // This sets the size of the content, so the click area keeps its size, unlike in
  // `ResetScrollShowSize`.
  if (area) area->CallMethod("setItemSize", std::array<Value, 4>{0, 0, width, height});
}

void SLUIMaker::SetScrollState(Text module, Text key, bool awake) {
  if (const Modules::Place place = modules.FindItem(module, key)) {
    scrolls.SetAwake(*place.item, awake);
  }
}

void SLUIMaker::ResetScrollGlobalPos(Text module, Text key) {
  if (const Modules::Place place = modules.FindItem(module, key)) scrolls.MeasureAgain(*place.item);
}

}  // namespace ui
