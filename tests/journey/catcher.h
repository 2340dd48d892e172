// catcher.h
// Plays a catch stage as the button invites one to: walks up to the nearest free opponent, lifts
// him, carries him to a throw's length before the nearer net, and throws.
//
//   Catcher catcher(driver, fights.world);
//   while (…) { catcher.Act(); driver.Step(); }
#pragma once

#include <cmath>
#include <deque>
#include <numbers>

#include "camera/camera.h"
#include "control/game_user_input_device.h"
#include "platform/app/driver.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

class Catcher {
 public:
  // `late`: frames from what he sees to what he does. He halfway foresees where he himself will be.
  Catcher(platform::app::Driver& driver, world::World& world, int late = 0)
      : driver_(driver), world_(world), late_(late) {}

  void Act() {
    Look();
    orders_.push_back(hands_);
    if (int(orders_.size()) <= late_) return;
    Do(orders_.front());
    orders_.pop_front();
  }
  void Rest() {  // both hands off
    orders_.clear();
    Do({});
  }

 private:
  using Vector = world::Vector;
  struct Hands {
    bool steers = false, presses = false;
    double x = 0, y = 0;  // of the thumb, from the middle of the stick
  };
  static constexpr Vector kNets[] = {{170, 0, 320}, {1430, 0, 320}};

  void Look() {
    hands_ = {};
    const auto hero = world_.master.Lock();
    if (!hero || hero->life() <= 0) return;
    me_ = hero->place() + (hero->place() - last_) * (late_ * 0.5);
    last_ = hero->place();
    if (hero->catchSlave) return Carry();
    aims_ = 0;
    constexpr double kReach = 110;
    if (const auto* enemy = Nearest()) Press(Go(enemy->place() - me_) < kReach);
  }
  // To a throw's length before the nearer net, on the side of the stall; there he turns to it.
  void Carry() {
    constexpr double kThrow = 260, kNear = 50;
    constexpr int kTurn = 3;
    const bool right = me_.x > 800;
    const Vector net = kNets[right ? 1 : 0] - me_;
    if (aims_ == 0 && Go(net + Vector{right ? -kThrow : kThrow, 0, 0}) > kNear) return;
    Go(net);
    Press(++aims_ > kTurn);
  }
  const world::SceneObject* Nearest() const {
    const world::SceneObject* nearest = nullptr;
    const auto far = [&](const world::SceneObject& other) {
      return std::hypot(other.x() - me_.x, other.z() - me_.z);
    };
    world_.scene.Each([&](world::DisplayObject& object) {
      const world::SceneObject* other = object.AsSceneObject();
      const bool isFree = other && other->groupID() == "monster" && other->isBeAttacked != 0;
      if (isFree && (!nearest || far(*other) < far(*nearest))) nearest = other;
      return true;
    });
    return nearest;
  }

  // With a thumb on the stick, whose upper end points where the camera looks. Answers how far it
  // is.
  double Go(const Vector& way) {
    constexpr double kDegree = std::numbers::pi / 180, kFull = 60;
    const auto camera = world_.scene.camera().as<camera::Camera>();
    const double angle = std::atan2(-way.z, way.x) - (90 + camera->angle()) * kDegree;
    hands_.steers = true;
    hands_.x = kFull * std::cos(angle);
    hands_.y = kFull * std::sin(angle);
    return std::hypot(way.x, way.z);
  }
  void Press(bool wants) { hands_.presses = wants && ++frame_ % 8 < 3; }

  void Do(const Hands& hands) {
    const auto hero = world_.master.Lock();
    const auto device = hero ? hero->input().as<control::GameUserInputDevice>() : nullptr;
    if (!device) return;
    const auto stick = device->joystick->ToStage({});
    if (hands.steers && !done_.steers) driver_.Press({stick.x, stick.y});
    if (!hands.steers && done_.steers) driver_.Release({stick.x, stick.y});
    if (hands.steers) driver_.Move({stick.x + hands.x, stick.y + hands.y});
    if (hands.presses != done_.presses) {
      platform::app::KeyEvent event('I', hands.presses);
      driver_.app.keys.Send(event);
    }
    done_ = hands;
  }

  platform::app::Driver& driver_;
  world::World& world_;
  const int late_;
  Vector me_, last_;  // where he sees himself, and where he was
  Hands hands_, done_;
  std::deque<Hands> orders_;
  int frame_ = 0, aims_ = 0;
};
