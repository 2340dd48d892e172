// role.h
// The description of a role: its model, its actions frame by frame, and what they set off.
#pragma once

#include "writing/role/facts.h"
#include "writing/role/triggers.h"

namespace writing {

// From the lowest corner, seen from where he stands.
struct BodyArea {
  static constexpr Title kTitle{"an area", "a box round a part of his body"};
  // The corner is the origin of the box, not its middle: without a rotation, x -20 and width 40
  // reach from -20 to 20, and he stands in the centre. Equal weights of 1 are the default.
  double x = 0, y = 0, z = 0, width = 0, height = 0, depth = 0, weight = 1, rotationY = 0;
  Value axis1, axis2, axis3;
  void Fields(auto&& field) {
    field("x", x, Needed());
    field("y", y, Needed());
    field("z", z, Needed());
    field("width", width, Needed());
    field("height", height, Needed());
    field("depth", depth, Needed());
    field("weight", weight, {"of boxes that overlap the heavier one counts"});
    field("rotationY", rotationY, kDegrees);
    field("axis1", axis1);
    field("axis2", axis2);
    field("axis3", axis3);
  }
};

// Fields is not virtual. The one below hides that of JumpFacts, so it has to call it by name, or
// "rand", "action" and the frames would be lost.
struct JumpRecord : JumpFacts {
  static constexpr Title kTitle{"a jump", "on to another action or frame"};
  Value angle1, angleOnce;
  struct Condition {
    static constexpr Title kTitle{"a condition", "a key that is pressed, or a note about him"};
    std::string attri, op;
    // A number, so a condition can't compare with a text.
    double value = 0;
    void Fields(auto&& field) {
      field("attri", attri, Needed());
      field("op", op, Needed(kOperator));
      field("value", value, Needed());
    }
  };
  // It is a list, and an empty one means that no condition was written.
  std::vector<Condition> condition;
  void Fields(auto&& field) {
    JumpFacts::Fields(field);
    field("angle1", angle1, {"\"same\", \"oppo\""});
    field("angleOnce", angleOnce, {"a formula of the enemy's \"angle\" and \"distance\""});
    field("condition", condition);
  }
};

// The triggers, areas and jumps of one frame, each under the occasion that calls for it. The
// occasion lies in the key alone: all the jumps are of the same type, with their own chance and
// conditions.
struct FrameRecord : FrameFacts {
  static constexpr Title kTitle{"a frame", "what one frame of an action does"};
  Triggers frame_trigger, attack_trigger, defence_trigger;
  std::vector<BodyArea> attack_area, defence_area, none_area;
  std::optional<int> wushuangGoto;
  // One jump at most for each of these occasions, whereas input_goto is a list, since different
  // keys may lead to different actions.
  std::optional<JumpRecord> frame_goto, noinput_goto, hit_goto, miss_goto;
  std::vector<JumpRecord> input_goto;
  void Fields(auto&& field) {
    field("frame_trigger", frame_trigger, {"when it begins"});
    field("attack_trigger", attack_trigger, {"when it hits"});
    field("defence_trigger", defence_trigger, {"when he is hit in it"});
    field("attack_area", attack_area, {"what strikes"});
    field("defence_area", defence_area, {"what can be hit"});
    field("none_area", none_area);
    field("frame_goto", frame_goto, {"always"});
    field("noinput_goto", noinput_goto, {"when no key is pressed"});
    field("hit_goto", hit_goto, {"when it has hit"});
    field("miss_goto", miss_goto, {"when it has not"});
    field("input_goto", input_goto, {"when these keys are pressed"});
    // Optional because 0 has a meaning of its own here and must differ from a key that was left
    // out.
    field("wushuangGoto", wushuangGoto, {"jumps count: 0 outside of the special mode, 2 in it"});
    // The order of the calls is the order in which a visitor meets the keys; here the inherited
    // ones come last, in JumpRecord and ActionDescription first.
    FrameFacts::Fields(field);
  }
};
struct Frame {
  static constexpr Title kTitle{"an entry of \"show\"", "one frame"};
  // An entry without "fight" is allowed and still takes its place in the list.
  std::optional<FrameRecord> fight;
  // Held as it comes: no structure is described for what is inside.
  Value extras;
  void Fields(auto&& field) {
    field("fight", fight);
    field("extras", extras);
  }
};

// Joins the numbers of ActionFacts with the list of frames. The frames hold the jumps that lead on
// to other actions.
struct ActionDescription : ActionFacts {
  static constexpr Title kTitle{"an action", "an action of a role"};
  Value element;
  int isCatch = 0;
  std::vector<Frame> show;
  void Fields(auto&& field) {
    ActionFacts::Fields(field);
    field("element", element, {"{property: number}, instead of his own"});
    // The key is a C++ keyword, hence the other name of the member.
    field("catch", isCatch, {"1: it catches"});
    field("show", show);
  }
};

struct FightDescription : FightFacts {
  static constexpr Title kTitle{"fight", "how he takes part in a fight"};
  double speed = 13, playerScale = 1;
  int operateDifficult = 1;
  // Role has a key of this name too, as a plain int. Here it may be absent, which is not the same
  // as a written 0.
  std::optional<int> useShadow;
  // The type is that of the hit areas, so if it is written at all, its corner and its three sizes
  // are needed with it.
  std::optional<BodyArea> meshBound;
  Value element, beCatchOffset, attackerSound;
  void Fields(auto&& field) {
    field("speed", speed);
    field("operateDifficult", operateDifficult);
    field("playerScale", playerScale);
    field("useShadow", useShadow);
    field("meshBound", meshBound);
    // These are his own numbers, which the "element" of an action replaces.
    field("element", element);
    field("beCatchOffset", beCatchOffset);
    field("attackerSound", attackerSound);
    FightFacts::Fields(field);
  }
};

// The root of the description. From here the way leads through baseAct to an action, through its
// "show" to a frame, and through "fight" to the areas, triggers and jumps of that frame.
struct Role {
  static constexpr Title kTitle{"a role", "the file `data` of its folder"};
  std::string ver, mesh, musicCombit;
  Value texture, mesh_texture, bound, particle;
  // The key is the name of the action. A map holds each name once and goes through them in the
  // order of the names, not in that of the file.
  std::map<std::string, ActionDescription> baseAct;
  // Not optional: a role whose file has no "fight" still has one here, with a speed of 13 and a
  // scale of 1.
  FightDescription fight;
  int useShadow = 0, skeletonJoints = 0;
  bool cartoonShowInner = true;
  std::optional<double> shadowScale, shadowScaleX, shadowScaleY, shadowScaleZ;
  // Frames have the same three keys in FrameFacts. Being optional, they show at both places
  // whether an offset was written.
  std::optional<double> gunOffsetX, gunOffsetY, gunOffsetZ;
  void Fields(auto&& field) {
    field("ver", ver, Needed({"2.00"}));
    field("mesh", mesh, Needed());
    field("texture", texture);
    field("mesh_texture", mesh_texture);
    field("skeletonJoints", skeletonJoints);
    field("bound", bound);
    field("baseAct", baseAct);
    field("fight", fight);
    field("particle", particle);
    field("useShadow", useShadow);
    field("shadowScale", shadowScale);
    field("shadowScaleX", shadowScaleX);
    field("shadowScaleY", shadowScaleY);
    field("shadowScaleZ", shadowScaleZ);
    field("cartoonShowInner", cartoonShowInner);
    field("musicCombit", musicCombit);
    field("gunOffsetX", gunOffsetX);
    field("gunOffsetY", gunOffsetY);
    field("gunOffsetZ", gunOffsetZ);
  }
};

}  // namespace writing
