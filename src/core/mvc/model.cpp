/*
 * Keeps proxies in a map by key and tells each one when it enters and when it leaves.
 */
#include "core/mvc/model.h"

namespace core {

bool Model::registerProxy(const base::Ref<CProxy>& proxy, std::string_view key) {
  if (!proxy || key.empty()) return false;
  // Stored before onRegister runs, so the proxy can already be found from there; a later one under
  // the same key is not told.
  if (proxyMap_.try_emplace(std::string(key), proxy).second) proxy->onRegister();
  return true;
}

base::Ref<CProxy> Model::retrieveProxy(std::string_view key) const {
  const auto found = proxyMap_.find(key);
  return found == proxyMap_.end() ? nullptr : found->second;
}

void Model::removeProxy(std::string_view key) {
  const base::Ref<CProxy> proxy = retrieveProxy(key);
  if (!proxy) return;
  proxy->onRemove();
  proxyMap_.erase(std::string(key));
}

}  // namespace core
