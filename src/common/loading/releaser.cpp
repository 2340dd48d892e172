#include "common/loading/releaser.h"

#include <vector>

#include "base/events/guarded.h"
#include "base/text/bytes.h"

namespace common::loading {

using base::Value;

namespace {

std::vector<std::function<bool(base::Host&, Value&)>>& Kinds() {
  static std::vector<std::function<bool(base::Host&, Value&)>> kinds;
  return kinds;
}

// Empties a list or record. What stands under a key that reads as 0 is only dropped.
std::vector<Value> TakeMembers(Value& container) {
  std::vector<Value> members;
  if (container.isList()) members.assign(container.items().begin(), container.items().end());
  for (const auto& [key, value] : container.entries()) {
    if (base::TextToNumber(key) != 0) members.push_back(value);
  }
  container.Clear();
  return members;
}

// Puts one value out of use and gives back what it held.
std::vector<Value> TakeApart(Value& value) {
  if (value.isContainer()) return TakeMembers(value);
  if (const auto bytes = value.bytes()) bytes->Clear();
  const auto host = value.host();
  if (!host) return {};
  Value held;
  base::Guarded("releaser", [&] {
    for (const auto& kind : Kinds()) {
      if (kind(*host, held)) return;
    }
  });
  return {held.items().begin(), held.items().end()};
}

}  // namespace

void Releaser::Add(Kind kind) { Kinds().push_back(std::move(kind)); }

// Without recursion, so that no nesting is too deep; a container inside itself is empty by the time
// it is met again.
void Releaser::ReleaseData(Value value, int depth) {
  struct Step {
    Value value;
    int depth;
  };
  std::vector<Step> steps{{std::move(value), depth}};
  while (!steps.empty()) {
    Step step = std::move(steps.back());
    steps.pop_back();
    if (step.depth <= 0) continue;
    const std::vector<Value> held = TakeApart(step.value);
    for (auto it = held.rbegin(); it != held.rend(); ++it) steps.push_back({*it, step.depth - 1});
  }
}

}  // namespace common::loading
