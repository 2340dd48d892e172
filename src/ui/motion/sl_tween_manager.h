// sl_tween_manager.h
// Everything that moves in the user interface, as data describes it:
//
//   {time: 0.25, config: [["x", "now", "centerx"], …], transition: "easeOut"}
//
// Each entry leads a property from one value to another. Values are numbers, layout expressions
// ("shop.@title.x@" is an item of another module), or words: "now" is where the thing stands,
// "centerx" and "centery" put it into the middle of the stage, "stageCenterx" and "stageCentery"
// are that middle. "FADE_IN" and "FADE_OUT" are whole configurations: they grow a window out of the
// middle of the stage, and draw it back into it.
#pragma once

#include <map>
#include <string>

#include "platform/draw2d/motion/tween.h"
#include "ui/motion/mask_move.h"

namespace ui {

class SLTweenManager {
 public:
  explicit SLTweenManager(SLUIMaker& maker) : maker_(maker) {}

  // Also in `tween`: "onUpdate" with its "onUpdateArgs", a function. Gives a key, or "" when
  // nothing moves: then `done` was called inside the call. Throws for a property that cannot be
  // led.
  std::string AddTweenItem(const Ref<Node>& target, const Value& tween,
                           const base::Callback<>& done = {});
  // Where it has come to, without `done`.
  void RemoveTween(Text key);

 private:
  struct Running {
    Ref<platform::draw2d::Tween> tween;
    Ref<MaskMove> mask;
  };
  static Running Make(const Ref<Node>& target, const Value& tween);
  void OnEnd(const std::string& key, bool complete, const base::Callback<>& done);

  SLUIMaker& maker_;
  std::map<std::string, Running, std::less<>> running_;
  int made_ = 0;
};

}  // namespace ui
