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
#include "tests/journey/players/scripted_player.h"

class Catcher : public ScriptedPlayer {
 public:
  // `late`: frames from what he sees to what he does. He halfway foresees where he himself will be.
  Catcher(platform::app::Driver& driver, world::World& world, int late = 0)
      : ScriptedPlayer(driver, world), late_(late) {}

  void Act() {
    Look();
    orders_.push_back(order_);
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
  struct Order {
    bool steers = false, presses = false;
    double x = 0, y = 0;  // of the thumb, from the middle of the stick
  };
  static constexpr Vector kNets[] = {{170, 0, 320}, {1430, 0, 320}};

  void Look() {
    order_ = {};
    const auto hero = world_.master.Lock();
    if (!hero || hero->life() <= 0) return;
    me_ = hero->place() + (hero->place() - last_) * (late_ * 0.5);
    last_ = hero->place();
    if (hero->catchSlave) return Carry();
    aims_ = 0;
    constexpr double kReach = 110;
    const world::SceneObject* enemy = Nearest([this](const world::SceneObject& other) {
      const Vector way = other.place() - me_;
      return other.isBeAttacked != 0 ? std::optional(std::hypot(way.x, way.z)) : std::nullopt;
    });
    if (enemy) Press(Go(enemy->place() - me_) < kReach);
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

  // With a thumb on the stick, whose upper end points where the camera looks. Answers how far it
  // is.
  double Go(const Vector& way) {
    constexpr double kDegree = std::numbers::pi / 180, kFull = 60;
    const auto camera = world_.scene.camera().as<camera::Camera>();
    const double angle = std::atan2(-way.z, way.x) - (90 + camera->angle()) * kDegree;
    order_.steers = true;
    order_.x = kFull * std::cos(angle);
    order_.y = kFull * std::sin(angle);
    return std::hypot(way.x, way.z);
  }
  void Press(bool wants) { order_.presses = wants && ++frame_ % 8 < 3; }

  void Do(const Order& order) {
    const auto hero = world_.master.Lock();
    const auto device = hero ? hero->input().as<control::GameUserInputDevice>() : nullptr;
    if (!device) return;
    const auto stick = device->joystick->ToStage({});
    if (order.steers && !done_.steers) driver_.Press({stick.x, stick.y});
    if (!order.steers && done_.steers) driver_.Release({stick.x, stick.y});
    if (order.steers) driver_.Move({stick.x + order.x, stick.y + order.y});
    Hold('I', order.presses);
    done_ = order;
  }

  const int late_;
  Vector me_, last_;  // where he sees himself, and where he was
  Order order_, done_;
  std::deque<Order> orders_;
  int frame_ = 0, aims_ = 0;
};
