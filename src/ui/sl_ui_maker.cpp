/*
 * Holds the services that build, show, move and release the modules, and passes its public calls
 * on to the one that does the work. The services sit in one struct, many of them are given the
 * maker, and they reach each other through its members. Making the maker only builds them;
 * InitSlSource then puts the windows on the stage and connects the game, the sounds, the touches
 * and the scripts. The destructor takes this apart in a fixed order while the services still
 * stand.
 */
#include "ui/sl_ui_maker.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "core/mvc/facade.h"
#include "core/scripts.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "script/as_script_manager.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/descriptions/sl_ui_maker_const_info.h"
#include "ui/items/guest_items.h"
#include "ui/items/item_changes.h"
#include "ui/items/item_contents.h"
#include "ui/items/item_pictures.h"
#include "ui/items/item_tweens.h"
#include "ui/modules/areas.h"
#include "ui/modules/module_builder.h"
#include "ui/modules/module_release.h"
#include "ui/modules/module_scripts.h"
#include "ui/modules/module_showing.h"
#include "ui/modules/modules.h"
#include "ui/modules/scroll_areas.h"
#include "ui/modules/sl_child_pow_manager.h"
#include "ui/motion/sl_tween_manager.h"
#include "ui/panels/sl_control_module.h"
#include "ui/panels/sl_control_pub.h"
#include "ui/panels/sl_timer_manager.h"
#include "ui/pictures/bmd_font.h"
#include "ui/pictures/sl_bmd_manager.h"
#include "ui/pictures/sl_file_manager.h"
#include "ui/pictures/sl_filters_manager.h"
#include "ui/pictures/sl_load_manager.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_sound_manager.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/place/layout.h"
#include "ui/place/sl_window_manager.h"
#include "ui/scripts/script_hands.h"
#include "ui/touches/click_outside.h"
#include "ui/touches/simulated_touches.h"
#include "ui/touches/sl_keyboard_event.h"
#include "ui/touches/touch_listeners.h"
#include "ui/touches/touch_router.h"

namespace ui {

// ---- From beginning to end

// They are made from the first to the last, and end the other way round.
struct SLUIMaker::Services {
  explicit Services(SLUIMaker& maker) : Services(maker, maker.game.ground) {}
  // The maker is itself still being built here, and its references to these services are not bound
  // yet. A service may keep `maker` in its constructor but must not reach another service through
  // it; what it needs at once is passed on its own, as `constInfo` is to `files`.
  Services(SLUIMaker& maker, core::Ground& ground)
      : keys(ground.app.keys),
        constInfo(ground),
        files(ground, constInfo),
        atlas(maker),
        pictures(maker),
        sounds(ground.device),
        fun(maker),
        font(maker),
        descriptions(maker, keys),
        layout(maker),
        tweens(maker),
        builder(maker),
        changes(maker),
        itemPictures(maker),
        itemTweens(maker),
        itemContents(maker),
        scrolls(maker),
        showing(maker),
        release(maker),
        guests(maker),
        areas(maker),
        touches(maker),
        simulated(maker),
        moduleScripts(maker, keys),
        scripts(ground.scripts.panels, moduleScripts.slots()),
        timers(maker, ground.app.time),
        control(maker, keys) {}

  // What it works with.
  SLKeyboardEvent keys;
  WidgetRegistry widgets;
  const SLUIMakerConstInfo constInfo;
  SLScaleGridConfig grids;
  // Takes `constInfo` in its constructor and must stay below it: members are made in the order of
  // their declaration, whatever the list above says.
  SLFileManager files;
  SLTextureAtlas atlas;
  SLLoadManager pictures;
  SLBmdManager bitmaps;
  SLFiltersManager filters;
  SLSoundManager sounds;
  SLUIMakerBaseFun fun;
  BmdFont font;
  SLUIConfigManager descriptions;
  Layout layout;
  SLTweenManager tweens;
  // Null until InitSlSource makes it, so nothing may use the windows before that call.
  Ref<SLWindowManager> windows;

  // Modules and their items.
  Modules modules;
  ModuleBuilder builder;
  ItemChanges changes;
  ItemPictures itemPictures;
  ItemTweens itemTweens;
  ItemContents itemContents;
  SLChildPowManager order;
  ScrollAreas scrolls;
  ModuleShowing showing;
  ModuleRelease release;
  GuestItems guests;
  Areas areas;

  // Touches.
  TouchRouter touches;
  // Not connected to the stage before InitSlSource.
  TouchListeners listeners;
  ClickOutside clickCalls;
  SimulatedTouches simulated;

  // What data brings along.
  ModuleScripts moduleScripts;
  // Must stay below `moduleScripts`, whose slots it is given when it is made.
  script::ASCriptManager scripts;
  // Made without the game, which it gets from Connect in InitSlSource.
  SLControlPub host;
  SLTimerManager timers;
  SLControlModule control;

  std::map<std::string, TextFormat, std::less<>> defaultFormatObj;
};

// `services_` has to be made before the references that follow it here, since they are bound to
// its members, and they hold only as long as it lives. A new service needs a member in Services, a
// reference in the class and a line in this list.
SLUIMaker::SLUIMaker(core::GameManager& game)
    : game(game),
      services_(std::make_unique<Services>(*this)),
      keys(services_->keys),
      widgets(services_->widgets),
      constInfo(services_->constInfo),
      grids(services_->grids),
      files(services_->files),
      atlas(services_->atlas),
      pictures(services_->pictures),
      bitmaps(services_->bitmaps),
      filters(services_->filters),
      sounds(services_->sounds),
      fun(services_->fun),
      font(services_->font),
      descriptions(services_->descriptions),
      layout(services_->layout),
      tweens(services_->tweens),
      windows(services_->windows),
      modules(services_->modules),
      builder(services_->builder),
      changes(services_->changes),
      itemPictures(services_->itemPictures),
      itemTweens(services_->itemTweens),
      itemContents(services_->itemContents),
      order(services_->order),
      scrolls(services_->scrolls),
      showing(services_->showing),
      release(services_->release),
      guests(services_->guests),
      areas(services_->areas),
      touches(services_->touches),
      listeners(services_->listeners),
      clickCalls(services_->clickCalls),
      simulated(services_->simulated),
      moduleScripts(services_->moduleScripts),
      scripts(services_->scripts),
      host(services_->host),
      timers(services_->timers),
      control(services_->control),
      defaultFormatObj(services_->defaultFormatObj) {
  contain_->name = "SLUIMaker";
  defaultFormatObj["button"] = {.size = 28, .colour = 0xFFFFFF};
}

// The order matters. The game closes its modules first, ReleaseAllModule takes what is left, and
// only then are the slots emptied, so a call that comes through them during the closing still
// finds `control`. The members are destroyed after this body, so the services can still be used in
// all of it.
SLUIMaker::~SLUIMaker() {
  game.CloseModules();
  ReleaseAllModule();
  game.slots.panels = {};
  contain_->Dispose();
  base::Graveyard::Drain();  // widgets speak to it to their end
}

// May be called again. With windows in place nothing happens; if they were taken away, only a new
// manager is made, because `contain_` already has its parent and the rest was done the first time.
void SLUIMaker::InitSlSource() {
  if (windows) return;
  windows = base::MakeRef<SLWindowManager>();
  contain_->Add(windows);
  if (contain_->parent()) return;

  device::Device& device = game.ground.device;
  const platform::app::Size size = device.equipment.gameSize();
  // The fraction is cut off, not rounded: a width of 750.6 becomes 750.
  stagew_ = static_cast<int>(size.width);
  stageh_ = static_cast<int>(size.height);
  toleranceValue_ = device.equipment.toleranceDots();
  host.Connect(game);
  // From here on the game can reach the panels; the destructor empties these slots again.
  game.slots.panels = control.slots();
  sounds.RegistSoundType(SOUND_TYPE_BUTTON, "res/sound/sound_btn.mp3");
  sounds.RegistSoundType(SOUND_TYPE_SELECTTAB, "res/sound/sound_btn.mp3");
  sounds.RegistSoundType(SOUND_TYPE_MAX, "res/sound/sound_popbox.mp3");
  sounds.RegistSoundType(SOUND_TYPE_MIN, "res/sound/sound_popbox.mp3");
  device.layers.stelvoContain->Add(contain_);
  touches.Connect(*device.layers.stelvoStage);
  HandToScripts(*this);
}

// A shared format object wins; otherwise the value is read as a name, so "button" finds the entry
// made in the constructor. An unknown name gives nullopt, and the caller has to choose what to use
// then.
std::optional<TextFormat> SLUIMaker::GetTextformat(const Value& format) const {
  if (const auto given = format.hostAs<platform::draw2d::SharedFormat>()) return given->format;
  const auto named = defaultFormatObj.find(format.text());
  return named == defaultFormatObj.end() ? std::nullopt : std::optional(named->second);
}

// ---- What its services do

void SLUIMaker::InitBmdFont(const base::Callback<>& done) { font.Init(done); }
void SLUIMaker::ReleaseBmdFont() { font.Release(); }
// Colour 0 has an alpha of 0 in its top byte, the byte that SLWindowContain tests, so this texture
// stands for a picture without showing anything.
Ref<Texture> SLUIMaker::GetDefaultShow() { return fun.GetColorTexture(0); }

void SLUIMaker::MakeUIByLoadConfig(Text module, Text url, const Ref<Container>& container,
                                   const TouchFun& touchFun, const Sender& sender,
                                   const base::Callback<>& built, bool force,
                                   const base::Callback<bool>& passed) {
  builder.MakeUIByLoadConfig(module, url, container, touchFun, sender, built, force, passed);
}

void SLUIMaker::MakeSLUIByConfig(Text module, const Value& items, const Ref<Container>& container,
                                 const Value& settings, const TouchFun& touchFun,
                                 const Sender& sender, Text parentModule) {
  builder.MakeSLUIByConfig(module, items, container, settings, touchFun, sender, parentModule);
}

void SLUIMaker::MakeSLUIItemByCfg(Text module, const Value& description,
                                  const Ref<Container>& container) {
  builder.MakeSLUIItemByCfg(module, description, container);
}

void SLUIMaker::RegistAScript(Text module, const Value& list) {
  moduleScripts.RegistAScript(module, list);
}

const ModuleDescription* SLUIMaker::GetModuleConfig(Text module) const {
  return descriptions.GetModuleConfig(module);
}

// This does not ask whether scripts may touch the module. PanelHands checks that before it passes
// a call on, so a new way in for scripts needs the same check.
void SLUIMaker::ResetItemShow(Text module, const Value& change) {
  changes.ResetItemShow(module, change);
}

void SLUIMaker::RefreshSLUI(Text module, const Value& list) { changes.RefreshSLUI(module, list); }

Rect SLUIMaker::GetItemArea(Text module, Text key, int tab, bool gameUnits) const {
  return areas.GetItemArea(module, key, tab, gameUnits);
}

std::optional<Rect> SLUIMaker::GetModuleArea(Text module) const {
  return areas.GetModuleArea(module);
}

std::optional<Rect> SLUIMaker::GetModuleParentArea(Text module) const {
  return areas.GetModuleParentArea(module);
}

void SLUIMaker::ShowSLModuleUI(Text module, const Value& tween) {
  showing.ShowSLModuleUI(module, tween);
}

void SLUIMaker::HideSLModuleUI(Text module, const Value& tween) {
  showing.HideSLModuleUI(module, tween);
}

void SLUIMaker::ReleaseSLModuleUI(Text module, bool all) { release.ReleaseSLModuleUI(module, all); }

void SLUIMaker::ReleaseDisplayContainer(const Ref<Container>& container) {
  release.ReleaseDisplayContainer(container);
}

void SLUIMaker::ReleaseAllModule() { release.ReleaseAllModule(); }
// The tied module comes first and the owner second. Both are plain texts, so the compiler does not
// notice when they are swapped.
void SLUIMaker::TieModule(Text tied, Text owner) { showing.TieModule(tied, owner); }
void SLUIMaker::RemoveTieModule(Text tied, Text owner) { showing.RemoveTieModule(tied, owner); }

// Drops the item that `guests` returns. PanelHands calls `guests` directly because it needs that
// item, to set `notRelease` to false; this way in leaves the flag as it is.
void SLUIMaker::AddItemToModule(Text module, const Ref<Node>& node, const Value& description,
                                Text child) {
  guests.AddItemToModule(module, node, description, child);
}

void SLUIMaker::RemoveItemFromModule(Text module, Text key) {
  guests.RemoveItemFromModule(module, key);
}

void SLUIMaker::SetAllClickState(bool on, std::string owner) {
  touches.SetAllClickState(on, std::move(owner));
}

std::string SLUIMaker::SetContainClickCall(const Rect& area,
                                           const base::Callback<const Value&>& call,
                                           std::string key, const Value& param, bool stopEvent,
                                           int pow) {
  return clickCalls.SetContainClickCall(area, call, std::move(key), param, stopEvent, pow);
}

void SLUIMaker::RemoveClickCall(Text key) { clickCalls.RemoveClickCall(key); }
void SLUIMaker::SetClickCallState(Text key, bool on) { clickCalls.SetClickCallState(key, on); }
bool SLUIMaker::GetClickCallState(Text key) const { return clickCalls.GetClickCallState(key); }

// The parameter `fun` hides the service of the same name inside this method.
void SLUIMaker::RegistEvent(std::string name, const TouchFun& fun, int pow, TouchTypes types) {
  listeners.RegistEvent(std::move(name), fun, pow, types);
}

void SLUIMaker::RemoveRegistEvent(Text name) { listeners.RemoveRegistEvent(name); }

// The router takes the three switches together, in the order modules, listeners, click calls:
// (false, true, true) switches off the modules alone.
void SLUIMaker::SetEventsState(bool ofModules, bool ofListeners, bool ofClickCalls) {
  touches.SetEventsState(ofModules, ofListeners, ofClickCalls);
}

void SLUIMaker::DispatchItemEvent() { touches.DispatchItemEvent(); }

void SLUIMaker::SetCloseButVisible(Text module, bool visible, const Ref<Container>& container) {
  areas.SetCloseButVisible(module, visible, container);
}

// The colour comes without its alpha, which is a number of its own here, whereas the shade of
// SLWindowContain carries it in the top byte of the colour.
std::string SLUIMaker::AddContainBack(const Ref<Container>& container, std::uint32_t rgb,
                                      double width, double height, std::string name, double alpha) {
  return areas.AddContainBack(container, rgb, width, height, std::move(name), alpha);
}

void SLUIMaker::RemoveContainBack(Text name) { areas.RemoveContainBack(name); }

std::string SLUIMaker::ShowItemTween(Text module, Text key, const Value& tween) {
  return itemTweens.ShowItemTween(module, key, tween);
}

std::string SLUIMaker::HideItemTween(Text module, Text key, const Value& tween) {
  return itemTweens.HideItemTween(module, key, tween);
}

std::string SLUIMaker::MoveModuleItemTween(Text module, Text key, const Value& tween) {
  return itemTweens.MoveModuleItemTween(module, key, tween);
}

std::string SLUIMaker::MoveTargetItemTween(const Ref<Node>& target, const Value& tween) {
  return itemTweens.MoveTargetItemTween(target, tween);
}

std::string SLUIMaker::MaskMoveItem(const Ref<Node>& target, const Value& tween) {
  return itemTweens.MaskMoveItem(target, tween);
}

// Takes a key such as AddTweenItem returns. SLWindowContain hands RemoveTween an empty one when no
// fade of its shade is running, so an empty key is an ordinary case there.
void SLUIMaker::StopTween(Text key) { tweens.RemoveTween(key); }

}  // namespace ui
