// releaser.h
// Takes a whole tree of data out of use at once, also for those who still hold parts of it: lists
// and records are emptied, bytes cleared, and objects (sounds, pictures, containers) released as
// their rooms say. Memory alone needs no releaser; it goes with the last reference.
#pragma once

#include <functional>

#include "base/properties/properties.h"

namespace common::loading {

class Releaser {
 public:
  // Closes or disposes of an object and gives back what it held, to be released one level deeper.
  template <class T>
  using Release = std::function<base::Value(T&)>;

  // Rooms add their kinds at start; an object is released by the first kind that it belongs to.
  template <class T>
  static void Add(Release<T> release) {
    Add([release](base::Host& host, base::Value& held) {
      T* object = dynamic_cast<T*>(&host);
      if (object) held = release(*object);
      return object != nullptr;
    });
  }

  // Values deeper than `depth` levels are only dropped.
  static void ReleaseData(base::Value value, int depth = 9999);

 private:
  using Kind = std::function<bool(base::Host&, base::Value& held)>;  // false: of another kind
  static void Add(Kind kind);
};

}  // namespace common::loading
