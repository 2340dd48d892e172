#include "shell/settings/player_card.h"

#include "base/codec/codec.h"
#include "core/ground.h"
#include "core/player/player_lookup.h"
#include "shell/account/known_players.h"
#include "ui/descriptions/sl_ui_config_manager.h"

namespace shell {

using base::Value;
using core::ModuleConfige::gameSet;
using namespace core::ConstGameSet;

const PlayerCard::Action PlayerCard::kActions[] = {
    {"copy_ID", &PlayerCard::CopyId},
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

PlayerCard::PlayerCard(ui::SLUIMaker& maker, const Slots& slots, std::string page)
    : GameCalls(maker.game),
      maker_(maker),
      slots_(slots),
      page_(std::move(page)),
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

void PlayerCard::Start() {
  for (const core::Text notice :
       {core::ConstShell::cmdDataTypeChange, core::ConstShell::cmdDataTypeDelete}) {
    AddEventListener(core::ModuleConfige::shell, notice, {this, &PlayerCard::OnChange});
  }
}

void PlayerCard::Release() {
  for (const core::Text notice :
       {core::ConstShell::cmdDataTypeChange, core::ConstShell::cmdDataTypeDelete}) {
    RemoveEventListener(core::ModuleConfige::shell, notice, {this, &PlayerCard::OnChange});
  }
  if (accountDialog_) accountDialog_->Close();
  accountDialog_ = {};
  game.notice.removeEventListener(closeBoundEmail, {this, &PlayerCard::OnBound});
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

void PlayerCard::Change(std::string_view key, std::string_view property, const Value& value) {
  maker_.ResetItemShow(page_, Value::Record({{"key", key}, {property, value}}));
}

void PlayerCard::HidePage() { maker_.HideSLModuleUI(page_); }

void PlayerCard::ShowPage() {
  const auto* page = maker_.GetModuleConfig(page_);
  maker_.ShowSLModuleUI(page_, page ? page->data["mainConfig"]["tweenCfg"] : Value::None());
}

// ---- What it shows

void PlayerCard::Show() {
  ShowAccountItems();
  ShowServer();
  ShowHead();
  ShowName();
  Change("userID", "text", game.session.uid);
  GetConData({"pubinfo"}, {this, [this](const Value&, const Value& tables) {
                             userHeadCost_ = tables[0]["cgHeadPicNeed"].toInt();
                           }});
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
  Change("serverName", "text", server ? server->name : "");
}

void PlayerCard::ShowHead() {
  const std::string uid = game.session.uid;
  const auto show = [this, uid](int code, const Value& players) {
    const Value& player = players[uid];
    if (code != core::PlayerLookup::CODE_SUCCESS || player["url"].textOr("").empty()) return;
    headSysId_ = player["headPic"].toInt();
    headUrl_ = player["url"].toText();
    Change("userHeadPic", "url", headUrl_);
    if (isCameraPic_) changeIcon_->SystemIconChange(headUrl_);
  };
  game.players.GetUsrHeadOrNickName({uid}, {this, show}, 1, true);
}

void PlayerCard::ShowName() {
  const auto show = [this](const Value&, const Value& parts) {
    const Value& name = parts[0];
    nickName_ = name.isNothing() ? "" : base::DecodeBase64(name.toText());
    Change("userName", "text", name.isNothing() ? kNoName : nickName_);
  };
  GetUsrData({"4.nickName"}, {this, show});
}

void PlayerCard::OnChange(core::NoticeEvent& event) {
  bool head = false, name = false;
  for (const Value& path : event.body.items()) {
    const std::string_view text = path.text();
    head |= text == "4" || text.starts_with("4.head");
    name |= text == "4" || text.starts_with("4.nickName");
  }
  if (head) ShowHead();
  if (name) ShowName();
}

// ---- Id and name

void PlayerCard::CopyId() {
  DispatchEvent(gameSet, cmdGameSet, Value::Record({{"type", cmdTypeCopyId}}));
}

void PlayerCard::AskForName() {
  asksForName_ = true;
  ShowInputTextBox({.callBack = {this, &PlayerCard::InputChangeCall},
                    .text = nickName_,
                    .maxChars = kLongestName,
                    .restrict = kSignsOfNames,
                    .prompt = game.configuration.text("gameSet", "namePrompt")});
}

void PlayerCard::InputChangeCall(const std::string& name, bool confirmed) {
  if (!confirmed || !std::exchange(asksForName_, false)) return;
  if (name.empty() || name == nickName_) return;
  DispatchEvent(gameSet, cmdGameSet,
                Value::Record({{"type", cmdTypeNickName}, {"nickName", name}}));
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
  game.notice.addEventListener(closeBoundEmail, {this, &PlayerCard::OnBound});
  HidePage();
  dialog->Open();
}

void PlayerCard::OnAccount(const std::string& first, const std::string& second) {
  const std::string& account = game.session.account;
  const bool binds = account.empty();
  DispatchEvent(gameSet, cmdGameSet,
                Value::Record({{"type", cmdTypeBoundEmail},
                               {"Account", binds ? first : account},
                               {"passWord", second},
                               {"oldpassWord", binds ? Value(nullptr) : Value(first)}}));
}

void PlayerCard::OnBound(core::NoticeEvent&) { CloseAccountDialog(); }

void PlayerCard::CloseAccountDialog() {
  game.notice.removeEventListener(closeBoundEmail, {this, &PlayerCard::OnBound});
  if (const auto dialog = std::exchange(accountDialog_, {})) dialog->Close();
  ShowPage();
  onBack();
}

// ---- The server

void PlayerCard::ChooseServer() {
  const net::ServerList& servers = game.ground.servers;
  if (servers.list().empty()) return;
  HidePage();
  if (selectServer_->isOpen()) return selectServer_->Show();
  const std::string name = servers.sltServer() ? servers.sltServer()->name : "";
  selectServer_->Init(servers.list(), name, name);
}

void PlayerCard::OnServer(bool confirmed, int index) {
  selectServer_->Hide();
  ShowPage();
  net::ServerList& servers = game.ground.servers;
  if (!confirmed || index < 0 || index >= int(servers.list().size())) return;
  servers.SetSltServer(servers.list()[index]);
  ShowServer();
  RestartGame();
}

// ---- The head

void PlayerCard::ChangeHead() {
  HidePage();
  changeIcon_->show(headUrl_, userHeadCost_);
}

void PlayerCard::OnHead(ChangeIcon::Answer answer) {
  if (answer == ChangeIcon::TYPE_SYSTEM) return systemIcon_->show(headSysId_);
  if (answer == ChangeIcon::TYPE_SHOOT) return TakePhoto();
  changeIcon_->Hide();
  ShowPage();
  const bool sent = std::exchange(isCameraPic_, false);
  if (answer == ChangeIcon::TYPE_OK && !sent) TakeHead();
}

void PlayerCard::TakeHead() {
  if (changeIcon_->curUrl().empty() || changeIcon_->curUrl() == headUrl_) return;
  DispatchEvent(
      gameSet, cmdGameSet,
      Value::Record({{"type", cmdTypeChangeHeadSystem}, {"headId", changeIcon_->headID()}}));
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
  DispatchEvent(gameSet, cmdGameSet,
                Value::Record({{"type", cmdTypeChangeHeadCustom}, {"headBmd", square}}));
}

}  // namespace shell
