// proxy_grow.h
// The two calls that wake a hero. What comes of them arrives in the player's record.
#pragma once

#include "core/patterns/base_proxy.h"

namespace heroes {

class ProxyGrow : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::grow, core::ConstGrow::proxyGrow};

  // By his key in the player's record; who is not there yet, by his number in "roleCon".
  void RoleGrow(const std::string& key, const std::string& id);
  void RoleUnlock(const std::string& key);

 private:
  enum Step { AWAKEN, UNLOCK };

  void Send(core::Request request, const base::Value& form, const std::string& key, Step step);
  void Refuse(const core::Reply& reply, const std::string& key, Step step);
};

}  // namespace heroes
