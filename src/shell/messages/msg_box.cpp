#include "shell/messages/msg_box.h"

#include "base/events/guarded.h"
#include "core/names.h"
#include "core/states/state_records.h"

namespace shell {

using core::ConstMsgBox::closeCurMsg, core::ModuleConfige::msgbox;

void MsgBox::init() {
  AddEventListener(msgbox, closeCurMsg, {this, &MsgBox::OnBack});
  refresh();
}

void MsgBox::refresh() {
  const auto& message = GetStateItem<core::StateMsgBox>().msgItem;
  if (isHiding_ || !message) return;
  msgInfo_ = message;
  if (!box_) box_ = base::MakeRef<PopUpBox>(maker_);
  box_->Refresh(*message, {this, &MsgBox::Answer});
}

void MsgBox::Answer(const core::MsgAnswer& answer) {
  const auto message = msgInfo_;
  if (message) base::Guarded("answer to a message", [&] { message->callBackFun(answer); });
  if (answer.button == -2 || message != msgInfo_) return;
  msgInfo_.reset();
  GetStateItem<core::StateMsgBox>().clearStyle();
  DispatchEvent(msgbox, core::ConstMsgBox::cmdMsg,
                base::Value::Record({{"type", core::ConstMsgBox::cmdTypeClose}}));
}

void MsgBox::release() {
  RemoveEventListener(msgbox, closeCurMsg, {this, &MsgBox::OnBack});
  msgInfo_.reset();
  if (!box_) return;
  isHiding_ = true;
  const auto box = std::exchange(box_, {});
  box->Hide({this, [this, box] {
               isHiding_ = false;
               refresh();
             }});
}

}  // namespace shell
