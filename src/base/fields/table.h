// table.h
// The tables of fields.h as lists, for those who look at what was written as a whole: the check of
// the content, the log, and the page for writers.
#pragma once

#include "base/fields/fields.h"

namespace base {

class FieldTable;

// What may stand somewhere.
struct Form {
  enum Kind : std::uint8_t {
    Anything,
    Number,
    Truth,
    Text,
    Colour,
    Record,
    List,
    Named,     // a record of such things by their names
    Numbered,  // things that are counted in their record
  };
  Kind kind = Anything;
  const FieldTable& (*record)() = nullptr;  // of a Record
  const Form* each = nullptr;               // of the last three
};

struct Field {
  std::string_view name;
  const Form* form;
  Meaning meaning;
  Value usual;  // when it is not written
};

class FieldTable {
 public:
  Title title;
  std::vector<Field> fields;
  bool isOpen = false;  // for further fields, which no table has

  // Things of one family say in one of these fields ("type") which of them they are, and have its
  // fields beside these.
  std::string_view key;
  std::vector<const FieldTable*> kinds;

  // "term3" and "termNum" are of the Numbered field "term".
  const Field* Find(std::string_view name) const;
  const FieldTable* KindOf(std::string_view name) const;
};

template <class T>
const FieldTable& TableOf();

// ---- What may stand in a member of type T. A type of its own kind brings `kForm`.
template <class T>
inline constexpr Form kFormOf = T::kForm;
template <>
inline constexpr Form kFormOf<Value>{Form::Anything};
template <>
inline constexpr Form kFormOf<double>{Form::Number};
template <>
inline constexpr Form kFormOf<int>{Form::Number};
template <>
inline constexpr Form kFormOf<bool>{Form::Truth};
template <>
inline constexpr Form kFormOf<std::string>{Form::Text};
template <>
inline constexpr Form kFormOf<Colour>{Form::Colour};
template <class T>
inline constexpr Form kFormOf<std::optional<T>> = kFormOf<T>;
template <class T>
inline constexpr Form kFormOf<std::vector<T>>{.kind = Form::List, .each = &kFormOf<T>};
template <class T>
inline constexpr Form kFormOf<std::map<std::string, T>>{.kind = Form::Named, .each = &kFormOf<T>};
template <class T>
inline constexpr Form kFormOf<Numbered<T>>{.kind = Form::Numbered, .each = &kFormOf<T>};
template <class T>
inline constexpr Form kFormOf<AsWritten<T>> = kFormOf<T>;
template <const FieldTable& (*kTable)()>
inline constexpr Form kFormOfEach{.kind = Form::Record, .record = kTable};
template <const FieldTable& (*kTable)()>
inline constexpr Form kFormOf<ListOf<kTable>>{.kind = Form::List, .each = &kFormOfEach<kTable>};
template <detail::Written T>
inline constexpr Form kFormOf<T>{.kind = Form::Record, .record = &TableOf<T>};

namespace detail {

inline Value UsualOf(double number) { return number; }
inline Value UsualOf(int number) { return number; }
inline Value UsualOf(bool truth) { return truth; }
inline Value UsualOf(const std::string& text) { return text.empty() ? Value() : Value(text); }
template <class T>
Value UsualOf(const T&) {
  return {};
}

struct Lister {
  std::vector<Field>& fields;
  template <class T>
  void operator()(std::string_view name, const T& member, const Meaning& meaning = {}) const {
    fields.push_back({name, &kFormOf<T>, meaning, meaning.isNeeded ? Value() : UsualOf(member)});
  }
};

template <class T>
FieldTable List() {
  FieldTable table{.title = T::kTitle};
  if constexpr (requires { T::kIsOpen; }) table.isOpen = true;
  T thing;
  thing.Fields(Lister{table.fields});
  return table;
}

}  // namespace detail

// The things of a family, for those who serve each of them and for its table.
template <class... T>
struct Kinds {
  template <class... More>
  constexpr Kinds<T..., More...> operator+(Kinds<More...>) const {
    return {};
  }
};

template <class Common, class... T>
FieldTable FamilyOf(std::string_view key, Kinds<T...>) {
  FieldTable family = detail::List<Common>();
  family.key = key;
  family.kinds = {&TableOf<T>()...};
  return family;
}

template <class T>
const FieldTable& TableOf() {
  static const FieldTable table = detail::List<T>();
  return table;
}

}  // namespace base
