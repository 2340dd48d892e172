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
//   modules/       what modules are made of, and how they change, come and go
//   touches/       from a finger to the callback of a module
//   pictures/      atlases, pictures by address, the toolbox with its pool, filters and sounds
//   descriptions/  the files that modules are made from, and what the room goes by
//   place/         layout expressions; windows and their shades
//   motion/        tweens
//   panels/        modules that data opens: their control, actions and timers
//   widgets/       a room of its own: buttons, lists, typed text; `widget.h` is the door to it
//
// What stands here are one-line calls; each service has a header of its own.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/draw2d/text/text_format.h"
#include "script/as_script_manager.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/descriptions/sl_ui_maker_const_info.h"
#include "ui/module_record.h"
#include "ui/motion/sl_tween_manager.h"
#include "ui/panels/sl_control_module.h"
#include "ui/panels/sl_timer_manager.h"
#include "ui/pictures/sl_bmd_manager.h"
#include "ui/pictures/sl_filters_manager.h"
#include "ui/pictures/sl_load_manager.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_sound_manager.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/place/layout.h"
#include "ui/place/sl_window_manager.h"

namespace core {
class GameManager;
}

namespace ui {

using base::Ref;
using base::Value;
using platform::draw2d::Container;
using platform::draw2d::Node;
using platform::draw2d::Rect;
using platform::draw2d::Texture;
using Text = std::string_view;

class SLUIMaker : public base::Counted {
 public:
  // Made after the game and before its modules. Its end closes them and empties the game's slots.
  explicit SLUIMaker(core::GameManager& game);
  ~SLUIMaker() override;

  // Connects it to the stages; called once, when the device's layers stand.
  void InitSlSource();

  core::GameManager& game;

  // ---- What it works with.
  WidgetRegistry widgets;
  SLUIMakerConstInfo constInfo;
  SLScaleGridConfig grids;
  SLTextureAtlas atlas;
  SLLoadManager pictures;
  SLBmdManager bitmaps;
  SLFiltersManager filters;
  SLSoundManager sounds;
  SLUIMakerBaseFun fun;
  SLUIConfigManager descriptions;
  Layout layout;
  SLTweenManager tweens;
  SLTimerManager timers;
  script::ASCriptManager scripts;
  SLControlModule control;
  Ref<SLWindowManager> windows;  // from `InitSlSource` on

  // The room that screens have, in game units.
  static constexpr int BASEWIDTH = 1136, BASEHEIGHT = 640;  // for which they are designed
  int stagew() const { return stagew_; }
  int stageh() const { return stageh_; }
  // The frame of windows whose description names none; empty: no frame.
  std::string DefaultWindowClassName;
  // Text formats that descriptions may name; "button" is one.
  std::map<std::string, platform::draw2d::TextFormat, std::less<>> defaultFormatObj;

  // ---- Building. A module without a container gets a window of its own. `touchFun` hears the
  // touches of its items, and the property table of `sender` lists the callbacks that the
  // description names.

  // Builds inside the call when the description is known, else later; `built` is told then.
  void MakeUIByLoadConfig(Text module, Text url, const Ref<Container>& container = {},
                          const TouchFun& touchFun = {}, const base::Weak<base::Host>& sender = {},
                          const base::Callback<>& built = {}, bool force = false);
  // From items and settings that are at hand. What stands already is changed by them.
  void MakeSLUIByConfig(Text module, const Value& items, const Ref<Container>& container = {},
                        const Value& settings = {}, const TouchFun& touchFun = {},
                        const base::Weak<base::Host>& sender = {}, Text parentModule = "");
  // One more item.
  void MakeSLUIItemByCfg(Text module, const Value& description,
                         const Ref<Container>& container = {});
  // Scripts that belong to a module.
  void RegistAScript(Text module, const Value& scripts);

  // 1: built and shown.
  int GetModuleState(Text module) const;
  // The description as it was loaded; null when there is none.
  const SLUIConfigManager::Entry* GetModuleConfig(Text module) const;

  // ---- Changing. A change is a record of "key" and whatever is to be another way: {key, text},
  // {key, x, y}, {key, visible}, {key, className}, {key, url}, {key, tweenCfg}, …
  void ResetItemShow(Text module, const Value& change);
  // A list of them. "#" and the name of a module's own setting, with "val", changes that.
  void RefreshSLUI(Text module, const Value& changes);
  // Shows another picture on an item; none: nothing. `resize`: it takes the picture's size.
  void ResetItemSrcTexture(Text module, Text key, const Ref<Texture>& texture, bool resize = false);
  void ResetAddItemSrc(Text module, Text key, const Ref<platform::draw2d::Bitmap>& bitmap,
                       bool resize = true);
  // A picture file's bytes, or the part `region` of them.
  void ResetAddItemTexture(Text module, Text key, const Ref<base::Bytes>& file, bool resize = true,
                           double scale = 1, const std::optional<Rect>& region = {});

  // ---- Finding. Items of child modules are found too; of a scrolled item, its scroll area.
  Ref<Node> GetItemByKey(Text module, Text key) const;
  template <class T>
  Ref<T> GetItemByKey(Text module, Text key) const {
    return GetItemByKey(module, key).template as<T>();
  }
  // A record of the properties that the item has; none without the item.
  Value GetItemAttri(Text module, Text key, std::initializer_list<Text> properties) const;
  Value CallItemFun(Text module, Text key, Text method,
                    std::initializer_list<Value> arguments = {});
  std::string GetModuleInputTextVal(Text module, Text key) const;
  Value GetModuleSenderFun(Text module, const Value& callback) const;
  Ref<Container> GetModuleParent(Text module) const;

  // Where things stand: an item on the surface or, with `gameUnits`, as touches are told.
  Rect GetItemArea(Text module, Text key, int tab = -1, bool gameUnits = false) const;
  std::optional<Rect> GetModuleArea(Text module) const;        // of its container, back included
  std::optional<Rect> GetModuleParentArea(Text module) const;  // of what it shows; as touches

  // ---- Showing, hiding and the end. A tween is {time, config, transition, callback, callbackArgs,
  // onUpdate, sound}; without one it happens at once.
  void ShowSLModuleUI(Text module, const Value& tween = {});
  void HideSLModuleUI(Text module, const Value& tween = {});
  // `all` off: to be built anew, with the same container, sender and callback.
  void ReleaseSLModuleUI(Text module, bool all = true);
  void ReleaseDisplayContainer(const Ref<Container>& container);
  void ReleaseAllModule();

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
  void SetEventsState(bool modules = true, bool listeners = true, bool clickCalls = true);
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
  // A module that is shown and hidden with another one.
  void TieModule(Text tied, Text owner);
  void RemoveTieModule(Text tied, Text owner);
  // An item that is shown only with a tab.
  bool SetItemToSelect(Text module, Text tabs, int index, Text key, Text itemModule = "");
  void SetItemsToSelectTab(Text module, Text tabs, const Value& items);
  // A plain rectangle behind everything in a container; gives its name.
  std::string AddContainBack(const Ref<Container>& container, std::uint32_t rgb, double width,
                             double height, std::string name = "", double alpha = 1);
  void RemoveContainBack(Text name);
  std::optional<platform::draw2d::TextFormat> GetTextformat(const Value& format) const;

  // ---- Tweens of items; each gives a key, or "" when nothing moves.
  std::string ShowItemTween(Text module, Text key, const Value& tween);
  std::string HideItemTween(Text module, Text key, const Value& tween);
  std::string MoveModuleItemTween(Text module, Text key, const Value& tween);
  std::string MoveTargetItemTween(const Ref<Node>& target, const Value& tween);
  std::string MaskMoveItem(const Ref<Node>& target, const Value& tween);
  void StopTween(Text key) { tweens.RemoveTween(key); }

  // A transparent picture, for what is missing.
  Ref<Texture> GetDefaultShow() { return fun.GetColorTexture(0); }

  // ---- For the services.
  ModuleRecord* Find(Text module) const;

 private:
  int stagew_ = BASEWIDTH, stageh_ = BASEHEIGHT;
  std::map<std::string, Ref<ModuleRecord>, std::less<>> modules_;
  const Ref<Container> contain_ = base::MakeRef<Container>();  // all that it shows
};

}  // namespace ui
