// world_event.h
// What happens in a fight. The world's clock, the running stage, its objects and their drivers are
// event sources; levels name some of these events in their scripts, so each event's text is the
// name of its constant.
#pragma once

#include "base/events/event.h"

namespace world {

struct WorldEvent {
  // ---- Of any object.
  static constexpr char COMPLETE[] = "complete";      // the model is there, the first action plays
  static constexpr char LOAD_ERROR[] = "LOAD_ERROR";  // there will be no model
  static constexpr char RELEASE[] = "RELEASE";
  static constexpr char SET_ASIDE[] = "SET_ASIDE";          // its scene makes room for another
  static constexpr char CHANGE_ACTION[] = "CHANGE_ACTION";  // {oldAction, newAction}
  static constexpr char LOAD_ANIMATION_OK[] = "LOAD_ANIMATION_OK";
  static constexpr char LOAD_ANIMATION_ERROE[] = "LOAD_ANIMATION_ERROE";

  // ---- Of fighters. HIT and HITED carry a HitReport.
  static constexpr char HIT[] = "HIT";      // it has hit somebody
  static constexpr char HITED[] = "HITED";  // it was hit
  static constexpr char DIE[] = "DIE";
  static constexpr char BE_CATCH[] = "BE_CATCH";
  static constexpr char CHANGE_LIFE[] = "CHANGE_LIFE";
  static constexpr char COMBOHIT[] = "COMBOHIT";      // the count
  static constexpr char SCORE[] = "SCORE";            // the new score
  static constexpr char PROP_SCORE[] = "PROP_SCORE";  // what was picked up
  static constexpr char WUSHUANG_POWER[] = "WUSHUANG_POWER";  // what the gauge gained
  static constexpr char WUSHUANGMINUS[] = "WUSHUANGMINUS";    // the special mode begins
  static constexpr char WUSHUANGMINUSOK[] = "WUSHUANGMINUSOK";
  static constexpr char HIDE_ATTACK_ARRANGE[] = "HIDE_ATTACK_ARRANGE";
  static constexpr char FUTURESHOWSTATE[] = "FUTURESHOWSTATE";  // a blow is announced
  static constexpr char ROAD_MOVE_STOP[] = "ROAD_MOVE_STOP";    // the id
  static constexpr char SCENE_LINE[] = "SCENE_LINE";            // the line's id
  static constexpr char SCENE_AREA[] = "SCENE_AREA";            // {id, in}
  static constexpr char STATIC[] = "STATIC";                    // {id, static}

  // ---- Of drivers and effects.
  static constexpr char COMBINE_KEY[] = "COMBINE_KEY";
  static constexpr char GUIDE_PLAY_SKILL_OVER[] = "GUIDE_PLAY_SKILL_OVER";
  static constexpr char OBJECT_ATTRI[] = "OBJECT_ATTRI";
  static constexpr char OBJECT_ROTATION[] = "OBJECT_ROTATION";

  // ---- Of the world's clock.
  static constexpr char ENTER_FRAME[] = "scene_frame";  // a tick, after all objects have moved
  static constexpr char PAUSE[] = "PAUSE";
  static constexpr char RESTORE[] = "RESTORE";  // how long it was, in ms
  // A level cannot be played: 0 the program is too old, 1 too new, 2 what it needs cannot be read.
  static constexpr char GAME_INIT_ERROR[] = "GAME_INIT_ERROR";
  static constexpr char SCRIPT_START[] = "SCRIPT_START";
  static constexpr char SCRIPT_OVER[] = "SCRIPT_OVER";
  static constexpr char INPRISION[] = "INPRISION";  // levels spell it so

  // ---- Of the running stage.
  static constexpr char MAP_COMPLETE[] = "MAP_COMPLETE";
  static constexpr char MASTER_COMPLETE[] = "MASTER_COMPLETE";
  static constexpr char MONSTER_COMPLETE[] = "MONSTER_COMPLETE";
  static constexpr char ACTIVE_MONSTER[] = "ACTIVE_MONSTER";
  static constexpr char GAME_INIT_PROCESS_BAR_HIDE[] = "GAME_INIT_PROCESS_BAR_HIDE";
  static constexpr char GAME_COMPLETE[] = "GAME_COMPLETE";
  static constexpr char GAME_READY[] = "GAME_READY";
  static constexpr char GAME_WIN[] = "GAME_WIN";
  static constexpr char GAME_FAILED[] = "GAME_FAILED";
  static constexpr char GAME_QUIT[] = "GAME_QUIT";
  static constexpr char FIGHTOVERDATA[] = "FIGHTOVERDATA";
  static constexpr char PHP_CALLBACK[] = "PHP_CALLBACK";
  static constexpr char AREA_CLEAR[] = "AREA_CLEAR";
  static constexpr char SET_MAP[] = "SET_MAP";
};

// Of the fight buttons on the screen.
struct ButtonEvent {
  static constexpr char MOUSE_DOWN[] = "mouseDown";
  static constexpr char NEED_BUFFER[] = "needBuffer";  // pressed before it was charged
  static constexpr char MOUSE_DOWN_FULL_BUFFER[] = "mouseDownFullBuffer";  // a press that counts
  static constexpr char FULL_BUFFER[] = "fullBuffer";
  static constexpr char MOUSE_UP[] = "mouseUp";
};

}  // namespace world
