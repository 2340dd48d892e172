// stelvo_effect.h
// Pictures over the whole scene, below the HUD, that pulse: the special mode, the warning of low
// life. Many may be there; the one with the most power shows, and of equals the first.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "effects/surroundings.h"
#include "world/neighbours.h"

namespace platform::draw2d {
class Bitmap;
}

namespace effects {

class StelvoEffects;

class StelvoEffect final : public world::ScreenOverlay {
 public:
  struct Settings {
    std::string picture;  // its name among the effects
    int period = 30;      // ticks from dim to bright and back; the sound plays once in each
    int power = 10;       // 0 and less: never shown
    int time = -1;        // ticks; below 0: until released
    std::string sound = {};
    double fromAlpha = 0, toAlpha = 1;
  };
  StelvoEffect(StelvoEffects& all, Settings settings);

  void ChangeEffect(double fromAlpha, double toAlpha) override;
  void Release() override;

 private:
  friend class StelvoEffects;
  void Show();
  void Hide();
  void OnPicture(const base::Ref<platform::draw2d::Bitmap>& bitmap);
  void Tick();

  StelvoEffects* all_;  // null: released
  Settings settings_;
  int count_ = 0;
  bool shows_ = false;
  base::Handle<> loading_;
  base::Ref<platform::draw2d::Container> image_;  // once it has arrived
};

// All of them, and the rule which one shows.
class StelvoEffects {
 public:
  explicit StelvoEffects(const Surroundings& around);
  ~StelvoEffects() { Clear(); }

  // Null for a name that is none. Throws for settings without a period.
  base::Ref<StelvoEffect> Show(StelvoEffect::Settings settings);
  void Clear();

 private:
  friend class StelvoEffect;
  void Tick();
  void Choose();
  void Lay(const base::Ref<platform::draw2d::Container>& image) const;

  const Surroundings& around_;
  std::vector<base::Ref<StelvoEffect>> effects_;  // in the order in which they came
  base::Scope listening_;
};

}  // namespace effects
