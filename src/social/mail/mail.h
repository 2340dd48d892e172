// mail.h
// The letter box: what the house and the guild write, gifts, and conversations with other players.
#pragma once

#include "core/patterns/base_ui.h"
#include "social/mail/letter_box.h"
#include "social/mail/mail_item.h"
#include "social/mail/send_email.h"
#include "social/mail/user_chat_msg_box.h"
#include "ui/panel.h"

namespace social {

class Mail : public core::BaseUi {
 public:
  Mail(core::GameManager& game, ui::SLUIMaker& maker);

  void init() override;
  void release() override;
  void refresh() override;

  const base::PropertyTable& properties() const override;

 private:
  void OnBuilt();
  void AskForLetters();
  void AskAgain();
  void selectTabFun(const std::string& bar, const std::string& tab);
  void OnTouch(const ui::ItemTouch& touch);

  void OpenRow(int index);
  void OpenConversation(const Value& texts);
  void OnLetterAnswer(LetterBox::Answer answer);
  void Delete(const MailRow& letter);
  void OnTalkAnswer(bool replies);
  void Write(const std::string& uid, const std::string& name, const std::string& text);
  void CloseDialogs();
  void ClearRows();

  ui::SLUIMaker& maker_;
  ui::Panel panel_;
  Letters letters_;
  int tab_ = -1;  // none chosen yet
  bool hasLetters_ = false, hasConversations_ = false;
  bool misses_ = false;  // an answer got lost
  std::vector<Ref<MailItem>> rows_;
  MailRow chosen_;
  Ref<LetterBox> letter_;
  Ref<UserChatMsgBox> talk_;
  Ref<SendEmail> writing_;
};

}  // namespace social
