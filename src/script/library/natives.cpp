/*
 * Finds and runs the native function for a call on a value, and holds the helpers that read
 * positions. Call chooses by the kind of the value and then by name; an empty answer tells the
 * caller that nothing here fits. Texts go through CallText, which keeps the UTF-16 form of the
 * last text that was not plain.
 */
#include "script/library/natives.h"

#include <algorithm>
#include <cmath>

#include "base/value/value_access.h"
#include "script/library/functions.h"

namespace script {

using base::Value;

const Value& At(Arguments arguments, std::size_t index) {
  return index < arguments.size() ? arguments[index] : Value::None();
}

// With size 5, -2 gives 3, -9 gives 0 and 9 gives 5. NaN fails the test above 0 and gives 0. The
// bound is applied before the cast, since a huge double has no defined conversion.
std::size_t Position(const Value& value, std::size_t size, std::size_t otherwise) {
  if (value.isNone()) return otherwise;
  const double given = std::trunc(value.numberOr(0));
  const double place = given < 0 ? given + static_cast<double>(size) : given;
  return place > 0 ? static_cast<std::size_t>(std::min(place, static_cast<double>(size))) : 0;
}

std::size_t Forward(const Value& value, std::size_t size, std::size_t otherwise) {
  return value.toNumber() < 0 ? 0 : Position(value, size, otherwise);
}

std::optional<Value> Natives::Call(const Value& self, std::string_view name, Arguments arguments) {
  if (self.isNothing()) return std::nullopt;
  if (self.isList()) {
    if (const ListFunction function = FindListFunction(name)) {
      // The functions take a list they may change, while self is const.
      Value list = self;
      return function(list, arguments, budget_);
    }
  }
  if (self.isText()) {
    if (const TextFunction function = FindTextFunction(name)) {
      return CallText(self, function, arguments);
    }
  }
  if (self.isNumber() && name == "toFixed") {
    return Made(base::FixedText(self.toNumber(), std::clamp(At(arguments, 0).toInt(), 0, 20)));
  }
  if (name == "toString") return Made(self.toText());
  if (name == "hasOwnProperty") return self.has(At(arguments, 0).toText());
  return std::nullopt;
}

Value Natives::CallText(const Value& text, TextFunction function, Arguments arguments) {
  const bool plain = text.size() == text.text().size();
  return Made(function(Letters(text, plain ? nullptr : &UnitsOf(text), budget_), arguments));
}

Value Natives::Made(Value value) {
  budget_.Take(base::ValueAccess::Weight(value));
  return value;
}

const base::Utf16& Natives::UnitsOf(const Value& text) {
  // Compares addresses, not letters, so an equal text stored elsewhere is converted anew.
  if (lastText_.text().data() != text.text().data()) {
    budget_.TakeText(text.text().size());
    lastUnits_ = base::Utf16(text.text());
    lastText_ = text;
  }
  return lastUnits_;
}

}  // namespace script
