// cmd_game_set.h
// What data may ask of the settings, and of what players change of themselves:
//
//   {type: cmdTypeClose}             to where the settings were opened from
//   {type: cmdTypeCopyId}            the player's id, for other programs
//   {type: cmdTypeBoundEmail, Account, passWord, oldpassWord}      null: a guest binds himself
//   {type: cmdTypeChangeHeadSystem, headId}
//   {type: cmdTypeChangeHeadCustom, headBmd}                       a Bitmap
//   {type: cmdTypeNickName, nickName, setName}                     setName: it is the first one
//   {type: getRandomUserName, sex}
#pragma once

#include "core/patterns/base_command.h"

namespace shell {

class CmdGameSet : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace shell
