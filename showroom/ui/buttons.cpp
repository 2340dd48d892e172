// Buttons, texts, a pager and what moves by itself, as descriptions build them.
#include <fmt/format.h>

#include "base/codec/json.h"
#include "platform/draw2d/text/text_format.h"
#include "showroom/ui/game_page.h"

namespace showroom {
namespace {

using base::Value;

// The whole page as data, read once in Open. The format names "title", "line" and "quiet" are not
// defined here but by Open, which must set them before it hands the items over. The text with the
// key "heard" is where OnTouch writes, so that key has to stay the same in both places. Attributes
// inside the markup use single quotes, so that they don't end the JSON strings around them.
constexpr const char* kItems = R"json([
  {"type": "draw", "className": "back_warning_all", "x": 20, "y": 20, "width": 1096, "height": 600},

  {"type": "text", "text": "Buttons", "x": 48, "y": 40, "defformat": "title"},
  {"type": "button", "key": "green", "label": "开始", "upState": "green", "x": 48, "y": 96},
  {"type": "button", "key": "blue", "label": "背包", "upState": "blue", "x": 228, "y": 96},
  {"type": "button", "key": "red", "label": "登录", "upState": "red", "x": 408, "y": 96},
  {"type": "button", "key": "pink", "label": "送给伙伴", "upState": "pink", "x": 588, "y": 96},
  {"type": "button", "key": "grey", "label": "还没有开放", "upState": "grey", "x": 800, "y": 96},
  {"type": "button", "key": "wide", "label": "一个很宽的按钮", "upState": "red", "backW": 520, "backH": 76, "x": 48, "y": 184},
  {"type": "button", "key": "small", "label": "小", "upState": "blue", "backW": 80, "x": 588, "y": 192},
  {"type": "button", "key": "round", "label": "?", "upState": "CPublic_bluePoint", "autoSize": false, "shadowState": "CPublic_btn_shadow_circle", "shadowSize": 18, "x": 700, "y": 190},
  {"type": "button", "key": "close", "label": "", "upState": "CPublic_closeButton", "autoSize": false, "shadowState": "CPublic_btn_shadow_circle", "shadowSize": 18, "x": 784, "y": 190},
  {"type": "button", "key": "faces", "label": "", "upState": "btn_y_119", "downState": "btn_y_p_119", "autoSize": false, "shadowState": "", "x": 940, "y": 160},
  {"type": "dytext", "key": "heard", "text": "按一下试试", "allUseDevFont": true, "format": "quiet", "x": 48, "y": 280},

  {"type": "text", "text": "Texts", "x": 48, "y": 330, "defformat": "title"},
  {"type": "dytext", "text": "金币 <font color='#FFB545'><b>5110</b></font>，体力 <font color='#F2545B'>60</font>", "allUseDevFont": true, "format": "line", "x": 48, "y": 384},
  {"type": "dytext", "text": "as it is typed: a<b>c", "useDevFont": true, "fontSize": 24, "color": "0xFFF3DC", "x": 48, "y": 424},
  {"type": "dytext", "text": "password", "allUseDevFont": true, "format": "line", "displayAsPassword": true, "x": 48, "y": 464},
  {"type": "dytext", "text": "雨下得很大，屋里的灯还亮着。回来就好，先喝一碗热汤。", "allUseDevFont": true, "format": "line", "textWidth": 420, "wordWrap": true, "x": 48, "y": 512},

  {"type": "text", "text": "They move", "x": 588, "y": 330, "defformat": "title"},
  {"type": "changeText", "time": 2, "moveSpeed": 0.3, "layout": -1, "x": 588, "y": 384, "textCfg": [
    {"text": "每天第一次胜利有钻石", "format": "line", "useDevFont": true}, {"text": "晚上八点，联盟开战", "useDevFont": true}, {"text": "记得收伙伴的信", "useDevFont": true}]},
  {"type": "frameClip", "key": "sign", "rect": {"width": 96, "height": 96}, "readyStart": true, "fps": 10, "srcURL": "res/library/CProgress_Zhuang.png", "x": 940, "y": 372},
  {"type": "turnPage", "key": "pager", "preState": "arrow_le", "nextState": "arrow_64", "nowPage": 2, "maxPage": 10, "needLoop": true, "format": "line", "x": 588, "y": 470}
])json";

// Shows the items and counts the clicks on them. Apart from the formats and the answer to a click,
// the page is described by kItems alone, so a new button there with its own key needs no code.
class Buttons : public GamePage {
 public:
  explicit Buttons(platform::app::Application& app) : GamePage(app) {}

 private:
  // Runs once the stages stand and the pictures are loaded, so the items may name pictures
  // straight away.
  void Open() override {
    // The formats come first, because the items refer to them by name while they are being built.
    maker.defaultFormatObj["title"] = {.size = 28, .colour = 0xFFB545, .bold = true};
    maker.defaultFormatObj["line"] = {.size = 24, .colour = 0xFFF3DC};
    maker.defaultFormatObj["quiet"] = {.size = 22, .colour = 0x8FA3C8};
    // The name "buttons" is how OnTouch finds these items again; the two calls must use the same
    // one.
    maker.MakeSLUIByConfig("buttons", base::ParseJson(kItems), {}, Value::Record({{"pow", 1}}),
                           {this, &Buttons::OnTouch});
  }
  // Writes the key of the clicked item and its count into the "heard" text. The second click on
  // the green button gives "green: 2", and a click on another one after that starts at 1, as the
  // counts are kept by key.
  void OnTouch(const ui::ItemTouch& touch) {
    // Other kinds of touch are reported here as well; without this test one tap could be counted
    // more than once.
    if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
    // A key that has not been clicked yet gets an entry of 0 from the map, which the increment
    // turns into 1.
    const std::string text = fmt::format("{}: {}", touch.key, ++clicks_[std::string(touch.key)]);
    // Changes just the item with this key; the others are left as they are, and the page is not
    // built again.
    maker.ResetItemShow("buttons", Value::Record({{"key", "heard"}, {"text", text}}));
  }

  // Clicks by item key, for as long as the page lives.
  std::map<std::string, int> clicks_;
};

// Registered while the program starts, when this object is constructed; the page itself is made
// when the function is called.
const Page page("buttons", "Buttons, texts, a pager and what moves by itself",
                [](platform::app::Application& app) { return OpenGamePage<Buttons>(app); });

}  // namespace
}  // namespace showroom
