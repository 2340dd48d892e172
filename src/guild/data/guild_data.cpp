#include "guild/data/guild_data.h"

namespace guild {

using base::Value;
using core::Reply;

void GuildData::Fetch(core::Request request, const Value& form,
                      const base::Callback<const Reply&>& answer) {
  const auto take = [this, answer](const Reply& reply) {
    if (reply.whole.isRecord()) return answer(reply);
    Miss(reply.told ? "" : text("loadDataError"));
  };
  game.Ask(request, form, opening_.Guard(take),
           {.busy = text("dataLoading"), .lost = text("loadDataError")});
}

void GuildData::Miss(const std::string& text) {
  if (!text.empty()) AddMsg(text);
  missed();
}

}  // namespace guild
