#include "shell/shell.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "core/names.h"
#include "shell/account/cmd_user_account.h"
#include "shell/account/proxy_user_account.h"
#include "shell/account/user_account.h"
#include "shell/data/cmd_data.h"
#include "shell/data/cmd_return_act.h"
#include "shell/data/proxy_con_data.h"
#include "shell/data/proxy_usr_data.h"
#include "shell/messages/cmd_msg_box.h"
#include "shell/messages/msg_box.h"
#include "shell/settings/cmd_game_set.h"
#include "shell/settings/proxy_game_set.h"
#include "shell/start/cmd_act.h"

namespace shell {

using base::Value;
namespace module = core::ModuleConfige;

Shell::Shell(core::GameManager& game, ui::SLUIMaker& maker)
    : game(game),
      maker(maker),
      progressbar(base::MakeRef<Progressbar>(maker)),
      popUpBox(base::MakeRef<PopUpBox>(maker)),
      setUserName(base::MakeRef<SLSetUserName>(maker)) {
  game.Module(module::shell)
      .Proxy<ProxyConData>(core::ConstShell::proxyConData, slots)
      .Proxy<ProxyUsrData>(core::ConstShell::proxyUsrData)
      .Command<CmdAct>(core::ConstShell::cmdAct, *this)
      .Command<CmdData>(core::ConstShell::cmdData)
      .Command<CmdReturnAct>(core::ConstShell::cmdReturnAct, maker);
  game.Module(module::msgbox)
      .Ui<MsgBox>(maker, *popUpBox)
      .Command<CmdMsgBox>(core::ConstMsgBox::cmdMsg, maker);
  game.Module(module::userAccount)
      .Ui<UserAccount>(*this)
      .Command<CmdUserAccount>(core::ConstUserAccount::cmdUserAccount)
      .Proxy<ProxyUserAccount>(core::ConstUserAccount::proxyUserAccount);

  game.Module(module::gameSet)
      .Command<CmdGameSet>(core::ConstGameSet::cmdGameSet)
      .Proxy<ProxyGameSet>(core::ConstGameSet::proxyGameSet);

  game.slots.ShowPct = [this](double percent, double seconds, const std::string& info, int picture,
                              core::PctCall callBack, bool hide, int tween,
                              const std::string& added) {
    progressbar->ShowPct(percent, seconds, info, picture, std::move(callBack), hide, tween,
                         added);
  };
  game.slots.HidePct = [this](double seconds, core::PctCall callBack, int tween) {
    progressbar->HidePct(seconds, std::move(callBack), tween);
  };
  game.slots.Heartbeat = [&game] {
    game.facade.retrieveProxy(module::shell, core::ConstShell::proxyUsrData)
        .as<ProxyUsrData>()
        ->Heartbeat();
  };
  game.slots.setUserName.hasInit = [this] { return setUserName->hasInit(); };
  game.slots.setUserName.closeMe = [this] { setUserName->closeMe(); };
  // A store channel signs out of itself first, and then says this.
  game.slots.channel.DoLogout = [&game] {
    game.facade.DispatchEvent(module::shell, core::ConstShell::cmdAct,
                              Value::Record({{"type", "relogin"}}));
  };
  game.slots.channel.exit = [this] { AskToLeave(); };
}

Shell::~Shell() {
  game.facade.Release();
  base::Graveyard::Drain();  // modules may use the room to their last moment
  game.slots.ShowPct = {};
  game.slots.HidePct = {};
  game.slots.Heartbeat = {};
  game.slots.setUserName = {};
  game.slots.channel = {};
}

void Shell::AskToLeave() {
  const core::Configuration& texts = game.configuration;
  game.session.isExiting = true;
  const auto answer = [this](const core::MsgAnswer& answer) {
    game.session.isExiting = false;
    if (answer.button == 0) game.ground.device.life.Exit();
  };
  game.AddMsg({.info = texts.text("base", "exit_game"),
               .btns = {{texts.text("base", "btn_ok"), texts.text("base", "btn_cancle")}},
               .callBackFun = {&game, answer}});
}

}  // namespace shell
