// sl_filters_manager.h
// Filters by name: outlines, shadows and changes of colour. One kind serves nodes, texts and drawn
// pictures alike.
#pragma once

#include <map>
#include <string>

#include "platform/draw2d/text/text_effect.h"
#include "ui/widget.h"

namespace ui {

using platform::draw2d::SharedFilter;
using platform::draw2d::TextEffects;

class SLFiltersManager {
 public:
  // Knows from the start: ColorMatrixFilter_Grey, ColorMatrixFilter_Yellow, GlowFilters_Yellow,
  // GlowFilters_Coffee, DropShadowFilters_Coffee.
  SLFiltersManager();

  void RegistFilter(Text name, const Ref<SharedFilter>& filter);
  void DeleteFilter(Text name);
  bool IsFilterExist(Text name) const { return filters_.contains(name); }
  // Null when nobody registered it.
  Ref<SharedFilter> GetFilter(Text name) const;
  // What descriptions and screens write: a name, a filter, or a list of them. Unknown names count
  // for nothing.
  TextEffects GetFilters(const Value& namesOrFilters) const;

  // Settings from -1 to 1; kept under a name, which is made of them when there is none.
  Ref<SharedFilter> GetColorMatrixFilter(double brightness, double contrast, double hue,
                                         double saturation, std::string name = "");
  //   {type: "regist", brightness, contrast, hue, saturation, filterName}
  //   {type: "get", filterName}
  Ref<SharedFilter> GetFilterByConfig(const Value& config);

 private:
  std::map<std::string, Ref<SharedFilter>, std::less<>> filters_;
};

}  // namespace ui
