// slots.h
// What rooms above the shell do for it. They fill their slots at the program's start; an empty one
// is skipped, so the game starts and signs in without them.
#pragma once

#include "core/slots.h"

namespace shell {

// How a store channel answered a sign-in or a payment.
struct ChannelAnswer {
  static constexpr int kDone = 0, kNoChannel = 2;

  int code = kNoChannel;
  std::string account = {}, password = {};  // after a sign-in
};

// Who enters the chat.
struct ChatPlayer {
  std::string uid, name;
  std::string groupID = "-1";  // of the guild; "-1": none
  std::string configURL = {};  // where the chat server's address stands
  int vipLevel = 1;
};

struct Slots {
  core::Slot<void()> InitBaseClase;  // what fights set up once in a run

  struct Channel {
    core::Slot<void(const base::Value& versions, const base::Value& operators,
                    const base::Value& platforms)>
        SetPlatFormCfg;
    core::Slot<void(const base::Value& table)> propCfg;  // of the items
    core::Slot<void(base::Callback<const ChannelAnswer&>)> Login;
    core::Slot<void(const std::string& product, int number, base::Callback<const ChannelAnswer&>)>
        Pay;
  } channel;

  struct Chat {
    core::Slot<void(const ChatPlayer& player)> Start;         // anew, for this player
    core::Slot<void(const ChatPlayer& player)> ResetAccount;  // another name, another guild
    core::Slot<void(const base::Value& words)> SetFilterKeys;
  } chat;
};

}  // namespace shell
