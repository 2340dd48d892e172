#include "social/social.h"

#include "core/module_parts.h"
#include "core/names.h"
#include "shell/shell.h"
#include "social/chat/cmd_chat_room.h"
#include "social/chat/proxy_chat_room.h"
#include "social/mail/cmd_mail.h"
#include "social/mail/mail.h"
#include "social/mail/proxy_mail.h"
#include "social/room/chat_room.h"

namespace social {

Social::Social(shell::Shell& shell, stage::MainWorldFun& fights)
    : comments(shell.maker, fights), chat(shell), game_(shell.game) {
  shell.game.Module(core::ModuleConfige::mail)
      .Ui<Mail>(shell.maker)
      .Command<CmdMail>(core::ConstMail::cmdMail)
      .Proxy<ProxyMail>(core::ConstMail::proxyMail);
  shell.game.Module(core::ModuleConfige::chatroom)
      .Ui<ChatRoom>(shell.maker, chat)
      .Command<CmdChatRoom>(core::ConstChatRoom::cmdChatroom)
      .Proxy<ProxyChatRoom>(core::ConstChatRoom::proxyChatroom);
}

Social::~Social() {
  game_.CloseModules();
}

}  // namespace social
