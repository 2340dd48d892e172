// ask.h
// The one way to ask the game server:
//
//   game.Ask(Request::BUY_PLAYS, form, opening.Guard([this](const Reply& reply) {
//     if (reply.done()) ShowPlays();
//   }), {.busy = ""});
//
// A reply is taken in this order: the busy sign goes; the player's record changes, and who listens
// to it hears once; the server's other orders are carried out; a refusal is read by the player,
// unless an order has spoken; and then who asked hears, once, however it went. Who has signed out
// since hears nothing: his scope `game.signedIn` has ended.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/value/value.h"

namespace core {

struct Manner {
  std::optional<std::string> busy = {};  // the busy sign stands meanwhile, with this text
  bool clear = false;                    // without its shade
  std::optional<std::string> lost =
      {};  // said when no answer comes, in place of the usual text; "": nothing
  // What the player reads of the reply: the server's messages and refusals.
  enum Speaks { Everything, Refusals, Successes, Nothing } speaks = Everything;
  // Tells the module's listeners of a good answer, too: of this part of the reply.
  std::string_view module = {}, notice = {}, part = "returndata";
  bool wantsOk = false;  // only "ok" is a success
};

struct Reply {
  enum Kind {
    Done,
    Refused,
    Damaged,
    Silent,  // none came
  } kind = Silent;
  base::Value data = {}, whole = {};  // "returndata"; all of it
  std::string refusal = {};  // in the server's words: `error`, else the message of its first act
  bool told = false;         // the player has read something of it already

  bool done() const { return kind == Done; }
};

// Some servers say "ok", others say nothing unless there is an `error`.
bool IsSuccess(const base::Value& reply, bool wantsOk = false);

}  // namespace core
