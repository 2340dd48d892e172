// display_object.h
// Anything that stands in the 3D world: a model with its actions, its place, its shadow and what
// hangs on it. What is asked of it before its model has arrived is done when it is there.
//
//   object->id = "m1";
//   object->SetURL("res/world/role/grunt");
//   object->PlayAction("run", {.angle = 180});
//
//   actions.cpp       how a model plays its actions
//   look.cpp          shadow, lights and colours
//   attachments.cpp   what hangs on it, and what its actions set off
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/events/event.h"
#include "common/maths/collision.h"
#include "platform/draw3d/material/method.h"
#include "platform/draw3d/scene/mesh.h"
#include "world/neighbours.h"
#include "world/resources/resource_manager.h"
#include "world/scene/height_area.h"
#include "world/world_event.h"

namespace world {

class World;
using platform::draw3d::Mesh;
using platform::draw3d::Node;

// How an action is played; what is left out is as the action has it.
struct Play {
  std::optional<double> angle = {};
  // From this frame on. With `endFrame` the same one the object freezes on it; -1 lets it go again.
  int beginFrame = -2;
  bool force = false;  // begins anew, also when it plays already
  int times = -1;      // repeats; -1: for ever, 0: once, and the last frame stays
  base::Callback<DisplayObject&> callback = {};  // after the last time
  int endFrame = -1;
  std::optional<double> angleOnce = {};  // a turn for this action alone
};

class DisplayObject : public EventSource {
 public:
  static constexpr char ACTION_READYSIDE[] = "readySide", ACTION_READYCATCH[] = "catchReadySide",
                        ACTION_RUN[] = "run", ACTION_FASTRUN[] = "fastRun",
                        ACTION_WALK_CATCH[] = "catchWalk", ACTION_DIE[] = "die",
                        ACTION_LIE[] = "lie", ACTION_JUMP[] = "jump", ACTION_FALLDOWN[] = "jump1",
                        ACTION_JUMPPOU[] = "jump2", ACTION_PICKUP_THROW[] = "pickUpThrow";
  static constexpr char ANGLE_MODE_3D[] = "3d", ANGLE_MODE_2D[] = "2d", ANGLE_MODE_1D[] = "1d";

  explicit DisplayObject(World& world);
  ~DisplayObject() override;

  // The fighter that it is, or null; asked in every blow.
  virtual SceneObject* AsSceneObject() { return nullptr; }

  World& world;
  std::string id;        // in the world's registry
  std::string censusId;  // under which its death is counted

  // ---- The model.
  // Drops the present one and asks for another. Throws for an empty address.
  void SetURL(const std::string& url, const base::Ref<base::Zip>& zip = {},
              const std::string& baseURL = "");
  const std::string& url() const { return url_; }
  bool valid() const { return !id.empty(); }
  const base::Value& totalData() const;
  const RoleDescriptor* role() const { return model_ ? model_->role.get() : nullptr; }
  const base::Ref<ResourceData>& model() const { return model_; }
  std::optional<common::Box> bound() const;  // its body's box, from where it stands
  AnimationType animatorType() const { return model_ ? model_->type : ANIMATION_NONE; }
  bool hasAnimation() const { return hasAnimation_; }
  const std::vector<base::Ref<Mesh>>& bodyList() const { return bodyList_; }
  bool isInFrustum() const;
  virtual void RemoveBody(double keepSeconds);
  virtual void Release(double keepSeconds);
  void LoadLike(const DisplayObject& other) { SetURL(other.url_, other.zip_, other.baseURL_); }

  // ---- Its place, in world units; y is up.
  double x() const { return place_.x; }
  double y() const { return place_.y; }
  double z() const { return place_.z; }
  virtual void SetX(double x);
  virtual void SetY(double y);
  virtual void SetZ(double z);
  const Vector& place() const { return place_; }
  void Snap();  // it was placed anew and does not glide there
  double scaleX() const { return pointer->scaleX; }
  double scaleY() const { return pointer->scaleY; }
  double scaleZ() const { return pointer->scaleZ; }
  void SetScale(double x, double y, double z);
  bool visible() const { return visible_ && !isAside_; }
  void SetVisible(bool visible);
  // It waits out of sight with its scene, whatever is said of it meanwhile.
  bool isAside() const { return isAside_; }
  void SetAside(bool aside);
  // The ground that it keeps others from, relative to it; none: nobody minds it.
  void SetHeightArea(const std::optional<GroundArea>& area);
  void TakeHeightArea(const base::Value& record);  // of its "heightArea", if it has one
  int heightAreaID() const { return heightAreaID_; }

  // ---- Its actions. True when the action began; a change of angle alone does not count.
  virtual bool PlayAction(std::string_view action, const Play& how = {});
  virtual bool FrameJump(const Jump& jump, std::optional<double> angle = {});
  const std::string& action() const { return action_; }
  const ActionRecord* currentActionData() const { return record_; }
  bool HasAction(std::string_view action) const { return role() && role()->Find(action); }
  const FrameRecord* GetFrameData(int frame) const;
  const FrameRecord* currentData() const { return GetFrameData(static_cast<int>(currentFrame_)); }
  double currentFrame() const { return currentFrame_; }
  double currentDisplayFrame() const;
  double angle() const { return angle_; }              // where it wants to look
  double actionAngle() const { return actionAngle_; }  // where its model looks
  double GetActionAngle(double angle) const;
  void SetAngle(double angle);  // without an action
  std::string angleMode = ANGLE_MODE_3D;
  double forceAngle = 0;     // of the mode "1d"
  int moveAngleMax() const;  // directions in which it can walk; 0: all
  double frameRate = 1;      // its own speed, times that of the world
  bool pause = false;
  virtual void SetFutureShowState(const base::Value& /*record*/) {}

  // A tick. True when a frame was shown.
  virtual bool Update();
  bool isUpdate = false;
  // After the camera has moved: what hangs over its head.
  virtual void PlaceHead() {}

  // ---- Its look.
  enum Shadow { kByRole = -1, kNone = 0, kPlane = 1, kCast = 2, kAutomatic = 3 };
  int useShadow() const { return useShadow_; }
  void SetUseShadow(int mode);
  void SetHighLightShadow(int on);  // a ring on the ground
  int highLightShadow() const { return highLightShadow_; }
  void SetLightPicker(bool on, const std::string& mesh = "");
  void SetLightShadows(bool on, const std::string& mesh = "");
  void SetCartoon(bool on);
  void Wear(const std::string& skin);  // another of its model's pictures, by name
  double alpha() const;
  void SetAlpha(double alpha);
  std::string blendMode() const;
  void SetBlendMode(const std::string& mode);
  void AddMethod(const base::Ref<platform::draw3d::Method>& method);
  void RemoveMethod(const base::Ref<platform::draw3d::Method>& method);
  bool HasMethod(const base::Ref<platform::draw3d::Method>& method) const;
  void LookLike(const DisplayObject& other);  // lit and coloured as that one; it throws no shadow
  base::Ref<platform::draw3d::Method> selfColorMatrixMethod;  // added when the model arrives
  base::Value selfMethodDataArr;                              // fogs, likewise

  // ---- What hangs on it. Places: "shadow", "pointer", "null" for the world, else a joint.
  static constexpr double kForEver = 100'000'000;  // ticks
  base::Ref<ParticleEffect> AddParticle(const std::string& place, const base::Value& record,
                                        const Vector& at = {}, double angle = 0,
                                        double life = kForEver);
  void DelParticle(const base::Ref<ParticleEffect>& particle);
  Vector GetSkeletonPose(int joint) const;  // from where the object stands
  // A node that goes with the joint; give it back when nothing hangs on it any longer.
  base::Ref<Node> GetSkeletonPoseSprite(const std::string& joint);
  void PutSkeletonPosSprite(const base::Ref<Node>& sprite);

  // What its actions can set off, for those who load it beforehand. Each name once.
  struct Census {
    std::vector<std::string> particles, effects, sounds;
    std::vector<int> imageEffects;
    std::map<std::string, int> particleCounts;  // how many actions start it
  };
  void CountEffect(Census& census) const;

  // Plain marks that others read.
  bool isShowAll = false;   // its particles are never hidden by models
  bool aiValid = true;      // the fight AI looks at it
  bool showMoveDir = false;
  double boundScale = 1;    // its size beside a usual body

  const base::Ref<Node> pointer;        // its root in the scene
  const base::Ref<Node> bodyContainer;  // holds the model
  const base::Ref<Node> shadowContain;  // on the ground below it

  // Who has left the world has none: a script may still hold him.
  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return PropertiesIfThere(Properties()); }

 protected:
  const base::PropertyTable& PropertiesIfThere(const base::PropertyTable& table) const {
    return valid() ? table : Host::properties();
  }
  base::Scope* subscriptions() override;
  virtual void ParseResourcePlayOK();
  // A written frame has passed. False ends the tick: something else plays now.
  virtual bool ProcessFrame(int /*frame*/) { return true; }
  virtual void DisplayFrame(int frame);
  void OnReleased() override;

 private:
  void OnModel(const base::Ref<ResourceData>& model);
  void OnLoadError(const std::string& text);
  void LoadAnimation(const ActionRecord& action);  // whose clip lies in a file of its own
  void OnAnimation(const std::string& name);
  void ApplyLook();
  void AddSelfMethods();
  void PlaceShadow();
  void ApplyLightPicker();
  void ApplyLightShadows();
  void ApplyCartoon();
  void Cast(bool on);
  void ShowPlane();
  void CountTriggers(const TriggerList& list, Census& census) const;
  template <class Change>
  void EachMaterial(Change change) const;
  template <class Change>
  void EachMeshNamed(const std::string& name, Change change) const;
  struct Range {
    int begin = -2, end = -1, times = -1, passes = 0;
  };
  bool Passes(int first, double target);

  std::string url_, baseURL_;
  base::Ref<base::Zip> zip_;  // in which the model lies; none: in a folder
  base::Ref<ResourceData> model_;
  std::vector<base::Ref<Mesh>> bodyList_;
  base::Ref<ParticleEffect> particle_;
  std::vector<std::string> loadAnimations_;  // of this body, each asked for once
  bool hasAnimation_ = false;

  Vector place_;
  bool visible_ = true, isAside_ = false;
  std::optional<GroundArea> heightArea_;  // relative to the object
  int heightAreaID_ = -1;

  std::string action_ = ACTION_READYSIDE;
  const ActionRecord* record_ = nullptr;
  double angle_ = 0, actionAngle_ = 0;
  std::optional<double> angleOnce_;
  bool stopPlay_ = false;
  base::Callback<DisplayObject&> animationCallback_;
  Range range_;
  double currentFrame_ = 0;
  bool isCurrentFrameProcessed_ = false;
  int plays_ = 0;  // actions begun so far

  int useShadow_ = kByRole, highLightShadow_ = 0;
  bool shadowDirty_ = true, cartoon_ = false, castShadows_ = false;
  std::optional<bool> lightPicker_, lightShadows_;
  std::string lightMesh_, shadowMesh_;
  base::Ref<Mesh> shadow_;
  base::Ref<DisplayObject> ring_;
  std::vector<base::Ref<platform::draw3d::Method>> toonLook_;
  struct Joint {
    std::string name;
    int index;
    base::Ref<Node> sprite;
  };
  std::vector<Joint> joints_;
  struct Attached {
    base::Ref<ParticleEffect> particle;
    base::Ref<Node> sprite;
  };
  std::vector<Attached> attached_;
};

}  // namespace world
