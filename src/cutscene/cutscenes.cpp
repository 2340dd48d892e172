#include "cutscene/cutscenes.h"

#include "base/codec/json.h"
#include "core/ground.h"
#include "protocol/constants.h"
#include "shell/slots.h"
#include "stage/main_world_fun.h"

namespace cutscene {

using base::MakeRef;

Cutscenes::Cutscenes(stage::MainWorldFun& fights, effects::ParticlePlayer& particles)
    : theatre{fights.desk.game, fights.world, particles, protocol::debug}, fights_(fights) {
  fights.desk.PlayScript = [this](const std::string& url, bool canSkip,
                                  std::function<void()> done) {
    return PlayScript(url, canSkip, std::move(done));
  };
  fights.desk.StopScript = [this] { Stop(); };
  const auto follow = [this](const char* type, auto tell, int priority) {
    const auto tellFilm = [this, tell](base::Event&) {
      if (const auto film = film_) (film.get()->*tell)();
    };
    auto& life = fights_.desk.game.ground.app.lifecycle;
    scope_.Own(life.Listen(type, {this, tellFilm}, priority));
  };
  follow("deactivate", &GuideActionUseManager::deActive, 1);  // before all sounds are stopped
  follow("activate", &GuideActionUseManager::active, -1);     // once they may play again
}

Cutscenes::~Cutscenes() {
  Stop();
  fights_.desk.PlayScript = {};
  fights_.desk.StopScript = {};
}

void Cutscenes::Attach(shell::Slots& slots) {
  slots.PlayGuideMovie = [this](const std::string& folder, auto hideProgress, auto ended) {
    PlayGuideMovie(folder, std::move(hideProgress), std::move(ended));
  };
}

void Cutscenes::Stop() {
  if (const auto film = std::exchange(film_, {})) film->dispose();
  if (const auto close = std::exchange(closeMovie_, {})) close();
}

// ---- In a fight

// Of the hero and of all who may come.
std::vector<std::string> Cutscenes::ModelsOfStage() const {
  std::vector<std::string> models;
  const auto stage = fights_.currentGame();
  if (!stage) return models;
  if (stage->hero()) models.push_back(stage->hero()->url());
  for (const auto& [key, attri] : stage->config()["monsters"].entries()) {
    models.push_back(stage->ResourceOf(attri));
  }
  return models;
}

bool Cutscenes::PlayScript(const std::string& url, bool canSkip, std::function<void()> done) {
  const auto folder = MakeRef<world::Config>(theatre.world.files);
  if (const auto stage = fights_.currentGame()) {
    folder->Init(url, stage->configInfo()->url, stage->configInfo()->zip);
  } else {
    folder->Init(url);
  }
  if (!folder->data.isRecord()) {
    base::ReportError("cut-scene", folder->url + " has no description");
    return false;
  }
  Stop();
  film_ = MakeRef<GuideActionUseManager>(
      theatre, GuideActionUseManager::Terms{.retainRole = ModelsOfStage(), .isSkip = canSkip});
  film_->StartGuideAction(folder, [this, done = std::move(done)] {
    Stop();
    done();
  });
  return true;
}

// ---- Without one

// The whole 3D view is the film's, until `closeMovie_` gives it back.
void Cutscenes::OpenMovie() {
  auto& world = theatre.world;
  const Ref<platform::draw3d::View> view = world.view;
  closeMovie_ = [&world, view, camera = view->camera(), area = view->area(),
                 enabled = view->enabled, colour = view->surfaceColor] {
    view->SetCamera(camera);
    if (world.scene.currentGame()) return;  // it has made itself at home
    world.scene.Stop();
    view->SetArea(area);
    view->enabled = enabled;
    view->surfaceColor = colour;
  };
  constexpr float kFar = 10000, kFieldOfView = 45;
  const auto eye = MakeRef<platform::draw3d::Camera>();
  eye->lens.far = kFar;
  eye->lens.fieldOfView = kFieldOfView;
  view->SetCamera(eye);
  fights_.FillScreen();
  world.scene.Start();
}

void Cutscenes::PlayGuideMovie(const std::string& folder,
                               base::Callback<base::Callback<>> hideProgress,
                               base::Callback<> ended) {
  const auto config = MakeRef<world::Config>(theatre.world.files);
  config->Init(folder.substr(0, folder.find_last_not_of('/') + 1));
  if (!config->data.isRecord()) {
    config->data = base::ParseJson(config->LoadText("source.cft"));
  }
  // However it ends, the loading screen is gone by then.
  const auto isHidden = std::make_shared<bool>(false);
  const auto end = [hideProgress, isHidden, ended] { *isHidden ? ended() : hideProgress(ended); };
  if (theatre.world.scene.currentGame() || !config->data.isRecord()) {
    if (!config->data.isRecord()) base::ReportError("cut-scene", "there is no film in " + folder);
    scope_.Own(theatre.world.time.frames.AfterFrames(1, end));
    return;
  }
  Stop();
  OpenMovie();
  film_ = MakeRef<GuideActionUseManager>(
      theatre, GuideActionUseManager::Terms{.hideProgress = [hideProgress, isHidden](auto hidden) {
        *isHidden = true;
        hideProgress(std::move(hidden));
      }});
  film_->StartGuideAction(config, [this, end] {
    Stop();
    end();
  });
  // A stage that begins meanwhile has the world for itself, and so has the title.
  film_->time->addUpdate([this, signedIn = theatre.game.signedIn.Begin()](double) {
    const bool isOver = !signedIn.active() || theatre.world.scene.currentGame();
    if (isOver) film_->actionUseCompleteFun();
  });
}

}  // namespace cutscene
