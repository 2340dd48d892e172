#include "shell/reading_bar.h"

#include <algorithm>

#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/touch.h"

namespace shell {

using platform::draw2d::Rect;

ReadingBar::ReadingBar(base::Ref<ui::SLScrollArea> list, base::Ref<ui::Node> track)
    : list_(std::move(list)),
      track_(std::move(track)),
      block_(base::MakeRef<platform::draw2d::Shape>()) {
  list_->SetShowScrollThumb(false);
  block_->touchable = false;
  track_->parent()->Add(block_);
  block_->Listen(platform::draw2d::event::kFrame, {this, [this](base::Event&) { OnFrame(); }});
  OnFrame();
  block_->Snap();
}

void ReadingBar::OnFrame() {
  const bool lies = list_->type() == ui::SLScrollArea::HORIZONTAL;
  const double window = lies ? list_->width() : list_->height();
  const double content = lies ? list_->itemTrueWidth() : list_->itemTrueHeight();
  const double hidden = content - window, passed = -(lies ? list_->itemX() : list_->itemY());
  const bool scrolls = hidden >= 1;
  track_->SetVisible(scrolls);
  block_->SetVisible(scrolls);
  if (more_) more_->SetVisible(scrolls && passed < hidden - 1);
  if (!scrolls) return;

  const double room = lies ? track_->width() : track_->height();
  const double length = std::round(room * window / content);
  if (length != length_) Draw(length);
  const double at = (room - length) * std::clamp(passed / hidden, 0.0, 1.0);
  block_->SetPosition(track_->x() + (lies ? at : 0), track_->y() + (lies ? 0 : at));
}

void ReadingBar::Draw(double length) {
  constexpr std::uint32_t kInk = 0x141B2D, kAmber = 0xFFB545;
  constexpr double kLine = 2;
  length_ = length;
  const bool lies = track_->width() > track_->height();
  const Rect area{0, 0, lies ? length : track_->width(), lies ? track_->height() : length};
  const Rect inner{kLine, kLine, area.width - 2 * kLine, area.height - 2 * kLine};
  const double thick = std::min(area.width, area.height);
  block_->Clear();
  block_->BeginFill(kInk).RoundRect(area, thick).EndFill();
  block_->BeginFill(kAmber).RoundRect(inner, thick - 2 * kLine).EndFill();
}

}  // namespace shell
