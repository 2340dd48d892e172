/*
 * Keeps the comments of each level as a JSON list in a file of its own, oldest first. Newest gives
 * the end of that list as text, one comment to a line. With checks a new comment and returns the
 * file as it should become, but does not write it. Both read the list from the files anew, so a
 * result of With has to be written before the next one for that level is made, or a comment is
 * lost.
 */
#include "localserver/players/comments.h"

#include <algorithm>

#include "base/codec/json.h"

namespace localserver {
namespace {

using base::Value;

constexpr std::size_t kKept = 200;    // of each level
constexpr std::size_t kLongest = 60;  // UTF-16 units, the nickname included
constexpr int kLargeFont = 43;

std::string FileOf(const std::string& level) { return "comments/" + level + ".json"; }

// "0xFF8800" passes, "#FF8800" does not. The search starts at 2 because the x is no hex digit.
bool isColour(std::string_view text) {
  return text.size() == 8 && text.starts_with("0x") &&
         text.find_first_not_of("0123456789abcdefABCDEF", 2) == text.npos;
}

// What runs over everybody's fights stays readable: a speed and a size that are given have bounds.
bool isWithinBounds(const Value& comment) {
  constexpr int kFastest = 20, kSmallest = 12, kLargest = 60;
  // A missing speed or size gets a default inside the bounds and so passes.
  const int speed = comment["speedX"].intOr(1), size = comment["fontSize"].intOr(kSmallest);
  return speed >= 1 && speed <= kFastest && size >= kSmallest && size <= kLargest;
}

}  // namespace

Value Comments::Read(const std::string& level) {
  Value list;
  const auto take = [&](std::string_view text) {
    list = base::ParseJson(text);
    return list.isList();
  };
  using Found = platform::storage::KeptFiles::Found;
  const Found found = files_.Read(FileOf(level), take);
  if (found == Found::Damaged) files_.PutAside(FileOf(level));
  // After a failed read, list may still hold what take refused, so it counts only when the file
  // was whole.
  return found == Found::Whole ? list : Value::List();
}

std::string Comments::Newest(const std::string& level, int most) {
  const Value all = Read(level);
  const auto items = all.items();
  // A negative most becomes 0 before it turns unsigned, where it would be huge. Of 5 comments and
  // a most of 3, the last three come out, still oldest first.
  const std::size_t count = std::min<std::size_t>(items.size(), std::max(most, 0));
  std::string lines;
  for (const Value& comment : items.last(count)) {
    if (!lines.empty()) lines += '\n';
    lines += base::WriteJson(comment).value_or("{}");
  }
  return lines;
}

std::optional<platform::storage::KeptFiles::File> Comments::With(const std::string& level,
                                                                 const Value& comment) {
  const Value& text = comment["text"];
  if (!text.isText() || text.size() == 0 || text.size() > kLongest) return {};
  if (!isWithinBounds(comment)) return {};
  // The record is built anew from known fields, so nothing else a sender adds is stored. A
  // malformed colour is left out, and the comment stays.
  Value kept = Value::Record({{"level", level}, {"text", text}});
  if (isColour(comment["color"].text())) kept.Set("color", comment["color"]);
  const int size = comment["size"].toInt() == 1 ? 1 : 0;
  if (size == 1) kept.Set("fontSize", kLargeFont);
  kept.Set("size", size);
  for (const char* place : {"masterPosX", "masterPosY", "masterPosZ"}) {
    kept.Set(place, comment[place].toInt());
  }
  const Value all = Read(level);
  const auto items = all.items();
  // One place is left for the new comment: of 200 stored, the newest 199 stay and the oldest drops
  // out.
  const auto newest = items.last(std::min(items.size(), kKept - 1));
  Value list = Value::ListOf({newest.begin(), newest.end()});
  list.Push(kept);
  return platform::storage::KeptFiles::File{FileOf(level), base::WriteJson(list).value()};
}

}  // namespace localserver
