// chat_msg_line.h
// The latest line of the chat, at the lower left. A tap on it opens the chat from whatever screen is
// in front.
#pragma once

#include "hub/site.h"
#include "shell/ticker/c_text_line.h"

namespace hub {

class ChatMsgLine : public base::Counted {
 public:
  base::Callback<> onTap;

  ChatMsgLine(const Site& place, const shell::Slots& slots) : place_(place), slots_(slots) {}

  // For a screen of this height, in game units.
  void initUI(double height);
  void refreshChatTextLine(const std::string& text);
  void Release();

  // The whole line or the bubble alone takes taps.
  enum Area { kLine, kBubble };
  void SetClickArea(Area area) { clickArea_ = area; }

  void setVisible(bool on) { chatSpr_->SetVisible(on); }
  void SetBkVisible(bool on) { back_->SetVisible(on); }
  void SetbubbleVisible(bool on) { bubble_->SetVisible(on); }
  void SetTextLineVisible(bool on) { chatTextLine_->SetVisible(on); }
  // Strip and text. Without them only the bubble takes taps.
  void SetBubbleTextLineVisible(bool on);

 private:
  void OnTouch(base::Event& event);
  bool isBlocked() const;
  bool Hits(Point onStage) const;

  const Site& place_;
  const shell::Slots& slots_;
  Ref<Container> chatSpr_;
  Ref<Image> back_, bubble_;
  Ref<shell::CTextLine> chatTextLine_;
  Area clickArea_ = kLine;
  bool isTouched_ = false;
  base::Scope scope_;
};

}  // namespace hub
