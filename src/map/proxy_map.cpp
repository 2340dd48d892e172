#include "map/proxy_map.h"

#include "protocol/request.h"

namespace map {

using base::Value;
using core::Request;

void ProxyMap::Send(Request request, const Value& form, const char* busy, const Answer& answer) {
  game.Ask(request, form, answer, {.busy = game.configuration.text("map", busy)});
}

void ProxyMap::sendShare(const std::string& chapter) {
  if (chapter.empty()) return;
  const auto thank = [this](const core::Reply& reply) {
    if (reply.done()) AddMsg(game.configuration.text("map", "shareOk"));
  };
  game.Ask(Request::SHARE_REWARD, Value::Record({{"gr_id", chapter}}), {this, thank}, {.busy = ""});
}

void ProxyMap::BuyFBTime(const Answer& answer) {
  Send(Request::BUY_PLAYS, Value::Record(), "buyTimes", answer);
}

void ProxyMap::GetBang(const std::string& guild, const Answer& answer) {
  if (guild.empty()) return;
  Send(Request::GUILD_INFO, Value::Record({{"gang_id", guild}}), "getBP", answer);
}

void ProxyMap::GoSweep(const std::string& hero, const std::string& chapter,
                       const std::string& stage, const Answer& answer) {
  if (hero.empty()) return;
  Send(Request::SWEEP, Value::Record({{"roleid", hero}, {"gr_id", chapter}, {"in_id", stage}}),
       "goSweep", answer);
}

void ProxyMap::GetUserList(const std::string& group, const Answer& answer, int mapType) {
  if (group.empty() || mapType < 0 || mapType > 1) return;
  Value form = Value::Record({{"groupid", group}, {"page", "0"}});
  if (mapType == 1) form.Set("actid", group);
  game.Ask(mapType == 1 ? Request::ACTIVITY_RANKING : Request::CHAPTER_RANKING, form, answer);
}

void ProxyMap::GetBestJudgeReword(const std::string& group, int mapType, int gift) {
  if (group.empty()) return;
  const bool isActivity = mapType == 1;
  const Request ofChapter =
      gift == ForWinning ? Request::CHAPTER_PASS_REWARD : Request::CHAPTER_BEST_REWARD;
  Send(isActivity ? Request::ACTIVITY_REWARD : ofChapter,
       Value::Record({{isActivity ? "actid" : "gr_id", group}}), "getFBReword");
}

}  // namespace map
