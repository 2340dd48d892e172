#include "common/pool/object_pool.h"

#include "base/events/guarded.h"

namespace common::pool {

using base::Counted;
using base::Ref;

namespace {

void Apply(const std::function<void(Counted&)>& action, const Ref<Counted>& object) {
  if (action) base::Guarded("object pool", [&] { action(*object); });
}

}  // namespace

Ref<Counted> ObjectPool::Take(std::type_index type) {
  const auto found = pools_.find(type);
  if (found == pools_.end()) return {};
  Pool& pool = found->second;
  if (pool.free.empty()) return pool.make();
  const Ref<Counted> object = std::move(pool.free.back());
  pool.free.pop_back();
  Apply(pool.reset, object);
  return object;
}

bool ObjectPool::ReturnObj(const Ref<Counted>& object) {
  if (!object) return false;
  const Counted& known = *object;
  const auto found = pools_.find(typeid(known));
  if (found == pools_.end()) return false;
  Apply(found->second.reset, object);
  found->second.free.push_back(object);
  return true;
}

void ObjectPool::Clean(std::type_index type) {
  const auto found = pools_.find(type);
  if (found == pools_.end()) return;
  const auto free = std::exchange(found->second.free, {});
  for (const auto& object : free) Apply(found->second.release, object);
}

void ObjectPool::CleanPool() {
  std::vector<std::type_index> types;
  for (const auto& [type, pool] : pools_) types.push_back(type);
  for (const auto type : types) Clean(type);
}

}  // namespace common::pool
