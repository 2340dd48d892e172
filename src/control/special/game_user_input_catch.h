// game_user_input_catch.h
// The controls of catch stages: one button catches an enemy and throws him. Who lands in a jail, or
// close before one, stays there, and when all do, the stage is won. While the hero carries somebody,
// the net that a throw from there would reach is lit.
#pragma once

#include <set>

#include "control/game_user_input_device.h"
#include "control/special/net_light.h"

namespace control {

class GameUserInputCatch : public GameUserInputDevice {
 public:
  static constexpr int kScore = 100;  // for each who is jailed

  // The level's key `prisons` lists the jails, each as [min x, max x, min z, max z], and `nets` the
  // scenery that is seen there.
  explicit GameUserInputCatch(Desk desk, Joystick::Mode mode = Joystick::MODE_FIX);

  void Update() override;
  void Release() override;

  // A point on the ground lies in a jail. Fractions are cut, and the edges do not count.
  bool checkin(double x, double z) const;
  bool IsCaughtAt(const world::Vector& landed) const;  // in a jail, or rolls into one
  const std::set<std::string>& catchMonster() const { return catchMonster_; }  // ids
  int left() const;                                    // who is still free
  // That a throw from here would reach.
  world::DisplayObject* aimedNet() const;

 private:
  void OnKey(std::string_view id) override;
  void OnAction(base::Event& event);
  void OnLanded(SceneObject& enemy);
  void SitDown(SceneObject& enemy) const;
  bool IsFree(const world::Vector& seat) const;

  struct Jail {
    double minX, maxX, minZ, maxZ;
  };
  std::vector<Jail> jails_;
  std::vector<std::string> nets_;
  std::set<std::string> catchMonster_;
  NetLight light_;
};

}  // namespace control
