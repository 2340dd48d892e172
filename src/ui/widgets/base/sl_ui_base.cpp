/*
 * Gives widgets a life that begins with InitBase, ends with Dispose and can begin again on the
 * same object. A click comes in through TouchEventCallback and starts the flash, which frame
 * events then show and take away. A mask name is looked up among the maker's textures, else
 * loaded, and both ways meet in ShowMask and ResetMask, which size the mask and hand it to
 * WearMask.
 */
#include "ui/widgets/base/sl_ui_base.h"

#include "base/properties/properties_builder.h"
#include "platform/draw2d/tree/stage.h"
#include "ui/pictures/sl_sound_manager.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/widgets/base/rect_value.h"
#include "ui/widgets/base/touch_place.h"

namespace ui {

using platform::draw2d::Image;
using platform::draw2d::Point;

namespace {

constexpr std::uint32_t kBlinkColour = 0x33FFFFFF;

}  // namespace

SLUIBase::SLUIBase(SLUIMaker& maker) : maker_(maker), maskPicture_(maker) {}

SLUIBase::~SLUIBase() {
  // The flash hangs on the stage root and not on this widget, so it has to be disposed of
  // separately.
  if (blink_) blink_->Dispose();
}

bool SLUIBase::InitBase() {
  if (running_) return false;
  running_ = true;
  buttonClickSound.clear();
  return true;
}

void SLUIBase::Dispose() {
  running_ = false;
  // Counted at the end of a life, so a caller that noted life() notices a Dispose even when no new
  // InitBase has followed.
  ++life_;
  blinkArea.reset();
  if (blink_) blink_->Dispose();
  blink_.reset();
  SetMaskClassName("");
  // Set directly, because SetMaskSize ignores sizes once the mask is gone.
  maskWidth_ = maskHeight_ = -1;
  Widget::Dispose();
}

void SLUIBase::GiveBack(const Ref<Widget>& part) {
  if (!part) return;
  part->Dispose();
  maker_.fun.BackItemToPool(part);
}

void SLUIBase::ScaleToWidth(double width) {
  // A widget 200 wide that shall be 300 gets scale 1.5; one without a width gets 1 instead of a
  // division by zero.
  const double own = this->width();
  SetScaleX(own > 0 ? width / own : 1);
}
void SLUIBase::ScaleToHeight(double height) {
  const double own = this->height();
  SetScaleY(own > 0 ? height / own : 1);
}

// ---- Sound and touches

void SLUIBase::PlaySound() {
  if (running_ && !buttonClickSound.empty()) maker_.sounds.PlaySound(buttonClickSound);
}

void SLUIBase::TouchEventCallback(SLMouseEvent::Type type, double, double, bool) {
  if (type == SLMouseEvent::TYPE_CLICK) StartBlink();
}

Point SLUIBase::ToOwn(double x, double y) const { return PlaceOn(*this, maker_, x, y); }

// ---- The flash

void SLUIBase::StartBlink() {
  if (!blinkArea || !stage()) return;
  if (!blink_) {
    blink_ = base::MakeRef<Image>(maker_.fun.GetColorTexture(kBlinkColour));
    blink_->touchable = false;
    blink_->Listen(platform::draw2d::event::kFrame,
                   {this, [this](base::Event&) { OnBlinkFrame(); }});
  }
  blink_->SetPosition(blinkArea->x, blinkArea->y);
  blink_->SetWidth(blinkArea->width);
  blink_->SetHeight(blinkArea->height);
  blink_->SetAlpha(0);
  blink_->Snap();
  stage()->root->Add(blink_);
}

// It shows for one frame.
void SLUIBase::OnBlinkFrame() {
  // The first frame event finds alpha 0 and raises it, the second finds 1 and takes the node away.
  // A click in between sets alpha back to 0 and so starts the count anew.
  if (blink_->alpha() > 0) return blink_->RemoveFromParent();
  blink_->SetAlpha(1);
}

// ---- The mask

void SLUIBase::SetMaskClassName(const std::string& name) {
  maskPicture_.Drop();
  if (name.empty()) {
    if (mask_) WearMask(nullptr);
    mask_.reset();
    return;
  }
  if (const auto texture = maker_.fun.GetTexture(name)) return ShowMask(texture);
  maskPicture_.Load(this, name, [this](const Ref<Texture>& texture, const std::string&) {
    // A load that brings no texture leaves the former mask on.
    if (texture) ShowMask(texture);
  });
}

void SLUIBase::ShowMask(const Ref<Texture>& texture) {
  if (!mask_) mask_ = base::MakeRef<Image>();
  mask_->SetTexture(texture);
  ResetMask();
}

void SLUIBase::ResetMask() {
  if (!mask_) return;
  // Each side is chosen alone: after SetMaskWidth(80) the height is still -1 and follows the
  // widget.
  mask_->SetWidth(maskWidth_ > 0 ? maskWidth_ : width());
  mask_->SetHeight(maskHeight_ > 0 ? maskHeight_ : height());
  WearMask(mask_);
}

void SLUIBase::SetMaskSize(double width, double height) {
  if (!mask_) return;
  maskWidth_ = width;
  maskHeight_ = height;
  ResetMask();
}

void SLUIBase::SetMaskWidth(double width) { SetMaskSize(width, maskHeight_); }
void SLUIBase::SetMaskHeight(double height) { SetMaskSize(maskWidth_, height); }

// ---- What data may name

Value SLUIBase::blinkValue() const { return blinkArea ? ValueOf(*blinkArea) : Value(nullptr); }
void SLUIBase::SetBlinkValue(const Value& area) { blinkArea = RectOf(area); }

const base::PropertyTable& SLUIBase::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLUIBase>("SLUIBase", &Widget::Properties())
          .Text<nullptr, &SLUIBase::setButtonClickSound>("clickSoundName")
          .Method<&SLUIBase::setButtonClickSound>("setButtonClickSound")
          .Text<nullptr, &SLUIBase::SetMaskClassName>("maskClassName")
          .Number<nullptr, &SLUIBase::SetMaskWidth>("maskWidth")
          .Number<nullptr, &SLUIBase::SetMaskHeight>("maskHeight")
          .Value<&SLUIBase::blinkValue, &SLUIBase::SetBlinkValue>("blinkArea")
          .Method<&SLUIBase::StartBlink>("StartBlink");
  return table;
}

}  // namespace ui
