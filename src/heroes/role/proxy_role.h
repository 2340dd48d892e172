// proxy_role.h
// A hero's calls to the server. What comes of them arrives in the player's record.
#pragma once

#include "core/patterns/base_proxy.h"

namespace heroes {

class ProxyRole : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  // `id`: of the clothing; other clothes are named by their keys in the player's record.
  void BuyCloth(const std::string& id, int num);
  void EquipCloth(const std::string& key, const std::string& hero, const std::string& type);
  // What he wears, or what hangs in the wardrobe under this key.
  void ForgeCloth(const std::string& hero, const std::string& worn, const std::string& wardrobe);
  void getFixProperty(const std::string& hero, const std::string& worn);
  void upSkillLevel(const std::string& hero, const std::string& skill);

 private:
  void Send(core::Request request, const base::Value& body, const char* tip);
};

}  // namespace heroes
