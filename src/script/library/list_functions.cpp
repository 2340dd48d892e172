/*
 * Implements the list functions that scripts call by name, found through one table. Functions that
 * rebuild a list work on a copied vector and put it back with Replace as their last change, so an
 * exception before that leaves the script's list as it was. Sizes are put to the budget before new
 * items are stored. Position and Forward turn script arguments into indexes inside the list, which
 * the iterator arithmetic here relies on.
 */
#include <algorithm>
#include <unordered_map>

#include "base/value/value_access.h"
#include "script/library/functions.h"

namespace script {
namespace {

using base::Value;

// The length is tested before anything is charged; then the container and its items are paid for.
void Make(std::size_t size, Budget& budget) {
  if (size > Budget::kLongestList) throw LimitError("the list is too long");
  budget.Take(Budget::kContainer);
  budget.TakeItems(size);
}

std::vector<Value> Copy(const Value& list, Budget& budget) {
  Make(list.size(), budget);
  return {list.items().begin(), list.items().end()};
}

// Refills the list in place. Assigning a new list would change just the caller's variable, which
// in Natives::Call is a local one.
void Replace(Value& list, std::vector<Value> items) {
  list.Clear();
  for (Value& item : items) list.Push(std::move(item));
}

Value Part(const Value& list, std::size_t from, std::size_t to, Budget& budget) {
  // A reversed range becomes an empty one: from 4 and to 2 give to 4. Otherwise the unsigned
  // difference would wrap to a huge size.
  to = std::max(from, to);
  Make(to - from, budget);
  const auto items = list.items().subspan(from, to - from);
  return Value::ListOf({items.begin(), items.end()});
}

Value Push(Value& list, Arguments arguments, Budget& budget) {
  // Tested before the first item is added, so a push that is too long adds none. The list exists
  // already, so no container is charged.
  if (list.size() + arguments.size() > Budget::kLongestList) {
    throw LimitError("the list is too long");
  }
  budget.TakeItems(arguments.size());
  for (const Value& item : arguments) list.Push(item);
  return list.size();
}

Value Pop(Value& list, Arguments, Budget&) {
  if (list.size() == 0) return {};
  // Taken out before Resize drops the last item.
  Value last = list[list.size() - 1];
  list.Resize(list.size() - 1);
  return last;
}

Value Shift(Value& list, Arguments, Budget& budget) {
  // The steps charged grow with the length of the list.
  budget.Step(static_cast<std::int64_t>(list.size()));
  Value first = list[0];
  list.Remove("0");
  return first;
}

Value Splice(Value& list, Arguments arguments, Budget& budget) {
  std::vector<Value> items = Copy(list, budget);
  // For five items, splice(-2, 1, x) gives from 3, left 2 and count 1: item 3 is removed and x
  // takes its place. With no count, everything from there on goes.
  const std::size_t from = Position(At(arguments, 0), items.size(), 0);
  const std::size_t left = items.size() - from;
  const std::size_t count = Forward(At(arguments, 1), left, left);
  const Value removed = Part(list, from, from + count, budget);
  // erase answers the place behind the gap, which is where the new items belong; the iterator must
  // be used before the vector changes again.
  const auto place = items.erase(items.begin() + from, items.begin() + from + count);
  if (arguments.size() > 2) items.insert(place, arguments.begin() + 2, arguments.end());
  Make(items.size(), budget);
  Replace(list, std::move(items));
  return removed;
}

Value Unshift(Value& list, Arguments arguments, Budget& budget) {
  Make(list.size() + arguments.size(), budget);
  std::vector<Value> items(arguments.begin(), arguments.end());
  items.insert(items.end(), list.items().begin(), list.items().end());
  Replace(list, std::move(items));
  return list.size();
}

Value Concat(Value& list, Arguments arguments, Budget& budget) {
  Value joined = Part(list, 0, list.size(), budget);
  for (const Value& more : arguments) {
    // A list argument is spread by one level and anything else is added as a single item:
    // [1].concat([2, [3]], 4) gives [1, 2, [3], 4].
    Push(joined, more.isList() ? more.items() : std::span(&more, 1), budget);
  }
  return joined;
}

Value Join(Value& list, Arguments arguments, Budget& budget) {
  const std::string separator = At(arguments, 0).textOr(",");
  std::string text;
  for (std::size_t i = 0; i < list.size(); ++i) {
    const std::string item = (i > 0 ? separator : "") + list[i].textOr("");
    // The budget sees the length the text is about to have before it grows, so an overlong result
    // stops midway.
    budget.TakeText(text.size() + item.size(), 0);
    text += item;
  }
  const Value joined = text;
  budget.Take(base::ValueAccess::Weight(joined));
  return joined;
}

Value IndexOf(Value& list, Arguments arguments, Budget& budget) {
  const auto items = list.items();
  budget.Step(static_cast<std::int64_t>(items.size()));
  for (std::size_t i = Position(At(arguments, 1), items.size(), 0); i < items.size(); ++i) {
    if (items[i].same(At(arguments, 0))) return i;
  }
  return -1;
}

// By a function that answers below, at or above 0, else as texts.
Value Sort(Value& list, Arguments arguments, Budget& budget) {
  // The order function may be a script that changes the list. The sort works on this copy, and
  // Replace then overwrites such changes.
  std::vector<Value> items = Copy(list, budget);
  const Value& order = At(arguments, 0);
  const auto before = [&](const Value& a, const Value& b) {
    if (order.kind() == base::Kind::Function) return order({a, b}).toNumber() < 0;
    const std::string left = a.toText(), right = b.toText();
    budget.Step(static_cast<std::int64_t>(100 + left.size() + right.size()));
    return base::Less(left, right);
  };
  // An order given by a script may contradict itself, which this sort survives.
  for (std::size_t width = 1; width < items.size(); width *= 2) {
    // Sorted runs double in width. Five items are merged as 0 with 1 and 2 with 3, then 0-1 with
    // 2-3, then 0-3 with 4; a run without a partner waits for a wider round.
    for (std::size_t from = 0; from + width < items.size(); from += 2 * width) {
      const auto middle = items.begin() + from + width;
      const auto end = items.begin() + std::min(from + 2 * width, items.size());
      std::vector<Value> merged;
      std::merge(items.begin() + from, middle, middle, end, std::back_inserter(merged), before);
      std::move(merged.begin(), merged.end(), items.begin() + from);
    }
  }
  Replace(list, std::move(items));
  return list;
}

Value Reverse(Value& list, Arguments, Budget& budget) {
  std::vector<Value> items = Copy(list, budget);
  std::reverse(items.begin(), items.end());
  Replace(list, std::move(items));
  return list;
}

Value Slice(Value& list, Arguments arguments, Budget& budget) {
  const std::size_t size = list.size();
  // On four items, slice(1, -1) gives from 1 and to 3, so two items.
  return Part(list, Position(At(arguments, 0), size, 0), Position(At(arguments, 1), size, size),
              budget);
}

}  // namespace

ListFunction FindListFunction(std::string_view name) {
  static const std::unordered_map<std::string_view, ListFunction> functions = {
      {"push", Push},     {"pop", Pop},         {"shift", Shift},     {"unshift", Unshift},
      {"splice", Splice}, {"slice", Slice},     {"concat", Concat},   {"join", Join},
      {"sort", Sort},     {"reverse", Reverse}, {"indexOf", IndexOf},
  };
  const auto found = functions.find(name);
  return found == functions.end() ? nullptr : found->second;
}

}  // namespace script
