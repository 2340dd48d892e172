// pop_up_box.h
// The message box above all screens: somebody's head, what he says, and how the player may answer.
// The queue of messages shows its boxes with it; a fight or a dialog may open it itself:
//
//   shell.popUpBox->Refresh({.info = "…", .btns = {{"离开", "继续"}}, .callBackFun = answer});
//   shell.popUpBox->Hide();
//
// Every answer goes to the callback, and the box stays until its owner closes it.
#pragma once

#include <optional>

#include "core/msg_item.h"
#include "platform/app/input/keys.h"
#include "ui/sl_ui_maker.h"

namespace shell {

class PopUpBox : public base::Host {
 public:
  static constexpr const char* kModule = "msgBox";

  explicit PopUpBox(ui::SLUIMaker& maker) : maker_(maker) {}

  // In place of the message that shows; after one that is just closing. A box without buttons is
  // answered by a tap beside it. Touched items other than buttons answer -2 with their key.
  void Refresh(core::Message message);
  // `done` comes when it has gone; at once when there is none.
  void Hide(base::Callback<> done = {});

  const base::PropertyTable& properties() const override;

 private:
  void Build();
  void LoadHead();
  void OnHead(const base::Ref<base::Bytes>& picture);
  void AwaitTapBeside();
  void HearTapsBeside(const ui::Rect& area);
  void OnTouch(const ui::ItemTouch& touch);
  void OnKey(platform::app::KeyEvent& event);
  void Choose(int option);
  void Answer(int button);
  void InputCallBack(const std::string& text) { answer_.input = text; }
  void Clear();
  void OnHidden();

  ui::SLUIMaker& maker_;
  std::optional<core::Message> message_;  // the one that shows
  std::optional<core::Message> next_;     // waits until the box has closed
  core::MsgAnswer answer_;
  int shown_ = 0;  // counts messages: a late picture belongs to one that has gone
  base::Handle<> arming_, keys_;

  bool hiding_ = false;
  base::Callback<> hidden_;
  base::Scope touches_;  // nothing can be touched while it closes

  // One of the two heads, for a quarter of an hour.
  std::optional<int> headIndex_;
  std::int64_t saveTime_ = 0;
};

}  // namespace shell
