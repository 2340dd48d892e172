/*
 * Looks up fields and the kinds of a family by name, scanning from the front, and gives null when
 * nothing matches.
 */
#include "base/fields/table.h"

#include <algorithm>

namespace base {

const Field* FieldTable::Find(std::string_view name) const {
  const auto found = std::ranges::find(fields, name, &Field::name);
  if (found != fields.end()) return &*found;
  // A field's own name wins, even when it ends in "Num" or a digit. Otherwise "term12" and
  // "termNum" both become "term"; a name of digits only becomes empty, since npos + 1 is 0.
  const std::string_view counted = name.ends_with("Num")
                                       ? name.substr(0, name.size() - 3)
                                       : name.substr(0, name.find_last_not_of("0123456789") + 1);
  const auto isIt = [&](const Field& field) {
    return field.form->kind == Form::Numbered && field.name == counted;
  };
  const auto numbered = std::ranges::find_if(fields, isIt);
  return numbered == fields.end() ? nullptr : &*numbered;
}

const FieldTable* FieldTable::KindOf(std::string_view name) const {
  const auto found =
      std::ranges::find(kinds, name, [](const FieldTable* kind) { return kind->title.name; });
  return found == kinds.end() ? nullptr : *found;
}

}  // namespace base
