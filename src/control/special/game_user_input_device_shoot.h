// game_user_input_device_shoot.h
// The controls of shooter stages. The hero goes ahead by himself, slower or faster as the stick
// says, and always looks there; the stick shifts him aside, and a button fires the present shell.
// One kind of field runs along +z, the other along +x.
#pragma once

#include "control/game_user_input_device.h"

namespace control {

class GameUserInputDeviceShoot : public GameUserInputDevice {
 public:
  explicit GameUserInputDeviceShoot(Desk desk, Joystick::Mode mode = Joystick::MODE_FIX);

  void SetTarget(SceneObject* target) override;
  void Update() override;
  void UpdateJoystick(double angle, double power, std::optional<double> source = {}) override;

  // {url, speed, attack, scale, effectId}; the url is a whole path.
  void ChangeZiDan(const base::Value& shell);
  // The camera goes on no longer: at rest the hero stands. Along +x he runs on.
  void ShootStop() { cameraStop_ = !field_.alongX; }

 protected:
  struct Field {
    bool alongX;
    double facing, lookAhead;  // frames
    int attackJianGe;          // ticks between two shots
    bool keepsInView;          // the hero in the picture
    base::Value muzzles;       // what a shot plays, by `effectId`
  };
  GameUserInputDeviceShoot(Desk desk, Joystick::Mode mode, const Field& field);

 private:
  void OnKey(std::string_view id) override;
  void Steer();
  void Shoot();
  void Send(world::SceneObject& bullet) const;
  world::Vector FindGun() const;

  const Field field_;
  base::Value zidan_;
  world::Vector gunOffset_;  // of the last shot
  int bulletIDIndex_ = 0, attackFrame_ = 0;
  bool cameraStop_ = false;
  std::string angleMode_;  // as the hero had it before
};

class GameUserInputDeviceShoot1 : public GameUserInputDeviceShoot {
 public:
  explicit GameUserInputDeviceShoot1(Desk desk, Joystick::Mode mode = Joystick::MODE_FIX);
};

}  // namespace control
