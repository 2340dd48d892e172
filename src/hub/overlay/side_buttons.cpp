/*
 * Keeps two picture buttons, the activity and the task, whose pictures come by address. A refresh
 * makes the button at need, hides it and starts the load; at the load's end OnActivity or OnTask
 * places it by the picture's size, and Enter shows it and sets its touch area. Some activities
 * then pulse, each move starting the next.
 */
#include "hub/overlay/side_buttons.h"

#include "hub/sf_config.h"

namespace hub {
namespace {

constexpr double kPulseTime = 0.5, kPulseAlpha = 0.4, kPulseScale = 0.9;
constexpr const char* kPulsing[] = {"act3_6", "act4_2"};  // in the address

}  // namespace

// ---- The activity

void SideButtons::refreshActivBtn(const std::string& url) {
  if (board_.data.isHidden(SfConfig::TIME_ACTIVITY)) return;
  if (actvSpr_ && url == activBtnUrl_) return;
  activBtnUrl_ = url;
  if (!actvSpr_) {
    actvSpr_ = MakeRef<ImageBtn>(board_);
    actvSpr_->init(board_.picture("activityFlag"),
                   {this, [this](ImageBtn::Code) { OnActivity(); }});
    board_.back().Add(actvSpr_);
  }
  // Must come before the address is set: an empty one ends its load inside the call, and the
  // button would be hidden again after Enter had shown it.
  actvSpr_->SetAlpha(0);
  actvSpr_->setImgByPath_PNG(url);
}

void SideButtons::OnActivity() {
  const auto& stage = board_.stage;
  // The place is the picture's middle: one 100 wide has it 75 from the right edge, which leaves 25
  // free.
  Enter(SfConfig::TIME_ACTIVITY, actvSpr_, stage.width - 0.75 * actvSpr_->width(),
        actvSpr_->height() / 2 + 20 * stage.s);
  TweenActvSpr(true);
}

void SideButtons::TweenActvSpr(bool fades) {
  // The end of each move calls this with the other direction; the chain stops when the buttons are
  // no longer seen.
  pulse_.Cancel();
  const bool pulses = std::any_of(std::begin(kPulsing), std::end(kPulsing), [this](const char* name) {
    return activBtnUrl_.find(name) != activBtnUrl_.npos;
  });
  if (!pulses || !areSeen_()) return;
  const double scale = fades ? kPulseScale : 1;
  pulse_ = board_.Move(actvSpr_, kPulseTime,
                       {{"alpha", fades ? kPulseAlpha : 1}, {"scaleX", scale}, {"scaleY", scale}},
                       {this, [this, fades] { TweenActvSpr(!fades); }});
}

// ---- The task

void SideButtons::refreshTaskBtn(const Value& task) {
  if (board_.data.isHidden(SfConfig::TASK_BTN)) return;
  // The old address is read before the record is replaced. The record is replaced even if the
  // picture stays, since its `act` may differ.
  const std::string ico = task["ico"].textOr(""), known = taskBtnObj_["ico"].textOr("");
  taskBtnObj_ = task.isRecord() ? task : Value(nullptr);
  if (taskBtnSpr_ && ico == known) return;
  if (!taskBtnSpr_) {
    taskBtnSpr_ = MakeRef<ImageBtn>(board_);
    taskBtnSpr_->init(board_.picture("task_client"), {this, &SideButtons::OnTask});
    board_.back().Add(taskBtnSpr_);
  }
  taskBtnSpr_->SetAlpha(0);
  taskBtnSpr_->setImgByPath_PNG(ico);
}

void SideButtons::ShowTaskCount(int num) {
  // Kept even without a sign, which OnTask makes later.
  taskNum_ = num;
  if (taskSign_) ShowTaskSign();
}

// At the corner of the picture, whose own size counts for its place.
void SideButtons::ShowTaskSign() {
  constexpr Point kPlace{4, -42};
  const double s = board_.stage.s;
  taskSign_->SetScale(s);
  taskSign_->SetPosition(kPlace.x * s, kPlace.y * s);
  taskSign_->SetVisible(taskNum_ > 0);
}

void SideButtons::OnTask(ImageBtn::Code code) {
  const auto& stage = board_.stage;
  // Taken off first, or it would count in the sizes below.
  if (taskSign_) taskSign_->RemoveFromParent();
  const bool own = !taskBtnObj_["ico"].textOr("").empty() && code == ImageBtn::kLoaded;
  const Point gap = own ? Point{10, 305} : Point{28, 320};
  Enter(SfConfig::TASK_BTN, taskBtnSpr_,
        stage.width - gap.x * stage.s - taskBtnSpr_->width() / 2,
        stage.height - gap.y * stage.s - taskBtnSpr_->height() / 2);
  if (!taskSign_) taskSign_ = board_.NewImage("tipnew");
  taskBtnSpr_->Add(taskSign_);
  ShowTaskSign();
}

// ---- Both

void SideButtons::Enter(std::string_view key, const Ref<ImageBtn>& button, double x, double y) {
  button->SetPosition(x, y);
  button->SetAlpha(areSeen_() ? 1 : 0);
  button->Snap();
  board_.areas.Set(key, {.obj = button, .eventArea = button->Bounds(), .isScale = true});
}

void SideButtons::SetAlpha(double alpha) {
  // A pulse may have been cut off halfway, hence the full scale below.
  pulse_.Cancel();
  if (taskBtnSpr_) taskBtnSpr_->SetAlpha(alpha);
  if (!actvSpr_) return;
  actvSpr_->SetAlpha(alpha);
  actvSpr_->SetScale(1);
  if (alpha > 0) TweenActvSpr(true);
}

void SideButtons::disposeAll() {
  pulse_.Cancel();
  for (auto* button : {&actvSpr_, &taskBtnSpr_}) {
    if (*button) (*button)->Dispose();
    button->reset();
  }
  taskSign_.reset();
}

}  // namespace hub
