// A small stage with twenty fighters: they run up to each other, hit, fall and get up again. Each
// one runs as fast as its feet move over the ground. A word behind the page's name chooses the
// stage: showroom stage arena2
#include <algorithm>
#include <cmath>

#include "base/numbers/random.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/model/animator.h"
#include "showroom/draw3d/figures.h"
#include "showroom/page.h"

namespace showroom {
namespace {

using namespace platform::draw3d;
using base::MakeRef;
namespace app = platform::app;

// Plays ten endless duels, moving each clip on by one frame for every frame of the program.
// StagePage sets up scenery, pairs and camera and then steps all duels. A duel first moves both
// fighters on and then decides from their actions and frame counts what they do next. A fighter
// drives its animator by hand: the step that sets the pose also moves the body, so running and
// falling keep time with the clip.
constexpr int kDuels = 10;
constexpr float kMiddle = 1200;  // of the stage
constexpr float kReach = 80;     // from which blows land
constexpr float kThrown = 5;     // units a frame, when a blow sends one flying

// The way that a foot covers on the ground in one frame of "run".
float PaceOf(Animator& animator) {
  const int foot = animator.skeleton->Find("footL");
  const Ref<Clip> run = animator.clips->Get("run");
  if (foot < 0 || !run) return 0;
  animator.Play("run");
  Vec3 lowest(0, 1e9f, 0);
  float pace = 0;
  for (int frame = 0; frame < run->frames; ++frame) {
    animator.SetTime(frame * Clip::kFrameMs);
    const Vec3 now(animator.GlobalPose(foot)[3]);
    animator.SetTime((frame + 1) * Clip::kFrameMs);
    if (now.y < lowest.y) pace = now.x - animator.GlobalPose(foot)[3].x;
    lowest.y = std::min(lowest.y, now.y);
  }
  return pace;
}

class Fighter {
 public:
  Fighter(Ref<Mesh> mesh, Vec3 place, float facing) : mesh_(std::move(mesh)), facing_(facing) {
    // Has to come before PaceOf, which sets the time itself and reads the pose at once, as Step
    // does later.
    animator().automatic = false;
    pace_ = PaceOf(animator());
    mesh_->SetPosition(place);
    mesh_->rotationY = facing > 0 ? 0 : 180;
    Do("readySide");
  }

  // Asking again for a looping action changes nothing, so "run" can be asked for in every step;
  // one that does not loop starts over. The count is set here, but the pose for it follows in the
  // next Step.
  void Do(const std::string& action, int from = 0) {
    if (action_ == action && animator().clip()->looping) return;
    action_ = action;
    frame_ = from;
    animator().Play(action);
  }
  void Step() {
    ++frame_;
    if (action_ == "run") mesh_->x += facing_ * pace_;
    // The counts 1 to 13 move him, 65 units backwards in all.
    if (action_ == "hitFlyOut" && frame_ < 14) mesh_->x -= facing_ * kThrown;
    animator().SetTime(frame_ * Clip::kFrameMs);
  }
  void GetUp() {
    constexpr int kLies = 13;  // the frame in which the fall is over
    Do("pickUp_1", kLies);
  }
  void Stand() { Do("readySide"); }

  // The count runs on in looping clips too, so for them this stays true once their length has
  // passed.
  bool done() const { return frame_ >= animator().clip()->frames; }
  bool does(std::string_view action) const { return action_ == action; }
  int frame() const { return frame_; }
  float x() const { return mesh_->x; }

 private:
  Animator& animator() const { return *mesh_->animator; }

  Ref<Mesh> mesh_;
  float facing_, pace_ = 0;
  std::string action_;
  int frame_ = 0;
};

// Two who never tire of each other.
class Duel {
 public:
  Duel(Fighter left, Fighter right, base::Random random)
      : fighters_{std::move(left), std::move(right)}, home_(middle()), random_(random) {}

  // A fall leads to lying and lying to getting up, whatever the attacker does. A plain hit and the
  // getting up are ended by Approach, once the attacker stands again.
  void Step() {
    for (Fighter& fighter : fighters_) fighter.Step();
    Fighter &attacker = fighters_[turn_], &other = fighters_[1 - turn_];
    if (other.does("hitFlyOut") && other.done()) return other.Do("lie");
    if (other.does("lie") && other.done()) return other.GetUp();
    if (attacker.does("run") || attacker.does("readySide")) return Approach(attacker, other);
    // The count passes this value once in an attack, so one attack lands one blow. An attack with
    // fewer frames ends without any.
    if (attacker.frame() == kBlowLands) {
      other.Do(random_.below(3) == 0 ? "hitFlyOut" : "hit");
    } else if (attacker.done()) {
      attacker.Stand();
    }
  }

 private:
  static constexpr int kBlowLands = 8;  // frames after the attack began

  float middle() const { return (fighters_[0].x() + fighters_[1].x()) / 2; }

  // Waits until the other stands, runs into reach, halts, pauses and then opens the attack. Past
  // the checks both are in "readySide", so either of them can be the next attacker.
  void Approach(Fighter& attacker, Fighter& other) {
    if (!other.does("readySide")) {
      if (other.done()) other.Stand();
      return attacker.Do("readySide");
    }
    if (std::abs(attacker.x() - other.x()) > kReach) return attacker.Do("run");
    if (attacker.does("run")) return attacker.Do("readySide");
    // Counted from when he took his stance: 10 frames the first time, then 10 to 39.
    if (attacker.frame() < wait_) return;
    wait_ = 10 + random_.below(30);
    // The left fighter has index 0. With home_ at 1200 and the middle at 1232 the right one
    // attacks, and his blow sends the left one further left.
    turn_ = middle() > home_ ? 1 : 0;  // blows drive them back to their place
    fighters_[turn_].Do("attack" + std::to_string(random_.below(3)));
  }

  std::array<Fighter, 2> fighters_;
  float home_;
  base::Random random_;
  int turn_ = 0, wait_ = 10;
};

class StagePage : public base::Counted {
 public:
  explicit StagePage(app::Application& app) : figures_(app.time) {
    const std::vector<std::string>& words = app.device.facts.arguments;
    Open(view_, app);
    AddStage(words.empty() ? "arena1" : words[0]);
    for (int i = 0; i < kDuels; ++i) AddDuel(i);
    Ref<Camera> camera = view_->camera();
    camera->lens = {.fieldOfView = 45, .near = 20, .far = 12000};
    camera->rotationX = 7;
    scope_.Own(app.time.frames.EveryFrame({this, &StagePage::Step}));
    // Gives the camera its place before the first frame comes.
    Step();
  }

 private:
  void AddStage(const std::string& name) {
    for (const char* part : {"/ground/", "/town/"}) {
      const Ref<Mesh> mesh = figures_.Make(figures_.Find(name + part));
      mesh->material->gloss = 0;
      mesh->material->shadow.light = figures_.light();
      view_->scene->Add(mesh);
    }
  }

  Fighter MakeFighter(const std::string& name, Vec3 place, float facing) {
    // The slashes make it a whole folder name, so "hero1" does not find "hero10".
    const Ref<Mesh> mesh = figures_.Make(figures_.Find("role/" + name + "/"));
    view_->scene->Add(mesh);
    return Fighter(mesh, place, facing);
  }

  // Five rows, two duels in each.
  void AddDuel(int number) {
    // Number 3 is in row 1: z is 115, aside 170, shift 90 and x 1460, so hero1 starts at 1370 and
    // a grunt at 1550, 180 apart and out of reach.
    const int row = number / 2;
    const float z = 20 + 95 * static_cast<float>(row);
    const float aside = 150 + 20 * static_cast<float>(row), shift = row % 2 ? 90 : -40;
    const float x = kMiddle + shift + (number % 2 ? aside : -aside);
    static constexpr const char* kOpponents[] = {"grunt", "lanky", "nipper"};
    const std::string hero = number % 4 < 2 ? "hero0" : "hero1";
    duels_.push_back(std::make_unique<Duel>(MakeFighter(hero, {x - 90, 0, z}, 1),
                                            MakeFighter(kOpponents[number % 3], {x + 90, 0, z}, -1),
                                            base::Random(static_cast<std::uint64_t>(number))));
  }

  void Step() {
    for (const auto& duel : duels_) duel->Step();
    constexpr float kPeriod = 600;  // frames from one side to the other and back
    // An angle in radians: after 150 frames the camera is at x 1400, after 450 at x 1000.
    const float share = static_cast<float>(frame_++) / kPeriod * 6.2832f;
    view_->camera()->SetPosition({kMiddle + 200 * std::sin(share), 190, -330});
  }

  Figures figures_;
  const Ref<View> view_ = MakeRef<View>();
  std::vector<std::unique_ptr<Duel>> duels_;
  int frame_ = 0;
  // Stands last so that it is destroyed first, before the duels that Step uses.
  base::Scope scope_;
};

const Page page("stage", "Twenty fighters on a small stage",
                [](app::Application& app) { return MakeRef<StagePage>(app); });

}  // namespace
}  // namespace showroom
