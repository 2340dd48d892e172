// joystick.h
// The stick on the screen: follows one finger from near its foot, with three paces, and runs on for
// a moment when the thumb slips off at the left edge. One that floats comes to the finger and goes
// home when it is lifted. A palm on it gives way to the thumb. Tells "joystick" as a StickEvent.
#pragma once

#include <functional>
#include <set>

#include "control/widgets/touch_ground.h"
#include "platform/draw2d/tree/image.h"

namespace control {

struct StickEvent : base::Event {
  StickEvent(bool isDown, double power, double angle)
      : Event("joystick"), isDown(isDown), power(power), angle(angle) {}
  bool isDown;
  double power;  // 0 to 1
  double angle;  // on the screen: 0 right, 90 down
};

class Joystick : public Container {
 public:
  enum Mode { MODE_FIX, MODE_FLOAT };  // float: its middle is where the finger lands
  using Picture = std::function<base::Ref<platform::draw2d::Texture>(std::string_view)>;
  // `later(ticks, call)` calls in so many ticks of the world.
  using Later = std::function<void(int, std::function<void()>)>;

  Joystick(const TouchGround& ground, const Picture& picture, Later later, Mode mode = MODE_FIX);

  void Start();
  void Stop();
  void Update();  // once in each frame of the hero
  void SetEnable(bool enable);
  bool enable() const { return enable_; }
  // In the lower left corner of a surface of this height, with its glow behind it.
  void StandInCorner(double height, double scale);
  // What it shows when somebody else moves the hero.
  void SetStick(double angle, double power);
  void SetPower(double power) { power_ = power; }
  bool isDown() const { return isDown_; }
  platform::draw2d::Rect AreaAtHome() const;  // wherever a finger has taken it
  bool autoUpdate = true;                     // a held stick tells its state in every frame

  const base::Ref<platform::draw2d::Image> joystickBgLayer;  // its glow, for the layer's bottom

 private:
  void OnPointer(platform::app::PointerEvent& event);
  bool GivesWay(Point next) const;
  void Take(Point at, int id, Point middle);
  void LetGo();
  void Send();
  void StandAt(Point place);
  void Draw();
  void SetIsDown(bool down);

  TouchGround ground_;
  Later later_;
  const Mode mode_;
  base::Ref<Container> stem_, knob_;
  base::Ref<platform::draw2d::Image> stemPicture_;
  base::Ref<Container> rims_[2];

  bool isStarted_ = false, isDown_ = false, enable_ = true, rollsOut_ = false;
  int touchID_ = -1;
  struct {
    int id = -1;
    Point middle;
  } waiting_;  // a finger that was down when it stopped, until that is lifted
  Point home_, begin_, current_;
  bool hasSteered_ = false;  // who holds it, or waits for it, since he came down at `begin_`
  std::set<int> palms_;      // fingers that came to a held stick, or had to give it away
  double scale_ = 1;
  double angle_ = 270, power_ = 0;                // where it is held
  double currentAngle_ = 270, currentPower_ = 0;  // where it is drawn
};

}  // namespace control
