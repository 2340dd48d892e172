// All cut-scenes, each over the stage that it belongs to, or as a film without one.
//
//   showroom cutscene                       the first one
//   showroom cutscene res/guide/1           this one
//   showroom cutscene res/guide/1 --picture film.png --frames 300
//
// "p" plays it again, and so does every change of its file. "n" takes the next one.
#include "base/codec/json.h"
#include "base/text/text.h"
#include "cutscene/cutscenes.h"
#include "cutscene/inventory.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "showroom/fight/stage_page.h"
#include "showroom/switches.h"

namespace showroom {
namespace {

using base::Value;

class CutscenePage : public StagePage {
 public:
  explicit CutscenePage(platform::app::Application& app) : StagePage(app, "") {
    films_.theatre.showsSteps = true;
    fights_.desk.PlayScript = [this](const std::string& url, bool, std::function<void()> done) {
      return films_.PlayScript(url, mayBeSkipped_, std::move(done));
    };
    folders_ = cutscene::ScriptFolders(ground.files);
    for (const std::string& name : ground.files.application().List(kMovies)) {
      folders_.push_back(kMovies + name.substr(0, name.size() - 1));
    }
    const auto& words = app.device.facts.arguments;
    const auto wanted = std::find(folders_.begin(), folders_.end(), words.empty() ? folders_[0] : words[0]);
    if (wanted == folders_.end()) throw std::runtime_error("there is no cut-scene " + words[0]);
    chosen_ = wanted - folders_.begin();
    level_ = LevelOfFolder();
  }

  bool hasStage() const { return !level_.empty(); }

 private:
  static constexpr char kMovies[] = "res/guide/";
  static constexpr double kBesideTheStep = 120;  // whose number the film shows

  const std::string& folder() const { return folders_[chosen_]; }
  // "" for a film without a stage.
  std::string LevelOfFolder() const {
    const auto parts = base::Split(folder(), "/");
    return folder().starts_with(kMovies) || parts.size() < 4 ? "" : std::string(parts[3]);
  }

  void Open() override {
    switches_ = base::MakeRef<Switches>(ground.app, kBesideTheStep);
    switches_->Add('N', "next film", [this] { return folder(); }, [this] {
      chosen_ = (chosen_ + 1) % folders_.size();
      Prepare();
    });
    switches_->Add('P', "play again", [] { return ""; }, [this] { Play(); });
    switches_->Add('K', "may be skipped", mayBeSkipped_);
    switches_->Add('M', "sound off", isMute_, [this] {
      ground.device.sounds.SetSoundVolume(device::SoundManager::Type_Sound, isMute_ ? 0 : 1);
    });
    switches_->Add('B', "away", isAway_, [this] { ground.app.lifecycle.SetMinimised(isAway_); });
    watching_.Own(ground.app.time.frames.EveryFrames(15, {this, [this] { Watch(); }}));
    Prepare();
  }
  void OnKey(int) override {}

  void Prepare() {
    films_.Stop();
    fights_.world.Empty();
    level_ = LevelOfFolder();
    steps_.clear();
    if (!level_.empty()) Begin();
  }
  std::string ReadSteps() const {
    const auto steps = ground.files.Read(folder() + "/taskList.cft");
    return steps ? std::string(steps->view()) : "";
  }
  // Plays as soon as the stage is there, and whenever the script is another one.
  void Watch() {
    const auto stage = fights_.currentGame();
    if (!level_.empty() && !(stage && stage->initOk())) return;
    if (std::string steps = ReadSteps(); steps != steps_) {
      const bool isFirst = steps_.empty();
      steps_ = std::move(steps);
      isFirst && stage ? GoThere() : Play();
    }
  }
  // The hero stands before whom the film borrows, as he does in the fight.
  void GoThere() {
    constexpr double kBefore = 690, kUntilTheCameraIsThere = 2500;  // ms
    const auto stage = fights_.currentGame();
    for (const std::string& line : stage->config()["sceneStop"].keys()) {  // they would hold him back
      stage->DoAction(Value::Record({{"type", "removeSceneLine"}, {"id", line}}), {});
    }
    const Value steps = base::ParseJson(steps_)["list"];
    for (const Value& step : steps.items()) {
      const auto* placed = stage->placements.GetMonsterDataFromID(step["roleID"].textOr(""));
      if (!placed) continue;
      const writing::Place& place = placed->placed;
      stage->hero()->SetPosition({double(place.x - kBefore), 0, double(place.z)});
      break;
    }
    watching_.Own(ground.app.time.timers.After(kUntilTheCameraIsThere, {this, [this] { Play(); }}));
  }
  void Play() {
    const auto stage = fights_.currentGame();
    films_.Stop();
    if (!stage) {
      films_.PlayGuideMovie(folder(), [](base::Callback<> hidden) { hidden(); }, {});
      return;
    }
    const Value steps = base::ParseJson(steps_)["list"];
    for (const Value& step : steps.items()) {  // whom it borrows
      const std::string id = step["roleID"].textOr("");
      if (stage->placements.GetMonsterDataFromID(id)) stage->placements.ShowObject(id);
    }
    stage->PlayScript(folder(), "film");
  }

  cutscene::Cutscenes films_{fights_, effects_.particles};
  std::vector<std::string> folders_;
  std::size_t chosen_ = 0;
  std::string steps_;
  bool mayBeSkipped_ = true, isMute_ = false, isAway_ = false;
  base::Ref<Switches> switches_;
  base::Scope watching_;
};

const Page page("cutscene", "Cut-scenes, over their stages or without one",
                [](platform::app::Application& app) {
                  const auto page = OpenGamePage<CutscenePage>(app);
                  if (page->hasStage()) page->Load();
                  return page;
                });

}  // namespace
}  // namespace showroom
