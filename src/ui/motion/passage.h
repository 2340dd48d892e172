// passage.h
// How a module or an item comes into sight and goes out of it by a tween. One at a time: a new one
// takes over from where the last one has come to.
//
// "FADE_OUT" leaves a point without colour, from which no "FADE_IN" would ever come up again. So
// the thing's own place is remembered, and put back once it is out of sight.
#pragma once

#include <optional>
#include <string>

#include "ui/widget.h"

namespace ui {

class Passage {
 public:
  bool running() const { return !key_.empty(); }
  bool hides() const { return hides_; }

  // Leads `node` away, or brings it up. `done` comes once it is there, perhaps inside the call, and
  // calls `End`.
  void Start(SLUIMaker& maker, const Ref<Node>& node, const Value& tween, bool hide,
             const base::Callback<>& done);
  void End(Node& node);
  // Where it has come to, without `done`.
  void Stop(SLUIMaker& maker);
  // The same, and the node stands at its own place again.
  void PutBack(SLUIMaker& maker, Node& node);
  const std::string& key() const { return key_; }

 private:
  struct Place {
    double x, y, scaleX, scaleY, alpha;
  };
  void Stand(Node& node) const;
  void Forget(Node& node);

  std::string key_;  // of the tween that runs
  bool hides_ = false, faded_ = false;
  std::optional<Place> place_;
};

// A tween as a description has it, with functions in place of the names of the sender's methods.
// The description itself keeps the names: its next opening may have another sender.
Value WithFunctions(const Value& tween, const Sender& sender);
// "callback" with "callbackArgs" as its one argument, if there are any.
void CallBack(const Value& tween);

}  // namespace ui
