// picture_fly.h
// The banner that opens a fight: the stage's name flies across the screen.
#pragma once

#include "hud/overlays/flying_name.h"

namespace hud {

class PictureFly : public base::Counted {
 public:
  // `callBack` is called once, perhaps inside `Start`, and not after a release.
  PictureFly(ui::SLUIMaker& maker, const world::FightOrder& order, base::Callback<> callBack);
  ~PictureFly() override { Release(); }

  void Start();
  void Release();

 private:
  void Build(const Ref<Texture>& name, double stretch);
  void OnFrame();
  void End();

  ui::SLUIMaker& maker_;
  const world::FightOrder& order_;  // of the stage, which has this
  const base::Callback<> callBack_;
  Ref<Sheet> sheet_;
  std::unique_ptr<FlyingName> name_;
  int stopFrame_ = 0;
  base::Scope scope_;
};

}  // namespace hud
