// Still pictures over the scene. Each stands at the upper left corner, about which it turns and
// grows.
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"
#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/tree/image.h"

namespace cutscene {
namespace {

using platform::draw2d::Image, platform::draw2d::Texture, platform::draw2d::Tween;

class GuideBackImageView : public Container {
 public:
  GuideBackImageView(const Ref<platform::draw2d::Bitmap>& picture)
      : image(MakeRef<Image>(Texture::Make(picture))) {
    Add(image);
  }
  void Dispose() override {
    if (const auto& texture = image->texture()) texture->Release();
    Container::Dispose();
  }
  const Ref<Image> image;
};

class GuideAddBackImageModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    backName_ = entry["backName"].textOr("");
    sourceId_ = entry["sourceId"].textOr("");
    isFillWithScreen_ = entry["isFillWithScreen"].toBool();
  }

 private:
  void Start() override {
    isRun = false;
    const auto picture = film.sources.GetPicture(backName_);
    if (!picture) return CompleteSoon();  // that it is missing was told when it was read
    const auto view = MakeRef<GuideBackImageView>(picture);
    if (isFillWithScreen_) {
      view->image->SetWidth(film.screen.stageWidth);
      view->image->SetHeight(film.screen.stageHeight);
    }
    film.screen.Add(view);
    film.sourceViewHashMap[sourceId_] = view;
    Complete();
  }
  std::string backName_, sourceId_;
  bool isFillWithScreen_ = false;
};

class GuideStartTweenBackImageModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    sourceId_ = entry["sourceId"].textOr("");
    seconds_ = std::trunc(TimeOf(entry));
    scaleEnd_ = entry["scaleEnd"].numberOr(NAN);
    alphaEnd_ = entry["alphaEnd"].numberOr(NAN);
    rotateEnd_ = entry["rotateEnd"].numberOr(NAN);
  }

 private:
  void Start() override {
    const auto view = film.Find<GuideBackImageView>(sourceId_);
    if (!view) return Miss("there is no picture " + sourceId_);
    Tween::KillTweensOf(view);
    const bool grows = scaleEnd_ >= 0, fades = alphaEnd_ >= 0;
    if (!grows && !fades && (std::isnan(rotateEnd_) || rotateEnd_ == 0)) return CompleteSoon();
    const auto change = MakeRef<Tween>(view, seconds_);  // leads no number that is not given
    if (grows) change->Lead("scaleX", scaleEnd_).Lead("scaleY", scaleEnd_);
    if (grows || !fades) change->Lead("rotation", rotateEnd_);
    if (!grows) change->Lead("alpha", alphaEnd_);
    if (!grows) change->onEnd = [answer = Answer()](bool) { answer(); };
    changing_ = change->Start(platform::draw2d::AnimationClock::OfApplication());
    if (grows) Complete();
  }
  void stop() override { changing_.Cancel(); }
  void dispose() override { changing_.Cancel(); }

  std::string sourceId_;
  double seconds_ = 0, scaleEnd_ = 0, alphaEnd_ = 0, rotateEnd_ = 0;  // radians
  base::Handle<> changing_;
};

class GuideRemoveBackImageModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    sourceId_ = entry["sourceId"].textOr("");
  }

 private:
  void Start() override {
    if (const auto view = film.Find<GuideBackImageView>(sourceId_)) {
      film.sourceViewHashMap.erase(sourceId_);
      Tween::KillTweensOf(view);
      film.screen.Remove(view);
    }
    Complete();
  }
  std::string sourceId_;
};

constexpr ActionRow kPictureActions[] = {
    {"addBackImage", Make<GuideAddBackImageModel>},
    {"easeFlowBackImage", Make<GuideStartTweenBackImageModel>},
    {"removeBackImage", Make<GuideRemoveBackImageModel>},
};

}  // namespace

ActionTable PictureActions() { return kPictureActions; }

}  // namespace cutscene
