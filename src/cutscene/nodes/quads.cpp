// Black bars and curtains. Places and sizes are shares of the screen.
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"
#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/tree/quad.h"

namespace cutscene {
namespace {

using platform::draw2d::Quad, platform::draw2d::Tween;

class GuideAddBackQuadModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    backName_ = entry["backName"].textOr("");
    posX_ = NumberOr(entry["posX"], 0);
    posY_ = NumberOr(entry["posY"], 0);
    useWidth_ = NumberOr(entry["useWidth"], 1);
    useHeight_ = NumberOr(entry["useHeight"], 1);
  }

 private:
  // One that is there is only moved.
  void Start() override {
    const double width = film.screen.stageWidth, height = film.screen.stageHeight;
    Ref<Quad> quad = film.Find<Quad>(backName_);
    if (!quad) {
      quad = MakeRef<Quad>(width * useWidth_, height * useHeight_, 0);
      film.screen.Add(quad);
      film.sourceViewHashMap[backName_] = quad;
    }
    quad->SetPosition(width * posX_, height * posY_);
    quad->Snap();
    Complete();
  }
  std::string backName_;
  double posX_ = 0, posY_ = 0, useWidth_ = 1, useHeight_ = 1;
};

class GuideQuadMoveModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    quadName_ = entry["quadName"].textOr("");
    moveX_ = entry["moveX"].numberOr(0);
    moveY_ = entry["moveY"].numberOr(0);
    malpha_ = entry["alpha"].numberOr(-1);
    length_ = LengthOf(entry);
  }

 private:
  void Start() override {
    const Ref<Quad> quad = film.Find<Quad>(quadName_);
    if (!quad) return film.pushErrorMessage("黑幕消失" + quadName_ + "错误");
    if (malpha_ < 0) malpha_ = quad->alpha();
    Tween::KillTweensOf(quad);  // whoever moved it is over with that
    const auto move = MakeRef<Tween>(quad, length_);
    move->Lead("x", moveX_ * film.screen.stageWidth).Lead("y", moveY_ * film.screen.stageHeight);
    move->Lead("alpha", malpha_);
    move->onEnd = [answer = Answer()](bool) { answer(); };
    moving_ = move->Start(platform::draw2d::AnimationClock::OfApplication());
  }
  void stop() override { moving_.Cancel(); }
  void dispose() override { moving_.Cancel(); }

  std::string quadName_;
  double moveX_ = 0, moveY_ = 0, malpha_ = -1, length_ = 0;
  base::Handle<> moving_;
};

class GuideRemoveBackQuadModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    backName_ = entry["backName"].textOr("");
  }

 private:
  void Start() override {
    if (const Ref<Quad> quad = film.Find<Quad>(backName_)) {
      film.sourceViewHashMap.erase(backName_);
      Tween::KillTweensOf(quad);
      film.screen.Remove(quad);
    }
    Complete();
  }
  std::string backName_;
};

constexpr ActionRow kQuadActions[] = {
    {"blackQuad", Make<GuideAddBackQuadModel>},
    {"blackQuadTween", Make<GuideQuadMoveModel>},
    {"removeBlackQuadTween", Make<GuideRemoveBackQuadModel>},
};

}  // namespace

ActionTable QuadActions() { return kQuadActions; }

}  // namespace cutscene
