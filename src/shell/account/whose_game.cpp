/*
 * Puts two known players side by side and reports which card was touched, or that the player
 * tapped beside them. Ask() stores both records and opens the dialog, OnBuilt fills the cards from
 * them, and OnClick hands the stored record back. Closing is left to the owner.
 */
#include "shell/account/whose_game.h"

#include <algorithm>

#include "shell/settings/heads/system_icon.h"

namespace shell {

using base::Value;

namespace {

constexpr std::size_t kLongestAddress = 8;  // characters that the card has room for

}  // namespace

WhoseGame::WhoseGame(ui::SLUIMaker& maker) : Dialog(maker, "res/cfg/whoseGame.cfg") {
  tapBeside = {this, [this] { cancelled(); }};
}

void WhoseGame::Ask(const KnownPlayers& known) {
  // Both must be stored before Open(), because OnBuilt reads them.
  guest_ = known.guest;
  account_ = known.account;
  Open();
}

void WhoseGame::OnBuilt() {
  ShowCard("guest", guest_);
  ShowCard("account", account_);
}

// Whose card is missing has left without signing out.
void WhoseGame::ShowCard(const std::string& card, const Value& player) {
  const Value& known = player["card"];
  std::string name = known["name"].textOr("");
  const std::string address = player["account"].textOr("");
  // An '@' at index 5 leaves 5 characters, one at index 12 leaves 8. Without an '@', find gives
  // npos and the limit of 8 applies.
  if (name.empty()) name = address.substr(0, std::min(address.find('@'), kLongestAddress));
  const std::string level = known.isRecord() ? "LV" + known["level"].toText() : "";
  Set(card + "Head", "url", SystemIcon::UrlOf(known["head"].toInt()));
  if (!name.empty()) Set(card + "Name", "text", name);
  Set(card + "Level", "text", level + "　" + known["stage"].textOr(""));
}

void WhoseGame::OnClick(std::string_view key) {
  if (key == "guest") chosen(guest_);
  if (key == "account") chosen(account_);
}

}  // namespace shell
