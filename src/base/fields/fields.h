// fields.h
// What a writer can write: each thing is a struct, and its fields stand in one table, from which
// the game reads it, the content tool checks it, and the writer's page lists it.
//
//   struct Leap {
//     static constexpr Title kTitle{"leap", "somebody leaps to a point"};
//     std::string who;
//     double height = 100;
//     std::optional<Point> to;
//     void Fields(auto&& field) {
//       field("who", who, Needed(kFighter));
//       field("height", height);
//       field("to", to);
//     }
//   };
//
//   const auto leap = Read<Leap>(record);  // in the game: what was not written stays as above
//   TableOf<Leap>()                        // for all others; see table.h
//
// A field of type Value is kept as it was written, and so is `AsWritten`, which says what it should
// be.
#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/properties/properties.h"
#include "base/value/value.h"

namespace base {

// The word by which data names a thing, and what it is.
struct Title {
  std::string_view name, about;
};

// What a field tells: the name of something that must be there ("a placement"), one of a few words,
// or a number of something ("frames").
struct Meaning {
  std::string_view what;
  std::span<const std::string_view> words = {};
  bool isNeeded = false;
};
constexpr Meaning Needed(Meaning meaning = {}) {
  meaning.isNeeded = true;
  return meaning;
}

// A colour: a number, "0xRRGGBB" or "#RRGGBB".
struct Colour {
  std::uint32_t rgb = 0;
};

// What is kept as it was written: somebody may still change it, or reads it himself.
template <class T>
struct AsWritten : Value {};
// The same for a list of things that have lists of their kind in themselves.
class FieldTable;
template <const FieldTable& (*kTable)()>
struct ListOf : Value {};

// Things that are counted in their record: {"termNum": 2, "term0": …, "term1": …}. Their owner reads them.
template <class T>
struct Numbered {};

template <class T>
T Read(const Value& record);
// The same for somebody who has it already, or for a part of him.
template <class T>
void ReadInto(T& thing, const Value& record);

namespace detail {

inline void Take(double& member, const Value& value) { member = value.toNumber(); }
inline void Take(int& member, const Value& value) { member = value.toInt(); }
inline void Take(bool& member, const Value& value) { member = value.toBool(); }
inline void Take(std::string& member, const Value& value) { member = value.toText(); }
inline void Take(Colour& member, const Value& value) { member.rgb = ColourOf(value); }
inline void Take(Value& member, const Value& value) { member = value; }

struct Reader;
template <class T>
concept Written = requires(T& thing, const Reader& reader) {
  thing.Fields(reader);
};

template <Written T>
void Take(T& member, const Value& value);
template <class T>
void Take(std::optional<T>& member, const Value& value);
template <class T>
void Take(std::vector<T>& member, const Value& value);
template <class T>
void Take(std::map<std::string, T>& member, const Value& value);

struct Reader {
  const Value& record;
  template <class T>
  void operator()(std::string_view name, T& member, const Meaning& = {}) const {
    if (const Value& value = record[name]; !value.isNothing()) Take(member, value);
  }
  template <class T>
  void operator()(std::string_view, Numbered<T>&, const Meaning& = {}) const {}
};

template <Written T>
void Take(T& member, const Value& value) {
  if (value.isRecord()) member.Fields(Reader{value});
}

template <class T>
void Take(std::optional<T>& member, const Value& value) {
  Take(member.emplace(), value);
}
template <class T>
void Take(std::vector<T>& member, const Value& value) {
  member.clear();
  member.reserve(value.isList() ? value.size() : 0);
  if (!value.isList()) return;
  for (const Value& item : value.items()) Take(member.emplace_back(), item);
}
template <class T>
void Take(std::map<std::string, T>& member, const Value& value) {
  for (const auto& [key, item] : value.entries()) Take(member[std::string(key)], item);
}

}  // namespace detail

template <class T>
void ReadInto(T& thing, const Value& record) {
  thing.Fields(detail::Reader{record});
}

template <class T>
T Read(const Value& record) {
  T thing;
  ReadInto(thing, record);
  return thing;
}

}  // namespace base
