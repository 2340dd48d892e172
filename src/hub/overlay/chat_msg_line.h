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
  std::function<bool()> isCovered = [] { return false; };  // then taps are for what covers it

  ChatMsgLine(const Site& place, const shell::Slots& slots) : place_(place), slots_(slots) {}

  // For a screen of this height, in game units.
  void initUI(double height);
  void refreshChatTextLine(const std::string& text);
  void Release();

  void setVisible(bool on) { chatSpr_->SetVisible(on); }
  // Strip and text. Without them the bubble alone takes taps.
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
  bool isTouched_ = false;
  base::Scope scope_;
};

}  // namespace hub
