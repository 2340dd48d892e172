// guide_action_use_manager.h
// A cut-scene: one showing of a script folder, from its loading to its end. All that it needs and
// makes is in here and goes with it; whoever shows it holds it.
//
//   film = MakeRef<GuideActionUseManager>(theatre);
//   film->StartGuideAction(folder, [this] { film->dispose(); … });
//
//   guide_action_manager  its steps, and which follows which
//   nodes/                what each of them does
//   time, cast, screen, camera_work   what they do it with
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "cutscene/camera_work.h"
#include "cutscene/cast.h"
#include "cutscene/guide_action_manager.h"
#include "cutscene/guide_source_manager.h"
#include "cutscene/screen.h"
#include "cutscene/time.h"
#include "stage/game_copy_base.h"

namespace core {
class GameManager;
}
namespace effects {
class ParticlePlayer;
}

namespace cutscene {

struct Theatre {
  core::GameManager& game;
  world::World& world;
  effects::ParticlePlayer& particles;
  bool showsSteps = false;  // their numbers, for makers
};

class GuideActionUseManager : public base::Counted {
 public:
  static constexpr double ROLE_LOAD_TIME = 5;  // seconds that a figure's model may take

  struct Terms {
    std::vector<std::string> retainRole = {};  // models that stay when their figures go
    bool isSkip = true;                        // two taps end it
    // Takes the loading screen away and calls back; none: there is none.
    std::function<void(base::Callback<>)> hideProgress = {};
  };
  GuideActionUseManager(const Theatre& theatre, Terms terms);
  ~GuideActionUseManager() override { dispose(); }

  // The hero stops, and the first step comes in a later frame. `completeFun` is called once at the
  // end, whatever brings it, and disposes the film.
  void StartGuideAction(const Ref<world::Config>& config, std::function<void()> completeFun);
  void actionUseCompleteFun();
  void pushErrorMessage(const std::string& text);  // the end, and why
  void deActive();
  void active();
  void dispose();

  // ---- For the steps.
  const Theatre theatre;
  const Terms terms;
  world::World& world;
  const Ref<Time> time;
  const Ref<GuideActionManager> graph;
  GuideSourceManager sources;
  Cast cast;
  Screen screen;
  CameraWork camera;
  Ref<world::Config> config;

  // Where the hero stood, on the ground, and where that was in the picture; without a stage the
  // origin.
  Vector heroLocalVec;
  platform::draw3d::Projected hero2DLocalVec;
  Orbit stageOrbit;  // from which the stage's camera looked when the list was read

  Vector HeroPlace() const;  // now, on the ground
  // Of the point of the picture so far from its left edge, as deep and high as the hero's place.
  double WorldX(double viewX) const;
  Ref<stage::GameCopyBase> game() const;
  // Fighters of the stage, out of sight until they are shown again. False: there is no stage.
  bool ShowGameObj(bool isShow);
  // The stage's scene makes room for others until the end.
  void SetSceneAside();

  // Pictures, bars, texts, effects and shakes by their names. None when it is of another kind.
  std::map<std::string, Ref<base::Counted>> sourceViewHashMap;
  template <class T>
  Ref<T> Find(const std::string& name) const {
    const auto found = sourceViewHashMap.find(name);
    return found == sourceViewHashMap.end() ? Ref<T>() : found->second.template as<T>();
  }

  void Report(const std::string& text) const;  // to the makers; the film goes on
  void ShowStep(int id);

 private:
  void OnLoaded();

  std::function<void()> completeFun_;
  Ref<platform::draw2d::TextField> textfiel_;
  bool hidesObjects_ = false, isSceneAside_ = false, isDisposed_ = false;
};

}  // namespace cutscene
