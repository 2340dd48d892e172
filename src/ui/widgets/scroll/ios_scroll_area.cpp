#include "ui/widgets/scroll/ios_scroll_area.h"

#include "platform/draw2d/tree/stage.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/touches/hit_search.h"

namespace ui {

using platform::app::PointerPhase;
using platform::draw2d::PressEvent;

namespace {

constexpr double kThickness = 5;
constexpr IOSScrollThumb::Least kLeast{35, 5};
constexpr double kFromRight = 7, kFromBottom = 2;

}  // namespace

IOSScrollArea::IOSScrollArea(platform::app::Application& app) : app_(app), view_(app.time) {
  touchable = false;  // what lies below it takes the presses
  view_.scroller.onEnd = {this, [this] { callBack(); }};
}

// ---- Sizes

void IOSScrollArea::SetWidth(double width) { SetWindow(width, view_.window().height); }
void IOSScrollArea::SetHeight(double height) { SetWindow(view_.window().width, height); }

void IOSScrollArea::SetWindow(double width, double height) {
  view_.SetWindow(width, height);
  Resized();
}

void IOSScrollArea::setItemSize(double zeroX, double zeroY, double width, double height) {
  view_.SetContent({zeroX, zeroY}, width, height);
  if (view_.scroller.scrolls(VERTICAL)) MakeThumb(view_.thumbY, false);
  if (view_.scroller.scrolls(HORIZONTAL)) MakeThumb(view_.thumbX, true);
  const platform::draw2d::Rect window = view_.window();
  if (view_.thumbY) view_.thumbY->SetPosition(window.width - kFromRight, 0);
  if (view_.thumbX) view_.thumbX->SetPosition(0, window.height - kFromBottom);
  if (!presses_.active() && parent()) {
    presses_ = parent()->Listen(platform::draw2d::event::kPress, {this, &IOSScrollArea::OnPress});
    wheel_ = app_.pointers.Listen("wheel", {this, &IOSScrollArea::OnWheel});
  }
}

void IOSScrollArea::MakeThumb(base::Ref<IOSScrollThumb>& thumb, bool across) {
  if (thumb) return;
  thumb = base::MakeRef<IOSScrollThumb>(across, IOSScrollThumb::Capsule(kThickness), kThickness,
                                        kLeast);
  Add(thumb);
}

void IOSScrollArea::SetItemScrolY(double y) {
  view_.scroller.y.SetPosition(y);
  view_.ShowAll();
  KeepMoving();
}

// ---- Fingers

// A press anywhere in the container stops the content; only one in the window takes hold of it.
void IOSScrollArea::OnPress(base::Event& event) {
  const auto& press = static_cast<const PressEvent&>(event);
  if (pointer_.active() && !app_.pointers.rests(id_)) return;  // another finger holds it
  pointer_.Cancel();
  finger_ = ToLocal(press.onStage);
  view_.scroller.Press(finger_);
  view_.Show();
  KeepMoving();
  if (!view_.window().Contains(finger_)) return;
  id_ = press.id;
  pointer_ =
      app_.pointers.Listen(platform::app::PointerStep::First, {this, &IOSScrollArea::OnPointer});
}

void IOSScrollArea::OnWheel(base::Event& event) {
  const auto pointer = app_.pointers.gamePosition();
  const platform::draw2d::Point at{pointer.x, pointer.y};
  if (!stage() || !IsSeen(*this) || pointer_.active()) return;
  if (!parent()->Contains(stage()->NodeAt(at).get())) return;  // something lies over it
  if (view_.window().Contains(ToLocal(at)) && view_.Turn(event.data.toNumber()) != 0) KeepMoving();
}

void IOSScrollArea::OnPointer(platform::app::PointerEvent& event) {
  if (event.id != id_) return;
  finger_ = ToLocal({event.game.x, event.game.y});
  if (!event.ends()) return;
  pointer_.Cancel();
  view_.scroller.Release();
}

// ---- Frames

void IOSScrollArea::KeepMoving() {
  if (frames_.active()) return;
  frames_ = Listen(platform::draw2d::event::kFrame, {this, &IOSScrollArea::OnFrame});
}

void IOSScrollArea::OnFrame(base::Event&) {
  if (pointer_.active()) view_.scroller.Drag(finger_);
  if (pointer_.active() || view_.scroller.coasts()) return view_.ShowAll();
  view_.Show();
  if (!view_.Fade()) frames_.Cancel();
}

void IOSScrollArea::Dispose() {
  view_.scroller.Stop();
  presses_.Cancel();
  wheel_.Cancel();
  pointer_.Cancel();
  frames_.Cancel();
  view_.SetItem(nullptr);
  Container::Dispose();
}

}  // namespace ui
