// handle_input_base.h
// A driver with a stick and buttons, whoever moves them: a thumb, keys, a pad or the fight AI. The
// stick walks the fighter; buttons complete combinations, each told as "COMBINE_KEY" with its id.
//
//   handle_input_base.cpp  the stick, and who is near
//   buttons.cpp            buttons and combinations
#pragma once

#include <vector>

#include "control/input_base.h"
#include "control/key_board_ctrl.h"

namespace control {

// One step of a combination. A hold is over after so many ms of the game clock.
struct KeyStep {
  enum Event { Press = 0, Up = 1, Hold = 2 };
  std::string key;
  Event event = Press;
  double time = 0;
};

class HandleInputBase : public InputBase {
 public:
  void Stop() override;
  void Release() override;
  void Update() override;

  // ---- The stick. Angles are those of the ground: 0 is +x, 90 is -z.
  bool isDown() const override { return isDown_; }
  virtual void SetIsDown(bool down) { isDown_ = down; }
  double angle() const override { return angle_; }
  double power() const { return power_; }
  // `source`: the angle as the hand gave it, which chooses steps to the side.
  virtual void UpdateJoystick(double angle, double power, std::optional<double> source = {});
  // What somebody else presses in this tick.
  virtual void ActiveOneAiCtrl(const KeyBoardCtrl& record);
  void LetGo();  // of all that is held: he stands
  virtual void SetSlide(bool on) { slide_ = on; }  // he slides on when the stick is let go
  bool slide() const { return slide_; }
  std::optional<double> clickAngle() const override { return clickAngle_; }

  // ---- Who is near; looked up once in a tick.
  SceneObject* enemy() const override;
  std::optional<double> enemyDistance() const override;
  std::optional<double> enemyAngle() const override;
  int direct() const override;               // 1 up, 2 down, 3 left, 4 right
  base::Weak<SceneObject> targetEnemy;       // whom he faces while he moves
  base::Weak<SceneObject> targetReadyEnemy;  // whom he faces while he stands

  // ---- Buttons.
  void EnableButton(const std::string& name, std::optional<double> ticks = {}) override;
  void DisableButton(const std::string& name) override;
  void ClearButtonDown() override;
  void ChangeButtonPeriod(const std::string& name, int period);
  // One of the same id is replaced. They are matched in the order in which they came.
  void AddKeyTable(const std::string& id, std::vector<KeyStep> keys);
  void DelKeyTable(const std::string& id);

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 protected:
  static constexpr double kLookAhead = 20;  // frames
  virtual void UpdateTarget(double angle, double power, double lookAhead = kLookAhead);
  // Where he looks while he walks; none: where he goes.
  virtual std::optional<double> FacedAngle() const;
  double CheckAngle(double angle) const;  // in the directions in which he can walk
  std::optional<double> GetValueByName(std::string_view name) override;
  void ClearValueByName(std::string_view name) override;
  double orgAngle() const { return orgAngle_; }
  void SetStick(double angle, double power) {
    angle_ = orgAngle_ = angle;
    power_ = power;
  }
  bool IsAcceptInput() const;  // his present frame lets him
  // A combination is complete; others hear of it afterwards. It may bring another driver.
  virtual void OnKey(std::string_view /*id*/) {}
  // A button with a combination of its own, which one press completes.
  void AddKeyButton(const std::string& name, int period = 0);
  void AddButton(const std::string& name, int period = 0);
  bool HasButton(std::string_view name) const;
  bool IsButtonDown(std::string_view name) const;
  void UpdateButton(std::string_view name, bool down);

  std::optional<int> clickTimes_;     // blows that wait for a frame that takes them; none: no blows
  std::optional<double> clickAngle_;  // where the stick pointed at the last press

 private:
  struct HandleButton {
    std::string id;
    bool down = false, enable = true;
    int tick = 0;                     // of the last press
    int period = 0, repeatFrame = 0;  // frames
    int ending = 0;                   // the call that disables it; 0: it stays
  };
  struct CombineKey {
    std::string id;
    std::vector<KeyStep> keys;
    std::size_t index = 0;  // of the next step; 0: not begun
  };

  void PressAsWritten(const base::Value& record);
  bool BeginSlide();
  void EndSlide();
  void LeanCamera(double angle, double power);
  double AngleTo(const SceneObject& other) const;
  HandleButton* Find(std::string_view name);
  void EndAfter(HandleButton& button, std::optional<double> ticks);
  void HoldButtons();
  void Match(const std::string& key, KeyStep::Event event, double held = 0);

  bool isDown_ = false, slide_ = false;
  double angle_ = 0, orgAngle_ = 0, power_ = 0;
  int slideCall_ = 0;
  mutable base::Weak<SceneObject> nearest_;
  mutable int nearestTick_ = -1;
  KeyBoardCtrl told_;  // by a script

  std::vector<HandleButton> buttons_;
  std::vector<CombineKey> tables_;
};

// The nearest fighter of another camp who can be hit; null: none.
SceneObject* NearestEnemy(const SceneObject& fighter);
bool IsEnemy(const SceneObject& fighter, const SceneObject& other);

}  // namespace control
