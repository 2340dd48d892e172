/*
 * Builds a vine from two pictures and eight leaves and rocks the leaves by a timer. Register makes
 * the class known to panel descriptions and to scripts. Init creates the pictures and starts the
 * timer, Sway turns the leaves from their resting angles, and Dispose stops the timer and lets go
 * of them.
 */
#include "shell/tooltip/top_left_leave.h"

#include <cmath>
#include <numbers>

#include "base/properties/properties_builder.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/scripts.h"
#include "platform/app/application.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace shell {

const std::array<TopLeftLeave::Leaf, 8> TopLeftLeave::kLeaves = {{
    {34, 40, 18, -0.2, 0.2},
    {26, 92, 26, 0.3, 0},
    {38, 140, 18, -0.1, 0.26},
    {28, 196, 30, 0.25, 0.18},
    {24, 252, 20, -0.3, 0},
    {32, 24, 70, 1.1, 0.22},
    {26, 30, 128, -1.0, 0},
    {34, 22, 190, 0.8, 0.24},
}};

void TopLeftLeave::Register(ui::SLUIMaker& maker) {
  maker.widgets.Register<TopLeftLeave>("TopLeftLeave");
  const auto type = base::MakeRef<script::HostClass>("TopLeftLeave");
  // The maker is held weakly, so the script class does not keep it alive.
  type->construct = [maker = base::Weak<ui::SLUIMaker>(&maker)](std::span<const base::Value>) {
    return base::MakeRef<TopLeftLeave>(*maker);
  };
  type->includes = [](const base::Value& value) { return bool(value.hostAs<TopLeftLeave>()); };
  maker.game.ground.scripts.panels.Allow(type);
}

void TopLeftLeave::Init(ui::Arguments) {
  // A running timer means that the vine is already built; a second call would add the pictures
  // twice.
  if (swaying_.active()) return;
  const auto add = [this](const char* name) {
    const auto picture = base::MakeRef<platform::draw2d::Image>(maker_.fun.GetTexture(name));
    Add(picture);
    return picture;
  };
  add("vineH");
  add("vineS");
  for (std::size_t i = 0; i < leaves_.size(); ++i) {
    const Leaf& leaf = kLeaves[i];
    leaves_[i] = add("leaf");
    leaves_[i]->SetPivot(leaves_[i]->width() / 2, 0);  // by its stem
    // The table gives the width on screen: a leaf picture 68 wide with a width of 34 gets a scale
    // of 0.5.
    leaves_[i]->SetScale(leaf.width / leaves_[i]->width());
    leaves_[i]->SetPosition(leaf.x, leaf.y);
  }
  swaying_ = maker_.game.ground.app.time.frames.EveryFrames(2, {this, &TopLeftLeave::Sway});
}

void TopLeftLeave::Sway() {
  // One full swing takes 16 steps, with the far points at steps 4 and 12. Steps 16 to 22 rest, and
  // at two frames a step the whole round lasts 46 frames. A leaf whose sway is 0 keeps its angle.
  const double turn = step_ < kRocks ? std::sin(2 * std::numbers::pi * step_ / kRocks) : 0;
  for (std::size_t i = 0; i < leaves_.size(); ++i) {
    leaves_[i]->SetRotation(kLeaves[i].rotation + kLeaves[i].sway * turn);
  }
  step_ = (step_ + 1) % kSteps;
}

void TopLeftLeave::Dispose() {
  // Stopped before the leaves go, because Sway reaches through every entry of the array.
  swaying_.Cancel();
  leaves_ = {};
  step_ = 0;
  Widget::Dispose();
}

const base::PropertyTable& TopLeftLeave::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<TopLeftLeave>("TopLeftLeave", &Widget::Properties())
          .Method<&TopLeftLeave::Init>("Init", base::kScript)
          .Method<&TopLeftLeave::Dispose>("dispose", base::kScript);
  return table;
}

}  // namespace shell
