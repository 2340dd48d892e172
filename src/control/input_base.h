// input_base.h
// Steers a fighter who gets no orders: he fidgets when he waits too long, and goes on after a blow
// as its data says. All drivers stand on it.
#pragma once

#include <string>

#include "world/neighbours.h"

namespace control {

using world::Condition;
using world::SceneObject;

class InputBase : public world::InputDriver {
 public:
  void SetTarget(SceneObject* target) override { target_ = target; }
  SceneObject* target() const { return target_; }
  void Start() override;
  void Stop() override;
  void Release() override;
  void Update() override;
  bool isActive() const override { return isActive_; }

  bool Check(std::span<const Condition> conditions) override;
  void ClearCheck(std::span<const Condition> conditions) override;
  bool ProcessHitAction(bool hit, const world::FrameRecord& frame) override;

  // Whether the controls are shown, where there are any.
  bool visible() const { return visible_; }
  virtual void SetVisible(bool visible) { visible_ = visible; }

 protected:
  base::Scope* subscriptions() override;
  // What conditions ask for by name; none: nobody here knows it.
  virtual std::optional<double> GetValueByName(std::string_view /*name*/) { return {}; }
  virtual void ClearValueByName(std::string_view /*name*/) {}
  void ResetReadyActionTime() { readyActionTime_ = READYPLAYACTIONTIME; }
  int frameCount() const { return frameCount_; }

 private:
  static constexpr int READYPLAYACTIONTIME = 300;  // frames

  SceneObject* target_ = nullptr;
  bool isActive_ = true, visible_ = true;
  int frameCount_ = 0, readyActionTime_ = READYPLAYACTIONTIME;
  base::Handle<> actions_;
};

}  // namespace control
