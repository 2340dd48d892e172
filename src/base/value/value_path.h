// value_path.h
// Trees of values by dotted path ("2.props.p1"), and the merges that keep the player record and
// the tables up to date in place. A value counts as missing here when its `toBool` is false.
#pragma once

#include <string>
#include <string_view>

#include "base/value/value.h"

namespace base::path {

// An empty path gives the tree. An empty or missing key gives null; the walk stops at the first
// missing value and gives it, so a 0 on the way is the answer.
Value Get(const Value& tree, std::string_view path);

// Writes or merges `value` at `path` and gives the list of changed paths; null for a missing
// target. Records merge key by key, everything else is replaced; nothing is ever deleted.
// `prefix` stands between the path and the key in the reported paths.
Value Merge(Value target, Value value, std::string_view path = "", std::string_view prefix = "");

// Empties a list or record and everything below it in place: every holder sees it.
void Empty(Value node);
// Empties the node and removes its key; false when a step is missing. One final "." is ignored. The
// place in a list stays, empty, so that the paths of the other elements still hold.
bool Delete(Value tree, std::string_view path);
// Empties what is there, but nothing that the new value holds, and stores the value in its place;
// false when tree, value or path is missing.
bool Replace(Value tree, Value value, std::string_view path);

// "2.props.7" and "2|props.7", as the server writes it; "2" and "2|".
std::string ToWire(std::string_view local);
std::string ToLocal(std::string_view wire);

// The other merge, for overrides of scenes and levels: records merge, a source list replaces the
// elements of the target list in place, and keys like "name[2][0]" address list elements.
void Overlay(Value target, Value source);

}  // namespace base::path
