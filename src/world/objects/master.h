// master.h
// The hero, whom the player steers: he picks up what he walks over, sees the screen redden when he
// is nearly dead, and tells the level where he stands.
#pragma once

#include "world/fight_order.h"
#include "world/objects/scene_object.h"

namespace writing {
struct AddTitles;
}

namespace world {

// Any player's figure.
class Player : public SceneObject {
 public:
  using SceneObject::SceneObject;
  void SetLevel(int level) override;

 protected:
  virtual void PlayerLevelUp() {}
};

class Master : public Player {
 public:
  using Player::Player;
  ~Master() override;

  void Take(const Fighter& fighter);  // becomes him; he has no body yet

  bool xNoRetreat = false, zNoRetreat = false;  // not out of the picture to the left; not nearer
  std::string tmpChar = "charMaster";           // the AI's character for `autoFight`
  void SetAutoFight(bool on);
  bool autoFight() const { return autoFight_; }

  // An arrow on the ground shows where the AI leads him, in degrees.
  void ShowMoveAngle(double angle) { markerAim_ = angle; }

  // Told as "SCENE_AREA" once he was inside for `time` ticks, and when he leaves. An absent bound
  // leaves its side open.
  void AddSceneArea(const std::string& id, double time, const Vector& min, const Vector& max);
  void DelSceneArea(const std::string& id);
  // The nearest place in an area that he has not been in; none when no area waits for him.
  std::optional<Vector> NextArea() const;
  // Told as "STATIC" once he stood still for `time` ticks, and when he moves again.
  void AddStaticTime(const std::string& id, double time);
  void DelStaticTime(const std::string& id);
  // Comments of the level appear as he walks on.
  void AddDanMuPlay(const writing::AddTitles& comments);

  void SetX(double x) override;
  void SetZ(double z) override;
  void SetLife(double life) override;
  void SetPosition(const Vector& to, bool ignoreHeight = false) override;
  bool Update() override;
  void RemoveBody(double keepSeconds) override;
  void Release(double keepSeconds) override;

 protected:
  void ParseResourcePlayOK() override;
  bool ProcessFrame(int frame) override;
  base::Ref<platform::draw3d::Method> GetHitMethod() override;

 private:
  struct SceneArea {
    std::string id;
    double time = 0, stayTime = 0;
    Vector min, max;
    bool isReached = false;
    bool Holds(const Vector& place) const;
  };
  struct StaticTime {
    std::string id;
    double time = 0, stayTime = 0;
    Vector last;
  };
  struct Comments {
    double start = 0, end = 0;
    int count = 0, axis = 0;
  };
  void WatchAreas();
  void WatchStanding();
  void ReleaseComments();
  void TurnMarker();

  bool autoFight_ = false;
  std::vector<SceneArea> areas_;
  std::vector<StaticTime> statics_;
  std::optional<Comments> comments_;
  base::Ref<Node> marker_;
  double markerAngle_ = 0, markerAim_ = 0;
  base::Handle<> ticks_;
};

}  // namespace world
