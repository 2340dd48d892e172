// cmd_chat_room.h
// What data may ask of the chat:
//
//   {type: "close"}                             back to where it was opened
//   {type: eventType_attention, uid}            follow; _cancel: no longer
//   {type: eventType_black, uid, name}          block, if the player is sure; _cancel: no longer
#pragma once

#include "core/patterns/base_command.h"

namespace social {

class CmdChatRoom : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace social
