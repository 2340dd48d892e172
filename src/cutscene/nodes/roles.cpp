// What figures do: they walk, act, and go.
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"

namespace cutscene {
namespace {

using world::SceneObject, world::WorldEvent;

// Is over when somebody has done what he was told. Who has to wait with his scene while another one
// is shown does it no more, and the film goes on without him.
template <class Written>
class DeedModel : public StepOf<Written> {
 public:
  using StepOf<Written>::StepOf;

 protected:
  using StepOf<Written>::isRun, StepOf<Written>::kEnd, StepOf<Written>::Await;
  void Follow(SceneObject& role) {
    leaves_.Cancel();
    leaves_ = role.Listen(WorldEvent::SET_ASIDE, {this, [this](base::Event&) { BreakOff(); }});
  }
  void BreakOff() {
    if (!isRun) return;
    Await(kEnd);
    this->CompleteSoon();
  }

 private:
  base::Handle<> leaves_;
};

class MoveModel : public DeedModel<writing::RoleMove> {
 public:
  using DeedModel::DeedModel;
  void parse(const Value& entry) override {
    DeedModel::parse(entry);
    pos_ = PlaceOf(pos);
    speed_ = speed.value_or(kSpeed);
  }

 protected:
  static constexpr int kSpeed = 15;

  // He sets out from his idle stance with his whole speed; one who walks on has half of it.
  void Walk(SceneObject& role, const Vector& to) {
    constexpr double kWalksOn = 0.5;
    if (role.role() && !role.HasAction(moveAction)) return Miss("there is no action " + moveAction);
    const auto* playing = role.currentActionData();
    const bool walks = playing && playing->isRun && role.IsMoving();
    // Whoever holds the end of an action hears nothing.
    if (!walks)
      role.PlayAction(SceneObject::ACTION_READYSIDE, {.angle = role.angle(), .force = true});
    role.speed = speed_;
    role.playerMove = walks ? kWalksOn : 1;
    role.MoveToAI(to, {.action = moveAction, .playReady = playReady, .forceAction = true},
                  Answer());
    role.playerMove = kWalksOn;
    speed_ == 0 ? Await(kEnd, false) : Follow(role);
  }
  void stop() override {
    SceneObject* role = film.cast.Find(roleID);
    if (role) role->Stop();
  }

  Vector pos_;
  int speed_ = kSpeed;
};

// To a point of the screen, or beside where the hero stood at the beginning.
class GuideGedouRoleMoveRelativeScreenModel : public MoveModel {
 public:
  using MoveModel::MoveModel;

 private:
  enum { LOCAL_HERO = 0, LOCAL_LEFT = 1, LOCAL_RIGHT = 2 };
  void Start() override {
    SceneObject* role = film.cast.Find(roleID);
    if (!role) return Miss("there is no " + roleID);
    const double from = localType == LOCAL_HERO    ? film.hero2DLocalVec.x
                        : localType == LOCAL_RIGHT ? film.world.view->area().width
                                                   : 0;
    const Vector to = film.heroLocalVec + pos_;
    Walk(*role, {film.WorldX(from + pos_.x), to.y, to.z});
  }
};

// Beside somebody; upwards he jumps.
class GuideGedouRoleMoveRelativeRoleModel : public MoveModel {
 public:
  using MoveModel::MoveModel;
  void parse(const Value& entry) override {
    MoveModel::parse(entry);
    if (speed_ == 0) speed_ = kSpeed;
  }

 private:
  void Start() override {
    SceneObject* role = film.cast.Find(roleID);
    const auto* other = film.cast.Who(relativeRoleID);
    if (!role || !other) return Miss("there is no " + (role ? relativeRoleID : roleID));
    const Vector to = other->place() + pos_;
    if (pos_.y > 0) role->JumpVec({.speed = double(speed_)});
    Walk(*role, to);
  }
  void stop() override {
    MoveModel::stop();
    if (SceneObject* role = film.cast.Find(roleID)) role->StopJumpVec();
  }
};

// Plays an action, some times over, and begins branches while it does.
class GuideGeDouRoleActionModel : public DeedModel<writing::GeDouRoleAction> {
 public:
  using DeedModel::DeedModel;
  void parse(const Value& entry) override {
    DeedModel::parse(entry);
    for (const auto insert : base::Split(actionInsert, ";")) {
      const auto parts = base::Split(insert, ",");
      if (parts.size() != 2) continue;
      inserts_.push_back({Value(parts[0]).toInt(), Value(parts[1]).toInt()});
    }
  }
  void dispose() override { stop(); }

 private:
  struct Insert {
    int frame, branch;  // passes from the beginning
  };

  void Start() override {
    SceneObject* role = film.cast.Find(roleID);
    if (!role) return Miss("there is no " + roleID);
    if (role->role() && !role->HasAction(roleAction))
      return Miss("there is no action " + roleAction);
    const base::Callback<> answer = Answer();
    role->PlayAction(roleAction, {.angle = role->angle(),
                                  .beginFrame = 0,
                                  .force = true,
                                  .times = time,
                                  .callback = [answer](world::DisplayObject&) { answer(); }});
    if (time < 0) {
      Await(kEnd, false);
    } else {
      Follow(*role);
      comes_ = !role->role();
      changes_.Cancel();
      changes_ =
          role->Listen(WorldEvent::CHANGE_ACTION, {this, &GuideGeDouRoleActionModel::OnChange});
    }
    if (inserts_.empty()) return;
    frame_ = 0;
    Await(kBranches);
    film.time->addUpdate({this, &GuideGeDouRoleActionModel::Count});
  }
  // Its last frame may lead into another action, and somebody may tell him to do something else, or
  // the same anew.
  void OnChange(base::Event&) {
    if (std::exchange(comes_, false)) return;
    changes_.Cancel();
    BreakOff();
  }
  void Count(double) {
    ++frame_;
    int left = 0;
    for (const Insert& insert : inserts_) {
      if (insert.frame == frame_ || (frame_ == 1 && insert.frame < 1)) {
        film.graph->runBranchWithID(insert.branch);
      }
      left += insert.frame > frame_;
    }
    if (left > 0) return;
    film.time->removeUpdate({this, &GuideGeDouRoleActionModel::Count});
    Await(kBranches, false);
  }
  void stop() override {
    changes_.Cancel();
    film.time->removeUpdate({this, &GuideGeDouRoleActionModel::Count});
    if (SceneObject* role = film.cast.Find(roleID)) role->Stop();
  }

  bool comes_ = false;  // his model does, and then he begins
  int frame_ = 0;
  std::vector<Insert> inserts_;
  base::Handle<> changes_;
};

class GuideGeDouRemoveRoleModel : public StepOf<writing::GeDouRoleRemove> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    if (!film.cast.Find(roleID)) return Miss("there is no " + roleID);
    film.cast.Dismiss(roleID);
    CompleteSoon();
  }
};

// The hero and all who fight in the stage.
class GuideGeDongRemoveAllRoleModel : public StepOf<writing::AddOrRemoveAllRole> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    if (film.ShowGameObj(isShow)) return CompleteSoon();
    film.pushErrorMessage(std::string("调用显示隐藏人物时") + (isShow ? "true" : "false") +
                          "错误there is no stage");
  }
};

constexpr ActionRow kRoleActions[] = {
    {"roleMoveRelativeScreen", Make<GuideGedouRoleMoveRelativeScreenModel>},
    {"roleMoveRelativeRole", Make<GuideGedouRoleMoveRelativeRoleModel>},
    {"geDouRoleAction", Make<GuideGeDouRoleActionModel>},
    {"geDouRoleRemove", Make<GuideGeDouRemoveRoleModel>},
    {"addOrRemoveAllRole", Make<GuideGeDongRemoveAllRoleModel>},
};

}  // namespace

ActionTable RoleActions() { return kRoleActions; }

}  // namespace cutscene
