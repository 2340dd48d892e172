// cutscenes.h
// Shows cut-scenes where they are asked for: a level's in the middle of its fight, the shell's
// without one. Made once, with the fights; there is one at a time.
#pragma once

#include "cutscene/guide_action_use_manager.h"

namespace shell {
struct Slots;
}
namespace stage {
class MainWorldFun;
}

namespace cutscene {

class Cutscenes : public base::Counted {
 public:
  Cutscenes(stage::MainWorldFun& fights, effects::ParticlePlayer& particles);
  ~Cutscenes() override;
  void Attach(shell::Slots& slots);  // for films without a stage

  // False: the folder has no description, and `done` is never called.
  bool PlayScript(const std::string& url, bool canSkip, std::function<void()> done);
  // `hideProgress` takes the loading screen away, and is called in any case.
  void PlayGuideMovie(const std::string& folder, base::Callback<base::Callback<>> hideProgress,
                      base::Callback<> ended);
  void Stop();  // without a word

  const Ref<GuideActionUseManager>& playing() const { return film_; }
  Theatre theatre;

 private:
  std::vector<std::string> ModelsOfStage() const;
  void OpenMovie();

  stage::MainWorldFun& fights_;
  Ref<GuideActionUseManager> film_;
  std::function<void()> closeMovie_;  // gives the 3D view back
  base::Scope scope_;
};

}  // namespace cutscene
