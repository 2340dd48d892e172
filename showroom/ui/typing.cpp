// Fields to type into, and the two editors that open for them.
//
//   showroom typing            with the dialog that most devices show
//   showroom typing android    with the editor of Android devices
#include <fmt/format.h>

#include "base/codec/json.h"
#include "base/properties/properties_builder.h"
#include "platform/draw2d/text/text_format.h"
#include "showroom/ui/game_page.h"

namespace showroom {
namespace {

using base::Value;

// Names tie this text to the code below. "Heard" is the method that Screen offers, "heard" the
// label that it rewrites, and each format must be one that Open sets. A framed field lies 20 units
// inside its frame on the left and right: the frame at 288 is 300 wide, so the field starts at 308
// and is 260 wide. Colours are decimal because JSON has no hexadecimal: 4279507757 is 0xFF141B2D.
constexpr const char* kItems = R"json([
  {"type": "draw", "className": "back_warning_all", "x": 128, "y": 40, "width": 880, "height": 560},
  {"type": "text", "text": "写信给伙伴", "x": 168, "y": 64, "defformat": "title"},

  {"type": "text", "text": "名字", "x": 168, "y": 146, "defformat": "label"},
  {"type": "draw", "className": "field_all", "x": 288, "y": 132, "width": 300, "height": 56},
  {"type": "inputText", "key": "name", "x": 308, "y": 140, "width": 260, "height": 40, "format": "ink", "useDevFont": true,
   "inputTip": "最多六个字", "inputFormat": "pale", "inputInfo": "你叫什么名字？", "maxChars": 6, "inputChangeCall": "Heard"},

  {"type": "text", "text": "密码", "x": 168, "y": 222, "defformat": "label"},
  {"type": "draw", "className": "field_all", "x": 288, "y": 208, "width": 300, "height": 56},
  {"type": "inputText", "key": "password", "x": 308, "y": 216, "width": 260, "height": 40, "format": "ink", "useDevFont": true,
   "inputTip": "字母或数字", "inputFormat": "pale", "restrict": "a-zA-Z0-9", "displayAsPassword": true, "inputChangeCall": "Heard"},

  {"type": "text", "text": "金币", "x": 628, "y": 146, "defformat": "label"},
  {"type": "draw", "className": "field_all", "x": 718, "y": 132, "width": 250, "height": 56},
  {"type": "inputText", "key": "gold", "x": 738, "y": 140, "width": 210, "height": 40, "format": "ink", "useDevFont": true,
   "layout": "right", "restrict": "0-9", "maxChars": 5, "text": "5110", "inputChangeCall": "Heard"},

  {"type": "text", "text": "签名", "x": 628, "y": 222, "defformat": "label"},
  {"type": "inputText", "key": "mark", "x": 718, "y": 210, "format": "line", "useDevFont": true, "autoSize": true,
   "border": 4294948165, "backColor": 4279507757, "text": "回来就好", "inputChangeCall": "Heard"},

  {"type": "text", "text": "信", "x": 168, "y": 300, "defformat": "label"},
  {"type": "draw", "className": "field_all", "x": 288, "y": 286, "width": 680, "height": 190},
  {"type": "inputText", "key": "letter", "x": 308, "y": 298, "width": 640, "height": 166, "format": "ink", "useDevFont": true,
   "mulitline": true, "wordWrap": true, "inputTip": "想说什么都可以，换行也可以", "inputFormat": "pale", "inputInfo": "慢慢写：",
   "inputChangeCall": "Heard"},

  {"type": "dytext", "key": "heard", "text": "点一下，写点什么", "allUseDevFont": true, "format": "quiet", "x": 168, "y": 520}
])json";

// Hears of what was typed.
class Screen : public base::Host {
 public:
  // Only a reference to the maker is kept, so the maker must outlive every call of Heard.
  explicit Screen(ui::SLUIMaker& maker) : maker_(maker) {}
  // All five fields report here, and each change replaces the label's text. The password field is
  // no exception: its text is shown readable. "typing" must stay the name under which Open builds
  // the items.
  void Heard(const std::string& text) {
    maker_.ResetItemShow("typing", Value::Record({{"key", "heard"}, {"text", "“" + text + "”"}}));
  }
  // The descriptions find the method by the text "Heard", not by its C++ name, so a new name has
  // to be entered here and in kItems alike. The table is built at the first call and then shared
  // by all Screens.
  const base::PropertyTable& properties() const override {
    static const base::PropertyTable table =
        base::PropertyTable::Of<Screen>("typing").Method<&Screen::Heard>("Heard");
    return table;
  }

 private:
  ui::SLUIMaker& maker_;
};

class Typing : public GamePage {
 public:
  // The word is written into the application's own device facts, through a reference, and stands
  // there before Open builds the fields. Without a word the device's platform stays as it is.
  explicit Typing(platform::app::Application& app) : GamePage(app) {
    auto& facts = app.device.facts;
    if (!facts.arguments.empty()) facts.platform = facts.arguments.front();
  }

 private:
  // Sets the formats before the items that name them are built. A format missing here would leave
  // an item with a name that this page has not defined.
  void Open() override {
    maker.defaultFormatObj["title"] = {.size = 32, .colour = 0xFFF3DC, .bold = true};
    maker.defaultFormatObj["label"] = {.size = 24, .colour = 0xFFF3DC, .bold = true};
    maker.defaultFormatObj["line"] = {.size = 24, .colour = 0xFFF3DC};
    maker.defaultFormatObj["ink"] = {.size = 24, .colour = 0x141B2D};
    maker.defaultFormatObj["pale"] = {.size = 24, .colour = 0xA89F8C};
    maker.defaultFormatObj["quiet"] = {.size = 22, .colour = 0x8FA3C8};
    // The last argument is the host on which the items' "Heard" is looked up.
    maker.MakeSLUIByConfig("typing", base::ParseJson(kItems), {}, Value::Record({{"pow", 1}}), {},
                           screen_);
  }

  // The maker belongs to the base class, which is constructed before this member, so it can
  // already be handed over here.
  const base::Ref<Screen> screen_ = base::MakeRef<Screen>(maker);
};

const Page page("typing", "Fields to type into, and the editors that open for them",
                [](platform::app::Application& app) { return OpenGamePage<Typing>(app); });

}  // namespace
}  // namespace showroom
