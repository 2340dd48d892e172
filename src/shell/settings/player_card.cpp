#include "shell/settings/player_card.h"

#include "core/ground.h"
#include "core/player/player.h"
#include "core/player/player_lookup.h"
#include "platform/app/application.h"
#include "shell/account/known_players.h"
#include "shell/settings/proxy_game_set.h"

namespace shell {

using base::Value;
using core::Player;

const PlayerCard::Action PlayerCard::kActions[] = {
    {"copy_ID", &PlayerCard::CopyOwnId},
    {"logout_user", &PlayerCard::LogOut},
    {"Btn_mobile", &PlayerCard::TellOfMobile},
    {"Btn_email", &PlayerCard::BindEmail},
    {"Btn_changePassword", &PlayerCard::ChangePassword},
    {"Btn_userCenter", &PlayerCard::EnterUserCenter},
    {"headpicBtn", &PlayerCard::ChangeHead},
    {"kuang_head", &PlayerCard::ChangeHead},
    {"name_change", &PlayerCard::AskForName},
    {"kuang_fill", &PlayerCard::AskForName},
    {"server_change", &PlayerCard::ChooseServer},
};

namespace {

constexpr int kLongestName = 6;
constexpr char kSignsOfNames[] = "a-zA-Z0-9一-龥";
constexpr char kNoName[] = "请输入昵称";

}  // namespace

PlayerCard::PlayerCard(ui::SLUIMaker& maker, const Slots& slots)
    : GameCalls(maker.game),
      maker_(maker),
      slots_(slots),
      selectServer_(base::MakeRef<SLSelectServer>(maker)),
      changeIcon_(base::MakeRef<ChangeIcon>(maker)),
      systemIcon_(base::MakeRef<SystemIcon>(maker)),
      cameraIcon_(base::MakeRef<CameraIcon>(maker)) {
  cameraIcon_->callback = {this, &PlayerCard::SendPhoto};
  selectServer_->clickCallback = {this, &PlayerCard::OnServer};
  changeIcon_->callback = {this, &PlayerCard::OnHead};
  systemIcon_->callback = {this, [this](int id) {
                             isCameraPic_ = false;
                             changeIcon_->SystemIconChange(SystemIcon::UrlOf(id), id);
                           }};
}

// ---- From opening to closing

void PlayerCard::Start(const base::Ref<ui::Panel>& page) {
  page_ = page;
  opening_.Own(game.player.Listen(Player::kProfile, {this, &PlayerCard::OnChange}));
}

void PlayerCard::Release() {
  opening_.Clear();
  if (accountDialog_) accountDialog_->Close();
  accountDialog_ = {};
  selectServer_->Close();
  systemIcon_->Close();
  changeIcon_->Close();
  cameraIcon_->release();
  asksForName_ = isCameraPic_ = false;
}

bool PlayerCard::Press(std::string_view key) {
  for (const Action& action : kActions) {
    if (action.key != key) continue;
    (this->*action.run)();
    return true;
  }
  return false;
}

// ---- What it shows

void PlayerCard::Show() {
  ShowAccountItems();
  ShowServer();
  ShowHead();
  ShowName();
  Change("userID", "text", game.session.uid);
}

bool PlayerCard::usesOwnAccounts() const {
  const core::Configuration& cfg = game.configuration;
  return cfg.platformOperatorsCon[cfg.source()]["loginType"].text() == "nomal";
}

// Guests may bind an address, others change their password. A store has pages of its own.
void PlayerCard::ShowAccountItems() {
  const core::Configuration& cfg = game.configuration;
  const bool own = usesOwnAccounts(), guest = game.session.account.empty();
  const bool center = !own && cfg.verConData["noUserCenter"].toInt() != 1;
  const auto show = [this](const char* button, const char* caption, bool visible) {
    Change(button, "visible", visible);
    Change(caption, "visible", visible);
  };
  show("Btn_email", "bound_emailText", own && guest);
  show("Btn_changePassword", "changePasswordText", own && !guest);
  show("Btn_userCenter", "userCenterText", center);
}

void PlayerCard::ShowServer() {
  const auto& server = game.ground.servers.sltServer();
  page_->SetLine("serverName", server ? server->name : "",
                 {.top = 251, .width = 300, .letters = 30});
}

void PlayerCard::ShowHead() {
  head_ = game.player.profile.head();
  const std::string uid = game.session.uid;
  const auto show = [this, uid](int code, const Value& players) {
    const std::string url = players[uid]["url"].textOr("");
    if (code != core::PlayerLookup::CODE_SUCCESS || url.empty()) return;
    headUrl_ = url;
    Change("userHeadPic", "url", headUrl_);
    if (isCameraPic_) changeIcon_->SystemIconChange(headUrl_);
  };
  game.players.GetUsrHeadOrNickName({uid}, opening_.Guard(show), 1, true);
}

void PlayerCard::ShowName() {
  const std::string name = game.player.profile.name();
  Change("userName", "text", name.empty() ? kNoName : name);
}

void PlayerCard::OnChange() {
  if (head_ != game.player.profile.head()) ShowHead();
  ShowName();
}

// ---- Id and name

void PlayerCard::CopyId(core::GameManager& game) {
  game.ground.app.device.SetClipboard(game.session.uid);
  game.AddMsg(game.configuration.text("gameSet", "copySuccess"));
}

void PlayerCard::AskForName() {
  asksForName_ = true;
  ShowInputTextBox({.callBack = {this, &PlayerCard::InputChangeCall},
                    .text = game.player.profile.name(),
                    .maxChars = kLongestName,
                    .restrict = kSignsOfNames,
                    .prompt = game.configuration.text("gameSet", "namePrompt")});
}

void PlayerCard::InputChangeCall(const std::string& name, bool confirmed) {
  if (!confirmed || !std::exchange(asksForName_, false)) return;
  if (name.empty() || name == game.player.profile.name()) return;
  GetProxy<ProxyGameSet>()->ChangeNickName(name);
}

// ---- The account

// A guest might think that his game is lost.
void PlayerCard::LogOut() {
  const core::Configuration& cfg = game.configuration;
  if (!usesOwnAccounts() || !game.session.account.empty()) return SignOut();
  enum { kBind, kSignOut };
  const auto answer = [this](const core::MsgAnswer& given) {
    if (given.button == kBind) BindEmail();
    if (given.button == kSignOut) SignOut();
  };
  AddMsg({.info = cfg.text("gameSet", "guestLeaves"),
          .title = cfg.text("gameSet", "guestLeavesTitle"),
          .btns = {{"绑定邮箱", "退出登录"}},
          .callBackFun = {this, answer}});
}

void PlayerCard::SignOut() {
  NoteSignOut(game);
  RestartGame();
}

void PlayerCard::Open(const base::Ref<AccountDialog>& dialog) {
  accountDialog_ = dialog;
  dialog->confirmed = {this, &PlayerCard::OnAccount};
  dialog->cancelled = {this, &PlayerCard::CloseAccountDialog};
  HidePage();
  dialog->Open();
}

void PlayerCard::OnAccount(const std::string& first, const std::string& second) {
  const std::string& account = game.session.account;
  const bool binds = account.empty();
  GetProxy<ProxyGameSet>()->bindingAndChange(
      binds ? first : account, second, binds ? Value(nullptr) : Value(first),
      accountDialog_->opening.Guard([this] { CloseAccountDialog(); }));
}

void PlayerCard::CloseAccountDialog() {
  if (const auto dialog = std::exchange(accountDialog_, {})) dialog->Close();
  page_->Show();
  onBack();
}

// ---- The server

void PlayerCard::ChooseServer() {
  const net::ServerList& servers = game.ground.servers;
  if (servers.list().empty()) return;
  HidePage();
  const std::string name = servers.sltServer() ? servers.sltServer()->name : "";
  selectServer_->Init(servers.list(), name, name);
}

void PlayerCard::OnServer(bool confirmed, int index) {
  selectServer_->Hide();
  page_->Show();
  net::ServerList& servers = game.ground.servers;
  if (!confirmed || index < 0 || index >= int(servers.list().size())) return;
  servers.SetSltServer(servers.list()[index]);
  ShowServer();
  RestartGame();
}

// ---- The head

void PlayerCard::ChangeHead() {
  HidePage();
  changeIcon_->show(headUrl_, game.tables.pubinfo()["cgHeadPicNeed"].toInt());
}

void PlayerCard::OnHead(ChangeIcon::Answer answer) {
  if (answer == ChangeIcon::TYPE_SYSTEM) return systemIcon_->show(head_.picture);
  if (answer == ChangeIcon::TYPE_SHOOT) return TakePhoto();
  changeIcon_->Hide();
  page_->Show();
  const bool sent = std::exchange(isCameraPic_, false);
  if (answer == ChangeIcon::TYPE_OK && !sent) TakeHead();
}

void PlayerCard::TakeHead() {
  if (changeIcon_->curUrl().empty() || changeIcon_->curUrl() == headUrl_) return;
  GetProxy<ProxyGameSet>()->ChangeHeadSystem(changeIcon_->headID());
}

void PlayerCard::TakePhoto() {
  if (!slots_.TakePhoto({this, &PlayerCard::OnPhoto})) {
    AddMsg(game.configuration.text("gameSet", "nonsupport"));
  }
}

void PlayerCard::OnPhoto(const CameraIcon::Photo& photo) {
  if (photo) cameraIcon_->show(photo);
}

void PlayerCard::SendPhoto(const CameraIcon::Photo& square) {
  isCameraPic_ = true;
  GetProxy<ProxyGameSet>()->ChangeHeadCustom(square);
}

}  // namespace shell
