// Black bars and curtains. Places and sizes are shares of the screen.
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"
#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/tree/quad.h"

namespace cutscene {
namespace {

using platform::draw2d::Quad, platform::draw2d::Tween;

class GuideAddBackQuadModel : public StepOf<writing::BlackQuad> {
 public:
  using StepOf::StepOf;

 private:
  // One that is there is only moved.
  void Start() override {
    const double width = film.screen.stageWidth, height = film.screen.stageHeight;
    Ref<Quad> quad = film.Find<Quad>(backName);
    if (!quad) {
      quad = MakeRef<Quad>(width * NumberOr(useWidth, 1), height * NumberOr(useHeight, 1), 0);
      film.screen.Add(quad);
      film.sourceViewHashMap[backName] = quad;
    }
    quad->SetPosition(width * posX, height * posY);
    quad->Snap();
    Complete();
  }
};

class GuideQuadMoveModel : public StepOf<writing::BlackQuadTween> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    const Ref<Quad> quad = film.Find<Quad>(quadName);
    if (!quad) return film.pushErrorMessage("黑幕消失" + quadName + "错误");
    if (alpha < 0) alpha = quad->alpha();
    Tween::KillTweensOf(quad);  // whoever moved it is over with that
    const auto move = MakeRef<Tween>(quad, LengthOf(*this));
    move->Lead("x", moveX * film.screen.stageWidth).Lead("y", moveY * film.screen.stageHeight);
    move->Lead("alpha", alpha);
    move->onEnd = [answer = Answer()](bool) { answer(); };
    moving_ = move->Start(platform::draw2d::AnimationClock::OfApplication());
  }
  void stop() override { moving_.Cancel(); }
  void dispose() override { moving_.Cancel(); }

  base::Handle<> moving_;
};

class GuideRemoveBackQuadModel : public StepOf<writing::RemoveBlackQuad> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    if (const Ref<Quad> quad = film.Find<Quad>(backName)) {
      film.sourceViewHashMap.erase(backName);
      Tween::KillTweensOf(quad);
      film.screen.Remove(quad);
    }
    Complete();
  }
};

constexpr ActionRow kQuadActions[] = {
    {"blackQuad", Make<GuideAddBackQuadModel>},
    {"blackQuadTween", Make<GuideQuadMoveModel>},
    {"removeBlackQuadTween", Make<GuideRemoveBackQuadModel>},
};

}  // namespace

ActionTable QuadActions() { return kQuadActions; }

}  // namespace cutscene
