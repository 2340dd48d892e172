/*
 * Ties the parts of the chat together and connects them to the shell. The constructor hands the
 * parts to each other and fills the shell's chat slots, through which the rest of the game signs a
 * player in, changes the account or sets filter words. A sign-in first clears what the last player
 * left and then starts the stream; a "relogin" notice releases it.
 */
#include "social/chat/chat.h"

#include "core/ground.h"
#include "core/names.h"
#include "platform/app/application.h"
#include "shell/shell.h"

namespace social {

namespace {

// The shell writes "-1" for a player without a guild; the speech part gets an empty string
// instead.
std::string GuildOf(const shell::ChatPlayer& player) {
  return player.groupID == "-1" ? "" : player.groupID;
}

}  // namespace

// Members are built in the order of their declaration, so each must stay declared behind the ones
// it is given.
Chat::Chat(shell::Shell& shell)
    : stream(shell.game.ground.app.time, *shell.game.ground.http,
             shell.game.ground.random.Branch("chat")),
      users(shell.game),
      record(shell.game, stream, users),
      adapter(stream, record),
      speech(shell.game.ground.app.time.clock, stream, record, adapter),
      voices(shell.game),
      voicePost(shell.game, voices, speech, record) {
  record.playSound = [this](const std::string& voice,
                            const base::Ref<platform::draw2d::Node>& icon) {
    voices.playSound(voice, icon.as<platform::draw2d::FrameClip>());
  };
  auto& slots = shell.slots.chat;
  slots.Start = [this](const shell::ChatPlayer& player) { Start(player); };
  slots.ResetAccount = [this](const shell::ChatPlayer& player) {
    speech.userGroupID = GuildOf(player);
    stream.ResetAccount(player.uid, player.name, player.groupID);
  };
  slots.MakeUp = [this] { MakeUp(); };
  slots.SetFilterKeys = [this](const base::Value& words) { speech.SetFilterKeys(words); };
  slots.GetIconDesc = [this](std::string_view face) { return record.GetIconDesc(face); };
  shell.game.facade.AddEventListener(core::ModuleConfige::shell, core::ConstShell::cmdAct,
                                     {this, &Chat::OnAct});
}

// Who signs out is not in any more.
void Chat::OnAct(core::NoticeEvent& event) {
  if (event.body["type"].text() == "relogin") stream.Release();
}

void Chat::MakeUp() {
  users.init();
  stream.Find();
}

// Nothing stays of who was in before.
void Chat::Start(const shell::ChatPlayer& player) {
  record.ReleaseData();
  record.dispose();
  users.init();
  adapter.talkTargetID = adapter.personTargetName = unsent = "";
  adapter.Init();
  speech.userGroupID = GuildOf(player);
  // Comes last, so the new connection finds log, lists, target and guild already reset.
  stream.Init(player);
}

}  // namespace social
