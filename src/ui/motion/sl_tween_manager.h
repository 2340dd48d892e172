// sl_tween_manager.h
// Everything that moves in the user interface, as data describes it:
//
//   {time: 0.25, config: [["x", "now", "centerx"], …] or "FADE_IN", transition: "easeOut"}
#pragma once

#include <string>

#include "base/events/callback.h"
#include "platform/draw2d/tree/node.h"

namespace ui {

class SLUIMaker;

class SLTweenManager {
 public:
  explicit SLTweenManager(SLUIMaker& maker) : maker_(maker) {}

  // `tween` as above, with "onUpdate", "onUpdateArgs" and "clipRect" when it has them; callbacks in
  // it are functions. Gives a key, or "" when nothing moves: `done` was called inside the call
  // then.
  std::string AddTweenItem(const base::Ref<platform::draw2d::Node>& target,
                           const base::Value& tween, const base::Callback<>& done = {});
  // Where it has come to, without `done`.
  void RemoveTween(std::string_view key);

 private:
  SLUIMaker& maker_;
};

}  // namespace ui
