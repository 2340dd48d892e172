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

class GuideAddBackImageModel : public StepOf<writing::AddBackImage> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    isRun = false;
    const auto picture = film.sources.GetPicture(backName);
    if (!picture) return CompleteSoon();  // that it is missing was told when it was read
    const auto view = MakeRef<GuideBackImageView>(picture);
    if (isFillWithScreen) {
      view->image->SetWidth(film.screen.stageWidth);
      view->image->SetHeight(film.screen.stageHeight);
    }
    film.screen.Add(view);
    film.sourceViewHashMap[sourceId] = view;
    Complete();
  }
};

class GuideStartTweenBackImageModel : public StepOf<writing::EaseBackImage> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    const auto view = film.Find<GuideBackImageView>(sourceId);
    if (!view) return Miss("there is no picture " + sourceId);
    Tween::KillTweensOf(view);
    const bool grows = scaleEnd >= 0, fades = alphaEnd >= 0;
    if (!grows && !fades && (std::isnan(rotateEnd) || rotateEnd == 0)) return CompleteSoon();
    // In whole milliseconds first: 4.1 - 2.1 is a little less than 2.
    const double seconds = std::trunc(std::round((endTime - beginTime) * 1000) / 1000);
    const auto change = MakeRef<Tween>(view, seconds);  // leads no number that is not given
    if (grows) change->Lead("scaleX", scaleEnd).Lead("scaleY", scaleEnd);
    if (grows || !fades) change->Lead("rotation", rotateEnd);
    if (!grows) change->Lead("alpha", alphaEnd);
    if (!grows) change->onEnd = [answer = Answer()](bool) { answer(); };
    changing_ = change->Start(platform::draw2d::AnimationClock::OfApplication());
    if (grows) Complete();
  }
  void stop() override { changing_.Cancel(); }
  void dispose() override { changing_.Cancel(); }

  base::Handle<> changing_;
};

class GuideRemoveBackImageModel : public StepOf<writing::RemoveBackImage> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    if (const auto view = film.Find<GuideBackImageView>(sourceId)) {
      film.sourceViewHashMap.erase(sourceId);
      Tween::KillTweensOf(view);
      film.screen.Remove(view);
    }
    Complete();
  }
};

constexpr ActionRow kPictureActions[] = {
    {"addBackImage", Make<GuideAddBackImageModel>},
    {"easeFlowBackImage", Make<GuideStartTweenBackImageModel>},
    {"removeBackImage", Make<GuideRemoveBackImageModel>},
};

}  // namespace

ActionTable PictureActions() { return kPictureActions; }

}  // namespace cutscene
