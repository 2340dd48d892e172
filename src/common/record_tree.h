// record_tree.h
// The player record and the configuration tables as trees: the game's names for `base::path`, JSON
// and conversions.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "base/codec/json.h"
#include "base/value/value_path.h"

namespace common {

using base::Value;

// The value at a dotted path; null when it is missing. A 0 on the way ends the walk and is given.
inline Value GetValueFromObjByPath(const Value& tree, std::string_view path = "") {
  return base::path::Get(tree, path);
}
// Writes or merges in place and gives the list of changed paths; null for a missing target.
inline Value AddValueToObj(const Value& target, const Value& value, std::string_view path = "",
                           std::string_view prefix = "") {
  return base::path::Merge(target, value, path, prefix);
}
// Empties the value and all below it: every holder sees it.
inline void DltObj(const Value& value) { base::path::Empty(value); }
// False when nothing was there.
inline bool DltNodeFromObjByPath(const Value& tree, std::string_view path) {
  return base::path::Delete(tree, path);
}
inline bool ChangeValueFromObjByPath(const Value& tree, const Value& value, std::string_view path) {
  return base::path::Replace(tree, value, path);
}

// How many parts there are, by a table that counts them itself: it is believed as far as it has
// `parts`.
inline int PartsOf(const Value& parts, const Value& told) {
  return std::clamp(told.toInt(), 0, static_cast<int>(parts.size()));
}

// A list as servers send it: one with gaps comes as a record by numbers. What is empty in it, or is
// none at all, is left out.
inline Value Listed(const Value& list) {
  Value all = Value::List();
  for (const Value& item : list.items()) {
    if (item.isNumber() || item.size() > 0) all.Push(item);
  }
  return all;
}

// "2.props.7" and "2|props.7", the form that the server uses.
inline std::string PathLocalToNet(std::string_view path) { return base::path::ToWire(path); }
inline std::string PathNetToLocal(std::string_view path) { return base::path::ToLocal(path); }

// Null for anything that is no JSON.
inline Value JsonParse(std::string_view text) { return base::ParseJson(text); }
// A text, or null for a tree that contains itself.
inline Value JsonStringify(const Value& tree) {
  const auto text = base::WriteJson(tree);
  return text ? Value(*text) : Value(nullptr);
}

// The keys of a record in their order, or the indices of a list.
inline std::vector<std::string> getIndexFromObj(const Value& tree) { return tree.keys(); }
inline std::vector<std::string> extractKey(const Value& tree) { return tree.keys(); }

// The conversions of `Value`, which never fail.
inline std::int32_t getIntTConvert(const Value& value) { return value.toInt(); }
inline double getNumberTConvert(const Value& value) { return value.toNumber(); }
inline std::string getStringTConvert(const Value& value) { return value.toText(); }
inline bool getBoolenTConvert(const Value& value) { return value.toBool(); }
inline std::int32_t getIntWithStr(std::string_view text) { return Value(text).toInt(); }
inline std::int32_t stringForceInt(std::string_view text) { return Value(text).toInt(); }
inline double getNumberWithStr(std::string_view text) { return base::TextToNumber(text); }
inline std::string getStringWithInt(std::int32_t number) { return base::NumberToText(number); }
inline std::string getStringWithNumber(double number) { return base::NumberToText(number); }

// Compares version numbers such as "1.10" and "1.9" field by field: 1 when `a` is newer, -1 when it
// is older, 0 when they are equal or one is missing.
int JudgeVer(std::string_view a, std::string_view b);

// The length of a bar for a ratio: small ratios are drawn longer, so that they can be seen.
double recalculateRatioVal(double ratio);

}  // namespace common
