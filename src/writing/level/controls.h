// controls.h
// Actions on the hero's controls, and on what is seen and heard.
#pragma once

#include "writing/effects.h"
#include "writing/level/actions.h"

namespace writing {

// The names that go with the field "input" of "setUserInput".
inline constexpr std::string_view kDevices[] = {
    "GameUserInputDeviceUI",     "GameUserInputDeviceFight2D",
    "GameUserInputDevicePoint",  "GameUserInputDeviceParkour",
    "GameUserInputCatch",        "GameUserInputDeviceShoot",
    "GameUserInputDeviceShoot1", "GameUserAiInput"};
inline constexpr Meaning kDevice{"input device", kDevices};
// One list for all actions on buttons, since they take "buttonID" from OfButton.
inline constexpr std::string_view kButtons[] = {"attack", "attackK0", "help", "jump", "wushuang"};
inline constexpr Meaning kButton{"button", kButtons};

struct SetUserInput {
  static constexpr Title kTitle{"setUserInput", "the hero gets other controls"};
  std::string input;
  void Fields(auto&& field) { field("input", input, Needed(kDevice)); }
};

// ---- Lessons, for players who are here for the first time.
struct JoystickTip {
  static constexpr Title kTitle{"joystickTip", "a hand shows the stick, to newcomers only"};
  // True unless the level says otherwise; a level that wants to end the tip itself has
  // "removeJoystickTip".
  bool autoRemove = true;
  void Fields(auto&& field) { field("autoRemove", autoRemove); }
};
// No fields of its own. "type" and "delay" come from Action, as for every kind in the table.
struct RemoveJoystickTip : Plain {
  static constexpr Title kTitle{"removeJoystickTip", "it goes"};
};
// The shared part of the button actions. It has no title, so it is not an action by itself.
struct OfButton {
  std::string buttonID;
  void Fields(auto&& field) { field("buttonID", buttonID, Needed(kButton)); }
};
struct ButtonTip : OfButton {
  static constexpr Title kTitle{"buttonTip", "a hand shows a button, to newcomers only"};
  bool autoRemove = true, buttonOkShow = false;
  int typeTip = 0;
  // Hides the Fields of OfButton, so it calls it first; otherwise "buttonID" would be neither read
  // nor required.
  void Fields(auto&& field) {
    OfButton::Fields(field);
    field("autoRemove", autoRemove);
    field("typeTip", typeTip, {"0 press, 1 hold"});
    field("buttonOkShow", buttonOkShow);
  }
};
// It names its button, whereas "removeJoystickTip" needs no name: there is one stick but several
// buttons.
struct RemoveButtonTip : OfButton {
  static constexpr Title kTitle{"removeButtonTip", "it goes"};
};

// ---- Buttons.
struct SwitchButton : OfButton {
  // False when missing: the switch is then for every player, not for newcomers alone.
  bool guide = false;
  void Fields(auto&& field) {
    OfButton::Fields(field);
    field("guide", guide, {"only for players who are here for the first time"});
  }
};
// This and the next one have the same fields and differ in their title alone. The names are in
// small letters in the levels too.
struct EnableButton : SwitchButton {
  static constexpr Title kTitle{"enablebutton", "a button may be pressed"};
};
struct DisableButton : SwitchButton {
  static constexpr Title kTitle{"disablebutton", "a button may not be pressed"};
};
struct SetButtonOk : OfButton {
  static constexpr Title kTitle{"setbuttonok", "\"wushuang\": the special mode is ready"};
};
struct SetMasterSlide {
  static constexpr Title kTitle{"setMasterSlide",
                                "whether the hero slides on when the stick is let go"};
  // Empty until it is read, so that a missing "slide" does not pass for false.
  std::optional<bool> slide;
  void Fields(auto&& field) { field("slide", slide, Needed()); }
};
struct SetParkourParam {
  static constexpr Title kTitle{"setparkourparam", "how a runner runs and jumps"};
  // None is needed: a level may change the jump and leave the speed out. What is left out stays
  // empty and differs from 0.
  std::optional<double> jumpSpeed, jumpWeight, maxSpeed;
  std::optional<int> jumpTotleTime;
  void Fields(auto&& field) {
    field("jumpSpeed", jumpSpeed);
    field("jumpWeight", jumpWeight);
    field("jumpTotleTime", jumpTotleTime);
    field("maxSpeed", maxSpeed);
  }
};

// ---- Comments, effects, sounds.
struct AddTitles {
  static constexpr Title kTitle{"addTitles", "comments run over the fight"};
  // Nothing here is needed. An action with its type alone has addType 0, runs along x (dir 0), and
  // has 0 for both positions.
  int addType = 0, dir = 0, curNum = 0;
  double startPositionX = 0, endPositionX = 0;
  void Fields(auto&& field) {
    field("addType", addType, {"1: as the hero walks on"});
    field("curNum", curNum);
    field("startPositionX", startPositionX);
    field("endPositionX", endPositionX);
    field("dir", dir, {"axis: 0 x, 1 y, 2 z"});
  }
};
struct PlayParticle {
  static constexpr Title kTitle{"playparticle", "a particle effect at a point"};
  std::string className;
  // The point is in whole numbers and is the origin if left out. isShowAll is a number and not a
  // bool: -1 tells that the level did not set it, apart from 0 and 1.
  int x = 0, y = 0, z = 0, isShowAll = -1;
  double angle = 0;
  void Fields(auto&& field) {
    field("className", className, Needed(kParticle));
    field("x", x);
    field("y", y);
    field("z", z);
    field("angle", angle, kDegrees);
    field("isShowAll", isShowAll);
  }
};
// Its fields are those of Sound; the title alone is added.
struct PlaySound : Sound {
  static constexpr Title kTitle{"playsound", "a sound, or one of several: {name: weight}"};
};
struct ChangeMusic {
  static constexpr Title kTitle{"changeMusic", "other music"};
  std::string url;
  void Fields(auto&& field) { field("url", url, Needed(kMusic)); }
};
struct AddFilter3D {
  static constexpr Title kTitle{"addFilter3d", "effects begin, such as filters"};
  // Whole descriptions of effects, while "delFilter3d" below takes nothing but a list of ids.
  EffectList filters;
  void Fields(auto&& field) { field("filters", filters, Needed()); }
};
struct DelFilter3D {
  static constexpr Title kTitle{"delFilter3d", "filters end"};
  std::vector<std::string> filters;
  void Fields(auto&& field) { field("filters", filters, Needed({"filter3DID"})); }
};

// ---- Changes of somebody, step by step.
struct ChangeObjectScale : ToSomebody, Change {
  static constexpr Title kTitle{"changeObjectScale", "somebody grows or shrinks"};
  // Both bases have a Fields, so a call to the inherited one would be ambiguous. This one joins
  // them, with "id" first.
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    Change::Fields(field);
  }
};
struct ChangeRotation : ToSomebody {
  static constexpr Title kTitle{"changeRotation", "somebody goes round a point"};
  // Used twice below: as the point to go round and as the direction of the axis. Each coordinate
  // may be missing on its own.
  struct Point {
    static constexpr Title kTitle{"a point", "a point or a direction"};
    std::optional<double> x, y, z;
    void Fields(auto&& field) {
      field("x", x);
      field("y", y);
      field("z", z);
    }
  };
  std::optional<Point> point, normal;
  // Empty if the level sets no limit, which is not the same as a limit of 0 degrees.
  std::optional<double> max;
  // The 0 is just a start value: "speed" is needed, so a level has to give it.
  double speed = 0;
  bool repeat = false;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("point", point);
    field("normal", normal, {"the axis; usually it stands upright"});
    field("max", max, kDegrees);
    field("speed", speed, Needed());
    field("repeat", repeat);
  }
};
struct ChangeObjectAttri : ToSomebody, ObjectAttri {
  static constexpr Title kTitle{"changeObjectAttri", "a number of somebody changes step by step"};
  // Ties the change to the event that reports its end. The Checker gathers this name: with "grow"
  // here, an event "changeObjectAttriOver" with eventID "grow" is known. It is not the "id" of an
  // event, which "removeEvent" uses.
  std::string eventID;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    ObjectAttri::Fields(field);
    field("eventID", eventID, {"for the event \"changeObjectAttriOver\""});
  }
};

using ControlActions =
    base::Kinds<SetUserInput, JoystickTip, RemoveJoystickTip, ButtonTip, RemoveButtonTip,
                EnableButton, DisableButton, SetButtonOk, SetMasterSlide, SetParkourParam,
                AddTitles, PlayParticle, PlaySound, ChangeObjectScale, ChangeRotation,
                ChangeObjectAttri, AddFilter3D, DelFilter3D, ChangeMusic>;

}  // namespace writing
