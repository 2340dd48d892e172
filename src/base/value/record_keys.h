// record_keys.h
// How records hold their keys; only value.cpp and the readers of data forms need this. The rows of
// a table share one row of keys, so that a member costs 16 bytes whatever its name. Shared keys are
// never changed, and may be shared between threads.
#pragma once

#include <atomic>
#include <string_view>
#include <vector>

#include "base/value/value.h"

namespace base {

class RecordKeys {
 public:
  static constexpr std::size_t kMissing = static_cast<std::size_t>(-1);

  // A counted handle to keys; empty for a record without members.
  class Handle {
   public:
    Handle() = default;
    explicit Handle(RecordKeys* keys) : keys_(keys) {}  // takes over the count
    Handle(const Handle& other) : keys_(other.keys_) {
      if (keys_) keys_->users_.fetch_add(1, std::memory_order_relaxed);
    }
    Handle(Handle&& other) noexcept : keys_(std::exchange(other.keys_, nullptr)) {}
    Handle& operator=(Handle other) noexcept {
      std::swap(keys_, other.keys_);
      return *this;
    }
    ~Handle() {
      if (keys_ && keys_->users_.fetch_sub(1, std::memory_order_acq_rel) == 1) delete keys_;
    }

    explicit operator bool() const { return keys_ != nullptr; }
    const RecordKeys* operator->() const { return keys_; }
    const RecordKeys& operator*() const { return *keys_; }
    // Keys of one's own, to change: the same ones when nobody else uses them.
    RecordKeys& Own();

   private:
    RecordKeys* keys_ = nullptr;
  };

  std::size_t size() const { return texts_.size(); }
  const Value* texts() const { return texts_.data(); }
  std::size_t Find(std::string_view key) const;
  // Another one after each change; never the same for two different rows of keys.
  std::uint64_t stamp() const { return stamp_; }
  std::size_t weight() const;  // bytes
  std::uint32_t users() const { return users_.load(std::memory_order_relaxed); }
  void Add(std::string_view key);  // not there yet
  void Remove(std::size_t place);

 private:
  void Index(std::size_t place);
  void IndexAll(std::size_t room);
  static std::uint64_t NewStamp();

  std::uint64_t stamp_ = NewStamp();
  std::atomic<std::uint32_t> users_ = 1;
  std::vector<Value> texts_;
  // For more than a few keys: open addressing, place + 1, 0 = free; twice as long at least.
  std::vector<std::uint32_t> slots_;
};

// The keys that one reader has met. While the members of a record come in an order that was seen
// before, a key is compared once and nothing is stored.
class KeyPool {
 public:
  // One record that is being read.
  class Row {
   public:
    explicit Row(KeyPool& pool) : pool_(pool) {}
    // The place of the key among the record's members: their number so far, unless it repeats.
    std::size_t Place(std::string_view key);
    // The record; `values` stand in the order of their places and are moved out.
    Value Finish(std::span<Value> values);

   private:
    KeyPool& pool_;
    std::uint32_t step_ = 0;
    RecordKeys::Handle own_;  // once the record has left the ways that were seen before
  };

  KeyPool() : steps_(1) {}
  // A list of `values`, which are moved out.
  static Value List(std::span<Value> values);

 private:
  // The steps form a tree: each leads from the keys so far to one more.
  struct Step {
    Value key;
    std::uint32_t previous = 0;
    std::uint32_t depth = 0;
    std::uint32_t next = 0, sibling = 0;  // the newest step behind this one; the next beside it
    std::uint32_t followers = 0;
    RecordKeys::Handle keys;  // of records that end here
  };
  std::uint32_t Follow(std::uint32_t from, std::string_view key);
  bool Occurs(std::uint32_t step, std::string_view key) const;
  const RecordKeys::Handle& KeysAt(std::uint32_t step);

  std::vector<Step> steps_;
};

}  // namespace base
