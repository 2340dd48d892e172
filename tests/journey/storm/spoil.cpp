/*
 * Damages data by chance, on two levels. For a tree, Spoiled clones it, lets NodeOf choose places
 * in the clone and puts values from Odd there. For bytes, it unpacks and parses them, spoils the
 * tree if there is one, and otherwise flips bits. Each choice is drawn from the caller's Random,
 * so the order of the draws is part of what a seed means.
 */
#include "tests/journey/storm/spoil.h"

#include "base/codec/codec.h"
#include "base/codec/json.h"

namespace storm {

using base::Value;

namespace {

constexpr int kDeepest = 12;  // steps into a tree

// Any node of the tree, near the root as often as deep inside.
Value NodeOf(const Value& tree, base::Random& chance) {
  Value node = tree;
  for (int steps = chance.below(kDeepest); steps > 0 && node.size() > 0; --steps) {
    // A text may have a size too, but no items to go on with.
    if (!node.isContainer()) break;
    node = OneOf(node.items(), chance);
  }
  return node;
}

Value Nested(int levels) {
  Value inner = Value::List();
  // Each turn wraps one more list around the last: 100 levels give 101 lists, the innermost empty.
  for (; levels > 0; --levels) inner = Value::List({inner});
  return inner;
}

}  // namespace

Value Odd(const Value& tree, base::Random& chance) {
  constexpr double kNumbers[] = {0, -1, 1, 0.5, 2e7, -2e7, 2147483648.0, 1e15, 1e300, -1e300};
  constexpr const char* kTexts[] = {"",     "0",    "-1",    "null",           "undefined", "a|b|c",
                                    "%1/0", "<a>&", "../..", "event:1|糖葫芦", "NaN",       "\n\n"};
  constexpr int kLong = 60'000, kDeep = 100;
  // Of nine equal chances numbers have two, all other kinds one.
  switch (chance.below(9)) {
    case 0:
      return nullptr;
    case 1:
      return chance.below(2) == 0;
    case 2:
    case 3:
      return OneOf(kNumbers, chance);
    case 4:
      return OneOf(kTexts, chance);
    case 5:
      return std::string(static_cast<std::size_t>(kLong), 'W');
    case 6:
      return chance.below(2) == 0 ? Value::List() : Value::Record();
    case 7:
      return Nested(kDeep);
    default:
      // Cloned, because containers are shared: a later change to the spoiled copy would otherwise
      // reach the original.
      return NodeOf(tree, chance).Clone();
  }
}

Value Spoiled(const Value& tree, base::Random& chance) {
  constexpr int kMostPlaces = 4;
  const Value copy = tree.Clone();
  if (copy.size() == 0 || !copy.isContainer() || chance.below(20) == 0) return Odd(tree, chance);
  for (int places = 1 + chance.below(kMostPlaces); places > 0; --places) {
    Value node = NodeOf(copy, chance);
    // A leaf or an empty container has no key to change, so the root takes its place.
    if (!node.isContainer() || node.size() == 0) node = copy;
    const std::string key = OneOf(node.keys(), chance);
    chance.below(5) == 0 ? node.Remove(key) : node.Set(key, Odd(tree, chance));
    // With the root emptied, OneOf would have nothing to choose from.
    if (copy.size() == 0) break;
  }
  return copy;
}

base::Ref<base::Bytes> Spoiled(const base::Bytes& body, base::Random& chance) {
  const auto result = base::MakeRef<base::Bytes>(body.view());
  const bool deflated = base::Inflate(*result);
  if (const Value tree = base::ParseJson(result->view()); tree.isContainer()) {
    const auto spoiled = base::MakeRef<base::Bytes>(base::WriteJson(Spoiled(tree, chance)).value());
    if (deflated) base::Deflate(*spoiled);
    return spoiled;
  }
  // Packed again before the bits flip, so that the damage hits the deflated stream itself and
  // unpacking may fail.
  if (deflated) base::Deflate(*result);
  std::string bits(result->view());
  for (int flips = 1 + chance.below(8); flips > 0 && !bits.empty(); --flips) {
    bits[static_cast<std::size_t>(chance.below(static_cast<int>(bits.size())))] ^=
        static_cast<char>(1 << chance.below(8));
  }
  return base::MakeRef<base::Bytes>(bits);
}

}  // namespace storm
