// light_role_atlas.h
// The bubble that explains what lies under a finger: one for all screens, above its target and
// within the screen. It keeps its text and its place until it is hidden.
#pragma once

#include <string>

#include "shell/dialog.h"

namespace shell {

class LightRoleAtlas : public Dialog {
 public:
  explicit LightRoleAtlas(ui::SLUIMaker& maker);

  // Of a point or a rectangle, in game units.
  void show(const std::string& info, const ui::Rect& target);
  void hide();

 private:
  void OnBuilt() override;

  std::string info_;
  ui::Rect target_;
  bool showing_ = false, built_ = false;
};

}  // namespace shell
