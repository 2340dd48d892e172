// text_format.h
// How a text looks. A format may name only some members: the others stay as they are.
//
//   field->SetFormat({.size = 24, .colour = 0xFFFFFF, .bold = true});
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/properties/properties.h"

namespace platform::draw2d {

enum class HAlign : std::uint8_t { Left, Centre, Right };
enum class VAlign : std::uint8_t { Top, Centre, Bottom };

// "left", "center", "right"; "top", "center", "bottom". Any other word is none.
std::optional<HAlign> HAlignOf(std::string_view word);
std::optional<VAlign> VAlignOf(std::string_view word);
std::string_view WordOf(HAlign align);
std::string_view WordOf(VAlign align);

struct TextFormat {
  std::optional<std::string> font{};
  std::optional<double> size{};  // units: the width of a Chinese character
  std::optional<std::uint32_t> colour{};
  std::optional<bool> bold{}, italic{}, underline{};
  std::optional<HAlign> align{};
  std::optional<double> leading{};  // units between two lines

  // Takes over what `other` names. An empty font name names no font.
  void Apply(const TextFormat& other);
  bool operator==(const TextFormat&) const = default;
};

// A format that data can hold and name: font size color bold italic underline align leading.
class SharedFormat : public base::Host {
 public:
  SharedFormat() = default;
  explicit SharedFormat(TextFormat format) : format(std::move(format)) {}

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

  TextFormat format;

 private:
  template <auto Member>
  base::Value Get() const;  // none when it is not named
  template <auto Member>
  void Set(const base::Value& value);
};

}  // namespace platform::draw2d
