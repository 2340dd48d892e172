#include "hub/overlay/chat_msg_line.h"

#include "device/device.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/place/sl_window_manager.h"

namespace hub {

using platform::draw2d::Touch, platform::draw2d::TouchEvent, platform::draw2d::TouchPhase;

namespace {

constexpr double kSlope = 24;  // the end of the strip

// Long screens are those of phones, and have round corners: the bubble stands where they end.
double CornerOf(const StageSize& stage) {
  constexpr double kLong = 1.9, kCorner = 26;
  return stage.width > kLong * stage.height ? kCorner : 0;
}

// What may lie over the screen and leaves no way to the chat.
constexpr std::string_view kBlocking[] = {"progressbar", "msgbox", "camera", "runWeb"};

}  // namespace

void ChatMsgLine::initUI(double height) {
  chatSpr_ = MakeRef<Container>();
  chatSpr_->name = "chatSpr";
  const double corner = CornerOf(place_.stage);
  back_ = place_.NewImage("chat_base_back", 0, 20);
  bubble_ = place_.NewImage("chat_base_bubble", corner);
  chatTextLine_ = MakeRef<shell::CTextLine>(slots_);
  chatTextLine_->Init(static_cast<int>(back_->width() - bubble_->width() - kSlope));
  back_->SetWidth(back_->width() + corner);
  chatTextLine_->canShowNowTime = true;
  chatTextLine_->getTextShow().SetAlign(shell::TextShow::kLeft);
  chatTextLine_->SetPosition(corner + bubble_->width(), back_->y());
  chatSpr_->Add(back_);
  chatSpr_->Add(bubble_);
  chatSpr_->Add(chatTextLine_);
  chatSpr_->SetY(height - chatSpr_->height());
  place_.maker.windows->AddMiddleView(chatSpr_);
  scope_.Own(place_.ground().device.layers.stelvo->root->Listen(platform::draw2d::event::kTouch,
                                                                {this, &ChatMsgLine::OnTouch}));
}

void ChatMsgLine::refreshChatTextLine(const std::string& text) {
  chatTextLine_->AppendTipText(text);
}

void ChatMsgLine::Release() {
  scope_.Clear();
  if (!chatSpr_) return;
  chatTextLine_->Release();
  chatSpr_->Dispose();
  chatSpr_.reset();
}

void ChatMsgLine::SetBubbleTextLineVisible(bool on) {
  back_->SetVisible(on);
  chatTextLine_->SetVisible(on);
}

// ---- Taps

bool ChatMsgLine::isBlocked() const {
  const auto& open = place_.maker.game.facade.curBaseUiList();
  return std::any_of(open.begin(), open.end(), [](const std::string& name) {
    return std::find(std::begin(kBlocking), std::end(kBlocking), name) != std::end(kBlocking);
  });
}

bool ChatMsgLine::Hits(Point onStage) const {
  const bool whole = back_->visible();
  const double width = whole ? back_->width() : bubble_->x() + bubble_->width();
  const double height = whole ? back_->y() + back_->height() : bubble_->height();
  return Rect{0, 0, width, height}.Contains(chatSpr_->ToLocal(onStage));
}

void ChatMsgLine::OnTouch(base::Event& event) {
  if (!chatSpr_->visible() || isBlocked()) return;
  const Touch& touch = TouchEvent::Of(event).touches.front();
  if (touch.phase == TouchPhase::Began) isTouched_ = !isCovered() && Hits(touch.position);
  if (touch.phase != TouchPhase::Ended) return;
  if (std::exchange(isTouched_, false) && Hits(touch.position)) onTap();
}

}  // namespace hub
