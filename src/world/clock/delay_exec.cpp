/*
 * Keeps waiting calls in a vector whose places are used again: id 0 marks a free one. Tick counts
 * the messages down, asks their conditions and runs what is due, while Release empties the places
 * of those that end with the stage.
 */
#include "world/clock/delay_exec.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace world {

int DelayExec::Add(Message message) {
  message.id = ++lastId_;
  const auto free = std::find_if(messages_.begin(), messages_.end(),
                                 [](const Message& other) { return other.id == 0; });
  if (free == messages_.end()) {
    messages_.push_back(std::move(message));
  } else {
    *free = std::move(message);
  }
  return lastId_;
}

int DelayExec::DelayCall(double ticks, Call call, AtTheEnd end) {
  return Add({.ticks = static_cast<std::int64_t>(ticks), .call = std::move(call), .end = end});
}

int DelayExec::DelayConditionCall(double ticks, std::function<Ask()> condition, Call call) {
  return Add({.ticks = static_cast<std::int64_t>(ticks),
              .call = std::move(call),
              .condition = std::move(condition)});
}

bool DelayExec::DeleteDelayAction(int id) {
  // Free places carry id 0, so without the first test deleting 0 would find one and report
  // success.
  const auto found = std::find_if(messages_.begin(), messages_.end(), [&](const Message& message) {
    return id != 0 && message.id == id;
  });
  if (found == messages_.end()) return false;
  *found = {};
  return true;
}

void DelayExec::Tick() {
  // What is added meanwhile may take a free place further on, but none beyond today's end.
  const std::size_t count = messages_.size();
  for (std::size_t i = 0; i < count; ++i) {
    // A count of 3 goes to 2, 1, 0 and is due on the third run.
    if (messages_[i].id == 0 || --messages_[i].ticks > 0) continue;
    const int id = messages_[i].id;
    Ask ask = CallOnce;
    if (messages_[i].condition) {
      // A copy, since the condition may add or delete messages and so move or empty this one.
      const auto condition = messages_[i].condition;
      if (!base::Guarded("delayed call", [&] { ask = condition(); })) ask = Wait;
      // Another id means that the condition deleted its own message, and perhaps that a new one
      // took the place.
      if (ask == Wait || messages_[i].id != id) continue;
    }
    const Call call = ask == CallAgain ? messages_[i].call : std::move(messages_[i].call);
    // Freed before the call, which may then reuse the place itself.
    if (ask != CallAgain) messages_[i] = {};
    base::Guarded("delayed call", [&] { call(); });
  }
}

void DelayExec::Release() {
  for (Message& message : messages_) {
    if (message.end == AtTheEnd::Cancelled) message = {};
  }
}

int DelayExec::count() const {
  return static_cast<int>(std::count_if(messages_.begin(), messages_.end(),
                                        [](const Message& message) { return message.id != 0; }));
}

}  // namespace world
