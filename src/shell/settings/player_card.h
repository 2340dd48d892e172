// player_card.h
// Who the player is: head, name and server, and what he can change of them. It serves the settings
// screen, whatever of these items its description has.
#pragma once

#include <string>

#include "core/patterns/game_calls.h"
#include "shell/account/sl_select_server.h"
#include "shell/settings/account_dialogs.h"
#include "shell/settings/heads/camera_icon.h"
#include "shell/settings/heads/change_icon.h"
#include "shell/settings/heads/system_icon.h"
#include "shell/slots.h"

namespace shell {

class PlayerCard : public base::Counted, core::GameCalls {
 public:
  // `page`: the module in which its items stand.
  PlayerCard(ui::SLUIMaker& maker, const Slots& slots, std::string page);

  void Start();  // hears of changes from now on
  void Show();   // everything, as it is now
  void Release();
  // An item was clicked; false when it is none of the card's.
  bool Press(std::string_view key);

  base::Callback<> onBack;  // a dialog that took the page's place is closed

 private:
  struct Action {
    std::string_view key;
    void (PlayerCard::*run)();
  };
  static const Action kActions[];

  void Change(std::string_view key, std::string_view property, const base::Value& value);
  void HidePage();
  void ShowPage();

  bool usesOwnAccounts() const;
  void ShowAccountItems();
  void ShowServer();
  void ShowHead();
  void ShowName();
  void OnChange(core::NoticeEvent& event);

  void CopyId();
  void LogOut();
  void SignOut();
  void TellOfMobile() { AddMsg(game.configuration.text("gameSet", "unOpen")); }
  void EnterUserCenter() { slots_.channel.EnterUserCenter(); }

  void AskForName();
  void InputChangeCall(const std::string& name, bool confirmed);

  void BindEmail() { Open(base::MakeRef<bindEmail>(maker_)); }
  void ChangePassword() { Open(base::MakeRef<changePassWord>(maker_)); }
  void Open(const base::Ref<AccountDialog>& dialog);
  void OnAccount(const std::string& first, const std::string& second);
  void OnBound(core::NoticeEvent& event);
  void CloseAccountDialog();

  void ChooseServer();
  void OnServer(bool confirmed, int index);

  void ChangeHead();
  void OnHead(ChangeIcon::Answer answer);
  void TakeHead();
  void TakePhoto();
  void OnPhoto(const CameraIcon::Photo& photo);
  void SendPhoto(const CameraIcon::Photo& square);

  ui::SLUIMaker& maker_;
  const Slots& slots_;
  const std::string page_;
  const base::Ref<SLSelectServer> selectServer_;
  const base::Ref<ChangeIcon> changeIcon_;
  const base::Ref<SystemIcon> systemIcon_;
  const base::Ref<CameraIcon> cameraIcon_;
  base::Ref<AccountDialog> accountDialog_;

  std::string nickName_, headUrl_;
  int headSysId_ = 0, userHeadCost_ = 0;
  bool asksForName_ = false;  // some editors confirm a text twice
  bool isCameraPic_ = false;  // the new head is a photo, which has been sent already
};

}  // namespace shell
