/*
 * Sends a request and turns whatever comes back into one Reply for the caller. An answer goes
 * through Take, which judges it, has the server's orders carried out and works out what is left to
 * say; a missing answer skips Take and stays Silent. Both ways meet in `end`, which shows the
 * words, tells the module's listeners and then calls the asker, provided the player is still
 * signed in.
 */
#include "core/server/ask.h"

#include "base/codec/json.h"
#include "core/game_manager.h"
#include "core/msg_item.h"
#include "core/mvc/facade.h"
#include "core/overlay/loading_tip.h"
#include "core/server/configuration.h"
#include "core/server/game_server.h"

namespace core {

using base::Value;

namespace {

std::string_view VerbOf(const Value& act) {
  const std::string_view text = act.text();
  // Without a bar, find gives npos and the whole text is the verb.
  return text.substr(0, text.find('|'));
}

// What an act says to the player; "" for those that say nothing.
std::string WordsOf(const Value& act) {
  const std::string_view verb = VerbOf(act);
  if (verb != "msg" && verb != "msgex") return "";
  // The limit matters for a bare "msg": 3 + 1 lies beyond its end, and substr would throw.
  // "msg|Hello|2" leaves "Hello|2", of which "Hello" is said.
  const std::string_view rest = act.text().substr(std::min(verb.size() + 1, act.text().size()));
  if (verb == "msgex") return base::ParseJson(rest)["info"].textOr("");
  return std::string(rest.substr(0, rest.find('|')));
}

bool isSilent(Manner::Speaks speaks, bool done) {
  // A manner of Refusals is silent about a success, and one of Successes about a refusal.
  return speaks == Manner::Nothing || speaks == (done ? Manner::Refusals : Manner::Successes);
}

// A reply, and what is still to be said of it.
struct Heard {
  Reply reply;
  std::string words = {};
};

Heard Take(GameManager& game, const Manner& manner, const Value& whole) {
  // Damaged is the starting point and stands for any reply that is not a record.
  Heard heard{{.kind = Reply::Damaged, .whole = whole}};
  Reply& reply = heard.reply;
  if (!reply.whole.isRecord()) {
    const bool speaks = manner.speaks != Manner::Nothing;
    if (speaks) heard.words = game.configuration.text("base", "net_return_err");
    return heard;
  }
  const bool done = IsSuccess(reply.whole, manner.wantsOk);
  const bool silent = isSilent(manner.speaks, done);
  reply.kind = done ? Reply::Done : Reply::Refused;
  reply.data = reply.whole["returndata"];
  Value acts = Value::List();
  std::string words;
  for (const Value& act : reply.whole["act"].items()) {
    const std::string said = WordsOf(act);
    if (words.empty()) words = said;
    // Silence removes only the acts that would speak; the others are still carried out.
    if (!silent || said.empty()) acts.Push(act);
  }
  reply.refusal = done ? "" : reply.whole["error"].textOr(words);
  reply.told = !silent && !words.empty();
  // A refusal no act speaks of is said by `end`: the server's `error`, or the usual text if that
  // is empty too.
  if (!done && !silent && !reply.told) {
    const std::string damaged = game.configuration.text("base", "net_return_err");
    heard.words = reply.refusal.empty() ? damaged : reply.refusal;
  }
  // Carried out before the asker hears, so that he finds the record already changed.
  game.server.CarryOut(reply.whole["update"], acts);
  return heard;
}

}  // namespace

bool IsSuccess(const Value& reply, bool wantsOk) {
  const std::string message = reply["msg"].textOr("");
  // A `msg` that is not empty decides alone: "ok" succeeds even beside an `error`, and other words
  // fail without one. With wantsOk an empty `msg` fails as well.
  if (!message.empty() || wantsOk) return message == "ok";
  return reply["error"].textOr("").empty();
}

int GameManager::Ask(Request request, const Value& form, base::Callback<const Reply&> answer,
                     Manner manner) {
  constexpr std::uint32_t kNoShade = 0;
  base::Handle<> busy;
  if (manner.busy) {
    const std::uint32_t shade = manner.clear ? kNoShade : LoadingTip::DEFAULT_COLOR;
    busy = signedIn.Own(HoldLoadTip(*manner.busy, shade));
  }
  // An order of the reply may have signed the player out: then this is not heard.
  const auto end = signedIn.Guard([this, manner, answer](Heard heard) {
    Reply& reply = heard.reply;
    if (!heard.words.empty()) {
      AddMsg(heard.words);
      reply.told = true;
    }
    if (!manner.notice.empty() && reply.done()) {
      facade.DispatchEvent(manner.module, manner.notice, reply.whole[manner.part]);
    }
    answer(reply);
  });
  const auto took = [=, this](const Value& reply, const net::Request&) mutable {
    busy.Cancel();
    // Take runs before `end` checks its guard, so the update and the orders take effect even if
    // the asker no longer hears.
    end(Take(*this, manner, reply));
  };
  const auto missed = [=, this](const std::string&, const net::Request&) mutable {
    busy.Cancel();
    // The empty Reply has the kind Silent. A `lost` of "" leaves no words, so nothing is shown.
    end(Heard{{}, manner.lost.value_or(configuration.text("base", "net_err"))});
  };
  const int id = server.ServerInterface(request, form, {this, took}, {this, missed});
  if (id <= 0) busy.Cancel();
  return id;
}

}  // namespace core
