// format_value.h
// How data tells the look of a text: as a format, by the name of one, or by [property, value]
// pairs, which leave the rest as it is.
#pragma once

#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/sl_ui_maker.h"

namespace ui {

// None when nothing is told or nobody knows the name.
inline std::optional<platform::draw2d::TextFormat> FormatOf(const SLUIMaker& maker,
                                                            const Value& value) {
  if (const auto format = value.hostAs<platform::draw2d::SharedFormat>()) return format->format;
  if (value.isList()) return SLUIMakerBaseFun::GetTextformat(value);
  const auto named = maker.defaultFormatObj.find(value.text());
  return named == maker.defaultFormatObj.end() ? std::nullopt : std::optional(named->second);
}

}  // namespace ui
