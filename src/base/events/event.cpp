/*
 * Keeps the listeners of each event type in a row of their own and calls them in order. Adding,
 * removing and dispatching each take the next number of the row's counter, and comparing these
 * numbers decides who hears a running dispatch. Listeners may add, remove or dispatch from inside
 * a call: removal only marks an entry and queues its place, and the outermost walk erases it at
 * the end. Every `++walks_` therefore needs its Sweep.
 */
#include "base/events/event.h"

#include <limits>
#include <map>

#include "base/events/guarded.h"

namespace base {

// The listeners of one event type, in the order in which they are called. Additions, removals and
// dispatches are numbered in one row, so that a dispatch knows who was there when it began.
class Dispatcher::Row final : public Counted {
 public:
  explicit Row(Dispatcher& source) : source_(&source), removed_(source.removed_) {}

  Handle<> Add(const Listener& listener, int priority);
  void Remove(const Listener& listener);
  void RemoveAll();
  bool heard() const;
  void Dispatch(Event& event);

 private:
  struct Place {
    int priority;
    std::int64_t since;
    // Priorities 0, 5, 5 added as numbers 1, 2, 3 are called in the order 2, 3, 1. No two places
    // are equal, since `since` is unique in a row.
    bool operator<(const Place& other) const {
      return priority != other.priority ? priority > other.priority : since < other.since;
    }
  };
  struct Entry final : Task {
    Entry(Row& row, const Listener& listener, Place place)
        : row(&row), listener(listener), place(place) {}
    void OnCancel() override { row->Drop(*this); }

    Row* row;  // outlives the active entry: it cancels them all
    Listener listener;
    Place place;
    std::int64_t until = std::numeric_limits<std::int64_t>::max();
  };

  Entry* Find(const Listener& listener) const;
  void Drop(Entry& entry);
  void Sweep();

  Weak<Dispatcher> source_;
  Removed removed_;
  std::int64_t moment_ = 0;
  int walks_ = 0;  // while somebody walks through the entries, none is erased
  std::map<Place, Ref<Entry>> entries_;
  std::unordered_multimap<const void*, Entry*> byListener_;
  std::vector<Place> dropped_;
};

Dispatcher::Row::Entry* Dispatcher::Row::Find(const Listener& listener) const {
  // A key only narrows the search: two methods of one object share it, so the callbacks themselves
  // are compared.
  const auto [begin, end] = byListener_.equal_range(listener.key());
  for (auto it = begin; it != end; ++it) {
    if (it->second->listener == listener) return it->second;
  }
  return nullptr;
}

Handle<> Dispatcher::Row::Add(const Listener& listener, int priority) {
  if (Entry* known = Find(listener)) return Ref<Task>(known);
  const Place place{priority, ++moment_};
  const auto entry = MakeRef<Entry>(*this, listener, place);
  entries_.emplace(place, entry);
  byListener_.emplace(listener.key(), entry.get());
  return Ref<Task>(entry);
}

void Dispatcher::Row::Remove(const Listener& listener) {
  if (Entry* entry = Find(listener)) entry->Cancel();
}

void Dispatcher::Row::RemoveAll() {
  // Each Cancel comes back through Drop. Counting this loop as a walk keeps Drop from erasing the
  // entry the iterator stands on.
  ++walks_;
  for (const auto& [place, entry] : entries_) entry->Cancel();
  Sweep();
}

void Dispatcher::Row::Drop(Entry& entry) {
  entry.until = ++moment_;
  // Leaves the index at once, even during a walk, so the same callback added again gets a new
  // entry and place. The listener must still be set here, as its key finds the row of candidates.
  const auto [begin, end] = byListener_.equal_range(entry.listener.key());
  for (auto it = begin; it != end; ++it) {
    if (it->second != &entry) continue;
    byListener_.erase(it);
    break;
  }
  ++walks_;
  dropped_.push_back(entry.place);
  Sweep();
}

void Dispatcher::Row::Sweep() {
  if (--walks_ > 0) return;
  while (!dropped_.empty()) {
    // Taken out of both containers before the listener is cleared. Clearing may destroy an object
    // that cancels other entries, which enters Drop and Sweep again, and that inner sweep must not
    // meet this place a second time.
    const auto entry = entries_.extract(dropped_.back());
    dropped_.pop_back();
    entry.mapped()->listener = {};  // what it held goes now, and may drop others
  }
}

bool Dispatcher::Row::heard() const {
  for (const auto& [place, entry] : entries_) {
    if (entry->active() && entry->listener) return true;
  }
  return false;
}

void Dispatcher::Row::Dispatch(Event& event) {
  const std::int64_t start = ++moment_;
  ++walks_;
  for (const auto& [place, entry] : entries_) {
    if (event.stopped || !source_) break;
    // With start 7, a listener removed at 8 is still called under CalledOnceMore, but one removed
    // at 5 is not. One added at 8 waits for the next dispatch, even one nested in this walk, which
    // starts at 9.
    const bool stays = removed_ == Removed::Skipped ? entry->active() : entry->until > start;
    if (place.since > start || !stays) continue;
    if (!entry->listener) {
      entry->Cancel();  // its object is gone
      continue;
    }
    try {
      entry->listener(event);
    } catch (...) {
      ReportCurrentException("event " + event.type.text());
    }
  }
  Sweep();
}

Dispatcher::Dispatcher(Removed removed) : removed_(removed) {}

Dispatcher::~Dispatcher() { UnlistenAll(); }

Handle<> Dispatcher::Listen(Name type, Listener listener, int priority) {
  if (!listener) return {};
  Ref<Row>& row = rows_[type];
  if (!row) row = MakeRef<Row>(*this);
  const Handle<> handle = row->Add(listener, priority);
  OnListened(type);
  return handle;
}

void Dispatcher::Unlisten(Name type, const Listener& listener) {
  const auto found = rows_.find(type);
  if (found != rows_.end()) found->second->Remove(listener);
}

void Dispatcher::UnlistenAll() {
  // Moved out first: what a listener does while it is dropped may change `rows_`, but not the map
  // being walked. Listeners added meanwhile go to new rows and stay.
  const auto rows = std::move(rows_);
  rows_.clear();
  for (const auto& [type, row] : rows) row->RemoveAll();
}

bool Dispatcher::hasListener(Name type) const {
  const auto found = rows_.find(type);
  return found != rows_.end() && found->second->heard();
}

bool Dispatcher::Dispatch(Event& event) {
  event.target = this;
  event.stopped = false;
  const auto found = rows_.find(event.type);
  if (found == rows_.end()) return true;
  const Ref<Row> row = found->second;  // outlives a source that a listener takes down
  row->Dispatch(event);
  return !event.stopped;
}

bool Dispatcher::Dispatch(Name type, Value data) {
  Event event(type, std::move(data));
  return Dispatch(event);
}

}  // namespace base
