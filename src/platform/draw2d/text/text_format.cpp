/*
 * Turns text formats into values that data can read and write, and lays one format over another.
 * An unset member travels as an empty value: Get hands it out so, and Set clears the member when
 * it is given one. The Read and ToValue overloads choose the conversion by the member's type, so
 * one pair of templates serves the whole property table.
 */
#include "platform/draw2d/text/text_format.h"

#include <array>

#include "base/properties/properties_builder.h"

namespace platform::draw2d {
namespace {

// Both lists must keep the order of the enumerators: Find casts the index of a word to the enum,
// and WordOf indexes with it. "right" is at 2, hence HAlign::Right.
constexpr std::array<std::string_view, 3> kAcross{"left", "center", "right"};
constexpr std::array<std::string_view, 3> kDown{"top", "center", "bottom"};

template <class Align>
std::optional<Align> Find(const std::array<std::string_view, 3>& words, std::string_view word) {
  const auto found = std::find(words.begin(), words.end(), word);
  if (found == words.end()) return {};
  return static_cast<Align>(found - words.begin());
}

template <class T>
void Take(std::optional<T>& member, const std::optional<T>& given) {
  // Only presence counts: a given false or 0 replaces the old value too.
  if (given) member = given;
}

base::Value ToValue(HAlign align) { return WordOf(align); }
template <class T>
base::Value ToValue(const T& member) {
  return member;
}

void Read(const base::Value& value, std::optional<std::string>& font) { font = value.textOr(""); }
void Read(const base::Value& value, std::optional<double>& size) { size = value.toNumber(); }
void Read(const base::Value& value, std::optional<bool>& on) { on = value.toBool(); }
void Read(const base::Value& value, std::optional<std::uint32_t>& colour) {
  colour = base::ColourOf(value);
}
// A word that HAlignOf does not know leaves the member unset; the former alignment is not kept.
void Read(const base::Value& value, std::optional<HAlign>& align) {
  align = HAlignOf(value.textOr(""));
}

}  // namespace

std::optional<HAlign> HAlignOf(std::string_view word) { return Find<HAlign>(kAcross, word); }
std::optional<VAlign> VAlignOf(std::string_view word) { return Find<VAlign>(kDown, word); }
std::string_view WordOf(HAlign align) { return kAcross[static_cast<std::size_t>(align)]; }
std::string_view WordOf(VAlign align) { return kDown[static_cast<std::size_t>(align)]; }

void TextFormat::Apply(const TextFormat& other) {
  // Read stores "" for a value without text, so a font can be named and still be empty. It must
  // not displace a usable name.
  if (other.font && !other.font->empty()) font = other.font;
  Take(size, other.size);
  Take(colour, other.colour);
  Take(bold, other.bold);
  Take(italic, other.italic);
  Take(underline, other.underline);
  Take(align, other.align);
  Take(leading, other.leading);
}

template <auto Member>
base::Value SharedFormat::Get() const {
  const auto& member = format.*Member;
  return member ? ToValue(*member) : base::Value();
}

template <auto Member>
void SharedFormat::Set(const base::Value& value) {
  if (value.isNothing()) {
    (format.*Member).reset();
  } else {
    Read(value, format.*Member);
  }
}

const base::PropertyTable& SharedFormat::Properties() {
  using F = TextFormat;
  using S = SharedFormat;
  static const base::PropertyTable table =
      base::PropertyTable::Of<SharedFormat>("text format")
          .Value<&S::Get<&F::font>, &S::Set<&F::font>>("font")
          .Value<&S::Get<&F::size>, &S::Set<&F::size>>("size")
          .Value<&S::Get<&F::colour>, &S::Set<&F::colour>>("color")
          .Value<&S::Get<&F::bold>, &S::Set<&F::bold>>("bold")
          .Value<&S::Get<&F::italic>, &S::Set<&F::italic>>("italic")
          .Value<&S::Get<&F::underline>, &S::Set<&F::underline>>("underline")
          .Value<&S::Get<&F::align>, &S::Set<&F::align>>("align")
          .Value<&S::Get<&F::leading>, &S::Set<&F::leading>>("leading");
  return table;
}

}  // namespace platform::draw2d
