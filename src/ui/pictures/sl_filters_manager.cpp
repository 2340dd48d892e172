#include "ui/pictures/sl_filters_manager.h"

namespace ui {

using platform::draw2d::ColourMatrix;
using platform::draw2d::DropShadow;
using platform::draw2d::Glow;

SLFiltersManager::SLFiltersManager() {
  const std::pair<const char*, platform::draw2d::TextEffect> filters[] = {
      {"ColorMatrixFilter_Grey", ColourMatrix::Grey()},
      {"ColorMatrixFilter_Yellow", ColourMatrix::Adjust(0, 0, 1, 1)},
      {"GlowFilters_Yellow", Glow{.colour = 0xFF6600, .blurX = 2, .blurY = 2}},
      {"GlowFilters_Coffee",
       Glow{.colour = 0x3C2300, .blurX = 3.5, .blurY = 3.5, .strength = 4.97}},
      {"GlowFilters_Ink", Glow{.colour = 0x141B2D, .blurX = 6, .blurY = 6, .strength = 12}},
      {"DropShadowFilters_Coffee",
       DropShadow{.distance = 1.8, .angle = 90, .colour = 0x3C2300, .blurX = 1.2, .blurY = 1.2}}};
  for (const auto& [name, filter] : filters) {
    RegistFilter(name, base::MakeRef<SharedFilter>(TextEffects{filter}));
  }
}

void SLFiltersManager::RegistFilter(Text name, const Ref<SharedFilter>& filter) {
  filters_.insert_or_assign(std::string(name), filter);
}

void SLFiltersManager::DeleteFilter(Text name) { filters_.erase(std::string(name)); }

Ref<SharedFilter> SLFiltersManager::GetFilter(Text name) const {
  const auto found = filters_.find(name);
  return found == filters_.end() ? nullptr : found->second;
}

TextEffects SLFiltersManager::GetFilters(const Value& given) const {
  if (const Ref<SharedFilter> named = GetFilter(given.text())) return named->effects;
  if (!given.isList()) return SharedFilter::EffectsOf(given);
  TextEffects effects;
  for (const Value& each : given.items()) {
    const TextEffects more = GetFilters(each);
    effects.insert(effects.end(), more.begin(), more.end());
  }
  return effects;
}

Ref<SharedFilter> SLFiltersManager::GetColorMatrixFilter(double brightness, double contrast,
                                                         double hue, double saturation,
                                                         std::string name) {
  if (name.empty()) {
    name = "ColorMatrixFilter";
    for (const double setting : {brightness, contrast, hue, saturation}) {
      name += "_" + base::NumberToText(setting);
    }
  }
  if (const Ref<SharedFilter> known = GetFilter(name)) return known;
  const auto colours = ColourMatrix::Adjust(brightness, contrast, hue, saturation);
  const auto filter = base::MakeRef<SharedFilter>(TextEffects{colours});
  RegistFilter(name, filter);
  return filter;
}

Ref<SharedFilter> SLFiltersManager::GetFilterByConfig(const Value& config) {
  const std::string name = config["filterName"].textOr("");
  const Text type = config["type"].text();
  if (type == "get") return GetFilter(name);
  if (type != "regist") return {};
  return GetColorMatrixFilter(config["brightness"].numberOr(0), config["contrast"].numberOr(0),
                              config["hue"].numberOr(0), config["saturation"].numberOr(0), name);
}

}  // namespace ui
