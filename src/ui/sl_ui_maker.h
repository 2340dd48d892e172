// sl_ui_maker.h
// The maker of the user interface: a description becomes a module, whose items are addressed by the
// module's name and their keys from then on.
//
//   maker.MakeUIByLoadConfig("shop", "res/cfg/shop.cfg", {}, {this, &Shop::OnTouch}, this);
//   maker.ResetItemShow("shop", Value::Record({{"key", "gold"}, {"text", "5110"}}));
//   maker.ReleaseSLModuleUI("shop");
//
// How the room is divided:
//
//   modules/       modules: how they are built, found, placed, shown and let go
//   items/         what they are made of: each type of item, and how items change
//   touches/       from a finger to the callback of a module
//   pictures/      atlases, pictures by address, the toolbox with its pool, filters and sounds
//   descriptions/  the files that modules are made from, and what the room goes by
//   place/         layout expressions; windows and their shades
//   motion/        tweens
//   panels/        modules that data opens: their control, actions and timers
//   scripts/       what their scripts have in hand
//   widgets/       a room of its own: buttons, lists, typed text; `widget.h` is the door to it
//
// Each service has a header of its own, where its calls are explained; here they are only declared.
// Who uses `maker.layout` includes the header of `Layout`.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "ui/widget.h"

namespace core {
class GameManager;
}
namespace platform::draw2d {
struct TextFormat;
}
namespace script {
class ASCriptManager;
}

namespace ui {

using platform::draw2d::TextFormat;

class Areas;
class BmdFont;
class ClickOutside;
class GuestItems;
class ItemChanges;
class ItemContents;
class ItemPictures;
class ItemTweens;
class Layout;
class ModuleBuilder;
class ModuleRelease;
class ModuleScripts;
class ModuleShowing;
class Modules;
class SLBmdManager;
class SLChildPowManager;
class SLControlModule;
class SLControlPub;
class SLFileManager;
class SLFiltersManager;
class SLKeyboardEvent;
class SLLoadManager;
class SLScaleGridConfig;
class SLSoundManager;
class SLTextureAtlas;
class SLTimerManager;
class SLTweenManager;
class SLUIConfigManager;
class SLUIMakerBaseFun;
class SLUIMakerConstInfo;
class SLWindowManager;
class ScrollAreas;
class SimulatedTouches;
class TouchListeners;
class TouchRouter;
struct ModuleDescription;

class SLUIMaker : public base::Counted {
  struct Services;

 public:
  // Made after the game. Its end closes the game's modules, which may use it to their last moment.
  explicit SLUIMaker(core::GameManager& game);
  ~SLUIMaker() override;

  // Connects it to the stages; called once, when the device's layers stand.
  void InitSlSource();
  // The font of pictures that texts take when they name none.
  void InitBmdFont(const base::Callback<>& done = {});
  void ReleaseBmdFont();

  core::GameManager& game;

 private:
  const std::unique_ptr<Services> services_;

 public:
  // What it works with.
  SLKeyboardEvent& keys;
  WidgetRegistry& widgets;
  const SLUIMakerConstInfo& constInfo;
  SLScaleGridConfig& grids;
  SLFileManager& files;
  SLTextureAtlas& atlas;
  SLLoadManager& pictures;
  SLBmdManager& bitmaps;
  SLFiltersManager& filters;
  SLSoundManager& sounds;
  SLUIMakerBaseFun& fun;
  BmdFont& font;
  SLUIConfigManager& descriptions;
  Layout& layout;
  SLTweenManager& tweens;
  Ref<SLWindowManager>& windows;  // from `InitSlSource` on

  // Modules and their items.
  Modules& modules;
  ModuleBuilder& builder;
  ItemChanges& changes;
  ItemPictures& itemPictures;
  ItemTweens& itemTweens;
  ItemContents& itemContents;
  SLChildPowManager& order;
  ScrollAreas& scrolls;
  ModuleShowing& showing;
  ModuleRelease& release;
  GuestItems& guests;
  Areas& areas;

  // Touches.
  TouchRouter& touches;
  TouchListeners& listeners;
  ClickOutside& clickCalls;
  SimulatedTouches& simulated;

  // What data brings along.
  ModuleScripts& moduleScripts;
  script::ASCriptManager& scripts;
  SLControlPub& host;
  SLTimerManager& timers;
  SLControlModule& control;

  // The room that screens have, in game units, and that for which they are designed.
  static constexpr int BASEWIDTH = 1136, BASEHEIGHT = 640;
  int stagew() const { return stagew_; }
  int stageh() const { return stageh_; }
  // How far a finger may move and still click, in surface units.
  int toleranceValue() const { return toleranceValue_; }
  // The frame of windows whose description names none; empty: no frame.
  std::string DefaultWindowClassName;
  // Text formats that descriptions may name; "button" is one.
  std::map<std::string, TextFormat, std::less<>>& defaultFormatObj;
  // The one that is named, or the format itself.
  std::optional<TextFormat> GetTextformat(const Value& format) const;
  // A transparent picture, for what is missing.
  Ref<Texture> GetDefaultShow();

  // ---- Building. A module without a container gets a window of its own. `touchFun` hears the
  // touches of its items; the property table of `sender` lists the callbacks that the description
  // names.

  // Inside the call when the description is known, else later; `built` is told then. What stands
  // already is left alone unless `force`. `passed` hears each time that it has come into sight or
  // gone. Rooms use `ui::Panel`.
  void MakeUIByLoadConfig(Text module, Text url, const Ref<Container>& container = {},
                          const TouchFun& touchFun = {}, const Sender& sender = {},
                          const base::Callback<>& built = {}, bool force = false,
                          const base::Callback<bool>& passed = {});
  // From items and settings that are at hand. The items of what stands already are changed by them.
  void MakeSLUIByConfig(Text module, const Value& items, const Ref<Container>& container = {},
                        const Value& settings = {}, const TouchFun& touchFun = {},
                        const Sender& sender = {}, Text parentModule = "");
  // One more item.
  void MakeSLUIItemByCfg(Text module, const Value& description,
                         const Ref<Container>& container = {});
  void RegistAScript(Text module, const Value& list);

  // 1: built and shown.
  int GetModuleState(Text module) const;
  // The description as it was loaded; null when there is none.
  const ModuleDescription* GetModuleConfig(Text module) const;

  // ---- Changing. A change is a record of "key" and whatever is to be another way: {key, text},
  // {key, x, y}, {key, visible}, {key, className}, {key, url}, {key, tweenCfg}, …
  void ResetItemShow(Text module, const Value& change);
  // A list of them. "#" and the name of a module's own setting, with "val", changes that.
  void RefreshSLUI(Text module, const Value& list);
  // Another picture for an item; none: a transparent one. `resize`: the item takes its size.
  void ResetItemSrcTexture(Text module, Text key, const Ref<Texture>& texture, bool resize = false);
  void ResetAddItemSrc(Text module, Text key, const Ref<Bitmap>& bitmap, bool resize = true);
  // The same from a picture file, or the part `region` of it.
  void ResetAddItemTexture(Text module, Text key, const Ref<base::Bytes>& file, bool resize = true,
                           double scale = 1, const std::optional<Rect>& region = {});

  // ---- Finding. Items of child modules are found too; of a scrolled item, its scroll area.
  Ref<Node> GetItemByKey(Text module, Text key) const;
  template <class T>
  Ref<T> GetItemByKey(Text module, Text key) const {
    return GetItemByKey(module, key).template as<T>();
  }
  // A record of those properties that the item has; none without the item.
  Value GetItemAttri(Text module, Text key, std::initializer_list<Text> properties) const;
  Value CallItemFun(Text module, Text key, Text method,
                    std::initializer_list<Value> arguments = {}) const;
  std::string GetModuleInputTextVal(Text module, Text key) const;
  // A method of the module's sender; a function stays what it is.
  Value GetModuleSenderFun(Text module, const Value& callback) const;
  Ref<Container> GetModuleParent(Text module) const;

  // Where an item stands: on the surface or, with `gameUnits`, as touches are told.
  Rect GetItemArea(Text module, Text key, int tab = -1, bool gameUnits = false) const;
  // Where the module's container stands, and its size: with the module's back, and without it.
  std::optional<Rect> GetModuleArea(Text module) const;
  std::optional<Rect> GetModuleParentArea(Text module) const;

  // ---- Showing, hiding and the end. A tween is {time, config, transition, callback, callbackArgs,
  // onUpdate, sound}; without one it happens at once.
  void ShowSLModuleUI(Text module, const Value& tween = {});
  void HideSLModuleUI(Text module, const Value& tween = {});
  // `all` off: to be built anew, with the same container, sender and callback.
  void ReleaseSLModuleUI(Text module, bool all = true);
  void ReleaseDisplayContainer(const Ref<Container>& container);
  void ReleaseAllModule();
  // A module that is shown and hidden with another one. Rings are refused.
  void TieModule(Text tied, Text owner);
  void RemoveTieModule(Text tied, Text owner);

  // ---- Things of a screen's own in a module; they outlive it when they have a "key".
  void AddItemToModule(Text module, const Ref<Node>& node, const Value& description,
                       Text child = "");
  void RemoveItemFromModule(Text module, Text key);

  // ---- Touches.
  void ResetClickCallback(Text module, const TouchFun& touchFun);
  void ResetModuleEvtPow(Text module, int evtPow, bool stopEvent = true);
  void SetModuleClick(Text module, bool on);
  void SetItemClickState(Text module, Text key, bool on);
  // Off while somebody, by his name, wants it so; from the next millisecond on.
  void SetAllClickState(bool on, std::string owner);
  // Who closes when the player taps elsewhere: an area in game units, and what is called then.
  // Gives the key.
  std::string SetContainClickCall(const Rect& area, const base::Callback<const Value&>& call,
                                  std::string key = "", const Value& param = {},
                                  bool stopEvent = true, int pow = 0);
  void RemoveClickCall(Text key);
  void SetClickCallState(Text key, bool on);
  bool GetClickCallState(Text key) const;
  // Hears all touches, before any module.
  void RegistEvent(std::string name, const TouchFun& fun, int pow = 0,
                   TouchTypes types = {SLMouseEvent::TYPE_DOWN, SLMouseEvent::TYPE_UP});
  void RemoveRegistEvent(Text name);
  // Switches of the modules' touches, of the listeners, and of taps beside.
  void SetEventsState(bool ofModules = true, bool ofListeners = true, bool ofClickCalls = true);
  void DispatchItemEvent();  // a tap where the pointer is

  // ---- Scroll areas of items.
  Ref<Widget> GetModuleScrollItem(Text module, Text key) const;
  Ref<Container> GetModuleScroll(Text module, Text key) const;  // in which it stands
  void ResetScrollShowSize(Text module, Text key, double width, double height);
  void ResetScrollItemSize(Text module, Text key, double width, double height);
  void SetScrollState(Text module, Text key, bool awake);
  void ResetScrollGlobalPos(Text module, Text key);

  // ---- Small things.
  static constexpr Text CloseButtonKey = "stelvo_closeBut";
  void SetCloseButVisible(Text module, bool visible, const Ref<Container>& container = {});
  void SetCloseButtonPos(Text module, double x, double y);
  void SwapChildren(Text module, Text one, Text other);
  // An item that is shown only with a tab.
  bool SetItemToSelect(Text module, Text tabs, int index, Text key, Text itemModule = "");
  void SetItemsToSelectTab(Text module, Text tabs, const Value& items);
  // A plain rectangle behind everything in a container; gives its name.
  std::string AddContainBack(const Ref<Container>& container, std::uint32_t rgb, double width,
                             double height, std::string name = "", double alpha = 1);
  void RemoveContainBack(Text name);

  // ---- Tweens of items; each gives a key, or "" when nothing moves.
  std::string ShowItemTween(Text module, Text key, const Value& tween);
  std::string HideItemTween(Text module, Text key, const Value& tween);
  std::string MoveModuleItemTween(Text module, Text key, const Value& tween);
  std::string MoveTargetItemTween(const Ref<Node>& target, const Value& tween);
  std::string MaskMoveItem(const Ref<Node>& target, const Value& tween);
  void StopTween(Text key);

 private:
  int stagew_ = BASEWIDTH, stageh_ = BASEHEIGHT, toleranceValue_ = 0;
  const Ref<Container> contain_ = base::MakeRef<Container>();  // all that it shows
};

}  // namespace ui
