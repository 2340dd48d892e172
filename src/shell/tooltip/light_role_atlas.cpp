/*
 * Shows one text bubble above a target and keeps it on the stage. `show` stores text and target,
 * then either lays the bubble out at once or opens the dialog, in which case OnBuilt does it
 * later. Until `hide`, further calls of `show` are ignored.
 */
#include "shell/tooltip/light_role_atlas.h"

#include <algorithm>

namespace shell {

using base::Value;

namespace {

constexpr double kAbove = 10;  // the target

}  // namespace

LightRoleAtlas::LightRoleAtlas(ui::SLUIMaker& maker)
    : Dialog(maker, "res/cfg/configLightAtlasRole.cfg") {}

void LightRoleAtlas::show(const std::string& info, const ui::Rect& target) {
  if (std::exchange(showing_, true)) return;
  info_ = info;
  target_ = target;
  isOpen() ? OnBuilt() : Open();
}

// One that has not been built yet never appears.
void LightRoleAtlas::hide() {
  if (!std::exchange(showing_, false)) return;
  built_ ? Hide() : Close();
}

void LightRoleAtlas::OnBuilt() {
  built_ = true;
  const Value config = description()["uiConfigData"];
  Set("content_key", "text", info_);
  // Measured after the text is set, since its height decides that of the frame. Offsets of 12 and
  // 8 with a text of 30 give 50; a `minH` of 60 would win.
  const auto text = maker_.GetItemByKey(moduleName(), "content_key");
  const double room = config["topOffset"].numberOr(0) + config["downOffset"].numberOr(0);
  const double width = config["w"].numberOr(0);
  const double height = std::max(config["minH"].numberOr(0), room + (text ? text->height() : 0));
  Set("kuang_425", "height", height);

  const double left = std::max(0.0, target_.x + (target_.width - width) / 2);
  const auto bubble = maker_.GetModuleParent(moduleName());
  // On a stage of 960, a bubble of 200 over a target at 900 that is 40 wide would begin at 820,
  // and is moved to 760.
  bubble->SetPosition(std::min(left, maker_.stagew() - width),
                      std::max(0.0, target_.y - kAbove - height));
  bubble->Snap();
  Show();
}

}  // namespace shell
