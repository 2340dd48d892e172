// screen.h
// Actions of the stages with a HUD: the boss's life, the clock, texts, and the fire of a shooting
// stage.
#pragma once

#include "writing/level/controls.h"

namespace writing {

// The shared part of the actions that carry a time. It has no title, as it is not an action itself
// and stands in no list. The time is in frames, so 900 is half a minute.
struct OfTime {
  double time = 0;
  void Fields(auto&& field) { field("time", time, Needed(kFrames)); }
};
// Fields is inherited whole, so this differs from ShowStartTimer by its type and title alone.
struct ShowTimer : OfTime {
  static constexpr Title kTitle{"showTimer", "the clock counts down; a timer event ends the fight"};
};
struct HideTimer : Plain {
  static constexpr Title kTitle{"hideTimer", "the clock goes"};
};
// The clock and the timer events are separate things: the clock shows the time, an event ends the
// fight. More time on the clock therefore does not speak for an event unless eventID names it.
struct AddTime : OfTime {
  static constexpr Title kTitle{"addTime", "more time on the clock, and for these timer events"};
  std::vector<std::string> eventID;
  void Fields(auto&& field) {
    // Without this call the time would be lost, as this Fields hides the inherited one.
    OfTime::Fields(field);
    field("eventID", eventID, kEventName);
  }
};
struct ShowStartTimer : OfTime {
  static constexpr Title kTitle{"showStartTimer", "big seconds count down to the start"};
};

// It takes anybody that ToSomebody can name; isBoss of a placement is not asked for here.
struct ShowBossLife : ToSomebody {
  static constexpr Title kTitle{"showBossLife", "somebody's life stands on top of the screen"};
};
struct HideBossLife : Plain {
  static constexpr Title kTitle{"hideBossLife", "it goes"};
};
struct ShowTitlesEffect {
  static constexpr Title kTitle{"showTitlesEffect", "a text slides across the screen"};
  std::string text, buttonID;
  void Fields(auto&& field) {
    field("text", text, Needed());
    // It wears a ring meanwhile, and the text stands on a bar, where markup may colour its words.
    field("buttonID", buttonID, kButton);
  }
};
struct BackMapPlayEffect : Plain {
  static constexpr Title kTitle{"backMapPlayEffect", "a light wanders behind the scene"};
};
struct BackMapHideEffect : Plain {
  static constexpr Title kTitle{"backMapHideEffect", "it goes"};
};

struct ShowCameraBut {
  static constexpr Title kTitle{"showCameraBut",
                                "a button for the camera: each press does the next list"};
  // A list of lists: the first press does the first inner list, the second press the next. Actions
  // that belong to one press must therefore share an inner list.
  std::vector<Actions> cameraAction;
  void Fields(auto&& field) {
    field("cameraAction", cameraAction, Needed({"lists; \"uid\" is nobody in them"}));
  }
};
struct HideCameraBut : Plain {
  static constexpr Title kTitle{"hideCameraBut", "it goes"};
};

using ScreenActions =
    base::Kinds<ShowTimer, HideTimer, AddTime, ShowBossLife, HideBossLife, BackMapPlayEffect,
                BackMapHideEffect, ShowStartTimer, ShowTitlesEffect, ShowCameraBut, HideCameraBut>;

// ---- Those of a stage on which the hero fires.
struct CameraReach {
  // Either end may be given alone, as both are optional.
  static constexpr Title kTitle{"a reach", "how near the camera comes, and how far it goes"};
  std::optional<double> minDistance, maxDistance;
  void Fields(auto&& field) {
    field("minDistance", minDistance);
    field("maxDistance", maxDistance);
  }
};
struct CameraShootParam {
  static constexpr Title kTitle{"camerashootparam", "another reach for the camera"};
  // Held as a bare Value, so this struct does not say how the reach is written, unlike CameraReach
  // with its two named numbers.
  Value param;
  void Fields(auto&& field) { field("param", param, Needed()); }
};
// Its own title hides that of CameraReach, and its Fields calls the base first, so the reach is
// visited before look and postion.
struct CameraShootChange : CameraReach {
  static constexpr Title kTitle{"cameraShootChange", "the camera swings to another place"};
  Value look, postion;
  void Fields(auto&& field) {
    CameraReach::Fields(field);
    field("look", look);
    field("postion", postion);
  }
};
struct CameraShootStop : Plain {
  static constexpr Title kTitle{"cameraShootStop", "the camera stops, and the hero stands"};
};
struct ChangeZiDan {
  static constexpr Title kTitle{"changezidan", "the hero fires something else"};
  // What he fires is named as a class, so a shot is described by a Fighter like an opponent, and
  // its effectId says what it plays.
  std::string zidan;
  void Fields(auto&& field) { field("zidan", zidan, Needed(kClass)); }
};
using ShootActions = base::Kinds<CameraShootParam, CameraShootChange, CameraShootStop, ChangeZiDan>;

}  // namespace writing
