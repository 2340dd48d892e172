// Lists and tabs, as descriptions build them: flick a list past its end and catch it in motion.
#include <fmt/format.h>

#include "base/codec/json.h"
#include "platform/draw2d/text/text_format.h"
#include "showroom/ui/game_page.h"

namespace showroom {
namespace {

using base::Value;

// The fixed part of the page; Open adds the rest. Open also reaches into this list by position:
// entry 3 is the tab "shelves" and entry 7 the scroll bar "volume", counted from 0. Put new items
// at the end, or change those indices as well. The two banners share one place, and "tieItem" ties
// each of them to one of the tabs.
constexpr const char* kItems = R"json([
  {"type": "draw", "className": "back_warning_all", "x": 20, "y": 20, "width": 1096, "height": 600},
  {"type": "draw", "className": "back_black_all", "x": 40, "y": 40, "width": 510, "height": 560},
  {"type": "dytext", "key": "heard", "text": "拖一拖，点一点", "allUseDevFont": true, "format": "off", "x": 590, "y": 562},

  {"type": "selectTab", "key": "shelves", "x": 590, "y": 44, "tabSpace": 2, "tabConfig": [
    {"key": "hero", "normalCfg": {"label": "英雄", "className": "tab_off_180", "format": "off"}, "selectedCfg": {"className": "tab_on_180", "format": "on"}},
    {"key": "bag", "normalCfg": {"label": "背包", "className": "tab_off_180", "format": "off"}, "selectedCfg": {"className": "tab_on_180", "format": "on"}}],
   "tieItem": [{"index": 0, "key": "heroes"}, {"index": 1, "key": "things"}]},
  {"type": "draw", "className": "back_black_all", "x": 590, "y": 108, "width": 500, "height": 110},
  {"type": "add", "key": "heroes", "className": "banner_hero", "x": 686, "y": 122},
  {"type": "add", "key": "things", "className": "banner_bag", "x": 686, "y": 122},

  {"type": "scrollBar", "key": "volume", "x": 860, "y": 502, "config": {
    "direction": 1, "noAutoSize": true, "max": 100, "value": 40, "largeChange": 10, "smallChange": 5,
    "scrollBack": {"className": "CPublic_scroll_back", "y": 18, "width": 230, "height": 12},
    "scrollBlock": {"className": "CPublic_bluePoint", "width": 48, "height": 48}}}
])json";

// Kept apart from kItems because it is added last, after the lists. It is a single object, not an
// array, so that it can be pushed as one item.
constexpr const char* kCombobox = R"json(
  {"type": "combobox", "key": "friends", "x": 590, "y": 500, "config": {
    "layout": 1, "format": [["size", 24], ["color", "0x141B2D"]],
    "inputBack": {"className": "field_all", "width": 250, "height": 52}, "input": {"width": 170},
    "selectArrow": {"className": "arrow_down_40"},
    "selectBack": {"className": "field_all", "width": 250, "height": 160},
    "selectGroup": {"x": 20, "jiange": 10, "scroll": true, "showW": 220, "showH": 124},
    "deleteIcon": {"className": "delete_32"}}})json";

// Missions picks from these with i % 6, so a change in their number has to be made there too.
constexpr const char* kFoods[] = {"牛肉面", "珍珠奶茶", "小笼包", "糖葫芦", "煎饼", "酸梅汤"};

// A "dytext" item in one of the formats that Open has named.
Value Text(const char* key, const std::string& text, double x, double y, const char* format) {
  return Value::Record({{"type", "dytext"},
                        {"key", key},
                        {"text", text},
                        {"allUseDevFont", true},
                        {"format", format},
                        {"x", x},
                        {"y", y}});
}
// A "draw" item. A width or height of 0 leaves the field out of the description instead of writing
// a 0: the medals are made without a size, the cells with 470 by 84.
Value Picture(const std::string& name, double x, double y, double width = 0, double height = 0) {
  Value item = Value::Record({{"type", "draw"}, {"className", name}, {"x", x}, {"y", y}});
  if (width > 0) item.Set("width", width);
  if (height > 0) item.Set("height", height);
  return item;
}

// Most of the page is computed: sixty missions, fifteen cards and seven days are built as
// descriptions in loops and handed to the maker in one list. Whatever the user does then comes
// back through a callback and ends in Tell, which writes it into the "heard" text.
class Lists : public GamePage {
 public:
  explicit Lists(platform::app::Application& app) : GamePage(app) {}

 private:
  void Open() override {
    // Named here first, as the items below refer to these formats by name.
    maker.defaultFormatObj["line"] = {.size = 24, .colour = 0xFFF3DC};
    maker.defaultFormatObj["off"] = {.size = 24, .colour = 0x8FA3C8, .bold = true};
    maker.defaultFormatObj["on"] = {.size = 24, .colour = 0xFFF3DC, .bold = true};
    maker.defaultFormatObj["ink"] = {.size = 24, .colour = 0x141B2D, .bold = true};
    Value items = base::ParseJson(kItems);
    // Functions can't be written in JSON, so the callback is put in after parsing. The code counts
    // on this Value naming the same record as entry 3 of the list; the volume below works in the
    // same way.
    Value shelves = items[3];
    shelves.Set("callbackFun", OnTab());
    items.Push(Days());
    // The missions run downwards and use scroll type 1, the cards run across and use type 2. The
    // rectangles are the windows through which the long lists are seen.
    items.Push(Scrolled("missions", Missions(), {52, 52, 484, 536}, 1));
    items.Push(Scrolled("cards", Cards(), {590, 306, 500, 182}, 2));
    items.Push(base::ParseJson(kCombobox));
    Value volume = items[7]["config"];
    // The first argument is the new position. It is rounded before it is shown, so 42.6 is told as
    // "volume: 43".
    volume.Set("scrollCall", Value::FunctionOf([this](std::span<const Value> moved) {
                 Tell("volume: " + base::NumberToText(std::round(moved[0].toNumber())));
                 return Value();
               }));
    // Everything must be in the list by now, callbacks included, since this call builds the items.
    maker.MakeSLUIByConfig("lists", items, {}, Value::Record({{"pow", 1}}),
                           {this, &Lists::OnTouch});
    // The combobox gets its text and its names afterwards, through its key; it has to be built
    // before it can be addressed.
    maker.ResetItemShow("lists", base::ParseJson(R"({"key": "friends", "text": "阿七",
        "SetSelectGroup": ["阿七", "小橘", "阿灯", "绿绿", "大大"]})"));
  }

  // Wraps items into a "child" that scrolls. The window gives both the place on the page and the
  // visible size, and the items inside count their own x and y from the window's corner, which is
  // why the lists start at 0.
  static Value Scrolled(const char* key, const Value& items, const ui::Rect& window, int type) {
    return Value::Record({{"type", "child"},
                          {"key", key},
                          {"x", window.x},
                          {"y", window.y},
                          {"childCfgC", items},
                          {"scroll", 1},
                          {"scrollCfg", Value::Record({{"showW", window.width},
                                                       {"showH", window.height},
                                                       {"scrollType", type}})}});
  }
  // Four items a row: cell, medal, text and button. Rows are 92 apart and a cell is 84 high, which
  // leaves a gap of 8. For i = 6 the row starts at y = 552 and has medal1, the text "7. 请伙伴吃牛肉面"
  // and a green button with the key "take7".
  static Value Missions() {
    Value items = Value::List();
    for (int i = 0; i < 60; ++i) {
      const double y = i * 92;
      // The cell comes first, so that the medal, text and button lie on top of it.
      items.Push(Picture("cell_all", 0, y, 470, 84));
      items.Push(Picture(fmt::format("medal{}", i % 3 + 1), 12, y + 4));
      items.Push(
          Text("", fmt::format("{}. 请伙伴吃{}", i + 1, kFoods[i % 6]), 100, y + 22, "line"));
      items.Push(Value::Record({{"type", "button"},
                                {"key", fmt::format("take{}", i + 1)},
                                {"label", "领取"},
                                {"upState", i % 3 ? "blue" : "green"},
                                {"x", 328},
                                {"y", y + 11}}));
    }
    return items;
  }
  // Fifteen cards from five pictures, repeated in order. They are 111 wide and 118 apart, so the
  // last one ends at 1763, far beyond the window of 500. For i = 7 the card is "card_FIGHT_BTN" at
  // x = 826 with the key "card8".
  static Value Cards() {
    Value items = Value::List();
    const char* const cards[] = {"ROLE_BTN", "FUBEN_BTN", "FIGHT_BTN", "ACTIVITY", "LIANMENG_BTN"};
    for (int i = 0; i < 15; ++i) {
      Value card = Picture(fmt::format("card_{}", cards[i % 5]), i * 118, 0, 111, 180);
      // Replaces the "draw" that Picture has set. With a key of its own, a card that is clicked
      // can be told apart in OnTouch.
      card.Set("type", "add");
      card.Set("key", fmt::format("card{}", i + 1));
      card.Set("event", 1);
      items.Push(card);
    }
    return items;
  }
  // More tabs than show.
  Value Days() {
    Value tabs = Value::List();
    for (const char* day : {"星期一", "星期二", "星期三", "星期四", "星期五", "星期六", "星期天"}) {
      tabs.Push(Value::Record({{"key", day},
                               {"normalLabel", day},
                               {"normalState", "back_black_all"},
                               {"normalFormat", "off"},
                               {"selectState", "back_light_all"},
                               {"selectFormat", "ink"},
                               {"normalHeight", 52}}));
    }
    return Value::Record({{"type", "selectTab"},
                          {"key", "days"},
                          {"x", 590},
                          {"y", 238},
                          {"maxShowTabs", 4},
                          {"scrollShowW", 3},
                          {"autoSize", true},
                          {"wordSpace", 26},
                          {"tabSpace", 1},
                          {"tabConfig", tabs},
                          {"callbackFun", OnTab()}});
  }

  // The callback for both rows of tabs, made anew for each. It reads two arguments without
  // checking their number, so it fits only callers that pass at least two. It also holds a bare
  // pointer to the page and must not be called after the page is gone.
  Value OnTab() {
    return Value::FunctionOf([this](std::span<const Value> names) {
      Tell(names[0].toText() + ": " + names[1].toText());
      return Value();
    });
  }
  // Clicks on anything in the description arrive here, so a mission's button says "take7" and a
  // card says "card8".
  void OnTouch(const ui::ItemTouch& touch) {
    if (touch.type == ui::SLMouseEvent::TYPE_CLICK) Tell(std::string(touch.key));
  }
  // The one place that writes to the page after it is built. "lists" and "heard" must match the
  // name given in Open and the key in kItems.
  void Tell(const std::string& text) {
    maker.ResetItemShow("lists", Value::Record({{"key", "heard"}, {"text", text}}));
  }
};

const Page page("lists", "Lists to flick, and tabs",
                [](platform::app::Application& app) { return OpenGamePage<Lists>(app); });

}  // namespace
}  // namespace showroom
