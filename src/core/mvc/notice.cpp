/*
 * Keeps one record for each key, with its listeners and the one event that serves all its notices.
 * Removing a listener only marks its item inactive, so a running dispatch can go on by index, and
 * adding the same listener again wakes the old item in its place. Items leave the array only in
 * addEventListener, while that key is not being dispatched.
 */
#include "core/mvc/notice.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace core {

// Null when it is not known.
auto Notice::Find(auto& record, const Listener& listener) {
  const auto found = std::find_if(record.funArr.begin(), record.funArr.end(),
                                  [&](const FunItem& item) { return item.fun == listener; });
  return found == record.funArr.end() ? nullptr : &*found;
}

int Notice::addEventListener(std::string_view key, const Listener& listener) {
  if (key.empty() || !listener) return 0;
  auto found = records_.find(key);
  if (found == records_.end()) {
    found = records_.emplace(key, Record{.funArr = {}, .evt = {std::string(key), {}}}).first;
  }
  Record& record = found->second;
  if (FunItem* known = Find(record, listener)) {
    known->active = true;
    return 1;
  }
  // Erasing shifts the items, which a dispatch in progress walks by index up to a count taken
  // earlier.
  if (record.dispatching == 0) {
    std::erase_if(record.funArr, [](const FunItem& item) { return !item.fun; });  // who is gone
  }
  record.funArr.push_back({listener, true});
  return 1;
}

int Notice::removeEventListener(std::string_view key, const Listener& listener) {
  const auto found = records_.find(key);
  if (found == records_.end() || !listener) return 0;
  if (FunItem* known = Find(found->second, listener)) known->active = false;
  return 1;
}

int Notice::hasEventListener(std::string_view key, const Listener& listener) const {
  const auto found = records_.find(key);
  if (found == records_.end()) return 0;
  const FunItem* known = Find(found->second, listener);
  return known && known->active;
}

int Notice::dispatchEvent(std::string_view key, base::Value body) {
  const auto found = records_.find(key);
  if (found == records_.end()) return 0;
  Record& record = found->second;
  record.evt.body = std::move(body);
  ++record.dispatching;
  // Listeners added during the loop land behind this count: with three at the start, only indexes
  // 0 to 2 are called.
  const std::size_t count = record.funArr.size();
  for (std::size_t i = 0; i < count; ++i) {
    if (!record.funArr[i].active) continue;
    base::Guarded(record.evt.type, [&] { record.funArr[i].fun(record.evt); });
  }
  // An inner dispatch of the same key shares the event, so only the outermost drops the body.
  if (--record.dispatching == 0) record.evt.body = {};
  return 1;
}

}  // namespace core
