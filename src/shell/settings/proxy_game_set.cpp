/*
 * Turns changes of the player's name, head or account into requests to the server, each with a
 * small record as its form. Name and head go through Change, which shows a busy text and runs a
 * callback once the reply is done; the random name, the account and the page text handle their
 * replies themselves. Where a notice is dispatched, it goes out before the caller's own callback,
 * so other listeners have heard of the change by the time the caller goes on.
 */
#include "shell/settings/proxy_game_set.h"

#include "base/codec/codec.h"
#include "common/encoding.h"
#include "core/ground.h"
#include "core/player/player.h"
#include "net/server_list.h"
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
  // JPEG keeps no alpha, so the picture is laid on an opaque white ground before ChangeHeadCustom
  // encodes it.
  const auto head = base::MakeRef<Bitmap>(kSize, kSize, 0xFFFFFFFF, Bitmap::Alpha::Opaque);
  DrawInto(*head, *picture.Scaled(kSize, kSize));
  return head;
}

// An empty name is sent as null rather than as an empty text. Any other goes as Base64 of its
// bytes: "Bob" becomes "Qm9i".
Value FormOf(const std::string& nickName) {
  return Value::Record(
      {{"nickName", nickName.empty() ? Value(nullptr) : Value(base::EncodeBase64(nickName))}});
}

}  // namespace

void ProxyGameSet::Change(core::Request request, const Value& form, core::Text busy,
                          base::Callback<> done) {
  // A reply that is not done ends here without a word to the caller. ChangeNickName and the head
  // changes pass no callback, so an empty one must stay callable.
  const auto take = [done = std::move(done)](const core::Reply& reply) {
    if (reply.done()) done();
  };
  game.Ask(request, form, take, {.busy = game.configuration.text("gameSet", busy), .clear = true});
}

// ---- The name

void ProxyGameSet::ChangeNickName(const std::string& nickName) {
  Change(core::Request::CHANGE_NICKNAME, FormOf(nickName), "changeNickName");
}

void ProxyGameSet::setNickName(const std::string& nickName, base::Callback<> taken) {
  const auto tell = [this, taken = std::move(taken)] {
    game.notice.dispatchEvent(closeSetNickName);
    taken();
  };
  Change(core::Request::CHANGE_NICKNAME, FormOf(nickName), "changeNickName", {this, tell});
}

void ProxyGameSet::getRandomNickName(int sex, base::Callback<const std::string&> answer) {
  const auto tell = [this, answer = std::move(answer)](const core::Reply& reply) {
    // On failure neither the notice nor the answer comes. A done reply without a name still tells
    // both, with an empty text.
    if (!reply.done()) return;
    const std::string name = reply.data["nickName"].textOr("");
    game.notice.dispatchEvent(nickNameGetOk, Value::Record({{"nickName", name}}));
    answer(name);
  };
  game.Ask(core::Request::RANDOM_NICKNAME, Value::Record({{"sex", sex}}), {this, tell},
           {.busy = ""});
}

// ---- The head

void ProxyGameSet::ChangeHeadSystem(int headId) {
  Change(core::Request::CHANGE_HEAD_SYSTEM, Value::Record({{"headPic", headId}}),
         "changeHeadSystem");
}

void ProxyGameSet::ChangeHeadCustom(const base::Ref<Bitmap>& picture) {
  if (!picture) return;
  const auto jpeg = EncodeJpeg(*HeadOf(*picture));
  Change(core::Request::CHANGE_HEAD_CUSTOM,
         Value::Record({{"headData", common::Base64Encode(jpeg->view())}}), "changeHeadCustom");
}

// ---- The account

void ProxyGameSet::bindingAndChange(const std::string& account, const std::string& password,
                                    const Value& oldpassword, base::Callback<> answered) {
  // Where the list of servers does not allow passwords for the current domain, nothing is sent.
  // The player sees a message, and neither closeBoundEmail nor `answered` follows.
  if (!game.ground.servers.MayHearPasswords(game.ground.net.domainUrl())) {
    return AddMsg(game.configuration.text("base", "net_err"));
  }
  // Runs for a refusal too, so `answered` means that the server has spoken, not that it agreed.
  // The game takes over the new account and password only when they were taken and neither is
  // empty.
  const auto end = [=, this](bool taken) {
    if (taken && !account.empty() && !password.empty()) game.ChangeAccountInfo(account, password);
    game.notice.dispatchEvent(closeBoundEmail);
    answered();
  };
  // The answer was lost: his record will tell whether he has an account now.
  const auto look = [=, this] {
    // Counts as success only for a guest whose record now names the very account he asked for.
    const std::string known = game.player.account.data()["account"].textOr("");
    if (game.session.account.empty() && known == account) end(true);
  };
  const auto take = [=, this](const core::Reply& reply) {
    // Three cases: a done reply ends it by its errorCode, with 0 for taken; a record that is not
    // done stops here; no record at all means a lost answer, and then `look` waits for the account
    // part of the player's record.
    if (reply.done()) return end(reply.data["errorCode"].toInt() == 0);
    if (reply.whole.isRecord()) return;
    game.signedIn.Own(game.player.Listen(core::Player::kAccount, {this, look}));
  };
  game.Ask(core::Request::BIND_ACCOUNT,
           Value::Record({{"account", account},
                          {"password", password},
                          {"oldpassword", oldpassword},
                          {"serverid", game.session.uid}}),
           {this, take}, {.busy = ""});
}

// ---- The settings page

void ProxyGameSet::GetInformation(base::Callback<const std::string&> answer) {
  const auto take = [answer = std::move(answer)](const Value& returndata) {
    answer(returndata["sysinfo"].textOr(""));
  };
  AskQuietly(core::Request::INFORMATION_TEXT, Value::Record(), take);
}

}  // namespace shell
