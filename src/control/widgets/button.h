// button.h
// A fight button. It may carry a charge that fills from below; a press counts when it is full and
// empties it. Tells the events of world::ButtonEvent.
#pragma once

#include <optional>

#include "control/widgets/touch_ground.h"
#include "platform/draw2d/tree/image.h"

namespace control {

class Button : public Container {
 public:
  using Texture = platform::draw2d::Texture;
  Button(const TouchGround& ground, const base::Ref<Texture>& normal,
         const base::Ref<Texture>& down, const base::Ref<Texture>& buffer = {});

  void Start();
  void Stop();    // lets go of a finger that is on it
  void Update();  // once in each frame of the hero
  void SetShown(bool shown);
  // While something stands behind it that the player should see.
  void SetClear(bool clear) { isClear_ = clear; }
  double shade() const { return shade_; }  // of its pictures
  void SetEnable(bool enable);
  bool enable() const { return enable_; }

  // The charge; 0 at most: it has none.
  int bufferNow() const { return bufferNow_; }
  int bufferMax() const { return bufferMax_; }
  void SetBufferNow(double now);
  void SetBufferMax(double most);
  bool IsReady() const { return bufferMax_ == 0 || bufferNow_ >= bufferMax_; }
  bool mouseDown() const { return touchID_ >= 0; }
  // The press that is being told came to nothing: it costs no charge.
  void KeepCharge() { keepsCharge_ = true; }

  // Widens where a press may begin: an offset, and what is added to its size.
  std::optional<platform::draw2d::Rect> activeRect;
  // A press lasts as long as its finger is down, up to half a button beside it, and begins anew
  // when that comes back from farther away.
  bool isGrip = false;

 private:
  enum Status { STATUS_NONE, STATUS_DOWN, STATUS_UP, STATUS_BUFFER };
  void OnPointer(platform::app::PointerEvent& event);
  bool Takes(Point at) const;  // a new finger
  bool Holds(Point at) const;  // the one that has pressed it
  void Press();
  void LetGo();
  void Evaluate();
  void Fade();

  TouchGround ground_;
  base::Ref<platform::draw2d::Image> buffer_, down_, normal_;
  base::Ref<Container> fill_;
  Status status_ = STATUS_NONE;
  int touchID_ = -1, strayed_ = -1;  // fingers: on it, and gone from it but still down
  int bufferNow_ = 0, bufferMax_ = 0;
  bool isStarted_ = false, enable_ = true, keepsCharge_ = false, isClear_ = false;
  double shade_ = 1;
};

}  // namespace control
