#include "ui/motion/tween_values.h"

#include <algorithm>

#include "base/text/text.h"
#include "ui/place/layout.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

constexpr std::array<Text, 7> kProperties = {"width", "height", "scaleX", "scaleY",
                                             "alpha", "x",      "y"};  // as in `TweenState`

Value Entry(const char* property, const Value& from, const Value& to) {
  return Value::List({property, from, to});
}

}  // namespace

TweenState::TweenState(const Node& node)
    : values_{node.width(), node.height(), node.scaleX(), node.scaleY(),
              node.alpha(), node.x(),      node.y()} {}

std::optional<double> TweenState::Find(Text property) const {
  const auto found = std::ranges::find(kProperties, property);
  if (found == kProperties.end()) return {};
  return values_[std::size_t(found - kProperties.begin())];
}

Value TweenConfig(const Value& config) {
  static const Value fadeIn =
      Value::List({Entry("alpha", 0, "now"), Entry("scaleX", 0, "now"), Entry("scaleY", 0, "now"),
                   Entry("x", "stageCenterx", "now"), Entry("y", "stageCentery", "now")});
  static const Value fadeOut =
      Value::List({Entry("alpha", "now", 0), Entry("scaleX", "now", 0), Entry("scaleY", "now", 0),
                   Entry("x", "now", "stageCenterx"), Entry("y", "now", "stageCentery")});
  if (config.text() == "FADE_IN") return fadeIn;
  if (config.text() == "FADE_OUT") return fadeOut;
  return config.isList() ? config : Value::List();
}

double TweenValue(SLUIMaker& maker, const Node& node, Text property, const Value& value,
                  const TweenState& state) {
  const Text word = value.text();
  if (word == "now" || word == "nowx" || word == "nowy") return *state.Find(property);
  if (word == "centerx") return int(maker.stagew() - *state.Find("width")) >> 1;
  if (word == "centery") return int(maker.stageh() - *state.Find("height")) >> 1;
  if (word == "stageCenterx") return maker.stagew() >> 1;
  if (word == "stageCentery") return maker.stageh() >> 1;

  const bool place = property == "x" || property == "y";
  if (place && word.find('@') != word.npos && !word.starts_with('@')) {  // "shop.@title.x@"
    const std::string dense = base::ReplaceAll(word, "@", "");
    const std::size_t dot = dense.find('.');
    const Layout::Axis axis = property == "x" ? Layout::Axis::X : Layout::Axis::Y;
    return maker.layout.GetTruePosition(Text(dense).substr(0, dot),
                                        "@" + dense.substr(dot + 1) + "@", &node, axis);
  }
  return maker.layout.GetTruePosition("system_tween", value, &node);
}

}  // namespace ui
