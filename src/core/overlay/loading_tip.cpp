#include "core/overlay/loading_tip.h"

#include <cmath>

#include "platform/draw2d/tree/touch.h"

namespace core {

using platform::draw2d::Container;
using platform::draw2d::Glow;
using platform::draw2d::TextField;

namespace {

constexpr double kTextSize = 22;

}  // namespace

// ---- Who waits

base::Ref<base::Holds> LoadingTip::NewHolds() {
  const base::Callback<> hide{this, [this] {
                                if (!holds_->on()) Hide();
                              }};
  return base::MakeRef<base::Holds>([hide](bool) { hide(); });
}

base::Handle<> LoadingTip::Hold(const std::string& text, std::uint32_t colour) {
  Show(text, colour, false);
  return holds_->Take(text);
}

void LoadingTip::ShowTip(const std::string& text, std::uint32_t colour, bool touchEnabled) {
  if (!ofData_.active()) ofData_ = holds_->Take("data");
  Show(text, colour, touchEnabled && holds_->owners().size() == 1);
}

// Whoever held it finds nothing to free any more.
void LoadingTip::HideTip() {
  holds_ = NewHolds();
  ofData_ = {};
  Hide();
}

// ---- What is shown

void LoadingTip::Show(const std::string& text, std::uint32_t colour, bool touchEnabled) {
  if (!tip_) Build();
  isShow_ = true;
  bm_->SetColour(colour & 0xFFFFFF);
  bm_->SetAlpha((colour >> 24) / 255.0);
  txt_->SetText(text);
  Place();
  layers_.topCtn->Add(tip_);
  tip_->touchable = !touchEnabled;
  touches_.Clear();
  if (!touchEnabled) LockTouches();
}

void LoadingTip::Hide() {
  isShow_ = false;
  touches_.Clear();
  if (tip_) tip_->RemoveFromParent();
}

void LoadingTip::Release() {
  HideTip();
  if (tip_) tip_->Dispose();
  tip_.reset();
}

void LoadingTip::Build() {
  tip_ = base::MakeRef<Container>();
  tip_->childrenTouchable = false;
  bm_ = base::MakeRef<platform::draw2d::Quad>(1, 1);
  tip_->Add(bm_);
  ground_ = base::MakeRef<platform::draw2d::Shape>();
  tip_->Add(ground_);
  mc_ = library_.Make("CProgress_Zhuang");
  if (mc_) tip_->Add(mc_);
  txt_ = base::MakeRef<TextField>(0, 0, "", "", kTextSize, 0xFFFFFF);
  txt_->SetAutoSize(TextField::AutoSize::BothWays);
  txt_->SetEffects({Glow{.colour = 0x201010, .blurX = 3, .blurY = 3, .strength = 8}});
  tip_->Add(txt_);
  tip_->Listen(platform::draw2d::event::kPress, [](base::Event& event) { event.Stop(); });
}

void LoadingTip::Place() {
  const double width = layers_.classic->width(), height = layers_.classic->height();
  bm_->Resize(width, height);
  double bottom = std::floor(height / 2);
  if (mc_) {
    mc_->SetPosition(std::floor((width - mc_->width()) / 2),
                     std::floor((height - mc_->height()) / 2));
    bottom = mc_->y() + mc_->height();
  }
  txt_->SetPosition(std::floor((width - txt_->width()) / 2), bottom);
  PlaceGround();
  tip_->Snap();
}

// As large as the mark and the text that stand on it.
void LoadingTip::PlaceGround() {
  constexpr std::uint32_t kInk = 0x141B2D;
  constexpr double kAlpha = 0.88, kRoom = 18, kCorner = 36;
  platform::draw2d::Rect area = txt_->text().empty() ? platform::draw2d::Rect{} : txt_->Bounds();
  if (mc_) area = area.Union(mc_->Bounds());
  ground_->Clear();
  if (area.width <= 0) return;
  area = {area.x - kRoom, area.y - kRoom, area.width + 2 * kRoom, area.height + 2 * kRoom};
  ground_->BeginFill(kInk, kAlpha).RoundRect(area, kCorner).EndFill();
}

// The stages of screens; each lock is our own, whoever else holds one.
void LoadingTip::LockTouches() {
  for (const auto& stage : {layers_.stelvo, layers_.houseStelvo}) {
    if (stage) touches_.Own(stage->LockTouches("busy sign"));
  }
}

}  // namespace core
