/*
 * Adds up weights over a work list instead of by recursion, so deeply nested values cannot exhaust
 * the native stack. The values pointed to must stay in place until it returns.
 */
#include "script/run/held.h"

#include <unordered_set>

#include "base/value/value_access.h"
#include "script/dy.h"

namespace script {

using base::Kind;
using base::Value;

std::size_t Held(std::vector<const Value*> from) {
  std::size_t bytes = 0;
  std::unordered_set<const void*> known;  // only what several may hold: it takes memory itself
  const auto isNew = [&](const void* one) { return known.insert(one).second; };
  while (!from.empty()) {
    const Value& value = *from.back();
    from.pop_back();
    if (const DY* object = DY::In(value)) {
      if (!isNew(object)) continue;
      bytes += object->weight();
      from.push_back(&object->fields());
      if (!object->super().same(object->fields())) from.push_back(&object->super());
      continue;
    }
    // A value with one holder can be reached by one way only, so it needs no entry in the set.
    if (value.holders() > 1 && !isNew(value.identity())) continue;
    bytes += base::ValueAccess::Weight(value);
    for (const Value& item : value.items()) {
      if (item.kind() > Kind::Number) from.push_back(&item);
    }
  }
  return bytes;
}

}  // namespace script
