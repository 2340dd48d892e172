// back_map_effect.h
// A faint picture over the whole scene, below all that is drawn on it: as light it wanders in a
// circle. There is one for the whole run; each next scene goes on where the last one stopped.
#pragma once

#include "hud/sheet.h"
#include "world/world.h"

namespace hud {

class BackMapEffect : public base::Counted {
 public:
  BackMapEffect(core::Ground& ground, world::World& world) : ground_(ground), world_(world) {}
  ~BackMapEffect() override { Release(); }

  // Once its file is there. Another one takes its place.
  void ActionShowImageEffect(const std::string& url);
  void ActionHideImageEffect();  // one that is still awaited comes all the same
  void Release();

 private:
  void Show(const Ref<Texture>& texture);
  void OnTick(base::Event&) {
    if (image_) Wander();
  }
  void Wander();

  core::Ground& ground_;
  world::World& world_;
  const Ref<Container> layer_ = MakeRef<Container>();
  Ref<Image> image_;
  double angle_ = 0;
  int asked_ = 0;  // pictures so far; only the last one counts
  base::Handle<> ticks_;
};

}  // namespace hud
