#include "shell/start/chat_sign_in.h"

#include "base/codec/codec.h"
#include "core/ground.h"
#include "core/player/player.h"
#include "net/server_list.h"
#include "shell/data/proxy_usr_data.h"
#include "shell/shell.h"

namespace shell {

ChatSignIn::ChatSignIn(Shell& shell) : GameCalls(shell.game), shell_(shell) {}

ChatPlayer ChatSignIn::Player() const {
  const std::string name = game.player.profile.name(), guild = game.player.account.guild();
  const auto& server = game.ground.servers.sltServer();
  return {.uid = game.session.uid,
          .name = name.empty() ? game.session.uid : name,
          .groupID = guild.empty() ? "-1" : guild,
          .configURL = server ? server->socketURL : "",
          .proof = base::Sha256Bytes(game.session.session)};
}

void ChatSignIn::Start() {
  known_ = Player();
  shell_.slots.chat.Start(known_);
  shell_.slots.chat.SetFilterKeys(game.tables["keywordNew"]["data"]);
  GetProxy<ProxyUsrData>()->onHeartbeat = {this, [this] { shell_.slots.chat.MakeUp(); }};
  changes_.Cancel();
  changes_ = game.player.Listen(core::Player::kAccount | core::Player::kProfile,
                                {this, &ChatSignIn::OnChange});
}

void ChatSignIn::OnChange() {
  const ChatPlayer now = Player();
  if (now.name == known_.name && now.groupID == known_.groupID) return;
  known_ = now;
  if (!game.player.profile.name().empty()) shell_.slots.chat.ResetAccount(now);
}

}  // namespace shell
