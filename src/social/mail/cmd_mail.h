// cmd_mail.h
// What data may ask of the letter box:
//
//   {type: "close"}                        back to the hub
//   {type: proxyGetMsg}, {type: proxyGetChatMsg}
//   {type: proxyGetChatWithOtherMsg, num, uid}
//   {type: proxySendMsg, uid, msg, title}  to another player
//   {type: proxyGetMsgProp, eid}           takes the gifts of a letter
//   {type: proxyDeleteMsg, eid}            a list with its id
#pragma once

#include "core/patterns/base_command.h"

namespace social {

class CmdMail : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace social
