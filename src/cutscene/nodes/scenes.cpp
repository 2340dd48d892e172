// Other scenes, in place of the stage's own, which is back at the end.
#include "base/text/safe_path.h"
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"

namespace cutscene {
namespace {

using world::SceneManager;

class GuideGeDouAddSceneModel : public StepOf<writing::AddScene> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    constexpr double kPatience = 15;  // seconds
    isRun = false;
    const auto name = base::SafeName(sourceName);
    if (!name) return film.pushErrorMessage("no scene can be called " + sourceName);
    film.SetSceneAside();
    const std::string url = SceneManager::GetResourcePath(SceneManager::OBJECTTYPE_SCENE, *name);
    patience_ = film.time->addDelay(
        kPatience, {this, [this, url] {
                      // Another one has taken its place, or a later step has brought it.
                      if (film.world.map.url() != url || film.world.map.ready()) return;
                      film.pushErrorMessage("the scene " + sourceName + " does not come");
                    }});
    // Its camera would take the place of the stage's.
    const Value quiet = Value::Record({{"camera", Value::Record({{"class", "none"}})}});
    const auto come = [this, answer = Answer()](bool isThere) {
      film.time->removeGap(patience_);
      if (isThere) {
        film.cast.EnterScene();
        PlaceView();
      }
      answer();
    };
    film.world.map.Init(url, {this, [come] { come(true); }}, quiet,
                        {this, [come] { come(false); }});
  }
  // As the scene's own camera would begin.
  void PlaceView() const {
    world::Config scene(film.world.files);
    scene.Init(film.world.map.url());
    const Value& wish = scene.data["camera"];
    const auto make = film.world.scene.cameras.find(wish["class"].textOr("Camera"));
    if (make == film.world.scene.cameras.end()) return;
    film.camera.Own();
    const auto camera = make->second();
    camera->Init(wish);
    camera->Release();
  }
  void dispose() override { film.time->removeGap(patience_); }

  int patience_ = 0;
};

class GuideGeDouRemoveSceneModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;

 private:
  void Start() override {
    isRun = false;
    film.SetSceneAside();
    film.world.map.Release();
    CompleteSoon();
  }
};

constexpr ActionRow kSceneActions[] = {
    {"addGedouAddScene", Make<GuideGeDouAddSceneModel>},
    {"geDouSceneRemove", Make<GuideGeDouRemoveSceneModel>},
};

}  // namespace

ActionTable SceneActions() { return kSceneActions; }

}  // namespace cutscene
