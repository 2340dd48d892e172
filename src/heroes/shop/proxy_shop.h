// proxy_shop.h
// The shop's calls to the server. What was bought arrives in the player's record.
#pragma once

#include "core/patterns/base_proxy.h"

namespace heroes {

class ProxyShop : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::shop, core::ConstShop::proxyShop};
  using Answer = base::Callback<const core::Reply&>;

  void BuyProp(const std::string& id, int num);   // by its key in the table of items
  void sellProp(const std::string& id, int num);  // by its key in the player's record
  // What is on sale: a list of numbers.
  void getShopNormalProp(const Answer& answer = {});
  void getShopJifenProp();
  void getShopChongzhiProp();

 private:
  // `notice` tells of the answer, with this part of it.
  void Send(core::Request request, const base::Value& form, core::Text notice = "",
            core::Text part = "returndata", const Answer& answer = {});
};

}  // namespace heroes
