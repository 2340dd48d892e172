// proxy_shop.h
// The shop's calls to the server. Answers come as notices of the module "shop", named in
// `ConstShop`; what was bought arrives in the player's record.
#pragma once

#include "core/patterns/base_proxy.h"

namespace heroes {

class ProxyShop : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  void BuyProp(const std::string& id, int num);   // by its key in the table of items
  void sellProp(const std::string& id, int num);  // by its key in the player's record
  void getShopNormalProp();
  void getShopJifenProp();
  void getShopChongzhiProp();

 private:
  // `notice`: what tells of the answer, with this part of it.
  void Send(core::Request request, const base::Value& body, core::Text notice = "",
            const char* part = "returndata");
};

}  // namespace heroes
