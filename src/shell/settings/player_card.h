// player_card.h
// Who the player is: head, name and server, and what he can change of them. It serves the settings
// screen, whatever of these items its description has.
#pragma once

#include <string>

#include "core/patterns/game_calls.h"
#include "core/player/profile.h"
#include "shell/account/sl_select_server.h"
#include "shell/settings/account_dialogs.h"
#include "shell/settings/heads/camera_icon.h"
#include "shell/settings/heads/change_icon.h"
#include "shell/settings/heads/system_icon.h"
#include "shell/slots.h"

namespace shell {

class PlayerCard : public base::Counted, core::GameCalls {
 public:
  PlayerCard(ui::SLUIMaker& maker, const Slots& slots);

  // Its items stand on this page. It hears of changes from now on.
  void Start(const base::Ref<ui::Panel>& page);
  void Show();  // everything, as it is now
  void Release();
  // An item was clicked; false when it is none of the card's.
  bool Press(std::string_view key);

  // The player's id, for other programs.
  static void CopyId(core::GameManager& game);

  base::Callback<> onBack;  // a dialog that took the page's place is closed

 private:
  struct Action {
    std::string_view key;
    void (PlayerCard::*run)();
  };
  static const Action kActions[];

  void Change(std::string_view key, std::string_view property, const base::Value& value) {
    page_->Set(key, {{property, value}});
  }
  void HidePage() { maker_.HideSLModuleUI(page_->module()); }

  bool usesOwnAccounts() const;
  void ShowAccountItems();
  void ShowServer();
  void ShowHead();
  void ShowName();
  void OnChange();

  void CopyOwnId() { CopyId(game); }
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
  base::Ref<ui::Panel> page_;
  const base::Ref<SLSelectServer> selectServer_;
  const base::Ref<ChangeIcon> changeIcon_;
  const base::Ref<SystemIcon> systemIcon_;
  const base::Ref<CameraIcon> cameraIcon_;
  base::Ref<AccountDialog> accountDialog_;

  base::Scope opening_;

  core::Profile::Head head_;  // the shown one
  std::string headUrl_;
  bool asksForName_ = false;  // some editors confirm a text twice
  bool isCameraPic_ = false;  // the new head is a photo, which has been sent already
};

}  // namespace shell
