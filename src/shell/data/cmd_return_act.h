// cmd_return_act.h
// The orders that the server sends along with its replies, each a verb and what belongs to it:
// "msg|text|title", "delobj|2.props.p1", "relogin". Of equal ones the last is carried out.
#pragma once

#include <deque>

#include "core/patterns/base_command.h"
#include "ui/sl_ui_maker.h"

namespace shell {

class CmdReturnAct : public core::BaseCommand {
 public:
  CmdReturnAct(core::GameManager& game, ui::SLUIMaker& maker);
  void execute(core::NoticeEvent& event) override;

 private:
  struct Verb {
    std::string_view name;
    void (CmdReturnAct::*run)(std::string_view parameter);
  };
  static const Verb kVerbs[];

  void Run(std::string_view act);
  void ShowMessage(std::string_view text);
  void FetchAgain(std::string_view path);
  void Delete(std::string_view path);
  void OpenPanel(std::string_view json);
  void RefreshPanels(std::string_view json);
  void QueueMessage(std::string_view json);
  void Relogin(std::string_view text);
  void ReloginAtOnce(std::string_view);

  // Messages whose buttons do something, one after another.
  void ShowNext();
  void OnAnswer(const core::MsgAnswer& answer);
  // The call of the entry that the player chose.
  void RunEntry(const base::Value& entries, int chosen);

  ui::SLUIMaker& maker_;
  std::deque<base::Value> waiting_;
  base::Value curMsgExObj_;  // on show; none when there is none
};

}  // namespace shell
