// doubt.h
// Whether the player's record can be believed. When an answer of the game server is lost or cannot
// be read, the server may have done what it was asked all the same, so the record is in doubt: it
// is fetched anew as soon as the server answers anything, once for all that was lost. If it does
// not come, the next heartbeat asks for it: other calls would wait behind a server that keeps
// silent. Screens show what the record says then; who shows what isn't in it, such as letters,
// listens to `kCaughtUp`.
//
// Who has missed an answer asks for the same again, and would pay twice. So that call waits for the
// record, which is fetched at once and tells what became of the first one.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "base/value/value.h"

namespace protocol {
enum class Request : int;
}

namespace core {

class Facade;
class Player;

// The notice "shell" + this.
inline constexpr std::string_view kCaughtUp = "caughtUp";

class Doubt : public base::Counted {
 public:
  Doubt(Player& player, Facade& facade, base::Scope& signedIn)
      : player_(player), facade_(facade), signedIn_(signedIn) {}

  // For the shell: fetches all parts of the record that are here; true when they have come.
  std::function<void(base::Callback<bool>)> renewRecord;

  struct Call {
    // `signature`: that of the payload, by which it is known again.
    Call(protocol::Request type, const base::Value& payload, std::string_view signature);
    bool operator==(const Call&) const = default;

    protocol::Request type;
    std::string signature;
    // Where it is seen that the server has done it; Nowhere: it may be made again at any time.
    enum Trace { Nowhere, InRecord, Elsewhere } trace;
  };

  void Miss(const Call& call);  // its answer did not come, or cannot be read
  void Hear(const Call& call);  // this one the server has answered

  enum class Fate { Unknown, Undone, Done, PerhapsDone };
  // True when the same call was lost before, and he has asked for nothing else since: then this one
  // must wait, and `answer` hears once, as long as the sign-in lasts, what became of the first one.
  // Unknown: the record could not be had.
  bool Settle(const Call& call, base::Callback<Fate> answer);

 private:
  struct Missed {
    Call call;
    Fate fate = Fate::Unknown;
  };
  struct Waiting {
    Call call;
    base::Callback<Fate> answer;
  };
  bool IsMissed(const Call& call) const;
  void Renew();
  void OnRecord(bool come);
  bool Judge();
  Fate TakeFate(const Call& call);

  Player& player_;
  Facade& facade_;
  base::Scope& signedIn_;
  base::Handle<> signIn_, doubt_, renewal_;  // while they last
  base::Value known_;                        // the record when the first answer was lost
  bool isMixed_ = false;                     // others have changed it since
  bool hasFailed_ = false;                   // it did not come when it was last asked for
  std::vector<Missed> missed_;               // those that were done stay until he has heard of it
  std::vector<Waiting> waiting_;
};

}  // namespace core
