// slots.h
// What rooms above do for the shell; they fill their slots at the program's start.
#pragma once

#include "core/slots.h"

namespace shell {

struct Slots {
  core::Slot<void()> InitBaseClase;  // fights: what they need once in a run

  struct Channel {  // the store that the game came from
    core::Slot<void(const base::Value& version, const base::Value& operators,
                    const base::Value& platforms)>
        SetPlatFormCfg;
    core::Slot<void(const base::Value& goods)> propCfg;  // what can be bought
  } channel;

  struct Chat {
    // {uid, name, groupID, configURL, vipLevel, session}: the player is at home.
    core::Slot<void(const base::Value& player)> Start;
    core::Slot<void(const std::string& uid, const std::string& name, const std::string& guild)>
        ResetAccount;
    core::Slot<void(const base::Value& words)> SetFilterKeys;
  } chat;
};

}  // namespace shell
