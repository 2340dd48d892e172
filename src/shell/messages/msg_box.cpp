#include "shell/messages/msg_box.h"

#include "base/events/guarded.h"
#include "core/states/state_records.h"
#include "shell/messages/pop_up_items.h"

namespace shell {

using core::ConstMsgBox::closeCurMsg;
using core::ModuleConfige::msgbox;

MsgBox::MsgBox(core::GameManager& game, ui::SLUIMaker& maker, PopUpBox& popUp)
    : BaseUi(game), maker_(maker), popUp_(popUp) {}

void MsgBox::init() {
  opening.Own(AddEventListener(msgbox, closeCurMsg, {this, &MsgBox::OnCloseCurMsg}));
  refresh();
}

void MsgBox::release() {
  msgInfo_ = {};
  if (classicBoxUi_) classicBoxUi_->Hide();
  CloseOther(true);
}

void MsgBox::refresh() {
  if (isHiding_) return;
  const auto item = GetStateItem<core::StateMsgBox>().msgItem;
  if (!item) return;
  // There is no other box before the stages stand, and none may lie above the chat.
  const int state = curState();
  const bool classic =
      state == core::STATE_CHARROOM || state == core::STATE_IDLE || !maker_.windows;
  CloseOther(classic);
  if (isHiding_) return;
  msgInfo_ = item;
  maker_.SetAllClickState(!classic, kTouches);
  classic ? ShowClassic(*item) : ShowPopUp(*item);
}

void MsgBox::ShowClassic(const core::Message& message) {
  if (!classicBoxUi_) {
    classicBoxUi_ = base::MakeRef<Message>(game);
    classicBoxUi_->callback = {this, [this](Message::Choice choice) {
                                 Answer({.button = choice == Message::kGoOn ? 0 : 1});
                               }};
    Add(classicBoxUi_);
  }
  const bool asks = message.btns && message.btns->size() > 1;
  classicBoxUi_->Refresh(message.title, message.info, asks ? Message::kExit : Message::kGoOn);
}

void MsgBox::ShowPopUp(core::Message message) {
  if (message.title.empty()) message.title = "消息";
  // Who only tells something needs no button, unless somebody waits for the answer.
  const bool tells = OnlyTells(message) && !message.callBackFun;
  if (!message.btns) message.btns.emplace(tells ? 0 : 1, "确定");
  message.callBackFun = {this, &MsgBox::Answer};
  popUpOpen_ = true;
  popUp_.Refresh(std::move(message));
}

// The screen may have changed since the last box, and its own kind of box with it.
void MsgBox::CloseOther(bool classic) {
  if (!classic && classicBoxUi_) classicBoxUi_->Hide();
  if (!classic || !std::exchange(popUpOpen_, false)) return;
  isHiding_ = true;
  popUp_.Hide({this, [this] {
                 isHiding_ = false;
                 refresh();
               }});
}

void MsgBox::OnCloseCurMsg(core::NoticeEvent&) {
  if (!msgInfo_) return;
  if (classicBoxUi_) classicBoxUi_->Hide();
  Answer({});
}

void MsgBox::Answer(const core::MsgAnswer& answer) {
  const auto item = msgInfo_;
  if (!item) return;
  base::Guarded("answer of a message", [&] { item->callBackFun(answer); });
  if (answer.button == -2) return;
  // The answer may have led to a reset, and on to the next message.
  if (msgInfo_ != item) return;
  msgInfo_ = {};
  GetStateItem<core::StateMsgBox>().msgItem = {};
  DispatchEvent(msgbox, core::ConstMsgBox::cmdMsg,
                base::Value::Record({{"type", core::ConstMsgBox::cmdTypeClose}}));
}

}  // namespace shell
