/*
 * Keeps the keys of records as rows that several records can share, and builds such rows while
 * data is read. RecordKeys finds a key by comparing a few texts or through a hash index; its
 * Handle counts the users and copies a shared row before a change. KeyPool remembers orders of
 * keys as a tree of steps: a Row follows it key by key, turns to keys of its own when Follow gives
 * 0, and Finish joins keys and values into a record.
 */
#include "base/value/record_keys.h"

#include "base/value/value_access.h"

namespace base {
namespace {

constexpr std::size_t kFew = 8;  // up to this many keys are compared one by one

// Bounds of what a pool learns. Records that go beyond them keep keys of their own.
constexpr std::size_t kMostSteps = 20'000;
constexpr std::uint32_t kLongestWay = 64;
constexpr std::uint32_t kMostFollowers = 16;

std::size_t Hash(std::string_view key) { return std::hash<std::string_view>()(key); }

}  // namespace

std::uint64_t RecordKeys::NewStamp() {
  // Each thread draws from a range of its own.
  static std::atomic<std::uint64_t> ranges = 1;
  thread_local std::uint64_t next = ranges.fetch_add(1, std::memory_order_relaxed) << 40;
  return next++;
}

std::size_t RecordKeys::Find(std::string_view key) const {
  if (slots_.empty()) {
    for (std::size_t i = 0; i < texts_.size(); ++i) {
      if (texts_[i].text() == key) return i;
    }
    return kMissing;
  }
  // The length is 32 or a doubling of it, so the mask can stand for a remainder. At least half the
  // slots are free, so the search comes to an end.
  const std::size_t mask = slots_.size() - 1;
  for (std::size_t slot = Hash(key) & mask; slots_[slot]; slot = (slot + 1) & mask) {
    const std::size_t place = slots_[slot] - 1;
    if (texts_[place].text() == key) return place;
  }
  return kMissing;
}

std::size_t RecordKeys::weight() const {
  std::size_t bytes =
      sizeof *this + texts_.capacity() * sizeof(Value) + slots_.capacity() * sizeof slots_[0];
  for (const Value& key : texts_) bytes += ValueAccess::Weight(key);
  return bytes;
}

void RecordKeys::Add(std::string_view key) {
  stamp_ = NewStamp();
  texts_.emplace_back(key);
  if (slots_.empty() && texts_.size() <= kFew) return;
  // The ninth key makes 32 slots; the seventeenth finds 32 < 34 and doubles them to 64. IndexAll
  // takes in the new key too.
  if (slots_.size() < texts_.size() * 2) return IndexAll(slots_.empty() ? 32 : slots_.size() * 2);
  Index(texts_.size() - 1);
}

void RecordKeys::Remove(std::size_t place) {
  stamp_ = NewStamp();
  texts_.erase(texts_.begin() + static_cast<std::ptrdiff_t>(place));
  // Keys behind the gap have moved down by one place, so their stored numbers are stale and the
  // index is made anew.
  if (!slots_.empty()) IndexAll(slots_.size());
}

void RecordKeys::Index(std::size_t place) {
  const std::size_t mask = slots_.size() - 1;
  std::size_t slot = Hash(texts_[place].text()) & mask;
  while (slots_[slot]) slot = (slot + 1) & mask;
  slots_[slot] = static_cast<std::uint32_t>(place + 1);
}

void RecordKeys::IndexAll(std::size_t room) {
  slots_.assign(room, 0);
  for (std::size_t i = 0; i < texts_.size(); ++i) Index(i);
}

RecordKeys& RecordKeys::Handle::Own() {
  if (keys_ && keys_->users_.load(std::memory_order_acquire) == 1) return *keys_;
  auto* own = new RecordKeys;
  if (keys_) {
    own->texts_.reserve(keys_->size() + 1);
    // Makes new texts from the letters: copying the Value would change a plain count that another
    // thread may be using.
    for (const Value& key : keys_->texts_) own->texts_.emplace_back(key.text());
    own->slots_ = keys_->slots_;
  }
  *this = Handle(own);
  return *own;
}

std::size_t KeyPool::Row::Place(std::string_view key) {
  if (!own_) {
    const std::uint32_t depth = pool_.steps_[step_].depth;
    if (const std::uint32_t next = pool_.Follow(step_, key)) {
      step_ = next;
      // The depth before the step is the place: the root has depth 0, so the first key gets place
      // 0.
      return depth;
    }
    own_ = pool_.KeysAt(step_);
    // The pool holds these keys as well, so Own makes a copy and the shared row stays as it is.
    // For a, b, a the third key comes here, and Find gives it place 0 again.
    own_.Own();
  }
  const std::size_t place = own_->Find(key);
  if (place != RecordKeys::kMissing) return place;
  own_.Own().Add(key);
  return own_->size() - 1;
}

Value KeyPool::Row::Finish(std::span<Value> values) {
  Value record = List(values);
  record.cell_.kind = Kind::Record;
  if (!values.empty()) record.node()->keys = own_ ? std::move(own_) : pool_.KeysAt(step_);
  return record;
}

Value KeyPool::List(std::span<Value> values) {
  auto* node = new Value::Node;
  Value list(Kind::List, node);
  node->items.assign(std::move_iterator(values.begin()), std::move_iterator(values.end()));
  return list;
}

// The step behind `from` for this key, made when there is room for it; 0 when not, and for a key
// that repeats.
std::uint32_t KeyPool::Follow(std::uint32_t from, std::string_view key) {
  std::uint32_t before = 0;
  for (std::uint32_t step = steps_[from].next; step; step = steps_[step].sibling) {
    if (steps_[step].key.text() != key) {
      before = step;
      continue;
    }
    if (before) {  // the way taken last is looked at first
      steps_[before].sibling = steps_[step].sibling;
      steps_[step].sibling = std::exchange(steps_[from].next, step);
    }
    return step;
  }
  if (steps_[from].followers == kMostFollowers || steps_[from].depth == kLongestWay ||
      steps_.size() == kMostSteps || Occurs(from, key)) {
    return 0;
  }
  const auto made = static_cast<std::uint32_t>(steps_.size());
  Step& step = steps_.emplace_back();
  step.key = key;
  step.previous = from;
  step.depth = steps_[from].depth + 1;
  step.sibling = steps_[from].next;
  steps_[from].next = made;
  ++steps_[from].followers;
  return made;
}

bool KeyPool::Occurs(std::uint32_t step, std::string_view key) const {
  for (; step; step = steps_[step].previous) {
    if (steps_[step].key.text() == key) return true;
  }
  return false;
}

const RecordKeys::Handle& KeyPool::KeysAt(std::uint32_t step) {
  RecordKeys::Handle& keys = steps_[step].keys;
  if (keys || !step) return keys;
  std::vector<std::uint32_t> way;
  for (std::uint32_t at = step; at; at = steps_[at].previous) way.push_back(at);
  RecordKeys& made = keys.Own();
  // The way was gathered from the last key back to the first, so it is read in reverse.
  for (std::size_t i = way.size(); i-- > 0;) made.Add(steps_[way[i]].key.text());
  return keys;
}

}  // namespace base
