#include "social/voice/voice_button.h"

#include "core/ground.h"
#include "core/player/player.h"
#include "platform/app/application.h"
#include "ui/touches/touch_router.h"

namespace social {

using ui::SLMouseEvent;

namespace {

constexpr char kMoves[] = "voiceButton";

}  // namespace

VoiceButton::VoiceButton(ui::SLUIMaker& maker, std::string module, Container& screen, Chat& chat)
    : GameCalls(maker.game),
      maker_(maker),
      module_(std::move(module)),
      chat_(chat),
      sign_(MakeRef<SpeakingSign>(maker)) {
  screen.Add(sign_);
  chat_.voices.cancelSoundShortFun = {this, [this] { sign_->Show(SpeakingSign::kTooShort); }};
  maker_.RegistEvent(kMoves, {this, &VoiceButton::OnMove}, 0, {SLMouseEvent::TYPE_MOVE});
}

// What has been handed on is still sent.
void VoiceButton::OnReleased() {
  maker_.RemoveRegistEvent(kMoves);
  chat_.voices.stopRecordSound(true);
}

void VoiceButton::OnTouch(const ui::ItemTouch& touch) {
  switch (touch.type) {
    case SLMouseEvent::TYPE_DOWN:
      return Press();
    case SLMouseEvent::TYPE_UP:
      if (!std::exchange(held_, false) || cancelled_) return Leave();
      released_ = true;
      return HandOn();
    case SLMouseEvent::TYPE_CLICK:
    case SLMouseEvent::TYPE_UP_OUT:
      return Leave();
    default:
      return;
  }
}

void VoiceButton::Press() {
  if (game.player.Owns(protocol::Goods::Diamonds) <= 0)
    return AddMsg("语音发送需要消耗一个钻石，您的钻石不够");
  if (!chat_.voices.isSupported()) return AddMsg("你当前设备不支持语音功能");
  chat_.voices.stopRecordSound(true);  // one that was still running after its finger had moved
  maker_.touches.KeepFinger();
  held_ = true;
  cancelled_ = released_ = false;
  recordedMs_ = 0;
  channel_ = chat_.record.inputType;
  target_ = channel_ == ChatRoomRecord::MSGTYPE_PERSON ? chat_.adapter.talkTargetID : "";
  top_ = maker_.GetItemArea(module_, kItem, -1, true).y;
  ShowPressed(true);
  countdown_ = MAXSPEAKTIME;
  sign_->Show(SpeakingSign::kSpeaking, countdown_);
  countdownTimer_.Cancel();
  countdownTimer_ =
      scope_.Own(game.ground.app.time.timers.Every(1000, {this, &VoiceButton::CountDown}));
  chat_.voices.startRecordSound(MAXSPEAKTIME, {this, &VoiceButton::OnRecorded},
                                {this, [this] { sign_->Show(SpeakingSign::kNone); }});
}

// The finger has gone, on the button or beside it. One that has moved on the button says nothing of
// the kind: then the recording goes on to its end.
void VoiceButton::Leave() {
  held_ = false;
  countdownTimer_.Cancel();
  sign_->HideUnlessTooShort();
  ShowPressed(false);
  if (!cancelled_) chat_.voices.stopRecordSound();
}

void VoiceButton::OnMove(const ui::ItemTouch& touch) {
  if (!held_ || touch.y > top_) return;
  cancelled_ = true;
  released_ = false;
  recordedMs_ = 0;
  countdownTimer_.Cancel();
  sign_->Show(SpeakingSign::kCancel);
  chat_.voices.stopRecordSound(true);
}

void VoiceButton::CountDown() {
  if (--countdown_ > 0) return sign_->Show(SpeakingSign::kSpeaking, countdown_);
  countdownTimer_.Cancel();
  ShowPressed(false);
  sign_->Show(SpeakingSign::kNone);
  chat_.voices.stopRecordSound();
}

void VoiceButton::OnRecorded(int ms) {
  recordedMs_ = ms;
  HandOn();
}

void VoiceButton::HandOn() {
  if (!released_ || recordedMs_ == 0) return;
  released_ = false;
  chat_.voicePost.Send(std::exchange(recordedMs_, 0), channel_, target_);
}

void VoiceButton::ShowPressed(bool on) {
  Value changes = Value::List();
  for (const char* key : {"stopSpeak", "stopSpeakTxt", "speakTip"}) {
    changes.Push(Value::Record({{"key", key}, {"visible", on}}));
  }
  maker_.RefreshSLUI(module_, changes);
}

}  // namespace social
