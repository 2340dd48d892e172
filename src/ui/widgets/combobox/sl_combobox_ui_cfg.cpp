/*
 * Turns the configuration of a combo box into the list of parts that it is built from. A fixed
 * description is parsed, the list is moved to the side that the layout names, and the
 * configuration's own values are laid over both, so an own x or y wins over the layout. Then the
 * entries are added to the scrolled group. Places are expressions that name other parts by key
 * between @ signs, so a renamed key has to change in each expression too.
 */
#include "ui/widgets/combobox/sl_combobox_ui_cfg.h"

#include <fmt/format.h>

#include "base/codec/json.h"

namespace ui {

using base::Value;

namespace {

// The order matters: GetUIConfig takes the list, the group and the input by the indices 1, 2 and
// 4, and the combo box expects the input at the end.
constexpr const char* kParts = R"json([
  {"key": "inputBack", "type": "add"},
  {"key": "selectBack", "type": "add", "x": 0, "y": "@inputBack.y@+@inputBack.height@"},
  {"key": "selectGroup", "type": "child", "event": 1,
   "x": "@selectBack.center@", "y": "@selectBack.y@+20", "scroll": 0,
   "scrollCfg": {"showW": "@selectBack.width@-120", "showH": "@selectBack.width@-60"}},
  {"key": "selectArrow", "type": "add", "event": 1, "evtPow": 1, "stopEvent": 1,
   "x": "@inputBack.x@+@inputBack.width@-@selectArrow.width@-20", "y": "@inputBack.center@"},
  {"key": "input", "type": "inputText", "backColor": 16777215, "width": 250, "height": 40,
   "x": "@inputBack.x@+20", "y": "@inputBack.center@", "useDevFont": true}
])json";

struct Place {
  const char *x, *y;
};
// Indexed by layout - 1. For layout 1, an input background at y 0 and a list 120 high give y =
// -120.
constexpr Place kOtherSides[] = {
    {"0", "@inputBack.y@-@selectBack.height@"},
    {"@inputBack.x@-@selectBack.width@", "0"},
    {"@inputBack.x@+@inputBack.width@", "0"},
};

// What the configuration says of a part, where it says anything.
void Adopt(Value part, const Value& own, std::initializer_list<const char*> keys) {
  for (const char* key : keys) {
    // A value that toBool takes for false leaves the default in place.
    if (own[key].toBool()) part.Set(key, own[key]);
  }
}

Value Entry(int index, const Value& format, int gap) {
  return Value::Record({{"key", SLComboboxUICfg::EntryKey(index)},
                        {"type", "dytext"},
                        {"event", 1},
                        {"format", format},
                        {"allUseDevFont", 1},
                        {"useDevFont", 1},
                        {"y", SLComboboxUICfg::EntryY(index - 1, gap)}});
}

// Its right edge stands a little inside of the window.
Value DeleteIcon(int index, const Value& picture, const Value& window) {
  // For index 2 and a window of 300, x is "300-@deleteBut_2.width@-5", which puts a cross 20 wide
  // at 275. It stays hidden until SetSelectItem gives its entry a text.
  const std::string key = SLComboboxUICfg::IconKey(index);
  return Value::Record({{"key", key},
                        {"type", "add"},
                        {"className", picture},
                        {"event", 1},
                        {"visible", false},
                        {"x", fmt::format("{}-@{}.width@-5", window.numberOr(0), key)},
                        {"y", SLComboboxUICfg::IconY(index)}});
}

}  // namespace

std::string SLComboboxUICfg::EntryY(int above, int gap) {
  // The first entry has none above it and starts at 0. EntryY(0, 10) gives
  // "@forSelect_0.y@+@forSelect_0.height@+10".
  if (above < 0) return "0";
  return fmt::format("@{0}.y@+@{0}.height@+{1}", EntryKey(above), gap);
}

std::string SLComboboxUICfg::IconY(int index) { return "@" + EntryKey(index) + ".center@"; }

int SLComboboxUICfg::ShownEntries(const Value& config) {
  constexpr int kUsual = 3, kMost = 100;
  const int told = config["maxShow"].toInt();
  // A missing, zero or negative maxShow gives 3, and 250 is cut to 100, so there is at least one
  // entry.
  return told > 0 ? std::min(told, kMost) : kUsual;
}

Value SLComboboxUICfg::GetUIConfig(const Value& config) {
  Value parts = base::ParseJson(kParts);
  // These refer to the parts inside the list, so what is set on them is returned with it.
  Value list = parts[1], group = parts[2], input = parts[4];
  if (const int layout = config["layout"].toInt(); layout >= 1 && layout <= 3) {
    list.Set("x", kOtherSides[layout - 1].x);
    list.Set("y", kOtherSides[layout - 1].y);
  }
  const Value format = config["format"].isNothing() ? Value::List() : config["format"];
  input.Set("format", format);
  input.Set("inputInfo", config["inputInfo"]);
  for (const Value& part : parts.items()) {
    Adopt(part, config[part["key"].text()], {"className", "x", "y", "width", "height"});
  }
  const Value& own = config["selectGroup"];
  Adopt(group, own, {"scroll"});
  // Has to come before the loop below, which places the crosses by the final showW.
  Adopt(group["scrollCfg"], own, {"showW", "showH"});

  Value entries = Value::List();
  for (int i = 0; i < ShownEntries(config); ++i) {
    entries.Push(Entry(i, format, own["jiange"].toInt()));
    const Value& icon = config["deleteIcon"]["className"];
    if (icon.toBool()) entries.Push(DeleteIcon(i, icon, group["scrollCfg"]["showW"]));
  }
  group.Set("childCfgC", entries);
  return parts;
}

}  // namespace ui
