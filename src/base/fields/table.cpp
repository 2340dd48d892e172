#include "base/fields/table.h"

#include <algorithm>

namespace base {

const Field* FieldTable::Find(std::string_view name) const {
  const auto found = std::ranges::find(fields, name, &Field::name);
  return found == fields.end() ? nullptr : &*found;
}

const FieldTable* FieldTable::KindOf(std::string_view name) const {
  const auto found =
      std::ranges::find(kinds, name, [](const FieldTable* kind) { return kind->title.name; });
  return found == kinds.end() ? nullptr : *found;
}

}  // namespace base
