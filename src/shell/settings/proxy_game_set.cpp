#include "shell/settings/proxy_game_set.h"

#include "base/codec/codec.h"
#include "common/encoding.h"
#include "core/ground.h"
#include "net/safe_address.h"
#include "platform/draw2d/paint/draw_into.h"
#include "platform/draw2d/texture/picture.h"
#include "protocol/request.h"

namespace shell {

using base::Value;
using platform::draw2d::Bitmap;
using namespace core::ConstGameSet;

namespace {

// Stretched to the size of a head, on white where it lets light through.
base::Ref<Bitmap> HeadOf(const Bitmap& picture) {
  constexpr int kSize = ProxyGameSet::HeadSize;
  const auto head = base::MakeRef<Bitmap>(kSize, kSize, 0xFFFFFFFF, Bitmap::Alpha::Opaque);
  DrawInto(*head, *picture.Scaled(kSize, kSize));
  return head;
}

}  // namespace

// ---- The name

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

// ---- The head

void ProxyGameSet::ChangeHeadSystem(int headId) {
  Ask(core::Request::CHANGE_HEAD_SYSTEM, Value::Record({{"headPic", headId}}), [](const Value&) {},
      {.tip = game.configuration.text("gameSet", "changeHeadSystem"), .tipColour = 0});
}

void ProxyGameSet::ChangeHeadCustom(const base::Ref<Bitmap>& picture) {
  if (!picture) return;
  const auto jpeg = EncodeJpeg(*HeadOf(*picture));
  Ask(core::Request::CHANGE_HEAD_CUSTOM,
      Value::Record({{"headData", common::Base64Encode(jpeg->view())}}), [](const Value&) {},
      {.tip = game.configuration.text("gameSet", "changeHeadCustom"), .tipColour = 0});
}

// ---- The account

void ProxyGameSet::bindingAndChange(const std::string& account, const std::string& password,
                                    const Value& oldpassword) {
  if (!net::MayHearPasswords(game.ground.net.domainUrl())) {
    return AddMsg(game.configuration.text("base", "net_err"));
  }
  const auto done = [this, account, password](const Value& reply) {
    const bool taken =
        reply["msg"].text() == "ok" && reply["returndata"]["errorCode"].toInt() == 0;
    if (taken && !account.empty() && !password.empty()) game.ChangeAccountInfo(account, password);
    game.notice.dispatchEvent(closeBoundEmail);
  };
  Ask(core::Request::BIND_ACCOUNT,
      Value::Record({{"account", account},
                     {"password", password},
                     {"oldpassword", oldpassword},
                     {"serverid", game.session.uid}}),
      {this, done}, {.tip = ""});
}

// ---- The settings page

void ProxyGameSet::GetInformation(base::Callback<const std::string&> answer) {
  Call(core::Request::INFORMATION_TEXT, Value::Record(), {this, [answer](const Value& reply) {
                                                            const Value& data = reply["returndata"];
                                                            answer(data["sysinfo"].textOr(""));
                                                          }});
}

}  // namespace shell
