#include "shell/messages/pop_up_items.h"

#include <fmt/format.h>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/text.h"
#include "platform/draw2d/text/measure.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace shell {

using base::Value;

namespace {

constexpr char kWindow[] = R"json({
  "top": 1, "stopEvent": 1, "evtPow": 10000, "backColor": 2147483648, "baseX": 125, "baseY": 14,
  "x": "%(stageW-700)/2", "y": "%(stageH-564)/2"
})json";

constexpr char kPanel[] = R"json([
  {"type": "draw", "key": "msgbox", "className": "back_warning_all",
   "x": 0, "y": 215, "width": 640, "height": 300},
  {"type": "add", "key": "headPic", "pureColor": 0, "x": -190, "y": -28, "width": 483, "height": 328},
  {"type": "draw", "key": "bubble", "className": "bubble", "x": 278, "y": 143}
])json";

// Where a button would stand.
constexpr char kGoOnHint[] = R"json(
  {"type": "add", "key": "btn_y", "className": "点一下继续", "x": 210, "y": 458, "event": 1,
   "clickSoundName": ""})json";

constexpr char kTitle[] = R"json(
  {"key": "title", "x": "@bubble.center@", "y": "@bubble.center@-15",
   "format": [["size", 28], ["color", "0x141B2D"]]})json";

constexpr char kInfo[] = R"json(
  {"type": "child", "key": "infoScroll", "event": 1, "scroll": 1, "x": 70, "y": 250,
   "scrollCfg": {"showW": 520, "showH": 200, "scrollType": 1},
   "childCfgC": [{"type": "dytext", "key": "infoText", "allUseDevFont": true, "x": 0, "y": 0,
                  "textWidth": 520, "wordWrap": 1, "multiline": 1,
                  "format": [["size", 25], ["color", "0xFFF3DC"]]}]})json";

constexpr char kOption[] = R"json([
  {"type": "add", "key": "optionUp", "className": "point_b_16", "x": 0, "y": 345, "event": 1,
   "clickSoundName": "", "eventArea": {"x": 0, "y": 315, "w": 130, "h": 60}},
  {"type": "add", "key": "optionDown", "className": "point_r_16", "x": 0, "y": 345,
   "clickSoundName": ""},
  {"type": "dytext", "key": "optionText", "allUseDevFont": true, "x": 30, "y": 335, "height": 35,
   "format": [["size", 25], ["color", "0xFFF3DC"]]},
  {"type": "add", "key": "optionSp", "pureColor": 0, "x": 40, "y": 325, "width": 54, "height": 54}
])json";

constexpr char kInput[] = R"json([
  {"type": "add", "key": "inputTextBack", "className": "kuang_fill_50",
   "x": 235, "width": 270, "height": 70},
  {"type": "inputText", "key": "inputText", "inputChangeCall": "InputCallBack",
   "x": "@inputTextBack.center@", "y": "@inputTextBack.center@", "width": 230, "height": 35,
   "format": [["size", 25], ["color", "0x141B2D"]]}
])json";

struct Button {
  const char *key, *up, *down, *caption;
  int x, y, width, height, letters;
};
constexpr Button kButtons[] = {
    {"btn_y", "btn_r_120", "btn_r_p_120", "goOn", 462, 415, 149, 149, 46},
    {"btn_r", "btn_y_119", "btn_y_p_119", "exit", 297, 430, 120, 120, 38},
};
// For captions that are longer than a round one.
constexpr Button kWideButtons[] = {
    {"btn_y", "CPublic_btn_green", "CPublic_btn_green", "goOn", 347, 422, 220, 72, 32},
    {"btn_r", "CPublic_btn_gray", "CPublic_btn_gray", "exit", 89, 422, 220, 72, 32},
};
constexpr std::size_t kRoundLetters = 2;
constexpr double kRoundWidth = 120;
constexpr char kDisabled[] = "btn_noneffect_120", kWideDisabled[] = "CPublic_btn_gray";

// The part before a "|", and what stands behind it.
std::pair<std::string, std::string> Halves(const std::string& text) {
  const auto bar = text.find('|');
  if (bar == text.npos) return {text, ""};
  return {text.substr(0, bar), text.substr(bar + 1)};
}

// The picture that stands for a text, or "".
std::string PictureFor(const ui::SLUIMaker& maker, const std::string& text) {
  if (maker.atlas.IsTextureExist(text)) return text;
  const std::string digest = base::Md5(text);
  return maker.atlas.IsTextureExist(digest) ? digest : "";
}

// Makes `item` show the text, or its picture.
void ShowText(const ui::SLUIMaker& maker, Value item, const std::string& text) {
  if (const std::string picture = PictureFor(maker, text); !picture.empty()) {
    item.Set("type", "add");
    item.Set("className", picture);
    item.Set("event", 0);
  } else {
    item.Set("type", "dytext");
    item.Set("allUseDevFont", true);
    item.Set("text", "<b>" + text + "</b>");
  }
}

void AddTitle(const ui::SLUIMaker& maker, Value items, const std::string& title) {
  if (title.empty()) {
    items.Remove("2");  // no bubble for nobody's words
    return;
  }
  Value item = base::ParseJson(kTitle);
  Value size = item["format"][0];
  size.Set("1", TitleSize(title));
  ShowText(maker, item, title);
  items.Push(item);
}

// A text alone stands in the middle, in lines of equal length.
void Centre(Value text, const std::string& info) {
  constexpr double kWidth = 520, kMargins = 8, kSize = 25, kOneLine = 1.7 * kSize;
  const std::string bold = "<b>" + info + "</b>";
  const platform::draw2d::TextFormat format{.size = kSize};
  const double width = platform::draw2d::EvenWidth(bold, format, kWidth - kMargins);
  const bool isOneLine = platform::draw2d::MeasureHtml(bold, format, width).height < kOneLine;
  text.Set("text", fmt::format("<p align='center'><br>{}{}</p>", isOneLine ? "<br>" : "", bold));
  text.Set("textWidth", width + kMargins);
  text.Set("x", int((kWidth - width - kMargins) / 2));
}

void AddInfo(const ui::SLUIMaker& maker, Value items, const core::Message& message) {
  const std::string& info = message.info;
  if (info.empty()) return;
  if (const std::string picture = PictureFor(maker, info); !picture.empty()) {
    return void(items.Push(Value::Record({{"type", "add"},
                                          {"key", "infoImage"},
                                          {"className", picture},
                                          {"x", "@msgbox.center@"},
                                          {"y", "@msgbox.center@"}})));
  }
  const bool alone = (!message.options || message.options->empty()) && message.input.empty() &&
                     message.otherDisplay.isNothing() && info.find('\n') == info.npos;
  Value item = base::ParseJson(kInfo);
  Value text = item["childCfgC"][0];
  alone ? Centre(text, info) : void(text.Set("text", "<b>" + info + "</b>"));
  // So the end of a long one can be drawn out from behind the buttons.
  const bool isCovered = message.btns && !message.btns->empty();
  if (isCovered) text.Set("text", text["text"].toText() + "<br>");
  items.Push(item);
}

void AddOptions(Value items, const core::Message& message) {
  if (!message.options) return;
  const int count = static_cast<int>(message.options->size());
  for (int i = 0; i < count; ++i) {
    const auto [label, picture] = Halves((*message.options)[i]);
    const int x = count == 3 ? 75 + 175 * i : 160 + 200 * i;
    const int letters = static_cast<int>(base::Utf16Length(label));
    const Value option = base::ParseJson(kOption);
    for (Value part : option.items()) {
      const std::string key = part["key"].toText();
      part.Set("key", key + std::to_string(i));
      part.Set("x", part["x"].toInt() + x + (key == "optionSp" ? 15 * letters : 0));
      items.Push(part);
    }
    Value area = option[0]["eventArea"], mark = option[1], text = option[2], image = option[3];
    area.Set("x", x);
    mark.Set("visible", i == message.defOption);
    text.Set("text", label);
    text.Set("textWidth", 5 + 15 * letters);
    if (!picture.empty()) image.Set("className", picture);
  }
}

void AddInput(Value items, const core::Message& message) {
  if (message.input.empty()) return;
  const bool below = !message.info.empty();
  const auto [label, picture] = Halves(message.input);
  if (!label.empty()) {
    items.Push(Value::Record({{"type", "add"},
                              {"key", "inputNameBack"},
                              {"className", "kuang_b_106"},
                              {"x", 100},
                              {"y", below ? 325 : 260}}));
    items.Push(Value::Record({{"type", "add"},
                              {"key", "inputName"},
                              {"className", picture},
                              {"x", "@inputNameBack.center@"},
                              {"y", "@inputNameBack.center@-10"}}));
  }
  const Value line = base::ParseJson(kInput);
  Value field = line[0];
  field.Set("y", below ? 310 : 240);
  for (const Value& part : line.items()) items.Push(part);
}

bool IsLong(ui::SLUIMaker& maker, const std::string& button) {
  const std::string text = Halves(button).first, picture = PictureFor(maker, text);
  if (picture.empty()) return base::Utf16Length(text) > kRoundLetters;
  return maker.atlas.GetTexture(picture)->width() > kRoundWidth;
}

void AddButtons(ui::SLUIMaker& maker, Value items, const core::Message& message) {
  if (!message.btns) return;
  const std::size_t count = std::min(std::size(kButtons), message.btns->size());
  const bool wide = std::any_of(message.btns->begin(), message.btns->begin() + count,
                                [&](const std::string& button) { return IsLong(maker, button); });
  for (std::size_t i = 0; i < count; ++i) {
    const Button& button = (wide ? kWideButtons : kButtons)[i];
    const char* disabled = wide ? kWideDisabled : kDisabled;
    const auto [text, flag] = Halves((*message.btns)[i]);
    const bool on = flag.empty() || Value(flag).toInt() != 0;
    items.Push(Value::Record({{"type", "button"},
                              {"key", button.key},
                              {"x", button.x},
                              {"y", button.y},
                              {"backW", button.width},
                              {"backH", button.height},
                              {"autoSize", false},
                              {"upState", on ? button.up : disabled},
                              {"downState", on ? button.down : disabled},
                              {"shadowState", ""},
                              {"clickSoundName", ""},
                              {"event", on ? 1 : 0}}));
    constexpr double kMargins = 24;
    const double letters = platform::draw2d::FittingHtmlSize(
        "<b>" + text + "</b>", {.size = double(button.letters)}, button.width - kMargins);
    const std::string middle = "@" + std::string(button.key) + ".center@";
    Value caption = Value::Record({{"key", button.caption},
                                   {"x", middle},
                                   {"y", middle},
                                   {"format", Value::List({Value::List({"size", letters}),
                                                           Value::List({"color", "0x141B2D"})})}});
    ShowText(maker, caption, text);
    items.Push(caption);
  }
}

}  // namespace

bool OnlyTells(const core::Message& message) {
  const auto none = [](const auto& list) { return !list || list->empty(); };
  return none(message.btns) && none(message.options) && message.input.empty() &&
         message.otherDisplay.isNothing();
}

double TitleSize(const std::string& title) {
  constexpr double kLetters = 28, kRoom = 224;
  return platform::draw2d::FittingHtmlSize(title, {.size = kLetters, .bold = true}, kRoom);
}

Value PopUpSettings() { return base::ParseJson(kWindow); }

Value PopUpItems(ui::SLUIMaker& maker, const core::Message& message) {
  Value items = base::ParseJson(kPanel);
  if (OnlyTells(message)) {
    for (Value item : items.items()) item.Set("event", 1);
    items.Push(base::ParseJson(kGoOnHint));
  }
  AddTitle(maker, items, message.title);
  AddInfo(maker, items, message);
  AddOptions(items, message);
  AddInput(items, message);
  AddButtons(maker, items, message);
  for (const Value& item : message.otherDisplay.items()) items.Push(item);
  return items;
}

}  // namespace shell
