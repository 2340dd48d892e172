#include "control/widgets/button.h"

#include <algorithm>

#include "world/world_event.h"

namespace control {

using base::MakeRef;
using base::Ref;
using namespace platform::draw2d;
using platform::app::PointerPhase;
using world::ButtonEvent;

Button::Button(const TouchGround& ground, const Ref<Texture>& normal, const Ref<Texture>& down,
               const Ref<Texture>& buffer)
    : ground_(ground),
      buffer_(MakeRef<Image>(buffer)),
      down_(MakeRef<Image>(down)),
      normal_(MakeRef<Image>(normal)),
      fill_(MakeRef<Container>()) {
  Add(buffer_);
  fill_->Add(down_);
  Add(fill_);
  Add(normal_);
  Start();
  Evaluate();
}

void Button::Start() {
  if (pointers_.active() || !enable_ || !visible()) return;
  pointers_ =
      ground_.app.pointers.Listen(platform::app::PointerStep::Classic, {this, &Button::OnPointer});
  status_ = STATUS_NONE;
}

void Button::Stop() {
  pointers_.Cancel();
  if (touchID_ >= 0) LetGo();
}

void Button::SetShown(bool shown) {
  if (shown == visible()) return;
  if (!shown) Stop();
  SetVisible(shown);
  if (!shown) return;
  Start();
  Evaluate();
}

void Button::SetEnable(bool enable) {
  enable_ = enable;
  enable ? Start() : Stop();
  normal_->SetVisible(enable);
  down_->SetVisible(false);
  buffer_->SetVisible(!enable);
}

void Button::OnPointer(platform::app::PointerEvent& event) {
  if (event.phase == PointerPhase::Hover || !parent()) return;
  const Point surface{double(event.surface.x), double(event.surface.y)};
  const Point at = parent()->ToLocal(surface);
  const double w = normal_->width() * scaleX(), h = normal_->height() * scaleY();
  if (event.id == touchID_) {
    const bool isOn = at.x >= x() && at.x < x() + w && at.y >= y() && at.y < y() + h;
    if (event.ends() || !isOn) LetGo();
    return;
  }
  if (touchID_ >= 0 || event.phase != PointerPhase::Began) return;
  const Rect more = activeRect.value_or(Rect{0, 0, 0, 0});
  const bool isHit = at.x > x() + more.x && at.x <= x() + w + more.width && at.y > y() + more.y &&
                     at.y <= y() + h + more.height;
  if (!isHit || !ground_.IsFree(surface)) return;
  event.Claim();
  touchID_ = event.id;
  const Ref<Button> keep(this);
  Dispatch(ButtonEvent::MOUSE_DOWN);
  Press();
}

void Button::Press() {
  if (!IsReady()) {
    Dispatch(ButtonEvent::NEED_BUFFER);
    return;
  }
  keepsCharge_ = false;
  Dispatch(ButtonEvent::MOUSE_DOWN_FULL_BUFFER);
  if (bufferMax_ > 0 && !keepsCharge_) bufferNow_ = 0;
  Evaluate();
}

void Button::LetGo() {
  const Ref<Button> keep(this);
  touchID_ = -1;
  Evaluate();
  Dispatch(ButtonEvent::MOUSE_UP);
}

void Button::Update() {
  Fade();
  if (touchID_ >= 0 && !IsReady()) Dispatch(ButtonEvent::NEED_BUFFER);
}

void Button::Fade() {
  constexpr double kClear = 0.36, kStep = 0.08;
  const double aim = isClear_ ? kClear : 1;
  if (shade_ == aim) return;
  shade_ = isClear_ ? std::max(shade_ - kStep, aim) : std::min(shade_ + kStep, aim);
  for (const Ref<Node>& picture : {Ref<Node>(buffer_), Ref<Node>(fill_), Ref<Node>(normal_)}) {
    picture->SetAlpha(shade_);
  }
}

void Button::SetBufferNow(double now) {
  bufferNow_ = static_cast<int>(now);
  Evaluate();
}

void Button::SetBufferMax(double most) {
  bufferMax_ = static_cast<int>(most);
  Evaluate();
}

void Button::Evaluate() {
  const bool hasBuffer = bufferMax_ > 0;
  const Status status = hasBuffer       ? (IsReady() ? STATUS_UP : STATUS_BUFFER)
                        : touchID_ >= 0 ? STATUS_DOWN
                                        : STATUS_UP;
  if (status != status_) {
    status_ = status;
    normal_->SetVisible(status == STATUS_UP);
    down_->SetVisible(status != STATUS_UP);
    buffer_->SetVisible(true);
    fill_->SetClip({});
  }
  if (status == STATUS_BUFFER) {
    const double height = down_->height(), full = height * bufferNow_ / bufferMax_;
    fill_->SetClip(Rect{0, height - full, down_->width(), full});
  }
  if (hasBuffer && status == STATUS_UP) Dispatch(ButtonEvent::FULL_BUFFER);
}

}  // namespace control
