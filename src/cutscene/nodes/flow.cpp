// Steps that steer a cut-scene: its end, waits, the way out for the player, and the loading screen
// of a film without a stage.
#include "core/ground.h"
#include "core/server/configuration.h"
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"
#include "device/device.h"
#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/tree/shape.h"

namespace cutscene {
namespace {

using platform::app::PointerEvent, platform::app::PointerPhase;
using platform::draw2d::Shape, platform::draw2d::Tween;

// Two taps, one soon after the other, lead to the way out. The first one shows what the second will
// do.
class GuideAddTouchRemoveModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void dispose() override { StopListening(); }

 private:
  static constexpr double textSize = 40, fadetime = 2;  // seconds

  void Start() override {
    isRun = false;
    if (!film.terms.isSkip) {
      isAlreadRun = false;
      return Await(kEnd, false);
    }
    if (!std::exchange(film.graph->addSkipDrama, true)) Listen();
    CompleteSoon();
  }
  void Listen() {
    listens_ = true;
    banner_ = MakeBanner();
    taps_ = film.theatre.game.ground.app.pointers.Listen(
        platform::app::PointerStep::Classic, {this, &GuideAddTouchRemoveModel::OnPointer});
  }
  void StopListening() {
    if (std::exchange(listens_, false)) film.graph->addSkipDrama = false;
    taps_.Cancel();
    HideBanner();
  }
  void stop() override { HideBanner(); }

  Ref<Container> MakeBanner() const {
    constexpr double kAside = 40, kAround = 20, kCorner = 25, kHeight = 0.7;
    const auto words = Screen::Line(textSize);
    words->SetText(film.theatre.game.configuration.text("film", "skip", "再次点击一次跳过"));
    const double width = film.screen.stageWidth - kAside, height = words->height() + kAround;
    words->SetPosition(std::trunc((width - words->width()) / 2), kAround / 2);
    const auto box = MakeRef<Shape>();
    box->BeginFill(0).RoundRect({0, 0, width, height}, kCorner).EndFill();
    const auto banner = MakeRef<Container>();
    banner->touchable = false;
    banner->Add(box);
    banner->Add(words);
    banner->SetPosition(std::trunc((film.screen.stageWidth - width) / 2),
                        (film.screen.stageHeight - height) * kHeight);
    return banner;
  }

  // What a dialog takes is no skip.
  bool IsFree(const PointerEvent& event) const {
    const auto& layers = film.theatre.game.ground.device.layers;
    const auto isFree = [](const Ref<platform::draw2d::Stage2D>& stage, double x, double y) {
      return stage->NodeAt({x, y}) == stage->root;
    };
    return isFree(layers.stelvo, event.surface.x, event.surface.y) &&
           isFree(layers.classic, event.game.x, event.game.y);
  }
  void OnPointer(PointerEvent& event) {
    if (event.phase == PointerPhase::Began) begins_ = IsFree(event);
    if (event.phase != PointerPhase::Ended || !std::exchange(begins_, false)) return;
    banner_->parent() ? Skip() : ShowBanner();
  }
  void ShowBanner() {
    isRun = true;
    banner_->SetAlpha(0.8);
    banner_->Snap();
    film.screen.stage->Add(banner_);
    fading_ = Tween::To(banner_, fadetime, {{"alpha", 0.08}}, {},
                        {this, &GuideAddTouchRemoveModel::HideBanner});
  }
  void HideBanner() {
    fading_.Cancel();
    if (banner_) banner_->RemoveFromParent();
    isRun = false;
  }
  void Skip() {
    HideBanner();
    if (!film.graph->canSkip()) return;
    film.graph->isSkipped = true;
    const Ref<GuideActionUseManager> keep(&film);
    if (film.graph->endID <= 0) return film.actionUseCompleteFun();
    const Ref<GuideBaseActionModel> end(film.graph->getGuideActionWithId(film.graph->endID));
    StopListening();
    end->isComplete = true;
    film.graph->runBranchWithID(end->id);
  }

  Ref<Container> banner_;
  base::Handle<> taps_, fading_;
  bool listens_ = false, begins_ = false;
};

class GuideGedouSetSkipIDModel : public StepOf<writing::AddSkip> {
 public:
  using StepOf::StepOf;
  void parse(const Value& entry) override {
    StepOf::parse(entry);
    isEnd = isOpen;
  }

 private:
  void Start() override { Complete(); }
};

class GuideGedouSetRestartIDModel : public StepOf<writing::AddRestart> {
 public:
  using StepOf::StepOf;
  void parse(const Value& entry) override {
    StepOf::parse(entry);
    isReStart = isOpen;
  }

 private:
  void Start() override { Complete(); }
};

class GuideCompleteFunModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;

 private:
  void Start() override {
    isRun = false;
    film.actionUseCompleteFun();
  }
};

// Takes the loading screen away; when it is gone, a branch begins.
class GuideHideProgressModel : public StepOf<writing::HideProgress> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    isRun = false;
    if (film.terms.hideProgress) {
      Await(kBranches);
      film.terms.hideProgress({this, [this] {
                                 film.graph->runBranchWithID(actionId);
                                 Await(kBranches, false);
                               }});
    }
    CompleteSoon();
  }
};

class GuideTimeDelayModel : public StepOf<writing::TimeDelay> {
 public:
  using StepOf::StepOf;
  void parse(const Value& entry) override {
    StepOf::parse(entry);
    constexpr double kShortest = 0.5;
    time = std::max(kShortest, time);
  }

 private:
  void Start() override { delay_ = film.time->addDelay(time, Answer()); }
  void stop() override { film.time->removeGap(delay_); }
  int delay_ = 0;
};

constexpr ActionRow kFlowActions[] = {
    {"addTouchLisner", Make<GuideAddTouchRemoveModel>},
    {"addSkip", Make<GuideGedouSetSkipIDModel>},
    {"addRestart", Make<GuideGedouSetRestartIDModel>},
    {"completeFun", Make<GuideCompleteFunModel>},
    {"hideProgress", Make<GuideHideProgressModel>},
    {"timeDelay", Make<GuideTimeDelayModel>},
};

}  // namespace

ActionTable FlowActions() { return kFlowActions; }

}  // namespace cutscene
