// Pictures, texts, input fields and buttons.
#include <algorithm>
#include <array>
#include <map>

#include "platform/draw2d/text/text_field.h"
#include "ui/items/item_types.h"
#include "ui/pictures/sl_filters_manager.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

// The picture of "className".
Ref<Texture> PictureOf(const ItemMaking& making) {
  return making.maker.fun.GetTexture(
      making["className"].text(),
      {.filters = making["filtersArr"], .alpha = making["preAlpha"].numberOr(1)});
}

Ref<Node> MakeDraw(const ItemMaking& making) {
  const Value& className = making["className"];
  const Value& colour = making["pureColor"];
  if (className.isNothing() && colour.isNothing()) return {};
  const Ref<Widget> picture = making.widget(CLASSPATH_SCROLLGRID);
  if (className.toBool()) {
    picture->Init({className, PictureOf(making)});
  } else {
    // Neither: a place to touch that nobody sees.
    picture->Init({"", making.maker.fun.GetColorTexture(base::ColourOf(colour))});
  }
  return picture;
}

void StandDraw(const ItemMaking& making, ModuleItem& item) {
  Node& node = *item.node;
  node.touchable = false;
  if (const auto alpha = making["alpha"].number()) node.SetAlpha(*alpha);
  static constexpr std::pair<const char*, const char*> kSizes[] = {{"scaleX", "width"},
                                                                   {"scaleY", "height"}};
  // Scales become sizes, of both axes: in nine parts, one takes no scale while the other has none.
  const bool isScaled = std::ranges::any_of(
      kSizes, [&](const auto& names) { return making[names.first].numberOr(-1) >= 0; });
  for (const auto& [scale, side] : kSizes) {
    const auto factor = making[scale].number();
    if (factor && *factor < 0) {
      node.SetProperty(scale, *factor);
    } else if (!factor && !making[side].isNothing()) {
      node.SetProperty(side, making.size(side, node));
    } else if (isScaled) {
      node.SetProperty(side, node.GetProperty(side).toNumber() * factor.value_or(1));
    }
  }
  node.SetPosition(making.place("x", node), making.place("y", node));
}

Ref<Node> MakeText(const ItemMaking& making) {
  TextStyle style{.properties = making["property"],
                  .filters = making.maker.filters.GetFilters(making["filters"])};
  if (const auto named = making.maker.GetTextformat(making["defformat"])) {
    style.format = named;
  } else if (making["format"].isList()) {
    style.format = {.size = 24, .colour = 0xFFFFFF};
    style.format->Apply(SLUIMakerBaseFun::GetTextformat(making["format"]));
  } else {
    style.format = making.maker.GetTextformat(making["format"]);
  }
  // It stands in a container of its own: later changes move and stretch it like a picture.
  const auto holder = base::MakeRef<Container>();
  holder->Add(MakeTextBox(making["text"].textOr(""), style));
  return holder;
}

void StandText(const ItemMaking& making, ModuleItem& item) {
  item.node->touchable = false;
  item.node->SetPosition(making.place("x", *item.node), making.place("y", *item.node));
}

Ref<Node> MakeAdd(const ItemMaking& making) {
  const Ref<Widget> picture = making.widget(CLASSPATH_SCROLLGRID);
  if (making["className"].toBool()) {
    picture->Init({making["className"], PictureOf(making)});
  } else {
    picture->Init({"", making.maker.fun.GetColorTexture(base::ColourOf(making["pureColor"]))});
  }
  return picture;
}

Ref<Node> MakeDyText(const ItemMaking& making) {
  const Ref<Widget> text = making.widget(CLASSPATH_TEXTFIELD);
  text->Init({"", making["useDevFont"]});
  for (const auto* key : {"allUseDevFont", "fontName", "fontSize", "color", "bold", "textWidth",
                          "wordWrap", "multiline"}) {
    if (making.description.has(key)) text->SetProperty(key, making[key]);
  }
  if (making["format"].isList()) {
    text->CallMethod("SetFormat", std::array<Value, 1>{making["format"]});
  }
  for (const auto* key : {"format", "defformat"}) {
    if (const Value format = making.format(key); format.host()) {
      text->SetProperty("textformat", format);
    }
  }
  if (making["text"].toBool()) text->SetProperty("text", making["text"]);
  return text;
}

Ref<Node> MakeInputText(const ItemMaking& making) {
  const Ref<Widget> input = making.widget(CLASSPATH_INPUTTEXT);
  input->Init({making["useDevFont"], making["border"], making["backColor"],
               making.callback("inputChangeCall")});
  if (const Value& format = making["format"]; !format.isNothing()) {
    const Value named = making.format("format");
    input->CallMethod("SetFormat", std::array<Value, 1>{named.host() ? named : format});
  }
  input->SetProperty("moduleName", making.module.moduleName);
  input->SetProperty("myKey", making.key);
  return input;
}

Ref<Node> MakeChangeText(const ItemMaking& making) {
  const Ref<Widget> texts = making.widget(CLASSPATH_TEXTCHANGE);
  texts->Init({making["time"], making["textCfg"], making["moveSpeed"], making["layout"],
               making["textSpace"]});
  return texts;
}

Ref<Node> MakeButton(const ItemMaking& making) {
  const Ref<Widget> button =
      making.widget(making["exbut"].toBool() ? CLASSPATH_BUTTONEX : CLASSPATH_BUTTON);
  button->Init({making["upState"], making["label"], making["autoSize"].boolOr(true),
                making["downState"], making["shadowState"], making["upCfg"], making["downCfg"],
                making["shadowSize"], making["useDevFont"], making.format("textFormat")});
  if (making["clickSound"].toBool()) button->SetProperty("clickSoundName", making["clickSound"]);
  return button;
}

}  // namespace

const ItemType* SimpleItemType(Text name) {
  static const std::map<std::string_view, ItemType> types = {
      {"draw", {.make = MakeDraw, .stand = StandDraw, .fixed = true}},
      {"text", {.make = MakeText, .stand = StandText, .fixed = true}},
      {"add", {.make = MakeAdd}},
      {"dytext", {.make = MakeDyText}},
      {"inputText", {.make = MakeInputText, .special = true}},
      {"changeText", {.make = MakeChangeText}},
      {"button", {.make = MakeButton, .special = true}},
  };
  const auto found = types.find(name);
  return found == types.end() ? nullptr : &found->second;
}

}  // namespace ui
