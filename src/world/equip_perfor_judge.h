// equip_perfor_judge.h
// Which costly features this device may show: each asks for a tier at least.
#pragma once

#include <functional>
#include <string_view>

#include "base/value/value.h"

namespace world {

class EquipPerforJudge {
 public:
  // `config` names the tier of each feature; `tier` is the device's own.
  EquipPerforJudge(base::Value config, std::function<int()> tier)
      : config_(std::move(config)), tier_(std::move(tier)) {}

  bool CouldPlay(std::string_view feature) const { return Allows(config_[feature]); }
  bool ParticleCouldPlay(std::string_view name) const {
    return Allows(config_["particle"][name]);
  }
  bool FilterCouldPlay(std::string_view name) const { return Allows(config_["filter"][name]); }

 private:
  bool Allows(const base::Value& least) const {
    return least.isNothing() || !tier_ || least.toNumber() <= tier_();
  }
  base::Value config_;
  std::function<int()> tier_;
};

}  // namespace world
