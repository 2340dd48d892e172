// Every transition side by side, with its curve; and what else tweens can lead.
#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/storage/files.h"
#include "showroom/sheet.h"

namespace showroom {
namespace {

using namespace platform::draw2d;

constexpr const char* kTransitions[] = {"linear",    "easeIn",     "easeOut",
                                        "easeInOut", "easeInBack", "easeOutBack"};
constexpr double kSeconds = 1.2, kRow = 100, kCurve = 80, kLeft = 390, kWay = 480;
constexpr double kOvershoot = 0.15;  // room in the curves for it, above and below

class Tweens : public Sheet {
 public:
  explicit Tweens(platform::app::Application& app) : Sheet(app) {
    const platform::storage::Files files(app.time);
    const auto head = Texture::Decode(files.Read("res/nomalRes/atlas/9.png"));
    // The count must match the list of transitions above.
    for (int row = 0; row < 6; ++row) AddRow(kTransitions[row], 20 + row * kRow, head);
  }

 private:
  void AddRow(const char* name, double y, const Ref<Texture>& head) {
    const Transition transition = TransitionNamed(name);
    Panel({20, y, 1096, kRow - 8}, 0x2B4070);
    Title(30, y + 30, name);
    AddCurve(transition, y + 6);
    auto walker = MakeRef<Image>(head);
    walker->SetPivot(64, 64);
    walker->SetScale(0.6);
    Add(walker, kLeft, y + 46);
    // The walker turns round at 910 and 430. Only its first way is longer, as it begins at 390.
    GoOn(walker, transition, true);
    auto pulse = MakeRef<Image>(head);
    pulse->SetPivot(64, 64);
    Add(pulse, 1056, y + 46);
    pulse->SetScale(0);
    Pulse(pulse, transition);
  }

  void AddCurve(Transition transition, double y) {
    Panel({190, y, kCurve, kCurve}, 0x243559);
    auto curve = MakeRef<Shape>();
    curve->BeginFill(0xFFB545);
    // A step of 1/256 is exact in binary, so the sum reaches 1 without error and the last of the
    // 257 dots is drawn.
    for (double p = 0; p <= 1; p += 1.0 / 256) {
      // Maps -0.15 to 1.15 onto the height of the panel, so curves that overshoot stay inside. A
      // value of 0 becomes 0.115 and lands at about 70.8 of 80 from the top; 1 lands at about 9.2.
      // The height is turned over because y grows downwards.
      const double height = (Ease(transition, p) + kOvershoot) / (1 + 2 * kOvershoot);
      curve->Circle({p * kCurve, (1 - height) * kCurve}, 1.25);
    }
    Add(curve, 190, y);
  }

  // There and back again, with a rest at each end.
  void GoOn(const Ref<Node>& node, Transition transition, bool right) {
    auto tween = MakeRef<Tween>(node, kSeconds, transition);
    tween->Lead("x", kLeft + 40 + (right ? kWay : 0));
    tween->delay = 0.4;
    tween->onComplete = {this, [=, this] { GoOn(node, transition, !right); }};
    scope.Own(tween->Start(stage->clock));
  }

  void Pulse(const Ref<Node>& node, Transition transition) {
    // Each round starts from these values, so they must be set before the new tween leads the node
    // away from them.
    node->SetScale(0.1);
    node->SetRotation(-1);
    node->SetAlpha(0);
    node->Snap();
    auto tween = MakeRef<Tween>(node, kSeconds, transition);
    // All four properties share one tween and so one curve; with easeOutBack they all overshoot
    // together.
    tween->Lead("scaleX", 0.6).Lead("scaleY", 0.6).Lead("alpha", 1).Lead("rotation", 0);
    tween->delay = 0.4;
    tween->onComplete = {this, [=, this] { Pulse(node, transition); }};
    scope.Own(tween->Start(stage->clock));
  }
};

const Page page("tweens", "Every transition side by side",
                [](platform::app::Application& app) { return base::MakeRef<Tweens>(app); });

}  // namespace
}  // namespace showroom
