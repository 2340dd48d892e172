#include "common/loading/object_pool.h"

#include <algorithm>

namespace common::loading {

using base::Host;
using base::Ref;
using base::Value;

Ref<Host> ObjectPool::GetClassObj(const std::string& className, std::span<const Value> arguments) {
  const auto free = free_.find(className);
  if (free == free_.end() || free->second.empty()) return classes_.Make(className, arguments);
  const Ref<Host> object = std::move(free->second.back());
  free->second.pop_back();
  return object;
}

void ObjectPool::ReturnObject(const Ref<Host>& object) {
  if (!object) return;
  const std::string className = classes_.className(*object);
  if (className.empty()) return;
  const std::pair<const char*, Value> displaySetGroup[] = {
      {"visible", true}, {"scaleX", 1}, {"scaleY", 1},  {"alpha", 1},
      {"x", 0},          {"y", 0},      {"rotation", 0}};
  for (const auto& [name, value] : displaySetGroup) object->SetProperty(name, value);
  auto& free = free_[className];
  if (std::find(free.begin(), free.end(), object) == free.end()) free.push_back(object);
}

}  // namespace common::loading
