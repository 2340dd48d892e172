/*
 * Turns the text into a list of ranges, each taken or refused, and searches that list from its
 * end, so that a later range overrules an earlier one: "a-z^q" takes r but refuses q.
 */
#include "platform/draw2d/text/edit/restriction.h"

#include "base/text/text.h"

namespace platform::draw2d {

Restriction::Restriction(std::string_view text) : text_(text), others_(text.empty()) {
  bool taken = true;
  bool open = false;  // a "-" waits for the end of its range
  for (std::size_t at = 0; at < text.size();) {
    char32_t character = base::NextCharacter(text, at);
    if (character == U'^') {
      if (ranges_.empty() && taken) others_ = true;  // begins with what is excluded
      taken = !taken;
      open = false;
      continue;
    }
    // A "-" at the beginning or the end of the text has no range to make and stands for itself,
    // like the last one in "0-9-".
    const bool inside = !ranges_.empty() && at < text.size();
    if (character == U'-' && inside && !open) {
      open = true;
      continue;
    }
    if (character == U'\\' && at < text.size()) character = base::NextCharacter(text, at);
    if (open) {
      ranges_.back().last = character;
    } else {
      ranges_.push_back({character, character, taken});
    }
    open = false;
  }
}

bool Restriction::Takes(char32_t character) const {
  for (auto range = ranges_.rbegin(); range != ranges_.rend(); ++range) {
    if (range->first <= character && character <= range->last) return range->taken;
  }
  return others_;
}

}  // namespace platform::draw2d
