// game_user_input_device.h
// The hero's controls: stick and fight buttons on the screen, keys and pads beside them. All lead
// into the same buttons, and stages of every kind build theirs on it.
#pragma once

#include <functional>
#include <span>

#include "control/control_source.h"
#include "control/handle_input_base.h"
#include "control/widgets/button.h"
#include "control/widgets/count_down.h"
#include "control/widgets/joystick.h"
#include "world/fight_order.h"

namespace device {
class Equipment;
}
namespace platform::native {
class Extensions;
}

namespace control {

// What the controls need of the rooms round them. Slots may be empty: then nothing is shown or
// sent.
struct Desk {
  platform::app::Application& app;
  device::DeviceManager& layers;
  device::Equipment& equipment;
  const platform::native::Extensions& extensions;
  Joystick::Picture picture;
  base::Ref<Container> hud = {};  // of the stage, for what flies over the fight
  world::FightOrder order = {};
  base::Value level = {};
  std::function<void(const std::string& text)> caption = {};
  std::function<void(int type)> GivePhpAsk = {};  // 1: an assist is paid
  std::function<void(const std::string& prop,
                     std::function<void(const base::Ref<platform::draw2d::Texture>&)>)>
      GetPropTexture = {};
  std::function<std::string(std::string_view key)> text = {};  // captions of the fight
  std::function<base::Ref<CountDown>()> countDown = {};        // one that is more than digits
};

// A fight button as a device describes it.
struct ButtonRow {
  std::string_view id, picture, pad;
  bool visible = true;
  double x = 0, y = 0;  // from the lower right corner
  std::optional<platform::draw2d::Rect> activeRect = {};
};

class GameUserInputDevice : public HandleInputBase {
 public:
  explicit GameUserInputDevice(Desk desk, Joystick::Mode mode = Joystick::MODE_FIX);
  ~GameUserInputDevice() override;

  // Becomes the hero, whom the camera follows, and stays it whoever steers him later.
  void SetTarget(SceneObject* target) override;
  // They work from their start on, but only while they are shown.
  void Start() override;
  void Stop() override;
  void Update() override;
  void Release() override;
  void SetVisible(bool visible) override;
  void UpdateJoystick(double angle, double power, std::optional<double> source = {}) override;
  void EnableJoystick(bool enabled) override;  // off while the AI plays
  void EnableButton(const std::string& id, std::optional<double> ticks = {}) override;
  void DisableButton(const std::string& id) override;

  // Hints of the tutorial, one at a time. A caption praises the player once he has done what they
  // ask for. Whoever shows them hears "tip" whenever another one stands, or none.
  static constexpr char TIP[] = "tip", kStick[] = "joystick";
  void ShowJoystickTip(bool autoRemove = true);
  void HideJoystickTip();
  void ShowButtonTip(const std::string& id, bool autoRemove = true, int type = 0,
                     bool whenReady = false);
  void HideButtonTip();
  const std::string& buttonTipID() const { return buttonTipID_; }
  std::string tip() const { return joystickTip_ ? kStick : buttonTipID_; }
  // Whether the player could do now what a hint about it asks for.
  bool CanUse(std::string_view id) const;
  // Of the stick or a button, on the surface.
  platform::draw2d::Rect AreaOf(std::string_view id) const;
  // Pictures of the keys that stand for it; none on devices without them.
  std::vector<std::string_view> KeysOf(std::string_view id) const;

  const base::Ref<Joystick> joystick;

 protected:
  void InitButton(std::span<const ButtonRow> rows);
  Button* GetButtonByName(std::string_view id) const;
  void MoveButton(std::string_view id, double x);  // with its key
  void TryAutoHideButtonTip(const std::string& id, int type);
  void Caption(std::string_view key, std::string_view usual = "") const;  // of the fight's texts
  double CameraAngle() const;                // where it looks along the ground
  // A listener for which the event alone counts.
  base::Callback<base::Event&> Heard(std::function<void()> call);
  // What flies over the fight, and where something of the screen stands in it.
  Container& overlay() const { return desk_.hud ? *desk_.hud : *buttonContain_; }
  Point InOverlay(const Button& button) const;  // its middle

  Desk desk_;
  TouchGround ground_;
  double scale_ = 1, inputAlpha_ = 1;
  struct Widget {
    std::string id;
    base::Ref<Button> button;
    base::Ref<platform::draw2d::Image> key;  // its cap, on a desktop
  };
  std::vector<Widget> buttons_;
  base::Ref<Container> buttonContain_;
  bool runsAhead_ = false;  // the hero, also when nobody touches the stick
  int buttonTipType_ = 0;
  bool guideSkill_ = false;
  struct Tip {
    std::string buttonID;
    bool autoRemove = true;
    int type = 0;
  };
  std::optional<Tip> showTipObj_;  // one that waits for a full charge

 private:
  base::Ref<platform::draw2d::Image> AddKeyOf(std::string_view id, const Button& button);
  void AddKeysOfStick();
  void SetShown(std::string_view id, bool shown);
  void OnJoystick(base::Event& event);
  void OnPad(std::string_view label, double value);
  void ApplyDirections();
  void Rest();
  void LetFightersShine();

  bool isStarted_ = true;
  std::vector<platform::draw2d::Rect> bodies_;  // of all fighters, on the surface
  base::Ref<ControlSource> gameInput_;
  std::vector<std::pair<std::string, std::string>> buttonMap_;  // pad label, button
  std::vector<std::string_view> directions_;                    // held, in the order of the presses
  bool joystickTip_ = false, joystickTipAutoRemove_ = false, buttonTipAutoRemove_ = false;
  std::string buttonTipID_;
};

}  // namespace control
