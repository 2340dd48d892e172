// natives.h
// What scripts may call on lists, texts and numbers: `list.push(x)`, `text.charAt(0)`. Positions
// count UTF-16 units.
#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "base/text/text.h"
#include "script/compile/code.h"
#include "script/run/budget.h"

namespace script {

class Natives {
 public:
  explicit Natives(Budget& budget) : budget_(budget) {}

  // Nothing when there is no such function.
  std::optional<base::Value> Call(const base::Value& self, std::string_view name,
                                  std::span<const base::Value> arguments);

  base::Value CallText(const base::Value& text, TextFunction function,
                       std::span<const base::Value> arguments);

 private:
  const base::Utf16& UnitsOf(const base::Value& text);
  base::Value Made(base::Value value);  // just now, which takes memory

  Budget& budget_;
  // The last text that was not plain, so that a loop over its letters converts it once.
  base::Value lastText_;
  base::Utf16 lastUnits_{""};
};

}  // namespace script
