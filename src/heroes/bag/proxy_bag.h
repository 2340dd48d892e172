// proxy_bag.h
// The bag's calls to the server. Items are named by their keys in the player's record; what comes
// of a call arrives there.
#pragma once

#include "core/patterns/base_proxy.h"

namespace heroes {

class ProxyBag : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::bag, core::ConstBag::proxyBag};

  void openLockPropCell(int tab);
  void sellProp(const std::string& id, int num);
  void throwProp(const std::string& id, int num);
  void useProp(const std::string& id, int num);
};

}  // namespace heroes
