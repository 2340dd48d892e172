// scene_object.h
// Whoever fights, and whatever can be hit: fighters, props, projectiles. Each written frame that
// its action passes, it steps, strikes, follows its input, moves and counts its buffers.
//
//   frames.cpp     what a frame does, and jumps between actions
//   movement.cpp   walking, roads and pushes
//   flight.cpp     jumps and falls
//   buffers.cpp    buffs and debuffs
//   blows.cpp      being hit, dying, catching and throwing
//   wushuang.cpp   the special mode and the warning of low life
//   overhead.cpp   name, life bar and the marks of coming blows
#pragma once

#include <memory>

#include "world/objects/blow.h"
#include "world/objects/buffer.h"
#include "world/objects/display/display_object.h"
#include "world/objects/fighter_state.h"
#include "world/objects/marks/head_plate.h"
#include "world/objects/marks/range_marks.h"
#include "world/scene/scene_line_set.h"

namespace world {

class AreaDebug;

// How somebody walks to a point.
struct Walk {
  std::string action = "fastRun";
  bool playReady = true;    // on arrival he stands ready
  bool forceAction = false;  // also out of an action that is neither rest nor walk
  std::optional<double> angle = {};  // where he looks; else where he goes
};

struct Road {
  struct Point {
    Vector place;
    bool forceAction = false;
  };
  std::vector<Point> points;
  std::string action = "fastRun";
  bool playReady = true;
  bool keepCamera = true, keepInput = true;
  int stay = 3;  // frames at each point
};

struct Leap {
  double speed = 0;                    // upwards, units in a frame
  std::optional<double> gravity = {};  // none: the scene's
  double factor = 0;                   // share of the speed with which he bounces
  double stayTime = 0;                 // frames at the top
  bool stayOnce = true;
};

class SceneObject : public DisplayObject, public FighterState {
 public:
  enum { SHOW_LIFE_MODE_AUTO = 0, SHOW_LIFE_MODE_NEVER = 1, SHOW_LIFE_MODE_ALLWAYS = 2 };

  explicit SceneObject(World& world);
  ~SceneObject() override;
  SceneObject* AsSceneObject() override { return this; }

  const std::string& groupID() const { return groupID_; }
  void SetGroupID(const std::string& id);  // the camp he fights for goes along, unless it is another
  int level() const { return level_; }
  virtual void SetLevel(int level) { level_ = level; }

  // ---- Who steers him.
  const base::Ref<InputDriver>& input() const { return input_; }
  void SetInput(const base::Ref<InputDriver>& input);
  void SetInputEnabled(bool enabled);  // a road that has taken his controls gives them back first
  bool playerControlMove() const { return currentActionData() && currentActionData()->playerControlMove; }
  // The AI's character: a key of the table, or a record that names several.
  const base::Value& character() const { return character_; }
  void SetCharacter(const base::Value& character);
  base::Value charCfg;  // none: the AI leaves him alone

  // ---- Life, score and counters.
  SceneObject* owner();  // who is credited with what he does: a shell's shooter; null: gone
  double life() const { return life_; }
  virtual void SetLife(double life);  // held between 0 and `maxLife`
  void ChangeLife(double life);       // by a level or its script: at 0 he dies
  double maxLife() const { return maxLife_; }
  void SetMaxLife(double life);
  double speedFactor() const { return speedFactor_; }
  void SetSpeedFactor(double factor);
  int comboHit() const { return comboHit_; }
  void SetComboHit(int count);
  double score() const { return score_; }
  void SetScore(double score);
  int propScore() const { return static_cast<int>(score_); }
  void SetPropScore(int score);  // by something picked up
  int hitTimes() const { return hitTimes_; }
  virtual void SetHitTimes(int times) { hitTimes_ = times; }
  int wuShuangTimes() const { return wuShuangTimes_; }
  int yuanZhuTimes() const { return yuanZhuTimes_; }
  int skillTimes() const { return skillTimes_; }
  void AddWuShuangTimes(int count) { wuShuangTimes_ += count; }
  void AddYuanZhuTimes(int count) { yuanZhuTimes_ += count; }
  void AddSkillTimes(int count) { skillTimes_ += count; }
  void SetActionParam(const std::string& key, const base::Value& value, int delay = 0);
  base::Value GetActionParam(const std::string& key) const { return actionParam_[key]; }
  double GetExpressValue(const base::Expression& expression, std::span<const base::Name> names) const;

  // ---- Buffers.
  void AddBuffer(const base::Ref<Buffer>& buffer);
  void DelBuffer(const std::string& id);
  const std::vector<base::Ref<Buffer>>& buffers() const { return buffers_; }

  // ---- Walking. Angles on the ground: 0 is +x, 90 is -z. Speeds are units in a written frame.
  void MoveTo(const Vector& to, const Walk& how = {});
  void SetRoad(Road road);
  void MoveToAI(const Vector& to, const Walk& how = {}, base::Callback<> arrived = {});
  bool MoveToObject(const SceneObject* target, const Vector& beside = {},
                    base::Callback<> arrived = {});
  bool MoveToObjectDelay(SceneObject* target, const Vector& beside, double seconds,
                         bool conditional = false);
  void StopAutoMove();
  void Stop(bool playReady = true);
  void StopX();
  void StopY();
  void StopZ();
  virtual void SetPosition(const Vector& to, bool ignoreHeight = false);
  void SetX(double x) override;
  void SetY(double y) override;
  void SetZ(double z) override;
  const Vector& destpos() const { return destpos_; }
  bool IsMoving() const;
  bool IsHorMoving() const;
  void JumpHor(double speedX, double speedZ, double deceleration);  // a push
  SceneLineSet sceneLineSet;  // his own, asked before those of the scene

  // ---- Jumping.
  void JumpVec(const Leap& leap);
  void StopJumpVec();
  bool IsJumping() const;
  bool InInvalidMap() const;
  double speedY() const { return speedY_; }

  // ---- Being hit.
  virtual void Hited(const Blow& blow);
  void SetIsHited(bool on);  // he flashes for a moment
  void SetDie(SceneObject* killer = nullptr, double killScore = 0);
  // From then on until the stage has heard of it he plays nothing else, and nobody heals him.
  bool isFalling() const { return isFalling_; }
  void EndFall() { isFalling_ = false; }
  void BeCatch(SceneObject& carrier, const Vector& offset);
  void Drop();        // whom he carries
  void CutCatch();    // he and whom he carries let go of each other
  base::Weak<SceneObject> catchSlave;   // whom he carries
  base::Weak<SceneObject> catchMaster;  // who carries him
  Vector catchOffset;                  // where he is held: ahead, above, aside
  // Whether a blow, his own next one, or his own skill may break off what he does now.
  bool currentBreakOffEnemy();  // draws by `breakOffEnemyWeight`
  bool isBreakOff() const;
  bool isSkillBreakOff() const;
  bool IsAttacking() const { return currentActionData() && currentActionData()->isAttack; }
  double GetActionAngleFaceTo(const SceneObject& other) const { return x() < other.x() ? 0 : 180; }

  // ---- The special mode.
  int wushuang() const { return wushuang_; }
  void SetWushuang(int on);
  void AddWuShuangValue(double amount, bool force = false);
  double GetWuShuangScale() const { return wushuangMax == 0 ? 0 : wushuangValue_ / wushuangMax; }
  int hongxue() const { return hongxue_; }
  void SetHongxue(int level);  // 0 well, 1 hurt, 2 near death

  // ---- What is seen of it beside his body.
  void UpdateName(const std::string& html, const base::Ref<platform::draw2d::Container>& container);
  void SetShowLife(bool show, const LifeBar& bar = {});
  bool showLife() const { return headPlate_.lifeShown(); }
  int showLifeMode = SHOW_LIFE_MODE_AUTO;
  int showLifeTime = 0;  // ticks; 0: for good
  void ShowAttackRange(int mode, const std::string& action = "");
  void HideAttackRange(bool resetMode = true);
  void SetFutureShowState(const base::Value& record) override;
  void SetDebugShowArea(bool on);

  void PlaceHead() override;
  bool PlayAction(std::string_view action, const Play& how = {}) override;
  bool FrameJump(const Jump& jump, std::optional<double> angle = {}) override;
  void RemoveBody(double keepSeconds) override;
  void Release(double keepSeconds) override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return PropertiesIfThere(Properties()); }

 protected:
  void ParseResourcePlayOK() override;
  bool ProcessFrame(int frame) override;
  void DisplayFrame(int frame) override;
  virtual void Die();  // "die" has played
  virtual base::Ref<platform::draw3d::Method> GetHitMethod();

 private:
  // frames.cpp
  void StepForward(double distance);
  bool FollowGotos(const FrameRecord& frame);
  void FollowCarrier();
  std::optional<double> TurnOf(const Jump& jump) const;

  // movement.cpp
  void BuildMove();
  void ProcessMove();
  void Arrive();
  bool ProcessRoad();
  void SlowDown();
  bool Reaches(double stepX, double stepZ) const;
  double ShareOfSpeed() const;  // with which he walks now; 0: he cannot
  bool FindStep(Vector& next);
  void HaltHere();

  // flight.cpp
  void ProcessJump();
  void Land(double height, double fallSpeed);

  // buffers.cpp
  void EndBuffer(base::Ref<Buffer> buffer);
  void UpdateBufferValue();
  void ProcessBuffer();
  void ActOnce(const Buffer& buffer);
  double OrgOf(const std::string& attri) const;

  // blows.cpp
  bool CanFall() const;

  // wushuang.cpp
  void BeginWushuang();
  void EndWushuang();
  void ScaleForWushuang(bool up);

  std::string groupID_;
  int level_ = 1;
  base::Ref<InputDriver> input_;
  base::Value character_;
  base::Value actionParam_ = base::Value::Record();
  double life_ = kUnset, maxLife_ = kUnset, speedFactor_ = 1, score_ = 0;
  int comboHit_ = 0, comboHitDelayID_ = 0, hitTimes_ = 0;
  int wuShuangTimes_ = 0, yuanZhuTimes_ = 0, skillTimes_ = 0;

  std::vector<base::Ref<Buffer>> buffers_;
  bool restoresShadow_ = false;  // a buffer has hidden it

  Vector destpos_;  // where he goes; his own place when he stands
  double realSpeed_ = 0, speedX_ = 0, speedZ_ = 0;
  double accelerationX_ = 0, accelerationZ_ = 0;  // of a push
  std::optional<Road> road_;
  std::size_t roadPoint_ = 0;
  int roadStay_ = 0;
  bool roadEnds_ = false, restoresCamera_ = false, restoresInput_ = false;
  bool playReady_ = false;
  base::Callback<> arrived_;
  int delayMoveID_ = 0, delayConditionCount_ = 0;

  double speedY_ = 0;
  std::optional<double> accelerationY_;  // none: nothing lifts or pulls him
  double jumpFactor_ = 0, jumpStayTime_ = 0, jumpStayTimeLeft_ = 0;
  bool jumpStayOnce_ = true;
  int jumpTimes_ = 0;

  bool isFalling_ = false;
  base::Ref<platform::draw3d::Method> hitMethod_;
  int hitCallNum_ = 0;
  const bool flashes_;

  int wushuang_ = 0, wushuangEndID_ = 0;
  double wushuangValue_ = 0;
  int hongxue_ = 0;
  base::Ref<ScreenOverlay> warning_;

  HeadPlate headPlate_;
  int showLifeDelayID_ = 0;
  RangeMarks rangeMarks_;
  std::unique_ptr<AreaDebug> areaDebug_;
};

}  // namespace world
