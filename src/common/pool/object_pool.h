// object_pool.h
// Used objects that wait for their next use, in one pool for each class. Plain records need none:
// making them anew (`base::MakeRef`) costs no more. A pool pays for what is dear to make, such as
// nodes with their pictures.
#pragma once

#include <functional>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "base/life/ref.h"

namespace common::pool {

class ObjectPool {
 public:
  template <class T>
  struct Rules {
    // Brings a used object back to a clean state: when it is returned and when it is handed out.
    std::function<void(T&)> reset;
    // Frees what an object holds before `CleanPool` drops it.
    std::function<void(T&)> release;
    std::function<base::Ref<T>()> make = [] { return base::MakeRef<T>(); };
  };

  // Opens the pool of class T; a second call changes nothing.
  template <class T>
  void InitPool(Rules<T> rules = {}) {
    const auto on = [](std::function<void(T&)> action) -> Action {
      if (!action) return {};
      return [action](base::Counted& object) { action(static_cast<T&>(object)); };
    };
    pools_.try_emplace(typeid(T), Pool{rules.make, on(rules.reset), on(rules.release), {}});
  }
  template <class T>
  bool HasPool() const {
    return pools_.contains(typeid(T));
  }

  // The object returned last, or a new one; empty when the class has no pool.
  template <class T>
  base::Ref<T> GetObj() {
    return Take(typeid(T)).template as<T>();
  }
  // Takes an object back, at most once for each time it was handed out. False when its very class
  // (not a base of it) has no pool.
  bool ReturnObj(const base::Ref<base::Counted>& object);

  // Drops the free objects of one class or of all.
  template <class T>
  void CleanPool() {
    Clean(typeid(T));
  }
  void CleanPool();

  // Free objects of a class.
  template <class T>
  int objNum() const {
    const auto found = pools_.find(typeid(T));
    return found == pools_.end() ? 0 : static_cast<int>(found->second.free.size());
  }

 private:
  using Action = std::function<void(base::Counted&)>;
  struct Pool {
    std::function<base::Ref<base::Counted>()> make;
    Action reset, release;
    std::vector<base::Ref<base::Counted>> free;
  };

  base::Ref<base::Counted> Take(std::type_index type);
  void Clean(std::type_index type);

  std::unordered_map<std::type_index, Pool> pools_;
};

}  // namespace common::pool
