#include "map/proxy_map.h"

#include "protocol/request.h"

namespace map {

using core::Request;

namespace {

void CallBack(const Value& callBack, const Value& answer) {
  if (!callBack.isNothing()) callBack({answer});
}

}  // namespace

bool ProxyMap::sendShare(const std::string& chapter) {
  if (chapter.empty()) return false;
  const Value thanks = Value::FunctionOf([this](std::span<const Value>) {
    AddMsg(game.configuration.text("map", "shareOk"));
    return Value();
  });
  return Send(Request::SHARE_REWARD, Value::Record({{"gr_id", chapter}}), thanks, {.tip = ""});
}

bool ProxyMap::BuyFBTime(const Value& callBack) {
  return Send(Request::BUY_PLAYS, Value::Record(), callBack,
              {.tip = "buyTimes", .tellsDamage = true});
}

bool ProxyMap::GetBang(const Value& payload, const Value& callBack) {
  if (payload.size() == 0) return false;
  return Send(Request::GUILD_INFO, payload, callBack,
              {.tip = "getBP", .tellsDamage = true, .tellsSilence = true});
}

bool ProxyMap::GoSweep(const Value& payload, const Value& callBack) {
  if (payload.size() == 0) return false;
  return Send(Request::SWEEP, payload, callBack,
              {.tip = "goSweep", .answer = "returndataNew", .tellsDamage = true,
               .tellsSilence = true});
}

bool ProxyMap::GetUserList(const std::string& group, const Value& callBack, int mapType) {
  if (group.empty() || mapType < 0 || mapType > 1) return false;
  Value payload = Value::Record({{"groupid", group}, {"page", "0"}});
  if (mapType == 1) payload.Set("actid", group);
  return Send(mapType == 1 ? Request::ACTIVITY_RANKING : Request::CHAPTER_RANKING, payload,
              callBack, {});
}

bool ProxyMap::GetBestJudgeReword(const std::string& group, int mapType, int kind) {
  if (group.empty()) return false;
  if (mapType == 1) {
    return Send(Request::ACTIVITY_REWARD, Value::Record({{"actid", group}}), {},
                {.tip = "getFBReword"});
  }
  return Send(kind == 0 ? Request::CHAPTER_BEST_REWARD : Request::CHAPTER_PASS_REWARD,
              Value::Record({{"gr_id", group}}), {}, {.tip = "getFBReword"});
}

bool ProxyMap::Send(Request request, const Value& payload, const Value& callBack, Manner manner) {
  const auto failed = [this, callBack, manner] {
    if (game.server.late()) return;
    const std::string text = game.configuration.text("base", "net_err");
    AddMsg(text);
    if (manner.tellsSilence) CallBack(callBack, text);
  };
  core::AskOptions options{.failed = {this, failed}};
  if (manner.tip) options.tip = game.configuration.text("map", manner.tip);
  Call(request, payload,
       {this, [this, callBack, manner](const Value& reply) { OnReply(reply, callBack, manner); }},
       std::move(options));
  return true;
}

void ProxyMap::OnReply(const Value& reply, const Value& callBack, const Manner& manner) {
  if (game.server.late()) return;
  if (!reply.isRecord()) {
    const std::string text = game.configuration.text("base", "net_return_err");
    AddMsg(text);
    if (manner.tellsDamage) CallBack(callBack, text);
    return;
  }
  // The player's record is up to date before anybody hears of the answer.
  ReturnAct(reply["act"]);
  ReturnUpdata(reply["update"]);
  if (reply["msg"].textOr("ok") == "ok") return CallBack(callBack, reply[manner.answer]);
  const std::string error = reply["error"].textOr("");
  if (!error.empty()) AddMsg(error);
}

}  // namespace map
