#include "shell/start/chat_sign_in.h"

#include <algorithm>

#include "base/codec/codec.h"
#include "common/encoding.h"
#include "core/ground.h"
#include "net/server_list.h"
#include "shell/shell.h"

namespace shell {

using base::Value;

namespace {

constexpr std::string_view kName = "4.nickName", kGuild = "0.gang.id";

// One of the two lies in the other.
bool Touches(std::string_view changed, std::string_view part) {
  return changed.starts_with(part) || part.starts_with(changed);
}

}  // namespace

ChatSignIn::ChatSignIn(Shell& shell) : GameCalls(shell.game), shell_(shell) {}

void ChatSignIn::AskPlayer(std::function<void(const ChatPlayer& player, bool named)> answer) {
  const auto take = [this, answer](const Value&, const Value& values) {
    const std::string name = common::Base64Decode(values[0].textOr(""));
    const auto& server = game.ground.servers.sltServer();
    answer({.uid = game.session.uid,
            .name = name.empty() ? game.session.uid : name,
            .groupID = values[1].toBool() ? values[1].toText() : "-1",
            .configURL = server ? server->socketURL : "",
            .proof = base::Sha256Bytes(game.session.session)},
           !name.empty());
  };
  GetUsrData({std::string(kName), std::string(kGuild)}, {this, take});
}

void ChatSignIn::Start() {
  AskPlayer([this](const ChatPlayer& player, bool) { shell_.slots.chat.Start(player); });
  GetConData({"keywordNew"}, {this, [this](const Value&, const Value& tables) {
                                shell_.slots.chat.SetFilterKeys(tables[0]["data"]);
                              }});
  for (const auto notice :
       {core::ConstShell::cmdDataTypeChange, core::ConstShell::cmdDataTypeDelete}) {
    AddEventListener(core::ModuleConfige::shell, notice, {this, &ChatSignIn::OnChange});
  }
}

void ChatSignIn::OnChange(core::NoticeEvent& event) {
  const auto paths = event.body.items();
  const bool ours = std::any_of(paths.begin(), paths.end(), [](const Value& path) {
    return Touches(path.text(), kName) || Touches(path.text(), kGuild);
  });
  if (!ours) return;
  AskPlayer([this](const ChatPlayer& player, bool named) {
    if (named) shell_.slots.chat.ResetAccount(player);
  });
}

}  // namespace shell
