// value_node.h
// What a list or a record keeps outside its values. Private to value.cpp and record_keys.cpp.
#pragma once

#include <vector>

#include "base/value/record_keys.h"
#include "base/value/value.h"

namespace base {

struct Value::Node {
  union {
    std::size_t users = 1;
    Node* nextFreed;  // while it waits to be freed
  };
  std::vector<Value> items;
  RecordKeys::Handle keys;  // of a record: one for each item
};

}  // namespace base
