// json.h
// JSON text and values. All is bounded: 64 MiB, 512 levels, five million values.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/value/value.h"

namespace base {

// Null for anything that is not one whole JSON text.
Value ParseJson(std::string_view text);

// For content and settings that people write: the error names line and column.
struct JsonError {
  std::string text;
  int line = 0, column = 0;
};
Value ParseJsonStrict(std::string_view text, JsonError& error);

// Without blanks, keys in their order, the same on every run: signatures cover this text. Nothing
// for a tree that contains itself.
std::optional<std::string> WriteJson(const Value& value);
// For files that people read: two blanks a level.
std::optional<std::string> WriteJsonPretty(const Value& value);

}  // namespace base
