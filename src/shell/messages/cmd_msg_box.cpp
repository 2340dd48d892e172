/*
 * Stacks the messages that come as commands and hands them one by one to the state record the box
 * reads, moving on with each close and hiding the box when none is left.
 */
#include "shell/messages/cmd_msg_box.h"

#include "core/names.h"
#include "core/states/state_records.h"
#include "shell/messages/msg_box.h"

namespace shell {

using namespace core::ConstMsgBox;

void CmdMsgBox::execute(core::NoticeEvent& event) {
  const std::string_view type = event.body["type"].text();
  if (type == cmdTypeAddMsg) {
    const auto message = event.body["msgItem"].hostAs<core::MsgItem>();
    if (!message) return;
    msgList_.push_back(message);
    ShowNext();
  } else if (type == cmdTypeClose) {
    Close();
  } else if (type == cmdReset) {
    // Emptied first, or Close would go on to the next message.
    msgList_.clear();
    Close();
  }
}

void CmdMsgBox::ShowNext() {
  if (msgList_.empty() || isShow_) return;
  isShow_ = true;
  GetStateItem<core::StateMsgBox>().msgItem = msgList_.back();
  msgList_.pop_back();
  ShowBaseUi(core::ModuleConfige::msgbox);
}

void CmdMsgBox::Close() {
  // Must fall before ShowNext, which returns at once while it is set.
  isShow_ = false;
  if (!msgList_.empty()) return ShowNext();
  GetStateItem<core::StateMsgBox>().clearStyle();
  HideBaseUi(core::ModuleConfige::msgbox);
  maker_.SetAllClickState(true, MsgBox::kTouches);
}

}  // namespace shell
