#include "shell/shell.h"

#include "core/game_manager.h"
#include "core/names.h"
#include "shell/account/proxy_user_account.h"
#include "shell/account/user_account.h"
#include "shell/data/cmd_data.h"
#include "shell/data/cmd_return_act.h"
#include "shell/data/proxy_con_data.h"
#include "shell/data/proxy_usr_data.h"
#include "shell/messages/cmd_msg_box.h"
#include "shell/messages/msg_box.h"
#include "shell/start/cmd_act.h"

namespace shell {

using namespace core;

Shell::Shell(GameManager& game, ui::SLUIMaker& maker)
    : progressbar(base::MakeRef<Progressbar>(maker)), game_(game) {
  game.Module(ModuleConfige::shell)
      .Proxy<ProxyConData>(ConstShell::proxyConData)
      .Proxy<ProxyUsrData>(ConstShell::proxyUsrData)
      .Command<CmdAct>(ConstShell::cmdAct, maker, *this)
      .Command<CmdData>(ConstShell::cmdData)
      .Command<CmdReturnAct>(ConstShell::cmdReturnAct, maker);
  game.Module(ModuleConfige::msgbox)
      .Ui<MsgBox>(maker)
      .Command<CmdMsgBox>(ConstMsgBox::cmdMsg, maker);
  game.Module(ModuleConfige::userAccount)
      .Ui<UserAccount>(maker)
      .Proxy<ProxyUserAccount>(ConstUserAccount::proxyUserAccount)
      .Command<CmdUserAccount>(ConstUserAccount::cmdUserAccount);

  game.slots.ShowPct = [bar = progressbar](double percent, double seconds, const std::string& info,
                                           int picture, PctCall call, bool hide, int tween,
                                           const std::string& added) {
    bar->ShowPct(percent, seconds, info, picture, std::move(call), hide, tween, added);
  };
  game.slots.HidePct = [bar = progressbar](double seconds, PctCall call, int tween) {
    bar->HidePct(seconds, std::move(call), tween);
  };
  game.slots.Heartbeat = [&game] {
    game.facade.retrieveProxy(ModuleConfige::shell, ConstShell::proxyUsrData)
        .as<ProxyUsrData>()
        ->Heartbeat();
  };
}

Shell::~Shell() {
  game_.facade.Release();
  base::Graveyard::Drain();
}

}  // namespace shell
