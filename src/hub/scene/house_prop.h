// house_prop.h
// Something small beside the hero, which stands and moves a little. It reads its own two files when
// it is put there; while they are missing, it is not to be seen.
#pragma once

#include "hub/scene/hub_set.h"

namespace hub {

class HouseProp : public base::Counted {
 public:
  struct Look {
    const char *id, *model, *picture;
    float scale, turn;  // degrees
    Vec3 place;
    const char* stands;  // the clip
    Vec3 shadow;
    float shadowScale;
  };
  HouseProp(const Site& place, HubSet& set, const Look& look);
  ~HouseProp() override { Remove(); }

 protected:
  void Load();
  void Remove();
  bool isLoaded() const { return bool(model_); }
  virtual void OnLoaded() {}
  void Play(std::string_view clip, bool looping);
  void SetVisible(bool on);
  Rect OnSurface() const;  // round all of it, as it stands

  const Site& place_;

 private:
  void OnModel(const std::string& result);

  HubSet& set_;
  const Look& look_;
  const Ref<SafeLoad3D> loader_;
  Ref<ModelItem> model_;
  Ref<Mesh> shadow_;
};

}  // namespace hub
