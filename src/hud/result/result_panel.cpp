#include "hud/result/result_panel.h"

#include "core/ground.h"
#include "platform/app/application.h"

namespace hud {

ResultPanel::ResultPanel(Sheet& sheet, Afterwards afterwards, base::Callback<> done)
    : sheet_(sheet),
      pieces_(MakeRef<Container>()),
      afterwards_(afterwards),
      done_(std::move(done)) {
  pieces_->touchable = false;
  sheet.Add(pieces_);
}

void ResultPanel::Play() {
  if (phase_ != Phase::Waits) return;
  phase_ = Phase::Plays;
  frames_.Own(sheet_.WhileSeen({this, &ResultPanel::OnFrame}));
  watched_.Own(sheet_.ground().app.loop.watched.Take("result"));
}

void ResultPanel::OnFrame() {
  ++frame_;
  if (phase_ == Phase::Plays && !Step(frame_)) {
    Hold();
  }
  if (phase_ == Phase::Holds && frame_ >= hold()) End();
}

void ResultPanel::Hold() {
  phase_ = Phase::Holds;
  frame_ = 0;
  watched_.Clear();
  if (hold() < kWaits) return;
  constexpr int kFromBelow = 92;
  sign_ = MakeRef<Image>(sheet_.picture("点一下继续"));
  Piece(sign_, sheet_.CentreX(sign_->width()), sheet_.gameHeight - kFromBelow);
}

void ResultPanel::stopFunFrame() {
  if (phase_ != Phase::Plays) return End();
  Complete();
  Hold();
}

void ResultPanel::End() {
  if (phase_ == Phase::Over) return;
  const Ref<ResultPanel> keep(this);
  phase_ = Phase::Over;
  frames_.Clear();
  if (sign_) sign_->SetVisible(false);
  if (afterwards_ == Afterwards::Leaves) Release();
  done_();
}

void ResultPanel::Release() {
  phase_ = Phase::Over;
  frames_.Clear();
  watched_.Clear();
  OnRelease();
  pieces_->Dispose();
}

void Stamp(Node& node, double scale, platform::draw2d::Point corner) {
  const bool appears = !node.visible();
  node.SetVisible(true);
  node.SetScale(scale);
  node.SetPosition(corner.x - node.width(), corner.y - node.height());
  if (appears) node.Snap();
}

}  // namespace hud
