// game_user_input_catch.h
// The controls of catch stages: one button catches an enemy and throws him. Who lands in a jail
// stays there, and when all do, the stage is won.
#pragma once

#include <set>

#include "control/game_user_input_device.h"

namespace control {

class GameUserInputCatch : public GameUserInputDevice {
 public:
  static constexpr int kScore = 100;  // for each who is jailed

  // The level's key `prisons` lists the jails, each as [min x, max x, min z, max z].
  explicit GameUserInputCatch(Desk desk, Joystick::Mode mode = Joystick::MODE_FIX);

  // A point on the ground lies in a jail. Fractions are cut, and the edges do not count.
  bool checkin(double x, double z) const;
  const std::set<std::string>& catchMonster() const { return catchMonster_; }  // ids

 private:
  void OnKey(std::string_view id) override;
  void OnAction(base::Event& event);
  void OnLanded(SceneObject& enemy);
  void SitDown(SceneObject& enemy) const;
  bool IsFree(const world::Vector& seat) const;
  bool HasAll() const;

  std::set<std::string> catchMonster_;
};

}  // namespace control
