#include "world/objects/marks/head_plate.h"

namespace world {

using base::MakeRef;
using base::Ref;
using namespace platform::draw2d;

void HeadPlate::SetName(const std::string& html, const Ref<Container>& container) {
  if (name_) name_->Dispose();
  name_ = {};
  if (html.empty() || !container) return;
  constexpr double kSize = 22;
  constexpr std::uint32_t kPaper = 0xFFF7E0, kInk = 0x3C2300;
  name_ = MakeRef<TextField>(400, 40, "", "", kSize, kPaper);
  name_->SetAutoSize(TextField::AutoSize::BothWays);
  name_->SetHtml(html);
  name_->SetEffects({Glow{.colour = kInk, .blurX = 4, .blurY = 4, .strength = 10},
                     DropShadow{.distance = 2, .angle = 45, .colour = kInk}});
  name_->touchable = false;
  name_->SetVisible(false);
  container->Add(name_);
}

void HeadPlate::ShowLife(bool show, const LifeBar& bar, double maxLife) {
  lifeShown_ = show;
  if (!show) {
    if (back_) back_->SetVisible(false);
    if (bar_) bar_->SetVisible(false);
    return;
  }
  if (back_ || !bar.container) return;
  const bool isSized = bar.smallest != 0 && bar.largest != 0 && bar.smallest < bar.largest;
  const double length =
      isSized ? 0.6 + (maxLife - bar.smallest) * 0.7 / (bar.largest - bar.smallest) : 1;
  const auto make = [&](const Ref<Texture>& texture) {
    const auto image = MakeRef<Image>(texture);
    image->SetScaleX(length);
    image->SetScaleY(0.5);
    image->touchable = false;
    image->SetVisible(false);
    bar.container->Add(image);
    return image;
  };
  back_ = make(bar.back);
  bar_ = make(bar.bar);
}

void HeadPlate::ShowShare(double life, double maxLife) {
  if (!lifeShown_ || !bar_) return;
  if (life <= 0 || maxLife <= 0) {
    ShowLife(false, {}, maxLife);
    return;
  }
  constexpr double kNeverNone = 0.01;
  bar_->SetWidth(life / maxLife * back_->width() + kNeverNone);
}

void HeadPlate::Place(Point onSurface) {
  const auto show = [](Node& node, double x, double y) {
    const bool appears = !node.visible();
    node.SetVisible(true);
    node.SetPosition(x, y);
    if (appears) node.Snap();
  };
  const auto local = [&](const Node& node) {
    return node.parent() ? node.parent()->ToLocal(onSurface) : onSurface;
  };
  double raised = 0;
  if (name_) {
    const Point at = local(*name_);
    show(*name_, at.x - name_->width() / 2, at.y);
    raised = name_->height();
  }
  if (!lifeShown_ || !bar_) return;
  const Point at = local(*back_);
  const double left = at.x - back_->width() / 2;
  show(*back_, left, at.y - raised);
  show(*bar_, left, at.y - raised);
}

void HeadPlate::Hide() {
  if (name_) name_->SetVisible(false);
  if (back_) back_->SetVisible(false);
  if (bar_) bar_->SetVisible(false);
}

void HeadPlate::Release() {
  if (name_) name_->Dispose();
  if (back_) back_->Dispose();
  if (bar_) bar_->Dispose();
  name_ = {};
  back_ = bar_ = {};
  lifeShown_ = false;
}

}  // namespace world
