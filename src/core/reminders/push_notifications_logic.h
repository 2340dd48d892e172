// push_notifications_logic.h
// Plans what brings the player back while he is away: stamina is full again, days have passed, it is
// time for an activity. The texts and their times stand in the table "localPubinfo", push.msgObj:
//
//   {tiliFull: [texts, one of which is taken],
//    leaveMsg:  {delayTime: ["days:h:m:s", …], delayMsg: [a text for each]},   from now on
//    newGames:  {…}     on the so-manieth day of a new player, at this time
//    clockMsg:  {…}}    "0:h:m:s" today, "1" to "7" on a Monday to Sunday, at this time
#pragma once

#include <vector>

#include "base/events/event.h"
#include "base/numbers/random.h"
#include "core/game_manager.h"

namespace core {

class PushNotificationsLogic : public base::Counted {
 public:
  explicit PushNotificationsLogic(GameManager& game) : game_(game) {}

  // The player is in the game.
  void Start();

  struct Reminder {
    int seconds;  // from now
    std::string text;
  };
  // `rules` is the table "pubinfo", `player` the first category of the record, `now` the server's
  // time in ms since 1970.
  static std::vector<Reminder> Plan(const base::Value& texts, const base::Value& rules,
                                    const base::Value& player, std::int64_t now,
                                    base::Random& random);

 private:
  void OnLife(base::Event& event);
  void Leave();

  GameManager& game_;
  bool isPush_ = false;  // planned since the player has left
};

}  // namespace core
