/*
 * Makes the shell's parts, registers its modules with their screens, commands and proxies, and
 * fills the function slots through which the core reaches them. Calls for tables and the player's
 * record find their proxy by name at the moment of the call; those for the loading screen, the
 * name dialog, the bubble, the guide and the reminders go straight to members of the shell. The
 * slots belong to the game, not to the shell, so the destructor closes the modules and then
 * empties them.
 */
#include "shell/shell.h"

#include "core/actions/call_registry.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/guide/new_player_guide.h"
#include "core/module_parts.h"
#include "core/names.h"
#include "core/player/player.h"
#include "core/reminders/push_notifications_logic.h"
#include "core/tables.h"
#include "shell/account/cmd_user_account.h"
#include "shell/account/proxy_user_account.h"
#include "shell/account/user_account.h"
#include "shell/data/cmd_data.h"
#include "shell/data/cmd_return_act.h"
#include "shell/data/proxy_con_data.h"
#include "shell/data/proxy_usr_data.h"
#include "shell/messages/cmd_msg_box.h"
#include "shell/messages/msg_box.h"
#include "shell/pages/cmd_guide.h"
#include "shell/pages/cmd_run_web.h"
#include "shell/pages/open_show.h"
#include "shell/pages/run_web.h"
#include "shell/pages/tester.h"
#include "shell/settings/cmd_game_set.h"
#include "shell/settings/game_set.h"
#include "shell/settings/proxy_game_set.h"
#include "shell/start/cmd_act.h"
#include "shell/tooltip/top_left_leave.h"

namespace shell {

using base::Value;
namespace module = core::ModuleConfige;

namespace {

// Finds a proxy by the pair in its kName, which must be the module and name that AddModules
// registered it under.
template <class Proxy>
base::Ref<Proxy> ProxyOf(core::GameManager& game) {
  const core::ProxyName name = Proxy::kName;
  return game.facade.retrieveProxy(name.module, name.name).template as<Proxy>();
}

}  // namespace

Shell::Shell(core::GameManager& game, ui::SLUIMaker& maker)
    : game(game),
      maker(maker),
      progressbar(base::MakeRef<Progressbar>(maker)),
      popUpBox(base::MakeRef<PopUpBox>(maker)),
      setUserName(base::MakeRef<SLSetUserName>(maker)),
      tooltip_(base::MakeRef<LightRoleAtlas>(maker)),
      guide_(base::MakeRef<core::NewPlayerGuide>(game)),
      reminders_(base::MakeRef<core::PushNotificationsLogic>(game)) {
  // This waits for the constructor's body because AddModules hands out `*this`, `slots` and
  // `*popUpBox`, and by then the members have been made.
  TopLeftLeave::Register(maker);
  AddModules();
  FillSlots();
}

void Shell::AddModules() {
  // The rooms above fill `slots` after the constructor has returned, so a module must hold it by
  // reference and look into it when it needs a slot, not while it is being made.
  game.Module(module::shell)
      .Proxy<ProxyConData>(core::ConstShell::proxyConData, slots)
      .Proxy<ProxyUsrData>(core::ConstShell::proxyUsrData)
      .Command<CmdAct>(core::ConstShell::cmdAct, *this)
      .Command<CmdData>(core::ConstShell::cmdData)
      .Command<CmdGuide>(core::ConstShell::cmdGuide, slots)
      .Command<CmdReturnAct>(core::ConstShell::cmdReturnAct, maker);
  game.Module(module::msgbox)
      .Ui<MsgBox>(maker, *popUpBox)
      .Command<CmdMsgBox>(core::ConstMsgBox::cmdMsg, maker);
  game.Module(module::userAccount)
      .Ui<UserAccount>(*this)
      .Command<CmdUserAccount>(core::ConstUserAccount::cmdUserAccount)
      .Proxy<ProxyUserAccount>(core::ConstUserAccount::proxyUserAccount);
  game.Module(module::gameSet)
      .Ui<GameSet>(maker, slots)
      .Command<CmdGameSet>(core::ConstGameSet::cmdGameSet)
      .Proxy<ProxyGameSet>(core::ConstGameSet::proxyGameSet);
  game.Module(module::openShow).Ui<OpenShow>(slots);
  game.Module(module::web).Ui<RunWeb>().Command<CmdRunWeb>(core::ConstRunWeb::cmdRunWeb);
  game.Module(module::tester)
      .Ui<Tester>()
      .Command<CmdTester>(core::ConstTester::cmdTester, maker);
}

void Shell::FillSlots() {
  // What the server's messages may do with their buttons is what the game gives to data.
  game.calls.Allow("GameManager", "getInstance",
                   [&game = game] { return base::Ref<base::Host>(&game); });
  game.slots.ShowPct = [this](core::Loading loading) {
    progressbar->ShowPct(std::move(loading));
  };
  game.slots.HidePct = [this](double seconds, core::PctCall callBack, int tween) {
    progressbar->HidePct(seconds, std::move(callBack), tween);
  };
  // The proxy is looked up at each call rather than kept, so this slot needs the game alone and
  // holds no proxy alive.
  game.slots.Heartbeat = [&game = game] { ProxyOf<ProxyUsrData>(game)->Heartbeat(); };
  game.tables.fetch = [&game = game](std::vector<std::string> names, core::Tables::Answer answer,
                                     bool quietly) {
    ProxyOf<ProxyConData>(game)->GetConDataByName(std::move(names), std::move(answer), quietly);
  };
  game.player.fetch = [&game = game](std::vector<std::string> paths, core::Player::Answer answer,
                                     std::string uid) {
    // An empty uid stands for the player who is signed in. His uid is read at the time of the
    // call, so a later sign-in with another account is followed.
    ProxyOf<ProxyUsrData>(game)->GetUsrDataByPathArr(uid.empty() ? game.session.uid : uid,
                                                     std::move(paths), std::move(answer));
  };
  game.server.doubt.renewRecord = [&game = game](base::Callback<bool> done) {
    ProxyOf<ProxyUsrData>(game)->Renew(std::move(done));
  };
  // From here on most slots capture the shell itself and reach its members through it, so they
  // must not be called once it is gone.
  game.slots.setUserName.hasInit = [this] { return setUserName->hasInit(); };
  game.slots.setUserName.closeMe = [this] { setUserName->closeMe(); };
  game.slots.ShowExplain = [this](const std::string& text, int x, int y) {
    // The caller gives a point, the bubble takes a rectangle: x 40, y 60 becomes one at that place
    // with no width or height.
    tooltip_->show(text, {double(x), double(y), 0, 0});
  };
  game.slots.HideExplain = [this] { tooltip_->hide(); };
  game.slots.StartReminders = [this] { reminders_->Start(); };
  // The guide is made with the shell, but the core starts, feeds and ends it through this group of
  // slots.
  game.slots.guide.GuideStart = [this] { guide_->GuideStart(); };
  game.slots.guide.GuideRelease = [this] { guide_->GuideRelease(); };
  game.slots.guide.isShown = [this] { return guide_->isShown(); };
  game.slots.guide.ShowMask = [this](const Value& step) { guide_->ShowMask(step); };
  game.slots.guide.ClickResult = [this](const std::string& key, bool ok) {
    guide_->ClickResult(key, ok);
  };
}

Shell::~Shell() {
  // Comes first, while the slots are still filled and the members still stand, because modules may
  // use both as they close.
  game.CloseModules();
  // What FillSlots put into the game would otherwise outlast the shell and point to destroyed
  // members. A slot added there needs its line here as well; the entry in game.calls captures just
  // the game and can stay.
  game.slots.ShowPct = {};
  game.slots.HidePct = {};
  game.slots.Heartbeat = {};
  game.tables.fetch = {};
  game.player.fetch = {};
  game.server.doubt.renewRecord = {};
  game.slots.ShowExplain = {};
  game.slots.HideExplain = {};
  game.slots.StartReminders = {};
  // The guide and the name dialog are groups of functions, and one assignment empties the whole
  // group.
  game.slots.guide = {};
  game.slots.setUserName = {};
}

}  // namespace shell
