// proxy_role.h
// A hero's calls to the server. What comes of them arrives in the player's record.
#pragma once

#include "core/patterns/base_proxy.h"

namespace heroes {

class ProxyRole : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  // No screen of ours asks for it; a panel that the server describes may.
  void SkillLvUp(const std::string& hero, const std::string& skill);
  void OpenJumpSkill(const std::string& hero);
  // `id`: of the clothing; other clothes are named by their keys in the player's record.
  void BuyCloth(const std::string& id, int num);
  void EquipCloth(const std::string& key, const std::string& hero, const std::string& type);
  // What he wears, or what hangs in the wardrobe under this key.
  void ForgeCloth(const std::string& hero, const std::string& worn, const std::string& wardrobe);
  void getFixProperty(const std::string& hero, const std::string& worn);
  void upSkillLevel(const std::string& hero, const std::string& skill);

 private:
  enum class Tells { All, Refusals, Nothing };  // of what the server has to say to the player
  struct Manner {
    const char* tip;     // beside the busy sign
    std::string failed;  // what the player reads when no answer comes
    Tells tells = Tells::All;
    const char* proof = nullptr;  // stands in "returndata", or nothing has been done
  };
  void Send(core::Request request, const base::Value& body, const Manner& manner);
  std::string text(const char* key) const { return game.configuration.text("role", key); }
};

}  // namespace heroes
