// user_chat_msg_box.h
// The letters between the player and another one, as a conversation in bubbles. It opens at the
// latest.
#pragma once

#include "shell/dialog.h"
#include "social/parts/pictures.h"

namespace social {

// What somebody wrote, with his head beside it.
class ChatMsgBar : public Container {
 public:
  ChatMsgBar(ui::SLUIMaker& maker, const std::string& text, const std::string& time, bool own);
  void SetHead(const Ref<Texture>& head);
  double tall() const { return tall_; }

 private:
  const Ref<Image> head_;
  double tall_ = 0;
};

class UserChatMsgBox : public shell::Dialog {
 public:
  struct Message {
    std::string uid, msg, time;
  };
  // Oldest first. `callBackFun`: he wants to answer, or to close the box.
  UserChatMsgBox(ui::SLUIMaker& maker, std::string name, std::vector<Message> showData,
                 base::Callback<bool> callBackFun);
  // The texts of a conversation as the server gives them, in any order.
  static std::vector<Message> MessagesOf(const Value& texts);

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void LookUpHeads();

  const std::string name_;
  const std::vector<Message> showData_;
  const base::Callback<bool> callBackFun_;
  std::vector<Ref<ChatMsgBar>> bars_;
};

}  // namespace social
