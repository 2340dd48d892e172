// voice_button.h
// The button of the chat that is held to speak. It lives as long as the screen: leaving that gives
// a recording up.
//
//   voice_ = MakeRef<VoiceButton>(maker, kModule, *this, chat);
//   void ChatRoom::OnTouch(const ui::ItemTouch& touch) {
//     if (touch.key == VoiceButton::kItem) return voice_->OnTouch(touch);
#pragma once

#include "core/patterns/game_calls.h"
#include "social/chat/chat.h"
#include "social/voice/speaking_sign.h"

namespace social {

class VoiceButton : public base::Counted, core::GameCalls {
 public:
  static constexpr std::string_view kItem = "speakBut";

  // Its items stand in this module, its sign comes up on `screen`.
  VoiceButton(ui::SLUIMaker& maker, std::string module, Container& screen, Chat& chat);

  void OnTouch(const ui::ItemTouch& touch);

 private:
  static constexpr int MAXSPEAKTIME = 3;  // seconds

  void OnReleased() override;
  void Press();
  void Leave();
  void OnMove(const ui::ItemTouch& touch);
  void CountDown();
  void OnRecorded(int ms);
  void HandOn();
  void ShowPressed(bool on);

  ui::SLUIMaker& maker_;
  const std::string module_;
  Chat& chat_;
  const Ref<SpeakingSign> sign_;

  // Of the present press.
  bool held_ = false, cancelled_ = false;
  double top_ = 0;  // the button's edge: a finger above it cancels
  int channel_ = 0;
  std::string target_;
  bool released_ = false;  // on the button
  int recordedMs_ = 0;     // 0: nothing yet
  int countdown_ = 0;
  base::TimerHandle countdownTimer_;
  base::Scope scope_;
};

}  // namespace social
