// bar.h
// A bar that fills from the left. Whatever its length, it keeps the shape of both its ends.
#pragma once

#include "hud/sheet.h"

namespace hud {

// One picture, shown in part: its beginning and its end, moved together.
class Fill : public Container {
 public:
  explicit Fill(const Ref<Texture>& texture, double scaleX = 1);

  void SetLength(double share);  // of the whole, from 0 on

 private:
  const double width_, height_, scaleX_;
  const Ref<Image> left_, right_;
};

// The hero's life, and the gauge of his special mode.
class Bar : public Container {
 public:
  // `share`: of the full length, that this bar may fill.
  Bar(ui::SLUIMaker& maker, std::string_view picture, double share);

  void SetPercent(double percent) { bar_->SetLength(percent * share_); }  // 0 to 1

 private:
  const double share_;
  Ref<Fill> bar_;
};

}  // namespace hud
