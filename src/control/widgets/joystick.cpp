#include "control/widgets/joystick.h"

#include <cmath>
#include <numbers>

namespace control {

using base::MakeRef;
using base::Ref;
using namespace platform::draw2d;
using platform::app::PointerPhase;

namespace {

constexpr double kFullPower = 40;  // from its middle, surface units
constexpr double kFlat = 0.75;     // it is seen from above
constexpr double kKnobY = -30;     // above its foot, while it rests
constexpr double kSlipX = 20;      // of the left edge
constexpr int kSlipTicks = 15;

double Round(double angle) { return std::fmod(angle + 360, 360); }

}  // namespace

Joystick::Joystick(const TouchGround& ground, const Picture& picture, Later later, Mode mode)
    : joystickBgLayer(MakeRef<Image>(picture("whiteLayer"))),
      ground_(ground),
      later_(std::move(later)),
      mode_(mode) {
  const auto rim = [&](const char* name, Ref<Container>& turning, bool isBehind) {
    const auto flat = MakeRef<Container>();
    const auto image = MakeRef<Image>(picture(name));
    turning = MakeRef<Container>();
    turning->Add(image);
    image->SetPosition(-image->width() / 2, isBehind ? -image->height() : -1);
    flat->Add(turning);
    flat->SetScaleY(kFlat);
    Add(flat);
  };
  rim("shoub3-1", rims_[0], true);
  stem_ = MakeRef<Container>();
  stemPicture_ = MakeRef<Image>(picture("shoub1"));
  stemPicture_->SetPosition(-stemPicture_->width() / 2, -stemPicture_->height());
  stem_->Add(stemPicture_);
  Add(stem_);
  rim("shoub3-2", rims_[1], false);
  knob_ = MakeRef<Container>();
  const auto ball = MakeRef<Image>(picture("shoub0"));
  ball->SetPosition(-ball->width() / 2, -ball->height() / 2);
  knob_->Add(ball);
  Add(knob_);
  joystickBgLayer->SetPivot(std::floor(joystickBgLayer->width() / 2),
                            std::floor(joystickBgLayer->height() / 2));
  joystickBgLayer->SetAlpha(0);
  joystickBgLayer->touchable = false;
  Draw();
  ground_.app.pointers.Listen(platform::app::PointerStep::Classic, {this, &Joystick::OnPointer});
}

void Joystick::StandInCorner(double height, double scale) {
  scale_ = scale;
  const double reach = kFullPower * scale, knob = knob_->width() / 2 * scale;
  home_ = {reach + knob, height - reach * kFlat - knob + kKnobY};
  SetPosition(home_.x, home_.y);
  SetScale(scale);
  Draw();
  constexpr double kGlow = 3;  // of its height
  joystickBgLayer->SetPosition(home_.x, home_.y - this->height() / 2);
  joystickBgLayer->SetWidth(kGlow * this->height());
  joystickBgLayer->SetHeight(kGlow * this->height());
}

// What is painted is what the thumb finds: all ways are measured from where the picture stands.
void Joystick::StandAt(Point place) {
  const Point way{place.x - x(), place.y - y()};
  for (const Ref<Node>& part : {Ref<Node>(this), Ref<Node>(joystickBgLayer)}) {
    part->SetPosition(part->x() + way.x, part->y() + way.y);
    part->Snap();
  }
}

platform::draw2d::Rect Joystick::AreaAtHome() const {
  const auto area = Bounds();
  return {area.x + home_.x - x(), area.y + home_.y - y(), area.width, area.height};
}

// ---- The finger

void Joystick::Start() {
  if (isStarted_ || !enable_ || !visible()) return;
  isStarted_ = true;
  angle_ = 270;
  power_ = 0;
}

// A thumb that stays on the glass will find its middle where it was.
void Joystick::Stop() {
  isStarted_ = false;
  if (touchID_ >= 0) {
    waiting_ = {touchID_, {x(), y()}};
    LetGo();
  }
  isDown_ = rollsOut_ = false;
  angle_ = 270;
  power_ = 0;
}

void Joystick::SetEnable(bool enable) {
  enable_ = enable;
  enable ? Start() : Stop();
}

void Joystick::OnPointer(platform::app::PointerEvent& event) {
  if (event.phase == PointerPhase::Hover || !parent()) return;
  const Point surface{double(event.surface.x), double(event.surface.y)};
  const Point at = parent()->ToLocal(surface);
  if (event.id == waiting_.id && event.phase != PointerPhase::Moved) waiting_ = {};
  if (event.ends()) palms_.erase(event.id);
  if (!isStarted_) return;
  if (event.id == touchID_) {
    constexpr double kSettles = 20;  // so far a palm may slide when it comes down
    current_ = at;
    hasSteered_ |= std::hypot(at.x - begin_.x, at.y - begin_.y) > kSettles * scale_;
    if (event.ends()) LetGo();
    return;
  }
  if (event.ends()) return;
  if (event.id == waiting_.id) return Take(at, event.id, waiting_.middle);
  const double x = at.x - home_.x, y = at.y - home_.y, reach = kFullPower * scale_;
  if (x * x + y * y > 6 * reach * reach || !ground_.IsFree(surface)) return;
  const bool onlyTrembles = ground_.app.pointers.rests(event.id);
  if (palms_.contains(event.id) && onlyTrembles) return;
  if (const int other = touchID_ >= 0 ? touchID_ : waiting_.id; other >= 0) {
    const bool givesWay = GivesWay(at);
    palms_.insert(givesWay ? other : event.id);
    if (!givesWay) return;
    LetGo();
  }
  palms_.erase(event.id);
  if (event.phase == PointerPhase::Began) event.Claim();
  begin_ = at;
  hasSteered_ = false;
  Take(at, event.id, mode_ == MODE_FLOAT ? at : home_);
}

// Who holds it, or waits for it, is a palm: it has never steered, and lies nearer to an edge than
// the thumb. Both may have come at once, or before the stick.
bool Joystick::GivesWay(Point next) const {
  const double bottom = ground_.app.surface.size().height;
  const auto fromEdge = [&](Point at) { return std::min(at.x, bottom - at.y); };
  return !hasSteered_ && fromEdge(next) > fromEdge(current_);
}

void Joystick::Take(Point at, int id, Point middle) {
  current_ = at;
  waiting_ = {};
  StandAt(middle);
  rollsOut_ = false;
  touchID_ = id;
  SetIsDown(true);
  Send();
}

void Joystick::LetGo() {
  touchID_ = -1;
  if (!isDown_) return;
  StandAt(home_);
  if (current_.x >= kSlipX || mode_ == MODE_FLOAT) {
    SetIsDown(false);
  } else {  // the thumb has slipped off the edge: he runs on for a moment
    rollsOut_ = true;
    const Weak<Joystick> self(this);
    later_(kSlipTicks, [self] {
      const auto stick = self.Lock();
      if (!stick || !stick->rollsOut_) return;
      stick->rollsOut_ = false;
      stick->SetIsDown(false);
      stick->Send();
    });
  }
  Send();
}

void Joystick::Send() {
  power_ = 0;
  if (isDown_) {
    constexpr double kLeast = 0.2;
    const double right = current_.x - x(), down = current_.y - y();
    const double way = std::hypot(right, down) / kFullPower;
    power_ = way > 1 ? 1 : way > 0 ? std::max(way, kLeast) : 0;
    angle_ = Round(std::atan2(down, right) * 180 / std::numbers::pi);
  }
  joystickBgLayer->SetAlpha(power_ * 0.3);
  StickEvent event(isDown_, power_, angle_);
  Dispatch(event);
}

// ---- The picture

void Joystick::SetIsDown(bool down) {
  if (down == isDown_) return;
  isDown_ = down;
  currentAngle_ = down ? Round(angle_ - 30) : angle_;
}

void Joystick::SetStick(double angle, double power) {
  angle_ = angle;
  power_ = power;
}

void Joystick::Update() {
  if (enable_ && autoUpdate && isDown_) Send();
  if (currentAngle_ == angle_ && currentPower_ == power_) return;
  constexpr double kTurn = 30, kPush = 0.15;
  double way = angle_ - currentAngle_;
  if (way >= 180) way -= 360;
  if (way < -180) way += 360;
  currentAngle_ =
      std::abs(way) <= kTurn ? angle_ : Round(currentAngle_ + (way > 0 ? kTurn : -kTurn));
  const double push = power_ - currentPower_;
  currentPower_ = std::abs(push) <= kPush ? power_ : currentPower_ + (push > 0 ? kPush : -kPush);
  Draw();
}

// The knob points where the finger does, on a flat circle about its resting place; stem and rims
// lean after it.
void Joystick::Draw() {
  const double reach = std::min(currentPower_ * kFullPower / scale_, kFullPower);
  const double angle = currentAngle_ * std::numbers::pi / 180;
  const double way = reach / std::hypot(std::cos(angle), std::sin(angle) / kFlat);
  const double x = way * std::cos(angle), y = kKnobY + way * std::sin(angle);
  knob_->SetPosition(x, y);
  const double lean = std::atan2(y, x) + std::numbers::pi / 2;
  stem_->SetRotation(lean);
  stemPicture_->SetHeight(std::max(std::hypot(x, y), 1.0));
  stemPicture_->SetY(-stemPicture_->height());
  for (const auto& rim : rims_) rim->SetRotation(lean);
}

}  // namespace control
