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
  ground_.app.pointers.Listen(platform::app::PointerStep::Classic, {this, &Button::OnPointer});
  Start();
  Evaluate();
}

void Button::Start() {
  if (isStarted_ || !enable_ || !visible()) return;
  isStarted_ = true;
  status_ = STATUS_NONE;
}

void Button::Stop() {
  isStarted_ = false;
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
  if (event.id == strayed_ && event.phase != PointerPhase::Moved) strayed_ = -1;
  if (!isStarted_) return;
  const Point surface{double(event.surface.x), double(event.surface.y)};
  const Point at = parent()->ToLocal(surface);
  if (event.id == touchID_) {
    const bool isLifted = event.ends();
    if (isLifted || !Holds(at)) LetGo();
    if (isLifted) strayed_ = -1;
    return;
  }
  if (touchID_ >= 0) return;
  const bool comesBack = event.id == strayed_;
  if (!comesBack && event.phase != PointerPhase::Began) return;
  if (!(comesBack ? Holds(at) : Takes(at)) || !ground_.IsFree(surface)) return;
  event.Claim();
  touchID_ = event.id;
  const Ref<Button> keep(this);
  Dispatch(ButtonEvent::MOUSE_DOWN);
  Press();
}

bool Button::Takes(Point at) const {
  const double w = normal_->width() * scaleX(), h = normal_->height() * scaleY();
  const Rect more = activeRect.value_or(Rect{0, 0, 0, 0});
  return at.x > x() + more.x && at.x <= x() + w + more.width && at.y > y() + more.y &&
         at.y <= y() + h + more.height;
}

bool Button::Holds(Point at) const {
  const double w = normal_->width() * scaleX(), h = normal_->height() * scaleY();
  const double beside = isGrip ? 0.5 : 0;
  return at.x >= x() - beside * w && at.x < x() + (1 + beside) * w && at.y >= y() - beside * h &&
         at.y < y() + (1 + beside) * h;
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
  if (isGrip) strayed_ = touchID_;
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
