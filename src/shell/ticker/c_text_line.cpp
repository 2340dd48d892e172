/*
 * Queues lines of text and decides, frame by frame, which one a TextShow shows. Callers only add
 * to the queue; OnFrame counts down the time of the current line, takes the next when it is up and
 * lets the strip move. A tip is remembered apart from the queue and goes in again behind the last
 * line. When nothing is left to tell, a hint may take the strip. Init has to come first, since it
 * starts the frames.
 */
#include "shell/ticker/c_text_line.h"

#include "base/time/frames.h"

namespace shell {

namespace {

constexpr int kHintAfter = base::Frames::kRate * CTextLine::SHOWTIMEDELAY;  // frames
constexpr char kBlank[] = " ";

}  // namespace

CTextLine::CTextLine(const Slots& slots, int frameRate)
    : frameRate_(frameRate), show_(base::MakeRef<TextShow>(slots)) {}

void CTextLine::Init(int width) {
  if (std::exchange(using_, true)) return;
  show_->InitText(width);
  Add(show_);
  Listen(platform::draw2d::event::kFrame, {this, &CTextLine::OnFrame});
}

void CTextLine::Release() {
  if (!std::exchange(using_, false)) return;
  Unlisten(platform::draw2d::event::kFrame, {this, &CTextLine::OnFrame});
  Remove(show_);
  show_->ReleaseText();
  textArr_.clear();
  needShowTip_.clear();
  // `canShowNowTime` is the caller's setting but goes too, so it must be set again after a new
  // Init.
  canShowNowTime = hasAppendTipRecord_ = textLock_ = textKeep_ = showingNowTime_ = false;
  textFrameLeft_ = showNowTimeCount_ = 0;
  textStyle_ = 0;
}

void CTextLine::AppendText(const std::string& text, int seconds, unsigned style, int width) {
  if (style & TEXTSTYLE_CLEAR) {
    textArr_.clear();
    textFrameLeft_ = 0;
  }
  textArr_.push_back({text, width, style, seconds * frameRate_});
  hasAppendTipRecord_ = false;
}

void CTextLine::AppendTipText(const std::string& text) {
  if (text == needShowTip_) return;
  needShowTip_ = text;
  QueueTip();
}

void CTextLine::QueueTip() {
  // A blank tip is not kept, so the queue can run dry behind it and the hint may come.
  AppendText(needShowTip_, 1, needShowTip_ == kBlank ? 0u : unsigned(TEXTSTYLE_KEEP));
  hasAppendTipRecord_ = true;
}

// ---- Each frame

void CTextLine::OnFrame(base::Event&) {
  StepQueue();
  show_->TextMoving();
}

void CTextLine::StepQueue() {
  if (textLock_) return;
  if (showNowTimeCount_ > 0) ++showNowTimeCount_;
  if (!textKeep_ && textFrameLeft_ <= 0 && textArr_.empty()) return ShowHint();
  if (std::exchange(showingNowTime_, false)) showNowTimeCount_ = 0;
  show_->SetShowTime(false);
  // Taken back on each pass; ShowNext sets it again if the kept line still has no successor.
  textKeep_ = false;
  if (--textFrameLeft_ <= 0) ShowNext();
}

void CTextLine::ShowHint() {
  const bool waits = showNowTimeCount_ > 0 && showNowTimeCount_ < kHintAfter;
  if (!canShowNowTime || showingNowTime_ || waits) return;
  show_->SetShowTime(true);
  showingNowTime_ = true;
}

void CTextLine::ShowNext() {
  Line next;
  if (!textArr_.empty()) {
    next = std::move(textArr_.front());
    textArr_.pop_front();
  } else if (textStyle_ & TEXTSTYLE_KEEP) {
    textKeep_ = true;
    return;
  }
  textLock_ = next.style & TEXTSTYLE_LOCK;
  textStyle_ = next.style;
  textFrameLeft_ = textLock_ ? 0 : next.time;
  show_->SetText(next.text, next.style & TEXTSTYLE_ALIGN, next.width);
  if (!textArr_.empty()) return;

  if (!needShowTip_.empty()) {
    if (!hasAppendTipRecord_) QueueTip();
    return;
  }
  // The last line has no time of its own: it stays until there is something else to show.
  textFrameLeft_ = 0;
  // The count grows by one a frame. From 1 the hint waits kHintAfter - 1 frames; after a blank
  // line it may come on the next.
  showNowTimeCount_ = next.text == kBlank ? kHintAfter : 1;
}

}  // namespace shell
