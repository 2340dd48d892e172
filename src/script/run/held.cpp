#include "script/run/held.h"

#include <unordered_set>

#include "script/dy.h"

namespace script {

using base::Value;

std::size_t Held(std::vector<const Value*> from) {
  constexpr std::size_t kShortText = 14;  // stands in its value
  std::size_t bytes = 0;
  std::unordered_set<const void*> known;
  while (!from.empty()) {
    const Value& value = *from.back();
    from.pop_back();
    const std::string_view text = value.text();
    const void* const identity = value.isText() ? text.data() : value.identity();
    if (!identity || (value.isText() && text.size() <= kShortText)) continue;
    if (!known.insert(identity).second) continue;
    bytes += text.size() + value.items().size_bytes();
    for (const Value& item : value.items()) from.push_back(&item);
    if (const auto object = value.hostAs<DY>()) from.push_back(&object->fields());
  }
  return bytes;
}

}  // namespace script
