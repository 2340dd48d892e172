// msg_box.h
// Draws the message that is to be read, in the box that fits the screen below it, and hands the
// answer back to who asked.
#pragma once

#include "core/patterns/base_ui.h"
#include "shell/messages/message.h"
#include "shell/messages/pop_up_box.h"

namespace shell {

class MsgBox : public core::BaseUi {
 public:
  static constexpr const char* kTouches = "classic message";  // who shuts out the touches below

  MsgBox(core::GameManager& game, ui::SLUIMaker& maker, PopUpBox& popUp);

  void init() override;
  void release() override;
  void refresh() override;

 private:
  void ShowClassic(const core::Message& message);
  void ShowPopUp(core::Message message);
  void CloseOther(bool classic);
  void OnCloseCurMsg(core::NoticeEvent& event);
  void Answer(const core::MsgAnswer& answer);

  ui::SLUIMaker& maker_;
  PopUpBox& popUp_;
  base::Ref<Message> classicBoxUi_;
  base::Ref<core::MsgItem> msgInfo_;  // on show
  bool popUpOpen_ = false, isHiding_ = false;
};

}  // namespace shell
