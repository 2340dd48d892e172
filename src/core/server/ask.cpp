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
  return text.substr(0, text.find('|'));
}

// What an act says to the player; "" for those that say nothing.
std::string WordsOf(const Value& act) {
  const std::string_view verb = VerbOf(act);
  if (verb != "msg" && verb != "msgex") return "";
  const std::string_view rest = act.text().substr(std::min(verb.size() + 1, act.text().size()));
  if (verb == "msgex") return base::ParseJson(rest)["info"].textOr("");
  return std::string(rest.substr(0, rest.find('|')));
}

bool isSilent(Manner::Speaks speaks, bool done) {
  return speaks == Manner::Nothing || speaks == (done ? Manner::Refusals : Manner::Successes);
}

struct Asking {
  GameManager& game;
  const Manner manner;
  const std::string session = game.session.session;  // of who asked

  bool isLate() const { return game.server.late() || game.session.session != session; }

  Reply Take(const Value& raw) const {
    Reply reply{.kind = Reply::Damaged, .whole = GameServer::PhpParse(raw)};
    if (isLate()) return Late(std::move(reply));
    if (!reply.whole.isRecord()) {
      if (manner.speaks != Manner::Nothing) {
        reply.told = Say(game.configuration.text("base", "net_return_err"));
      }
      return reply;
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
      if (!silent || said.empty()) acts.Push(act);
    }
    reply.refusal = done ? "" : reply.whole["error"].textOr(words);
    reply.told = !silent && !words.empty();
    game.server.CarryOut(reply.whole["update"], acts);
    if (isLate()) return Late(std::move(reply));
    if (!done && !silent && !reply.told) {
      reply.told = Say(reply.refusal.empty() ? game.configuration.text("base", "net_return_err")
                                             : reply.refusal);
    }
    return reply;
  }
  Reply Miss() const {
    Reply reply;
    if (isLate()) return Late(std::move(reply));
    reply.told = Say(manner.lost.value_or(game.configuration.text("base", "net_err")));
    return reply;
  }

 private:
  static Reply Late(Reply reply) {
    reply.kind = Reply::Late;
    return reply;
  }
  bool Say(const std::string& text) const {
    if (text.empty()) return false;
    game.AddMsg(text);
    return true;
  }
};

}  // namespace

bool IsSuccess(const Value& reply, bool wantsOk) {
  const std::string message = reply["msg"].textOr("");
  if (!message.empty() || wantsOk) return message == "ok";
  return reply["error"].textOr("").empty();
}

int GameManager::Ask(Request request, const Value& form, base::Callback<const Reply&> answer,
                     Manner manner) {
  constexpr std::uint32_t kNoShade = 0;
  base::Handle<> busy;
  if (manner.busy) {
    busy = HoldLoadTip(*manner.busy, manner.clear ? kNoShade : LoadingTip::DEFAULT_COLOR);
  }
  const auto asking = std::make_shared<const Asking>(Asking{*this, std::move(manner)});
  const auto end = [this, asking, answer](const Reply& reply) {
    const Manner& manner = asking->manner;
    if (!manner.notice.empty() && reply.done()) {
      facade.DispatchEvent(manner.module, manner.notice, reply.whole[manner.part]);
    }
    answer(reply);
  };
  const int id =
      server.ServerInterface(request, form,
                             {this,
                              [=](const Value& raw, const net::Request&) mutable {
                                busy.Cancel();
                                end(asking->Take(raw));
                              }},
                             {this, [=](const std::string&, const net::Request&) mutable {
                                busy.Cancel();
                                end(asking->Miss());
                              }});
  if (id <= 0) busy.Cancel();
  return id;
}

}  // namespace core
