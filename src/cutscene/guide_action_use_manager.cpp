#include "cutscene/guide_action_use_manager.h"

#include <numbers>

#include "base/events/guarded.h"
#include "camera/camera.h"
#include "core/ground.h"

namespace cutscene {

using base::MakeRef;

GuideActionUseManager::GuideActionUseManager(const Theatre& theatre, Terms terms)
    : theatre(theatre),
      terms(std::move(terms)),
      world(theatre.world),
      time(MakeRef<Time>(world.time)),
      graph(MakeRef<GuideActionManager>(*this)),
      sources(world.time.workers, world.files),
      cast(world, this->terms.retainRole),
      screen(theatre.game.ground.device),
      camera(world.view) {}

// ---- From the first frame to the last

void GuideActionUseManager::StartGuideAction(const Ref<world::Config>& folder,
                                             std::function<void()> completeFun) {
  config = folder;
  completeFun_ = std::move(completeFun);
  if (theatre.showsSteps) {
    constexpr double kSize = 18;
    textfiel_ = Screen::Line(kSize);
    textfiel_->SetPosition(10, 30);
    screen.stage->Add(textfiel_);
  }
  if (const auto hero = world.master.Lock()) hero->Stop();
  heroLocalVec = HeroPlace();
  hero2DLocalVec = world.view->Project(To3D(heroLocalVec));
  sources.loadSource(*config, {this, &GuideActionUseManager::OnLoaded});
  if (!theatre.game.ground.app.lifecycle.active()) deActive();  // it waits for who is away
}

void GuideActionUseManager::OnLoaded() {
  for (const GuideLoadSourceModel& source : sources.sources()) {
    if (!source.error.empty() && source.name != "taskList") Report(source.error);
  }
  const GuideLoadSourceModel* steps = sources.getSource("taskList");
  if (const auto eye = world.scene.camera().as<camera::Camera>()) {
    const Vector at = eye->lookAt(), way = at - eye->position();
    constexpr double kDegrees = 180 / std::numbers::pi;
    const double ahead = std::hypot(way.x, way.z);
    stageOrbit = {.panAngle = std::atan2(std::abs(way.x), std::abs(way.z)) * kDegrees,
                  .tiltAngle = std::atan2(std::abs(way.y), ahead) * kDegrees,
                  .distance = std::hypot(ahead, way.y),
                  .lookAt = at};
  }
  if (steps) graph->parse(steps->sourceObj["list"]);
  if (!graph->guideActionListVec().empty()) return graph->run();
  const bool isRead = steps && steps->error.empty();
  Report(isRead ? "there are no steps" : steps ? steps->error : "it lists no taskList");
  actionUseCompleteFun();
}

void GuideActionUseManager::actionUseCompleteFun() {
  const Ref<GuideActionUseManager> keep(this);
  if (const auto complete = std::exchange(completeFun_, {})) complete();
}

void GuideActionUseManager::pushErrorMessage(const std::string& text) {
  const Ref<GuideActionUseManager> keep(this);
  if (isDisposed_) return;
  Report(text);
  actionUseCompleteFun();
}

void GuideActionUseManager::deActive() { graph->onDeactivate(); }

// Waits first: those that begin now would else count from the last frame before the break.
void GuideActionUseManager::active() {
  time->resume();
  graph->onActivate();
}

void GuideActionUseManager::dispose() {
  if (std::exchange(isDisposed_, true)) return;
  completeFun_ = {};
  graph->dispose();
  time->stop();
  camera.GiveBack();
  cast.GoHome();
  if (isSceneAside_) world.map.BringBack();
  ShowGameObj(true);
  sourceViewHashMap.clear();
  screen.Clear();
  if (textfiel_) textfiel_->Dispose();
}

// ---- The stage behind it

Vector GuideActionUseManager::HeroPlace() const {
  const auto hero = world.master.Lock();
  if (!hero) return {};
  return {hero->x(), world.map.GetHeight(hero->x(), hero->z()), hero->z()};
}

double GuideActionUseManager::WorldX(double viewX) const {
  auto place = world.view->Project(To3D(heroLocalVec));
  place.x = float(viewX);
  return world.view->Unproject(place).x;
}

Ref<stage::GameCopyBase> GuideActionUseManager::game() const {
  return world.scene.currentGame().as<stage::GameCopyBase>();
}

bool GuideActionUseManager::ShowGameObj(bool isShow) {
  const auto stage = game();
  if (stage && hidesObjects_ == isShow) stage->HideGameObj(!isShow);
  hidesObjects_ = stage && !isShow;
  return stage != nullptr;
}

void GuideActionUseManager::SetSceneAside() {
  if (!std::exchange(isSceneAside_, true)) world.map.SetAside(cast.Company());
}

// ---- For makers

void GuideActionUseManager::Report(const std::string& text) const {
  base::ReportError("cut-scene " + (config ? config->url : ""), text);
}

void GuideActionUseManager::ShowStep(int id) {
  if (textfiel_) textfiel_->SetText("---" + std::to_string(id) + "---");
}

}  // namespace cutscene
