// msg_box.h
// The screen of the message box: shows the request of its state's record, and hands the answer to
// whoever asked.
#pragma once

#include "core/patterns/base_ui.h"
#include "shell/messages/pop_up_box.h"

namespace shell {

class MsgBox : public core::BaseUi {
 public:
  MsgBox(core::GameManager& game, ui::SLUIMaker& maker) : BaseUi(game), maker_(maker) {}
  void init() override;
  void refresh() override;
  void release() override;

 private:
  void Answer(const core::MsgAnswer& answer);
  void OnBack(core::NoticeEvent&) { if (msgInfo_) Answer({}); }

  ui::SLUIMaker& maker_;
  base::Ref<core::MsgItem> msgInfo_;  // on show
  base::Ref<PopUpBox> box_;
  bool isHiding_ = false;  // the last box still plays its way out
};

}  // namespace shell
