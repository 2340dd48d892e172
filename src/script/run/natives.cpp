// What scripts may call on lists, texts and numbers. Positions count UTF-16 units.
#include <algorithm>
#include <map>

#include "base/numbers/rounding.h"
#include "base/text/text.h"
#include "script/error.h"
#include "script/run/members.h"

namespace script {
namespace {

using base::Value;
using Arguments = std::span<const Value>;
using Natives = std::map<std::string_view, Native>;

constexpr std::size_t kLongestList = 1'000'000;

// A missing argument reads as none, so the functions below need not check how many they were
// given.
const Value& At(Arguments arguments, std::size_t index) {
  return index < arguments.size() ? arguments[index] : Value::None();
}

// A position as scripts give it: below 0 from the end, held inside, `otherwise` when missing.
std::size_t Position(const Value& value, std::size_t size, std::size_t otherwise) {
  if (value.isNone()) return otherwise;
  // Cutting the fraction comes before counting from the end. For size 5, -1.5 becomes -1 and then
  // 4, 2.7 gives 2, -9 gives 0 and 9 gives 5.
  const double given = std::trunc(value.numberOr(0));
  const double place = given < 0 ? given + static_cast<double>(size) : given;
  return place > 0 ? static_cast<std::size_t>(std::min(place, static_cast<double>(size))) : 0;
}

// The same, but below 0 is the start.
std::size_t Forward(const Value& value, std::size_t size, std::size_t otherwise) {
  return value.toNumber() < 0 ? 0 : Position(value, size, otherwise);
}

// A new list with the items from `from` up to, but without, `to`. An end past the list is cut to
// its size, and a start at or after the end gives an empty list.
Value Part(const Value& list, std::size_t from, std::size_t to) {
  const auto items = list.items();
  Value part = Value::List();
  for (std::size_t i = from; i < std::min(to, items.size()); ++i) part.Push(items[i]);
  return part;
}

// `list` is a copy of the handle, so the caller's list itself changes. `items` must be a separate
// vector and not a view of that list, since it is cleared first.
void Replace(Value list, const std::vector<Value>& items) {
  list.Clear();
  for (const Value& item : items) list.Push(item);
}

std::vector<Value> Copy(const Value& list) { return {list.items().begin(), list.items().end()}; }

// Gives the new length. The limit is checked for all arguments together before the first is added,
// so a refused call leaves the list as it was.
Value Push(const Value& self, Arguments arguments) {
  Value list = self;
  if (list.size() + arguments.size() > kLongestList) throw LimitError("the list is too long");
  for (const Value& item : arguments) list.Push(item);
  return list.size();
}

Value Pop(const Value& self, Arguments) {
  if (self.size() == 0) return {};
  Value list = self;
  Value last = list[list.size() - 1];
  list.Resize(list.size() - 1);
  return last;
}

// The item is read before it is removed. `Value(self)` is a handle that may change the list which
// `self` only lets us read.
Value Shift(const Value& self, Arguments) {
  Value first = self[0];
  Value(self).Remove("0");
  return first;
}

// Works on a copy and writes it back at the end. For [a,b,c,d] with the arguments 1, 2, x: `from`
// is 1, `left` 3, `count` 2, so [b,c] is returned and the list becomes [a,x,d]. A missing count
// takes everything to the end, one below 0 takes nothing.
Value Splice(const Value& self, Arguments arguments) {
  std::vector<Value> items = Copy(self);
  const std::size_t from = Position(At(arguments, 0), items.size(), 0);
  const std::size_t left = items.size() - from;
  const std::size_t count = Forward(At(arguments, 1), left, left);
  const Value removed = Part(self, from, from + count);
  items.erase(items.begin() + from, items.begin() + from + count);
  if (arguments.size() > 2) {
    items.insert(items.begin() + from, arguments.begin() + 2, arguments.end());
  }
  // Checked before Replace, so the list is still whole when this throws.
  if (items.size() > kLongestList) throw LimitError("the list is too long");
  Replace(self, items);
  return removed;
}

Value Unshift(const Value& self, Arguments arguments) {
  std::vector<Value> items(arguments.begin(), arguments.end());
  for (const Value& item : self.items()) items.push_back(item);
  if (items.size() > kLongestList) throw LimitError("the list is too long");
  Replace(self, items);
  return self.size();
}

// Leaves `self` alone and returns a new list. An argument that is a list is spread by one level,
// so [1] with [2,[3]] gives [1,2,[3]]. Push holds the limit for each argument.
Value Concat(const Value& self, Arguments arguments) {
  Value joined = Part(self, 0, self.size());
  for (const Value& more : arguments) {
    if (more.isList()) {
      Push(joined, Copy(more));
    } else {
      Push(joined, std::span(&more, 1));
    }
  }
  return joined;
}

Value JoinItems(const Value& self, Arguments arguments) {
  const std::string separator = At(arguments, 0).textOr(",");
  std::string text;
  for (std::size_t i = 0; i < self.size(); ++i) {
    if (i > 0) text += separator;
    text += self[i].textOr("");
  }
  return text;
}

// The start may count from the end: -1 looks at the last item only. Gives -1 when nothing is the
// same.
Value IndexOfItem(const Value& self, Arguments arguments) {
  const auto items = self.items();
  for (std::size_t i = Position(At(arguments, 1), items.size(), 0); i < items.size(); ++i) {
    if (items[i].same(At(arguments, 0))) return i;
  }
  return -1;
}

// By a function that answers below, at or above 0, else as texts.
Value Sort(const Value& self, Arguments arguments) {
  // Sorted as a copy, because `order` may be a script's function that touches the list or throws.
  // The list gets its new order only once all comparing is done.
  std::vector<Value> items = Copy(self);
  const Value& order = At(arguments, 0);
  const auto before = [&](const Value& a, const Value& b) {
    // An answer of 0 or NaN is not below 0, so it doesn't put `a` before `b`.
    if (order.kind() == base::Kind::Function) return order({a, b}).toNumber() < 0;
    return base::Less(a.toText(), b.toText());
  };
  // An order given by a script may contradict itself, which this sort survives.
  for (std::size_t width = 1; width < items.size(); width *= 2) {
    // Neighbouring runs of `width` sorted items are merged. With 5 items, width 1 merges 0-1 and
    // 2-3, width 2 merges 0-3, and width 4 brings in item 4, which had no partner until then. Each
    // merge walks its two runs once whatever `before` says, so it can't leave them.
    for (std::size_t from = 0; from + width < items.size(); from += 2 * width) {
      const auto middle = items.begin() + from + width;
      const auto end = items.begin() + std::min(from + 2 * width, items.size());
      // Merged into a vector of its own, since `std::merge` may not write over the ranges it
      // reads.
      std::vector<Value> merged;
      std::merge(items.begin() + from, middle, middle, end, std::back_inserter(merged), before);
      std::move(merged.begin(), merged.end(), items.begin() + from);
    }
  }
  Replace(self, items);
  return self;
}

Value Reverse(const Value& self, Arguments) {
  std::vector<Value> items = Copy(self);
  std::reverse(items.begin(), items.end());
  Replace(self, items);
  return self;
}

const Natives kLists = {
    {"push", Push},
    {"pop", Pop},
    {"shift", Shift},
    {"unshift", Unshift},
    {"splice", Splice},
    {"concat", Concat},
    {"join", JoinItems},
    {"indexOf", IndexOfItem},
    {"sort", Sort},
    {"reverse", Reverse},
    {"slice",
     [](const Value& self, Arguments a) {
       // Both positions may count from the end: with 5 items, -3 and -1 give items 2 and 3. A
       // missing end means the size.
       const std::size_t size = self.size();
       return Part(self, Position(At(a, 0), size, 0), Position(At(a, 1), size, size));
     }},
};

// The UTF-16 unit at a position, the first when none is given, and NaN outside the text.
Value CodeAt(const Value& self, Arguments arguments) {
  const std::string_view text = self.text();
  const double at = At(arguments, 0).numberOr(0);
  // Written as a negation so that NaN is turned away together with numbers below 0.
  if (!(at >= 0)) return std::nan("");
  // Capped before the cast, because converting a double too large for the integer type is
  // undefined.
  const auto place = static_cast<std::size_t>(std::min(at, 1e9));
  // Only the bytes up to the wanted place need to be ASCII: in "abé" place 1 is answered from the
  // bytes, place 2 needs the conversion below. This spares converting the whole text for each unit
  // when a script walks through a plain one.
  const auto plain = [](char c) { return static_cast<unsigned char>(c) < 0x80; };
  // In plain texts units are bytes.
  if (std::all_of(text.begin(), text.begin() + std::min(place + 1, text.size()), plain)) {
    return place < text.size() ? Value(static_cast<int>(text[place])) : Value(std::nan(""));
  }
  const base::Utf16 units(text);
  return place < units.size() ? Value(static_cast<int>(units[place])) : Value(std::nan(""));
}

// Start and result both count UTF-16 units, hence the search in the converted text. A start below
// 0 is the beginning.
Value FindText(const Value& self, Arguments arguments) {
  const base::Utf16 units(self.text());
  const std::size_t found =
      units.find(At(arguments, 0).toText(), Forward(At(arguments, 1), units.size(), 0));
  return found == std::u16string::npos ? Value(-1) : Value(found);
}

Value SplitText(const Value& self, Arguments arguments) {
  Value parts = Value::List();
  const std::string separator = At(arguments, 0).textOr("");
  // A missing separator gives the whole text as one part, while an empty one cuts it into single
  // units. `separator` is empty in both cases, so the argument itself is asked first.
  if (At(arguments, 0).isNone()) {
    parts.Push(self);
  } else if (separator.empty()) {
    const base::Utf16 units(self.text());
    for (std::size_t i = 0; i < units.size(); ++i) parts.Push(units.sub(i, 1));
  } else {
    for (const auto part : base::Split(self.text(), separator)) parts.Push(part);
  }
  return parts;
}

// Changes a to z only. The bytes of longer UTF-8 characters are all 0x80 or above, so they pass
// through whole.
std::string Upper(std::string_view text) {
  std::string upper(text);
  for (char& c : upper) {
    if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
  }
  return upper;
}

// The text between two positions.
Value Between(const Value& self, std::size_t from, std::size_t to) {
  // The comparison also keeps the unsigned `to - from` from wrapping round when the positions are
  // reversed.
  return to > from ? base::Utf16(self.text()).sub(from, to - from) : "";
}

const Natives kTexts = {
    {"charCodeAt", CodeAt},
    {"indexOf", FindText},
    {"split", SplitText},
    {"charAt",
     [](const Value& self, Arguments a) -> Value {
       const double at = At(a, 0).numberOr(0);
       // Refuses NaN, numbers below 0 and those too large for the cast.
       if (!(at >= 0 && at < 1e9)) return "";
       return base::Utf16(self.text()).sub(static_cast<std::size_t>(at), 1);
     }},
    {"substr",
     [](const Value& self, Arguments a) {
       const std::size_t size = self.size();
       const std::size_t from = Position(At(a, 0), size, 0);
       // The second argument is a length, held to what is left after `from`. For "abcdef", -3 and
       // 2 give `from` 3 and the text "de".
       return Between(self, from, from + Forward(At(a, 1), size - from, size - from));
     }},
    {"substring",
     [](const Value& self, Arguments a) {
       const std::size_t size = self.size();
       // Positions in the wrong order are swapped, so 4 and 1 mean the same as 1 and 4. Below 0 is
       // the start here, not a count from the end. The braces matter: this form of `minmax`
       // returns values, not references to temporaries.
       const auto [from, to] =
           std::minmax({Forward(At(a, 0), size, 0), Forward(At(a, 1), size, size)});
       return Between(self, from, to);
     }},
    {"slice",
     [](const Value& self, Arguments a) {
       const std::size_t size = self.size();
       // Unlike "substring", this counts from the end below 0 and gives an empty text when the
       // positions are reversed.
       return Between(self, Position(At(a, 0), size, 0), Position(At(a, 1), size, size));
     }},
    {"replace",
     [](const Value& self, Arguments a) -> Value {
       return base::ReplaceFirst(self.text(), At(a, 0).toText(), At(a, 1).toText());
     }},
    {"toLowerCase",
     [](const Value& self, Arguments) -> Value { return base::ToLower(self.text()); }},
    {"toUpperCase", [](const Value& self, Arguments) -> Value { return Upper(self.text()); }},
};

const Natives kNumbers = {
    {"toFixed",
     [](const Value& self, Arguments a) -> Value {
       // The number of decimals is held between 0 and 20.
       return base::FixedText(self.toNumber(), std::clamp(At(a, 0).toInt(), 0, 20));
     }},
};

const Natives kAll = {
    {"toString", [](const Value& self, Arguments) -> Value { return self.toText(); }},
    {"hasOwnProperty",
     [](const Value& self, Arguments a) -> Value { return self.has(At(a, 0).toText()); }},
};

}  // namespace

// The table for the kind of `self` is searched first, then the one for all kinds. Null means there
// is no such function, and none and null have no functions at all, not even "toString".
Native FindNative(const Value& self, std::string_view name) {
  static const Natives none;
  const Natives& own = self.isList()     ? kLists
                       : self.isText()   ? kTexts
                       : self.isNumber() ? kNumbers
                                         : none;
  for (const Natives* natives : {&own, &kAll}) {
    const auto found = natives->find(name);
    if (found != natives->end()) return self.isNothing() ? nullptr : found->second;
  }
  return nullptr;
}

}  // namespace script
