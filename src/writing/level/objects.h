// objects.h
// Actions on those who stand in the level: they come, go, walk, leap and change.
#pragma once

#include "writing/level/actions.h"
#include "writing/level/place.h"

namespace writing {

// The id comes first, then the six fields of Place through its own Fields. A struct of this header
// counts among the actions by standing in the list ObjectActions at the end, so a new one has to
// be added there too.
struct ShowObject : Place {
  static constexpr Title kTitle{"showObject", "a placement comes, to its own place or to this one"};
  std::string id;
  void Fields(auto&& field) {
    field("id", id, Needed(kPlacement));
    Place::Fields(field);
  }
};

struct RemoveObject {
  static constexpr Title kTitle{"removeObject", "a placement goes"};
  std::string id;
  void Fields(auto&& field) { field("id", id, Needed(kPlacement)); }
};

// Elsewhere "uid" is the hero. Inside such a list it reaches nobody, so an action there that is
// meant for him does not find him by that word.
inline constexpr Meaning kAtTheEnd{"when he is there; \"uid\" is nobody in it"};

struct SetRoad : ToSomebody {
  static constexpr Title kTitle{"setRoad", "somebody walks from point to point"};
  struct Point {
    static constexpr Title kTitle{"a point", "a point of a road"};
    double x = 0, y = 0, z = 0;
    // Each point may decide for itself; empty is a third state beside true and false.
    std::optional<bool> forceAction;
    void Fields(auto&& field) {
      field("x", x);
      field("y", y);
      field("z", z);
      field("forceAction", forceAction);
    }
  };
  std::vector<Point> road;
  // A speedScale of 1 leaves the speed as it is. stay counts frames, so 45 is a second and a half.
  double speedScale = 1, stay = 0;
  bool ignoreMapHeight = false;
  int isBeAttacked = 0;
  // The role's action that is played on the way, unless the road names another.
  std::string action = "move";
  // An action holds a list of actions here, so lists can nest: the end of one road may start the
  // next.
  Actions overAction;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("road", road, Needed());
    field("speedScale", speedScale);
    field("stay", stay, kFrames);
    field("ignoreMapHeight", ignoreMapHeight);
    field("isBeAttacked", isBeAttacked);
    field("action", action, kRoleAction);
    field("overAction", overAction, kAtTheEnd);
  }
};

// This is no ToSomebody: it brings the placement itself, so no ShowObject is needed before it. The
// goal has only x and z. Each flag counts its own axis from the hero on: with him at x = 400,
// destX = -100 and xOnPlayer lead to x = 300, while destZ without its flag stays a point of the
// scene.
struct JumpTo {
  static constexpr Title kTitle{"jumpTo", "a placement comes, and leaps to a point"};
  std::string id, action = "jump";
  double time = 0, destX = 0, destZ = 0, acceleration = 0;
  bool xOnPlayer = false, zOnPlayer = false;
  Actions overAction;
  void Fields(auto&& field) {
    field("id", id, Needed(kPlacement));
    field("time", time, Needed(kFrames));
    field("destX", destX);
    field("destZ", destZ);
    field("xOnPlayer", xOnPlayer);
    field("zOnPlayer", zOnPlayer);
    field("acceleration", acceleration);
    field("action", action, kRoleAction);
    field("overAction", overAction, kAtTheEnd);
  }
};

struct AddProp {
  static constexpr Title kTitle{"addprop", "placements are dropped round somebody"};
  struct Prop {
    static constexpr Title kTitle{"a prop", "what is dropped, and where"};
    std::string id;
    int x = 0, y = 0, z = 0;
    // It matters under mode 1, where one prop is chosen; mode 0 drops the whole list.
    double weight = 0;
    void Fields(auto&& field) {
      field("id", id, Needed(kPlacement));
      field("x", x);
      field("y", y);
      field("z", z);
      field("weight", weight);
    }
  };
  std::string id;
  // In per cent, unlike PlayAction::random, which runs from 0 to 1: a half is 50 here and 0.5
  // there.
  std::optional<double> round;
  int mode = 0;
  std::vector<Prop> props;
  void Fields(auto&& field) {
    // Two kinds of id meet in this action. This one is somebody round whom things fall, and the
    // action waits until he is there; the id in a Prop is the placement that falls.
    field("id", id, kWho);
    field("round", round, {"per cent"});
    field("mode", mode, {"0 all, 1 one by weight"});
    field("props", props, Needed());
  }
};

struct PlayAction : ToSomebody {
  static constexpr Title kTitle{"playAction", "somebody plays an action of his role"};
  std::string action;
  // An empty angle is not the angle 0. A random of 0.25 is one chance in four.
  std::optional<double> angle, random;
  std::optional<bool> inputEnabled;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("action", action, Needed(kRoleAction));
    field("angle", angle, kDegrees);
    field("random", random, kChance);
    field("inputEnabled", inputEnabled);
  }
};

struct LifeChange : ToSomebody {
  static constexpr Title kTitle{"lifechange", "somebody gains or loses life"};
  // Optional although it is needed, so that a missing number can be told from a written 0.
  std::optional<double> param;
  // It decides what param is measured by. For somebody with 200 left of 1000, a half is 100 under
  // 1 and 500 under 2, and under 0 param is a number of points.
  int lifeType = 0;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("param", param, Needed());
    field("lifeType", lifeType, {"0 points, 1 share of his life, 2 share of his whole life"});
  }
};

struct AddBuffer : ToSomebody {
  static constexpr Title kTitle{"addbuffer", "somebody gets a buffer"};
  std::string bufferID;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("bufferID", bufferID, Needed(kBuffer));
  }
};

struct JumpVec : ToSomebody {
  static constexpr Title kTitle{"jumpVec", "somebody is thrown up"};
  double speed = 0, stayTime = 0;
  // Empty means that no weight was given for this throw, which is not the same as a weight of 0.
  std::optional<double> weight;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("speed", speed, Needed());
    field("weight", weight);
    field("stayTime", stayTime);
  }
};

struct JumpHor : ToSomebody {
  static constexpr Title kTitle{"jumpHor", "somebody is pushed over the ground"};
  // There is one speed for each axis of the ground and none for the height; that is the part of
  // JumpVec. Neither speed is needed, so a push along x alone leaves speedZ at 0.
  double speedX = 0, speedZ = 0, acceleration = 0;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("speedX", speedX);
    field("speedZ", speedZ);
    field("acceleration", acceleration);
  }
};

inline constexpr std::string_view kAngleModes[] = {"1d", "2d", "3d"};
inline constexpr Meaning kAngleMode{"angle mode", kAngleModes};

struct SetAngleMode : ToSomebody {
  static constexpr Title kTitle{"setAngleMode", "somebody turns to one side, to two, or all round"};
  std::optional<std::string> mode;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("mode", mode, Needed(kAngleMode));
  }
};

// It speaks to the mode "1d", so somebody in another mode needs a SetAngleMode first.
struct ForceAngle : ToSomebody {
  static constexpr Title kTitle{"forceAngle", "somebody of the angle mode \"1d\" looks there"};
  double angle = 0;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("angle", angle, Needed(kDegrees));
  }
};

struct ObjectPause : ToSomebody {
  static constexpr Title kTitle{"objectpause", "somebody stands still as he is, or goes on"};
  // One action serves both ways, true to halt and false to go on, so the field is marked Needed
  // and the wish has to be written out.
  bool pause = false;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("pause", pause, Needed());
  }
};

using ObjectActions =
    base::Kinds<ShowObject, RemoveObject, SetRoad, JumpTo, AddProp, PlayAction, LifeChange,
                AddBuffer, JumpVec, JumpHor, SetAngleMode, ForceAngle, ObjectPause>;

}  // namespace writing
