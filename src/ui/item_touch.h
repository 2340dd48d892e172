// item_touch.h
// What the callbacks of a module, of listeners and of widgets hear of a finger or the mouse.
//
//   void Shop::OnTouch(const ui::ItemTouch& touch) {
//     if (touch.type == SLMouseEvent::TYPE_CLICK && touch.key == "buy") Buy();
//   }
#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string_view>

#include "base/events/callback.h"
#include "base/value/value.h"

namespace ui {

struct SLMouseEvent {
  enum Type : std::uint8_t {
    TYPE_DOWN,    // "began"
    TYPE_MOVE,    // "moved"
    TYPE_UP,      // "ended"
    TYPE_HOVER,   // "hover": the mouse moves without a button
    TYPE_CLICK,   // "slMouseEventType_click": began and ended here, and hardly moved
    TYPE_OUT,     // "slMouseEventType_out": left the item on which it began
    TYPE_UP_OUT,  // "slMouseEventType_mouseUP_out": began here, ended elsewhere
  };
};

// As data has them.
std::string_view TextOf(SLMouseEvent::Type type);
std::optional<SLMouseEvent::Type> TouchTypeOf(std::string_view text);

// Some of them.
class TouchTypes {
 public:
  constexpr TouchTypes(std::initializer_list<SLMouseEvent::Type> types) {
    for (const auto type : types) bits_ |= 1 << type;
  }
  // A list of their texts; unknown ones count for nothing.
  static TouchTypes Of(const base::Value& texts);
  static constexpr TouchTypes All() { return TouchTypes(0x7F); }

  constexpr bool has(SLMouseEvent::Type type) const { return bits_ >> type & 1; }
  bool operator==(const TouchTypes&) const = default;

 private:
  constexpr explicit TouchTypes(std::uint8_t bits) : bits_(bits) {}
  std::uint8_t bits_ = 0;
};

struct ItemTouch {
  std::string_view key;  // of the item; good during the call
  SLMouseEvent::Type type = SLMouseEvent::TYPE_DOWN;
  double x = 0, y = 0;                             // game units
  const base::Value& param = base::Value::None();  // the module's "touchCallParam"
};
using TouchFun = base::Callback<const ItemTouch&>;

}  // namespace ui
