// model.h
// The proxies of all modules, by module and name.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "core/mvc/cproxy.h"

namespace core {

class Model {
 public:
  // The first proxy of a key counts. False when one of the two is missing.
  bool registerProxy(const base::Ref<CProxy>& proxy, std::string_view key);
  // Null when there is none.
  base::Ref<CProxy> retrieveProxy(std::string_view key) const;
  bool hasProxy(std::string_view key) const { return proxyMap_.contains(key); }
  void removeProxy(std::string_view key);

 private:
  std::map<std::string, base::Ref<CProxy>, std::less<>> proxyMap_;
};

}  // namespace core
