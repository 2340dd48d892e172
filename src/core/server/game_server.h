// game_server.h
// The calls to the game server. Each is a signed form; the reply is one record, all of whose
// members may be missing:
//
//   msg             "ok" or "err"
//   error           what the player is to read when it is not "ok"
//   returndata      the result; returndataNew: a second one
//   update          changes of the player's record, for the shell's cache
//   act             orders to the client, for the shell
//
// Calls run one at a time and in order, and none is made twice. Screens ask through
// `GameManager::Ask`, which takes the reply with the usual care. Answers are heard as long as the
// sign-in lasts: they may neither change the next player nor speak to him. `doubt` makes up for
// those that are lost.
#pragma once

#include <limits>

#include "base/numbers/random.h"
#include "core/mvc/facade.h"
#include "core/server/configuration.h"
#include "core/server/doubt.h"
#include "core/server/session.h"
#include "core/slots.h"
#include "net/loads/cnet.h"

namespace device {
class Equipment;
}
namespace protocol {
enum class Request : int;
}

namespace core {

using protocol::Request;

class Player;

class GameServer : public base::Counted {
 public:
  using Ok = net::CNet::Ok;    // the reply; null when it is damaged
  using Err = net::CNet::Err;  // why there is none

  GameServer(net::CNet& net, const device::Equipment& equipment, const Session& session,
             base::Scope& signedIn, const Configuration& configuration, Facade& facade,
             const Slots& slots, Player& player, base::Random& random);

  Doubt doubt;

  // The number of the request, for `CNet::KillURL`; one that waits for the record has `kWaits`. 0
  // without one of the two callbacks, -1 without a payload: nothing is sent then and no callback
  // follows.
  static constexpr int kWaits = std::numeric_limits<int>::max();
  int ServerInterface(Request type, const base::Value& info, Ok ok, Err err);

  // For who takes a reply by rules of his own: he hears it as it is, null when it is damaged or
  // none came. The player is told nothing. It is heard after the sign-in, too, for others may wait
  // behind it: what is for this player alone, `signedIn` guards.
  int Call(Request type, const base::Value& info, base::Callback<const base::Value&> answer);

  // For panels that the server describes. Without callbacks the
  // reply's updates and acts are carried out, and the panel that waits is told. Throws when a table
  // is asked for that only the cache may ask for.
  int CallCB(Request type, const base::Value& info, Ok ok = {}, Err err = {},
             bool createUICall = true);

  // The raw bytes of a reply as a record; null when it is damaged.
  static base::Value PhpParse(const base::Value& reply);

  // Carries out what a reply orders: first the player's record changes, of which listeners hear
  // once; then come the other acts.
  void CarryOut(const base::Value& updates, const base::Value& acts);
  // The same for a whole reply. False when it is damaged, or "err".
  bool CarryOut(const base::Value& reply);
  void ReturnUpdata(const base::Value& update);
  void ReturnAct(const base::Value& act);

 private:
  using Form = std::vector<std::pair<std::string, std::string>>;
  // A call as it goes out; its form is empty when there is no payload that could be written.
  struct Letter {
    Doubt::Call call;
    Form form;
  };
  Letter Write(Request type, const base::Value& info) const;
  int Send(const Letter& letter, const Ok& ok, const Err& err);
  // Not before it is known what became of the same call, if its answer was lost.
  int SendOnce(const Letter& letter, const Ok& ok, const Err& err);
  base::Value AnswerFor(Doubt::Fate fate) const;
  template <class Answer>
  Answer OfThisSignIn(const Answer& answer);

  net::CNet& net_;
  const device::Equipment& equipment_;
  const Session& session_;
  base::Scope& signedIn_;
  const Configuration& configuration_;
  Facade& facade_;
  const Slots& slots_;
  Player& player_;
  base::Random& random_;
};

}  // namespace core
