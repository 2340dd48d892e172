#include "ui/sl_ui_maker.h"

#include <algorithm>
#include <array>

#include "base/events/guarded.h"
#include "core/game_manager.h"
#include "core/ground.h"

namespace ui {

// ---- From beginning to end

SLUIMaker::SLUIMaker(core::GameManager& game)
    : game(game),
      keys(game.ground.app.keys),
      constInfo(game.ground),
      files(game.ground, constInfo),
      atlas(*this),
      pictures(*this),
      sounds(game.ground.device),
      fun(*this),
      font(*this),
      descriptions(*this),
      layout(*this),
      tweens(*this),
      builder(*this),
      changes(*this),
      itemPictures(*this),
      itemTweens(*this),
      itemContents(*this),
      scrolls(*this),
      showing(*this),
      release(*this),
      guests(*this),
      areas(*this),
      touches(*this),
      simulated(*this),
      moduleScripts(*this),
      scripts(game.ground.script, moduleScripts.slots()),
      timers(*this, game.ground.delayCall),
      control(*this) {
  contain_->name = "SLUIMaker";
  defaultFormatObj["button"] = {.size = 28, .colour = 0xFFFFFF};
}

SLUIMaker::~SLUIMaker() {
  game.facade.Release();
  base::Graveyard::Drain();
  ReleaseAllModule();
  game.slots.panels = {};
  contain_->Dispose();
  base::Graveyard::Drain();  // widgets speak to it to their end
}

void SLUIMaker::InitSlSource() {
  if (windows) return;
  windows = base::MakeRef<SLWindowManager>();
  contain_->Add(windows);
  if (contain_->parent()) return;

  device::Device& device = game.ground.device;
  const platform::app::Size size = device.equipment.gameSize();
  stagew_ = static_cast<int>(size.width);
  stageh_ = static_cast<int>(size.height);
  toleranceValue_ = device.equipment.toleranceDots();
  host.Connect(game);
  game.slots.panels = control.slots();
  sounds.RegistSoundType(SOUND_TYPE_BUTTON, "res/sound/sound_btn.mp3");
  sounds.RegistSoundType(SOUND_TYPE_SELECTTAB, "res/sound/sound_btn.mp3");
  sounds.RegistSoundType(SOUND_TYPE_MAX, "res/sound/sound_popbox.mp3");
  sounds.RegistSoundType(SOUND_TYPE_MIN, "res/sound/sound_popbox.mp3");
  device.layers.stelvoContain->Add(contain_);
  touches.Connect(*device.layers.stelvoStage);
}

std::optional<TextFormat> SLUIMaker::GetTextformat(const Value& format) const {
  if (const auto given = format.hostAs<platform::draw2d::SharedFormat>()) return given->format;
  const auto named = defaultFormatObj.find(format.text());
  return named == defaultFormatObj.end() ? std::nullopt : std::optional(named->second);
}

// ---- Items

int SLUIMaker::GetModuleState(Text module) const {
  const ModuleRecord* record = modules.Find(module);
  return record && record->initUI && record->isRunning ? 1 : 0;
}

void SLUIMaker::ResetItemSrcTexture(Text module, Text key, const Ref<Texture>& texture,
                                    bool resize) {
  const Modules::Place place = modules.FindItem(module, key);
  if (place && !place->scroll) itemPictures.Show(*place.module, *place.item, texture, resize);
}

void SLUIMaker::ResetAddItemSrc(Text module, Text key, const Ref<Bitmap>& bitmap, bool resize) {
  if (const Modules::Place place = modules.FindItem(module, key)) itemPictures.Back(*place.item);
  ResetItemSrcTexture(module, key, bitmap ? Texture::Make(bitmap) : nullptr, resize);
}

void SLUIMaker::ResetAddItemTexture(Text module, Text key, const Ref<base::Bytes>& file,
                                    bool resize, double scale, const std::optional<Rect>& region) {
  if (const Modules::Place place = modules.FindItem(module, key)) itemPictures.Back(*place.item);
  Ref<Texture> texture = file ? Texture::Decode(file, {.scale = scale}) : nullptr;
  if (texture && region) texture = texture->Sub(*region);
  ResetItemSrcTexture(module, key, texture, resize);
}

Ref<Node> SLUIMaker::GetItemByKey(Text module, Text key) const {
  const Modules::Place place = modules.FindItem(module, key);
  return place && place.module->initUI ? place->found() : nullptr;
}

Value SLUIMaker::GetItemAttri(Text module, Text key, std::initializer_list<Text> properties) const {
  const Modules::Place place = modules.FindItem(module, key);
  if (!place) return {};
  Value values = Value::Record();
  for (const Text name : properties) {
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
  return record ? fun.GetSenderCallback(record->sender, callback) : Value();
}

Ref<Container> SLUIMaker::GetModuleParent(Text module) const {
  const ModuleRecord* record = modules.Find(module);
  return record ? record->parent : nullptr;
}

void SLUIMaker::SetCloseButtonPos(Text module, double x, double y) {
  ResetItemShow(module, Value::Record({{"key", CloseButtonKey}, {"x", x}, {"y", y}}));
}

void SLUIMaker::SwapChildren(Text module, Text one, Text other) {
  const Modules::Place first = modules.FindItem(module, one);
  const Modules::Place second = modules.FindItem(module, other);
  if (!first || !second) return;
  if (Container* parent = first->outer()->parent()) parent->Swap(first->outer(), second->outer());
}

bool SLUIMaker::SetItemToSelect(Text module, Text tabs, int index, Text key, Text itemModule) {
  return CallItemFun(module, tabs, "SetItemToTab",
                     {index, itemModule.empty() ? module : itemModule, key})
      .toBool();
}

void SLUIMaker::SetItemsToSelectTab(Text module, Text tabs, const Value& items) {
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
  touches.CheckParentEvtPow();
}

void SLUIMaker::SetModuleClick(Text module, bool on) {
  ModuleRecord* record = modules.Find(module);
  if (record && record->isRunning) showing.SetTouches(*record, on);
}

void SLUIMaker::SetItemClickState(Text module, Text key, bool on) {
  const Modules::Place place = modules.FindItem(module, key);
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
  if (!place->area) return;
  place->area->w = width;
  place->area->h = height;
}

void SLUIMaker::ResetScrollItemSize(Text module, Text key, double width, double height) {
  const Ref<Widget> area = GetModuleScrollItem(module, key);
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
