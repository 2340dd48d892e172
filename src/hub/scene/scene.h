// scene.h
// The 3D view of the hub, as the screen steers it: who stands under the lamp, and what stands
// beside him.
#pragma once

#include <optional>
#include <string>

#include "base/events/callback.h"
#include "platform/draw2d/geometry.h"
#include "platform/draw3d/scene/space.h"

namespace hub {

using platform::draw2d::Point;
using platform::draw2d::Rect;
using platform::draw3d::Vec3;

enum class Side { None, Left, Right };

class Scene : public base::Counted {
 public:
  // Where a hero stands and how he is looked at; screens that borrow him write it.
  struct Pose {
    Vec3 pos{-30, -120, 0};
    float roleScale = 1.42f;
    float camTiltAngle = 0, yaw = 0;  // degrees
  };

  // What it tells. Somebody stands there, or nobody can be shown:
  base::Callback<> onHideLoadTip;
  // A change of heroes or an action has ended:
  base::Callback<> onMoveOver;
  // Somebody who sleeps has come, or leaves:
  base::Callback<bool> onAsleep;
  // The book is seen there, in surface units; empty: there is none to touch.
  base::Callback<const Rect&> onBook;

  // The hub is not in front: nobody gets bored.
  bool isStop = false;

  // `id`: of the model; of who still sleeps, the picture. Without sides all happens in place.
  virtual void showPMKById(bool awake, const std::string& id, Side runOut, Side runIn) = 0;
  virtual bool isAwake() const = 0;    // who was asked for last
  virtual bool isPlayAct() const = 0;  // an action, a run or a change is under way
  virtual bool isRunning() const = 0;  // somebody comes or leaves
  virtual void ChangeAction() = 0;     // the next thing that he does when he is touched
  virtual void babyGrowUp() = 0;       // who sleeps wakes up when he is shown the next time

  virtual void stopPMK() = 0;
  virtual void restartPMK() = 0;
  virtual void setPMKProperty(const Pose& pose) = 0;
  virtual std::optional<Point> get3DPositionTo2D() const = 0;

  // The book of the practice fight.
  virtual void AddBook() = 0;
  virtual void openBook() = 0;
  virtual void CloseBook() = 0;

  // The chest with what was earned while the player was away. It takes all touches on the hero.
  virtual void AddChest() = 0;
  virtual bool hasChest() const = 0;
  virtual void GetOfflineAward(base::Callback<> claim) = 0;  // opens it; `claim` follows once

  // Book and chest; they would stand in the way of a hero who is looked at closely.
  virtual void showProps(bool visible) = 0;

  virtual void disposeAll() = 0;
};

}  // namespace hub
