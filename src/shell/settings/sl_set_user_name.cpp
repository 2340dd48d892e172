/*
 * Runs the dialog for a first name: a proposal is fetched once the dialog is built, "queding"
 * sends the text of the field, and the caller's callback runs after the server has taken it, while
 * closing the dialog by hand drops that callback.
 */
#include "shell/settings/sl_set_user_name.h"

#include "core/player/player.h"
#include "shell/settings/proxy_game_set.h"

namespace shell {

using core::BaseUiName::setUserName;

SLSetUserName::SLSetUserName(ui::SLUIMaker& maker)
    : Dialog(maker, "res/cfg/uiConfig_changeName.cfg"), GameCalls(maker.game) {}

void SLSetUserName::init(base::Callback<> named) {
  if (isOpen()) return;
  named_ = std::move(named);
  game.facade.SetBaseUiState(setUserName, true);
  Open();
}

void SLSetUserName::OnClick(std::string_view key) {
  if (key == "random") AskForName();
  if (key == "close") closeMe();
  if (key != "queding") return;
  GetProxy<ProxyGameSet>()->setNickName(TextOf("password"), opening.Guard([this] { OnTaken(); }));
}

void SLSetUserName::AskForName() {
  const int sex = game.player.record()[protocol::record::kProfile]["userSex"].toInt();
  const auto propose = [this](const std::string& name) { Set("password", "text", name); };
  GetProxy<ProxyGameSet>()->getRandomNickName(sex, opening.Guard(propose));
}

void SLSetUserName::OnTaken() {
  // Taken out first, because closeMe clears named_. It runs last, when the dialog is closed and
  // its UI state is off.
  const base::Callback<> named = std::exchange(named_, {});
  closeMe();
  named();
}

void SLSetUserName::closeMe() {
  if (!isOpen()) return;
  named_ = {};
  Close();
  game.facade.SetBaseUiState(setUserName, false);
}

}  // namespace shell
