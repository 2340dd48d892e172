// cmd_msg_box.h
// The messages that wait for the player, shown one at a time, the newest first.
#pragma once

#include <vector>

#include "core/patterns/base_command.h"
#include "ui/sl_ui_maker.h"

namespace shell {

class CmdMsgBox : public core::BaseCommand {
 public:
  CmdMsgBox(core::GameManager& game, ui::SLUIMaker& maker) : BaseCommand(game), maker_(maker) {}
  void execute(core::NoticeEvent& event) override;

 private:
  void ShowNext();
  void Close();

  ui::SLUIMaker& maker_;
  std::vector<base::Ref<core::MsgItem>> msgList_;
  bool isShow_ = false;
};

}  // namespace shell
