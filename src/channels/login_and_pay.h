// login_and_pay.h
// The door to the store that this build came from: sign-in, payment, user centre, forum and the way
// out. Made once, after the shell, whose slots it fills. Builds without a store sign in with the
// game's own accounts and pay on a page of the web.
//
//   channels::LoginAndPay store(game, shell.slots);
//
// How the room is divided:
//
//   ane_api.h   which store does what, and who answers where it does nothing
//   iane.h      what a store's wrapper can be asked and may answer
//   stores/     the wrappers; store.h tells how one is written
//
// No answer of a store grants anything: goods come as news from the game server alone.
#pragma once

#include <functional>

#include "base/time/timers.h"
#include "channels/ane_api.h"
#include "core/patterns/game_calls.h"
#include "shell/slots.h"

namespace channels {

class LoginAndPay : public base::Counted, core::GameCalls {
 public:
  enum Code {  // the player reads them behind the texts "platformLoginErr" and "payErr"
    Success,
    Err_miss_param,
    Err_no_initcfg,  // this build has no store
    Err_no_propcfg,  // no such item
    Err_init,
    Err_login,
    Err_pay,
    Err_miss_uin,  // the store has signed somebody in, but does not say whom
    Err_no_server,
  };
  using Answer = base::Callback<const shell::ChannelAnswer&>;

  LoginAndPay(core::GameManager& game, shell::Slots& slots);
  ~LoginAndPay() override;

  // Chooses the store by the version's channel. Nothing happens without a row for it.
  void SetPlatFormCfg(const base::Value& versions, const base::Value& operators,
                      const base::Value& platforms);
  // The table of items. Also the moment after a sign-in: receipts that wait are sent again.
  void SetPropCfg(const base::Value& items);

  // The answer has the account that belongs to the store's. It is told at the title only, and again
  // when the player changes accounts inside the store. 0, or what is missing.
  int Login(Answer callback);
  // One answer, and none when the player closes the payment, pays on the web or tests.
  void Pay(const std::string& item, int number, Answer callback);
  // Signs out of the store, then leads back to the title.
  void DoLogout();
  void EnterUserCenter();
  void EnterForumCenter();
  void exit() { ane_->exit(); }
  void gotoShop();  // the page of this build

  // What accounts of a store sign in with. It follows from the name and from what every program
  // contains, so it proves nothing: a server on an open net must ask the store itself.
  static std::string MakePassword(const std::string& account);

 private:
  // What waits for the store to be ready. The newest takes the place of the others.
  struct Wish {
    std::function<void()> go;
    Answer LoginAndPay::*asker = nullptr;  // whom a failure is told
  };
  void Init(Wish wish);
  void Refuse(int code);

  void OnOutcome(AneEvent& event);
  void OnReady();
  void OnLogin(AneEvent& event);
  void OnPaid();
  void OnReturn(base::Event& event);
  void AskToLeave();
  void ShowPage(core::Text address);

  void FinishLogin(shell::ChannelAnswer answer);
  void FinishPay(int code);
  void Buy(const base::Value& row, const std::string& item, int number, const std::string& name);
  bool isAtTitle() const { return curState() == core::STATE_LOGIN; }
  void ShowBusy();
  void AskForNews();
  void Share(std::string title, std::string text, base::Callback<bool> answer);
  void Relogin();

  shell::Slots& slots_;
  const base::Ref<AneApi> ane_;
  base::Scope scope_;

  base::Value baseCon_, operator_;  // version; this channel's row
  std::string platFormType_;
  base::Value platFormCfg_;  // the store's row
  base::Value propCfg_;

  bool isInit_ = false;
  Wish wish_;
  Answer loginCall_, payCall_;
  base::Callback<bool> shareCall_;
  base::TimerHandle patience_, leaving_;
  base::Handle<> busy_, returns_;  // the busy sign; the way back from a payment page
  std::string price_;       // of the last purchase, for the statistics
};

}  // namespace channels
