// slots.h
// What rooms above do for the game. They fill their slots at the program's start; until then a slot
// does nothing and answers "no", so every room works and is tested without those above it.
//
//   game.slots.guide.isShown = [this] { return running_; };
#pragma once

#include <functional>
#include <string>

#include "base/events/callback.h"
#include "base/value/value.h"

namespace core {

template <class Signature>
class Slot;

template <class Answer, class... Args>
class Slot<Answer(Args...)> {
 public:
  template <class F>
    requires std::is_invocable_r_v<Answer, F&, Args...>
  Slot& operator=(F function) {
    function_ = std::move(function);
    return *this;
  }
  Answer operator()(Args... args) const {
    return function_ ? function_(std::forward<Args>(args)...) : Answer();
  }
  bool filled() const { return bool(function_); }

 private:
  std::function<Answer(Args...)> function_;
};

// Who waits for the loading screen hears its states "showok" and "hideok", or only its end.
struct PctCall {
  base::Callback<const std::string&> onState = {};
  base::Callback<> onHidden = {};
};

// What the loading screen shows: a bar that runs to so many per cent in some seconds, and a line
// below.
struct Loading {
  double percent = 99, seconds = 10;
  std::string info = {};
  int picture = 1;  // behind it; -1: any
  PctCall callBack = {};
  bool hide = false;  // afterwards
  int tween = -1;     // -1: it doesn't fade
  std::string added = " ";  // in place of `info`, while it stands
};

// A text that the player is to type, in an editor above the screen.
struct InputBox {
  base::Callback<const std::string&, bool> callBack;  // the text; was it confirmed?
  std::string text = {};
  bool multiline = false;
  int maxChars = 0;           // 0: any number
  std::string restrict = {};  // the characters that are allowed; empty: all
  std::string prompt = {};
  bool asPassword = false;
  std::string keyboardType = "default", returnKeyType = "done";
};

struct Slots {
  Slot<void(Loading)> ShowPct;
  Slot<void(double seconds, PctCall callBack, int tween)> HidePct;

  Slot<void(const InputBox&)> ShowInputTextBox;
  Slot<void()> HideInputTextBox;

  // The bubble that explains what lies under a finger, in game units.
  Slot<void(const std::string& text, int x, int y)> ShowExplain;
  Slot<void()> HideExplain;

  Slot<void()> Heartbeat;  // asks the server for news now

  Slot<void()> StartReminders;  // the player is in the game: remind him when he is away

  struct Guide {  // the tutorial
    Slot<void()> GuideStart, GuideRelease;  // goes on where the player stands; stops
    Slot<bool()> isShown;  // and holds the back key
    Slot<void(const base::Value& step)> ShowMask;  // the screen that the step points at is ready
    Slot<void(const std::string& key, bool success)> ClickResult;
  } guide;

  struct Panels {  // those described by the server
    Slot<void(const std::string& name, const base::Value& parameters, base::Callback<> failed)>
        CallCbCreateUI;
    Slot<void(bool success)> CallCBResult;
    Slot<bool()> IsModuleRun;
    Slot<void()> ReleaseLastModule;
  } panels;

  struct SetUserName {  // the dialog for the first nickname
    Slot<bool()> hasInit;
    Slot<void()> closeMe;
  } setUserName;

  struct Channel {  // the store that the game came from
    Slot<void()> DoLogout;
    Slot<void()> exit;  // asks the player, then leaves the program
    Slot<void()> EnterForumCenter;
  } channel;
};

}  // namespace core
