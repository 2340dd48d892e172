// proxy_role.h
// A hero's calls to the server. What comes of them arrives in the player's record.
#pragma once

#include "core/patterns/base_proxy.h"

namespace heroes {

class ProxyRole : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::role, core::ConstRole::proxyRole};

  // No screen of ours asks for it; a panel that the server describes may.
  void SkillLvUp(const std::string& hero, const std::string& skill);
  void OpenWuShuang();
  void OpenJumpSkill(const std::string& hero);
  // `id`: of the clothing; other clothes are named by their keys in the player's record.
  void BuyCloth(const std::string& id, int num);
  // `worn`: it is on.
  void EquipCloth(const std::string& key, const std::string& hero, const std::string& type,
                  const base::Callback<>& worn = {});
  // What he wears, or what hangs in the wardrobe under this key.
  void ForgeCloth(const std::string& hero, const std::string& worn, const std::string& wardrobe);
  void getFixProperty(const std::string& hero, const std::string& worn);
  void upSkillLevel(const std::string& hero, const std::string& skill);

 private:
  using Answer = base::Callback<const core::Reply&>;
  void Send(core::Request request, const base::Value& form, const char* busy, std::string lost,
            core::Manner::Speaks speaks = core::Manner::Everything, const Answer& answer = {});
  std::string text(const char* key) const { return game.configuration.text("role", key); }
};

}  // namespace heroes
