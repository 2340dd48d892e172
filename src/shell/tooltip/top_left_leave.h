// top_left_leave.h
// A vine for the upper left corner of a panel, with leaves that sway. Descriptions and scripts of
// panels make it by its name, "TopLeftLeave".
#pragma once

#include <array>
#include <string>

#include "platform/draw2d/tree/image.h"
#include "ui/sl_ui_maker.h"

namespace shell {

class TopLeftLeave : public ui::Widget {
 public:
  explicit TopLeftLeave(ui::SLUIMaker& maker) : maker_(maker) {}
  // Enters the name for both.
  static void Register(ui::SLUIMaker& maker);

  void Init(ui::Arguments arguments) override;
  void Dispose() override;

  const base::PropertyTable& properties() const override;

 private:
  struct Leaf {
    double width, x, y, rotation;  // hangs from there; radians
    double sway;                   // how far it rocks to each side
  };
  static const std::array<Leaf, 8> kLeaves;
  static constexpr int kSteps = 23, kRocks = 16;  // then it rests

  void Sway();

  ui::SLUIMaker& maker_;
  std::array<base::Ref<platform::draw2d::Image>, 8> leaves_;
  int step_ = 0;
  base::Handle<> swaying_;
};

}  // namespace shell
