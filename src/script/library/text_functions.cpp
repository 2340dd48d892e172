/*
 * Implements the text functions that scripts call by name, over Letters, which reads plain texts
 * by byte and others by UTF-16 unit. Each function turns its arguments into positions first,
 * through Place, Position or Forward, and these differ in how they treat numbers below 0. Results
 * are charged by the caller; what is charged here is searching and what grows inside a function.
 */
#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "base/value/value_access.h"
#include "script/library/functions.h"

namespace script {

using base::Value;

char16_t Letters::operator[](std::size_t index) const {
  // Where char is signed, a byte from 128 up would turn negative and widen to a unit above 65407;
  // unsigned char prevents that.
  return units_ ? (*units_)[index] : static_cast<unsigned char>(text_.text()[index]);
}

std::string Letters::sub(std::size_t from, std::size_t count) const {
  // substr of the standard library throws when it starts behind the end. A count that reaches too
  // far is cut there.
  if (from >= size()) return {};
  return units_ ? units_->sub(from, count) : std::string(text_.text().substr(from, count));
}

std::size_t Letters::find(const std::string& what, std::size_t from) const {
  budget_.Step(static_cast<std::int64_t>(size()));
  return units_ ? units_->find(what, from) : text_.text().find(what, from);
}

namespace {

// The index of a letter, or nothing when there is none.
std::optional<std::size_t> Place(const Letters& text, Arguments arguments) {
  const double at = std::trunc(At(arguments, 0).numberOr(0));
  // Written as a negated test so that NaN, which fails both comparisons, also has no place.
  // Numbers below 0 do not count from the end, but -0.5 is cut to 0 and finds the first letter.
  if (!(at >= 0 && at < static_cast<double>(text.size()))) return std::nullopt;
  return static_cast<std::size_t>(at);
}

Value CharAt(const Letters& text, Arguments arguments) {
  const auto place = Place(text, arguments);
  return place ? text.sub(*place, 1) : "";
}

Value CharCodeAt(const Letters& text, Arguments arguments) {
  const auto place = Place(text, arguments);
  return place ? Value(static_cast<int>(text[*place])) : Value(std::nan(""));
}

Value IndexOf(const Letters& text, Arguments arguments) {
  const std::size_t from = Forward(At(arguments, 1), text.size(), 0);
  const std::size_t found = text.find(At(arguments, 0).toText(), from);
  return found == std::string::npos ? Value(-1) : Value(found);
}

Value Substr(const Letters& text, Arguments arguments) {
  const std::size_t from = Position(At(arguments, 0), text.size(), 0);
  const std::size_t left = text.size() - from;
  // "hello".substr(-3, 2) gives from 2 and left 3, and so "ll"; without a count the rest is taken.
  return text.sub(from, Forward(At(arguments, 1), left, left));
}

Value Substring(const Letters& text, Arguments arguments) {
  // Bounds in the wrong order are swapped and those below 0 become 0: "hello".substring(3, 1)
  // gives 1 to 3, "el".
  const std::size_t size = text.size();
  const auto [from, to] =
      std::minmax({Forward(At(arguments, 0), size, 0), Forward(At(arguments, 1), size, size)});
  return text.sub(from, to - from);
}

Value Slice(const Letters& text, Arguments arguments) {
  const std::size_t from = Position(At(arguments, 0), text.size(), 0);
  const std::size_t to = Position(At(arguments, 1), text.size(), text.size());
  // Unlike in Substring, reversed bounds give an empty text. "hello".slice(-3, -1) runs from 2 to
  // 4, "ll".
  return text.sub(from, std::max(from, to) - from);
}

Value Split(const Letters& text, Arguments arguments) {
  const Value& separator = At(arguments, 0);
  // Without a separator the whole text is the single part.
  if (separator.isNone()) return Value::List({text.text()});
  const std::string word = separator.toText();
  std::vector<Value> parts;
  const auto add = [&](Value part) {
    // Tested for each part, because the number of parts is unknown until the text has been walked.
    if (parts.size() == Budget::kLongestList) throw LimitError("the list is too long");
    text.budget().Take(base::ValueAccess::Weight(part));
    parts.push_back(std::move(part));
  };
  if (word.empty()) {
    // An empty separator cuts between units, so a letter made of a surrogate pair gives two parts.
    for (std::size_t i = 0; i < text.size(); ++i) add(text.sub(i, 1));
  } else {
    for (const auto part : base::Split(text.text().text(), word)) add(part);
  }
  return Value::ListOf(std::move(parts));
}

Value Replace(const Letters& text, Arguments arguments) {
  std::string replaced =
      base::ReplaceFirst(text.text().text(), At(arguments, 0).toText(), At(arguments, 1).toText());
  text.budget().TakeText(replaced.size(), 0);
  return replaced;
}

template <char from, char to>
Value WithLetters(const Letters& text, Arguments) {
  std::string changed(text.text().text());
  // Shifts the 26 letters from `from` on: 'C' - 'A' + 'a' is 'c'. Other bytes, among them those of
  // letters outside ASCII, stay as they are.
  for (char& c : changed) {
    if (c >= from && c < from + 26) c = static_cast<char>(c - from + to);
  }
  return changed;
}

}  // namespace

TextFunction FindTextFunction(std::string_view name) {
  static const std::unordered_map<std::string_view, TextFunction> functions = {
      {"charAt", CharAt},
      {"charCodeAt", CharCodeAt},
      {"indexOf", IndexOf},
      {"substr", Substr},
      {"substring", Substring},
      {"slice", Slice},
      {"split", Split},
      {"replace", Replace},
      {"toLowerCase", WithLetters<'A', 'a'>},
      {"toUpperCase", WithLetters<'a', 'A'>},
  };
  const auto found = functions.find(name);
  return found == functions.end() ? nullptr : found->second;
}

}  // namespace script
