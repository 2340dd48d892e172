// widget.h
// What the maker asks of the things that it builds by name: buttons, lists, typed text, and what a
// screen enters itself. Everything else it sets and calls by the names of their property tables.
//
//   maker.widgets.Register<SkillCard>("SkillCard");   for {"type": "custom", "className": …}
#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "base/properties/registry.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw2d/tree/container.h"
#include "ui/item_touch.h"

namespace ui {

// What the whole room speaks of.
using base::Ref;
using base::Value;
using base::Weak;
using platform::draw2d::Bitmap;
using platform::draw2d::Container;
using platform::draw2d::Node;
using platform::draw2d::Point;
using platform::draw2d::Rect;
using platform::draw2d::Texture;
using Text = std::string_view;
using Sender = Weak<base::Host>;  // whose methods a description may name

class SLKeyboardEvent;
class SLUIMaker;

// What a widget is started with; a missing argument is none.
class Arguments {
 public:
  Arguments() = default;
  Arguments(std::initializer_list<Value> values) : values_(values.begin(), values.size()) {}
  Arguments(std::span<const Value> values) : values_(values) {}

  const Value& operator[](std::size_t index) const {
    return index < values_.size() ? values_[index] : Value::None();
  }
  std::size_t size() const { return values_.size(); }

 private:
  std::span<const Value> values_;  // good during the call
};

// A widget lives many times: `Init` begins a life, `Dispose` ends it, then it waits in the pool.
// `Dispose` forgets all listeners, so listen in `Init`.
//
// What the maker gives to `Init`, from the keys of the item's description. Callbacks come as
// functions, formats as `SharedFormat`; then it sets the other keys as properties.
//
//   SLScrollGridItem   className, texture
//   SLTextfield        text, useDevFont; then SetFormat(pairs), textformat
//   SLInputTextField   useDevFont, border, backColor, inputChangeCall; then SetFormat(pairs or
//                      format), moduleName, myKey
//   SLTextChangeShow   time, textCfg, moveSpeed, layout, textSpace
//   SLButton           upState, label, autoSize, downState, shadowState, upCfg, downCfg,
//                      shadowSize, useDevFont, textFormat
//   SLSelectTab        the description, callbackFun; then SetSelectTab(index); also
//                      SetItemToTab(index, module, key), GetSelectTab(), GetSelectItem(index)
//   SLTurnPage         preState, nextState, firstState, lastState, nowPage, maxPage, needLoop,
//                      callbackFun, format
//   SLFrameClip        callFun; then setRect, setFrame, readyStart, and LoadSource(url) or
//                      LoadRourceWithXML(url, xml, prefix)
//   SLCombobox         config, evtPow, inputChangeCall, deleteItemCall; tells its moduleName
//   SLScrollBar        config, evtPow, sender; tells its moduleName; has "enabled"
//   SLScrollArea       showW, showH, endCall, touchCall, moveCall; then modulePow, type, item (the
//                      node that scrolls), setItemSize(x, y, width, height); also sleep(),
//                      wakeup(), GetThisGlobalPos(), itemX, itemY, moved, showWidth, showHeight,
//                      itemTrueWidth, itemTrueHeight, moduleName
class Widget : public platform::draw2d::Container {
 public:
  // By which the toolbox made it, and under which it waits for its next life; "" when a screen made
  // it itself.
  std::string classPath;

  virtual void Init(Arguments /*arguments*/) {}

  // What happens on its click area, in game units. An end that comes with `active` off is none that
  // the widget should act on: the finger is elsewhere, or the module is hidden.
  virtual void TouchEventCallback(SLMouseEvent::Type /*type*/, double /*x*/, double /*y*/,
                                  bool /*active*/) {}
};

// The classes that descriptions and screens may name, by their class path.
class WidgetRegistry : public base::Registry<Ref<Widget>, SLUIMaker&> {
 public:
  // For a class that is made from the maker alone; others take `Add`.
  template <class T>
  void Register(Text classPath) {
    Add<T>(classPath, [](SLUIMaker& maker) { return base::MakeRef<T>(maker); });
  }
};

inline constexpr std::string_view CLASSPATH_UIBASE = "SLUIBase";
inline constexpr std::string_view CLASSPATH_GLOWBASE = "SLGlowBase";
inline constexpr std::string_view CLASSPATH_BUTTON = "SLButton";
inline constexpr std::string_view CLASSPATH_BUTTONEX = "SLButtonEx";
inline constexpr std::string_view CLASSPATH_TURNPAGE = "SLTurnPage";
inline constexpr std::string_view CLASSPATH_FRAMECLIP = "SLFrameClip";
inline constexpr std::string_view CLASSPATH_TEXTFIELD = "SLTextfield";
inline constexpr std::string_view CLASSPATH_INPUTTEXT = "SLInputTextField";
inline constexpr std::string_view CLASSPATH_SELECTTAB = "SLSelectTab";
inline constexpr std::string_view CLASSPATH_SELECTTABITEM = "SLSelectTabItemNew";
inline constexpr std::string_view CLASSPATH_SCROLLAREA = "SLScrollArea";
inline constexpr std::string_view CLASSPATH_TEXTCHANGE = "SLTextChangeShow";
inline constexpr std::string_view CLASSPATH_SCROLLGRID = "SLScrollGridItem";
inline constexpr std::string_view CLASSPATH_COMBOBOX = "SLCombobox";
inline constexpr std::string_view CLASSPATH_SCROlLBAR = "SLScrollBar";
inline constexpr std::string_view CLASSPATH_WINDOWCONTAIN = "SLWindowContain";

}  // namespace ui
