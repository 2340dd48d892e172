// object_pool.h
// Objects made by the name of their class, as data gives it: sounds and pictures of libraries. Free
// ones are used again. A thin front on the registry of classes; code that knows the class makes its
// objects itself.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/properties/registry.h"

namespace common::loading {

class ObjectPool {
 public:
  using Classes = base::Registry<base::Ref<base::Host>, std::span<const base::Value>>;

  explicit ObjectPool(const Classes& classes) : classes_(classes) {}

  // The free object returned last, as it is, or a new one made with the arguments; empty when no
  // class has that name.
  base::Ref<base::Host> GetClassObj(const std::string& className,
                                    std::span<const base::Value> arguments = {});
  // Keeps it for the next use, once, with the place, size and look of a new display object.
  void ReturnObject(const base::Ref<base::Host>& object);

 private:
  const Classes& classes_;
  std::unordered_map<std::string, std::vector<base::Ref<base::Host>>> free_;
};

}  // namespace common::loading
