// Pictures of text that are uncovered bit by bit, as if somebody wrote them. What earlier strokes
// have uncovered stays, on copies below the one that the next stroke moves.
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"
#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/tree/image.h"

namespace cutscene {
namespace {

using platform::draw2d::Image, platform::draw2d::Rect, platform::draw2d::Texture,
    platform::draw2d::Tween;

struct Stroke {
  std::string type;  // "w", "h", "w_h", "h_w"
  bool isBackwards = false;
  double beginPos = 0, endPos = 0, seconds = 0;  // shares of the picture
};

class GuideRollTxtView : public Container {
 public:
  GuideRollTxtView(const Ref<platform::draw2d::Bitmap>& picture, double width, double height)
      : texture_(Texture::Make(picture)) {
    scale_ = std::min({1.0, width / texture_->width(), height / texture_->height()});
    AddCopy({});
  }
  void show(const Stroke& stroke);
  void stop() {
    moving_.Cancel();
    Apply({});
  }
  void Dispose() override {
    moving_.Cancel();
    texture_->Release();
    Container::Dispose();
  }
  double textWidth() const { return texture_->width() * scale_; }
  double textHeight() const { return texture_->height() * scale_; }

 private:
  struct Way {
    Rect from, to;
  };
  Way WayOf(const Stroke& stroke) const;
  void AddCopy(const Rect& clip) {
    const auto text = MakeRef<Image>(texture_);
    text->SetScale(scale_);
    const auto copy = MakeRef<Container>();
    copy->Add(text);
    copy->SetClip(clip);
    Add(copy);
  }
  void Apply(const Rect& clip) {
    clip_ = clip;
    at(live_)->SetClip(clip);
  }

  const Ref<Texture> texture_;
  double scale_ = 1;
  int live_ = 0;
  Rect clip_;
  Value now_;
  base::Handle<> moving_;
};

GuideRollTxtView::Way GuideRollTxtView::WayOf(const Stroke& stroke) const {
  const double w = textWidth(), h = textHeight();
  const double whole = stroke.type.starts_with('w') ? w : h;
  const double s = stroke.beginPos * whole, e = stroke.endPos * whole;
  if (stroke.type == "w") {
    return stroke.isBackwards ? Way{{s, 0, w - s, h}, {e, 0, w - e, h}}
                              : Way{{0, 0, s, h}, {0, 0, e, h}};
  }
  if (stroke.type == "h") {
    return stroke.isBackwards ? Way{{0, s, w, h - s}, {0, e, w, h - e}}
                              : Way{{0, 0, w, s}, {0, 0, w, e}};
  }
  if (stroke.type == "h_w") {
    return stroke.isBackwards ? Way{{0, e, 0, h - e}, {0, e, w, h - e}}
                              : Way{{w, 0, w, e}, {0, 0, w, e}};
  }
  return stroke.isBackwards ? Way{{e, 0, s - e, 0}, {e, 0, s - e, h}}
                            : Way{{s, h, e - s, h}, {s, 0, e - s, h}};
}

void GuideRollTxtView::show(const Stroke& stroke) {
  moving_.Cancel();
  clip_.x = 0;
  constexpr std::string_view kTypes[] = {"w", "h", "w_h", "h_w"};
  if (std::find(std::begin(kTypes), std::end(kTypes), stroke.type) == std::end(kTypes)) return;
  if (stroke.type.size() > 1) AddCopy(clip_);
  if (stroke.type == "w_h") ++live_;
  const auto [from, to] = WayOf(stroke);
  if (stroke.isBackwards) Apply(from);
  now_ =
      Value::Record({{"x", from.x}, {"y", from.y}, {"width", from.width}, {"height", from.height}});
  const auto move = MakeRef<Tween>(now_, stroke.seconds);
  move->Lead("x", to.x).Lead("y", to.y).Lead("width", to.width).Lead("height", to.height);
  move->onUpdate = {this, [this] {
                      const auto number = [this](const char* name) {
                        return now_[name].toNumber();
                      };
                      Apply({number("x"), number("y"), number("width"), number("height")});
                    }};
  moving_ = move->Start(platform::draw2d::AnimationClock::OfApplication());
}

class GuideAddRollTxtModel : public StepOf<writing::AddRollText> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    isRun = false;
    CompleteSoon();
    const auto picture = film.sources.GetPicture(txtName);
    if (!picture) return;  // that it is missing was told when it was read
    const double width = film.screen.stageWidth, height = film.screen.stageHeight;
    const auto view = MakeRef<GuideRollTxtView>(picture, width, height);
    constexpr double kPastTheMiddle = 100;
    const bool isMiddle = typeId == 1;
    view->SetPosition(isMiddle ? std::floor(width / 2) - view->textWidth() + kPastTheMiddle : 0,
                      std::trunc((height - view->textHeight()) / 2));
    film.screen.Add(view);
    film.sourceViewHashMap[sourceId] = view;
  }
};

class GuideShowRollTxtModel : public StepOf<writing::ShowRollText> {
 public:
  using StepOf::StepOf;
  void parse(const Value& entry) override {
    StepOf::parse(entry);
    constexpr int kBackwards = -1;
    stroke_ = {type, direction == kBackwards, beginPos, endPos, endTime - beginTime};
  }

 private:
  void Start() override {
    const auto view = film.Find<GuideRollTxtView>(sourceId);
    if (!view) return Miss("there is no text " + sourceId);
    view->show(stroke_);
    wait_ = film.time->addDelay(stroke_.seconds, Answer());
  }
  void stop() override {
    film.time->removeGap(wait_);
    if (const auto view = film.Find<GuideRollTxtView>(sourceId)) view->stop();
  }
  Stroke stroke_;
  int wait_ = 0;
};

class GuideRemoveRollTxtModel : public StepOf<writing::RemoveRollText> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    isRun = false;
    if (const auto view = film.Find<GuideRollTxtView>(sourceId)) {
      film.sourceViewHashMap.erase(sourceId);
      film.screen.Remove(view);
    }
    CompleteSoon();
  }
};

constexpr ActionRow kRollTextActions[] = {
    {"addRollShowTxt", Make<GuideAddRollTxtModel>},
    {"showRollShowTxt", Make<GuideShowRollTxtModel>},
    {"removeRollShowTxt", Make<GuideRemoveRollTxtModel>},
};

}  // namespace

ActionTable RollTextActions() { return kRollTextActions; }

}  // namespace cutscene
