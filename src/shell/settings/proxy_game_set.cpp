#include "shell/settings/proxy_game_set.h"

#include "base/codec/codec.h"
#include "core/names.h"

namespace shell {

using base::Value;
using namespace core::ConstGameSet;

void ProxyGameSet::SendNickName(const std::string& nickName, base::Callback<const Value&> done) {
  const Value name = nickName.empty() ? Value(nullptr) : Value(base::EncodeBase64(nickName));
  Ask(core::Request::CHANGE_NICKNAME, Value::Record({{"nickName", name}}), std::move(done),
      {.tip = game.configuration.text("gameSet", "changeNickName"), .tipColour = 0});
}

void ProxyGameSet::ChangeNickName(const std::string& nickName) {
  SendNickName(nickName, [](const Value&) {});
}

void ProxyGameSet::setNickName(const std::string& nickName) {
  SendNickName(nickName,
               {this, [this](const Value&) { game.notice.dispatchEvent(closeSetNickName); }});
}

void ProxyGameSet::getRandomNickName(int sex) {
  const auto tell = [this](const Value& reply) {
    game.notice.dispatchEvent(
        nickNameGetOk, Value::Record({{"nickName", reply["returndata"]["nickName"].textOr("")}}));
  };
  Ask(core::Request::RANDOM_NICKNAME, Value::Record({{"sex", sex}}), {this, tell}, {.tip = ""});
}

}  // namespace shell
