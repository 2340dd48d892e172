#include "social/chat/proxy_chat_room.h"

namespace social {

// What the server has to say to the player comes as an act.
void ProxyChatRoom::Send(core::Request type, const std::string& uid, Act act) {
  const auto done = [this](const base::Value& reply) {
    ReturnUpdata(reply["update"]);
    ReturnAct(reply["act"]);
  };
  Call(type, base::Value::Record({{"uid", uid}, {"act", int(act)}}), {this, done}, {.tip = ""});
}

}  // namespace social
