// player.h
// Who plays: the one copy of his record, and functions with a type for what several rooms read of
// it. Nothing is cached: each reads the living tree, so read when you draw, and a fight at its
// beginning. What is missing or damaged reads as 0, "" or nobody.
//
//   if (game.player.Owns(Goods::Diamonds) <= 0) return AddMsg(…);
//   if (const Hero hero = game.player.heroes.Find("role0")) …
//   opening.Own(game.player.Listen(Player::kItems, {this, &Bag::Draw}));
//
// Never keep a piece of `record()`: the server's deletions empty it in place.
#pragma once

#include <functional>
#include <vector>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "core/player/account.h"
#include "core/player/amount.h"
#include "core/player/bag_tally.h"
#include "core/player/heroes.h"
#include "core/player/items.h"
#include "core/player/profile.h"
#include "core/player/progress.h"

namespace net {
class Cookie;
}

namespace core {

class Facade;

class Player : public base::Counted {
  base::Value record_;  // before all who read it

 public:
  Player(const Tables& tables, Facade& facade, net::Cookie& cookie);
  ~Player() override;

  const Account account;
  const Heroes heroes;
  const Items items;
  const Profile profile;
  const Progress progress;

  // Gold, diamonds and stamina. `items` and `heroes` count all else.
  std::int64_t Owns(protocol::Goods goods) const;
  // He can't pay this. Experience, souls and unknown goods are not paid by him.
  bool Lacks(const Amount& cost) const;
  // Conditions that tables carry.
  bool Meets(const base::Value& demand) const;
  // The whole tree, for `common/rules` and for what one room alone reads.
  const base::Value& record() const { return record_; }

  // Parts of the record, by their numbers there.
  enum Part : int {
    kAccount = 1 << 0,
    kHeroes = 1 << 1,
    kItems = 1 << 2,
    kProfile = 1 << 4,
    kPeople = 1 << 5,
    kProgress = 1 << 6,
    kFight = 1 << 7,
    kHead = 1 << 9,
  };
  // Hears once of all that a reply has changed in these parts.
  base::Handle<> Listen(int parts, base::Callback<> changed);

  // What the start does not bring, in the order of the paths: the parts "5" and "9", and of other
  // players everything. What cannot be had leaves its place empty.
  using Answer = base::Callback<const std::vector<base::Value>&>;
  void Fetch(std::vector<std::string> paths, Answer answer, std::string uid = "") const;

  // ---- What the server says of it.

  // ["0|gameMoney|5110"]
  void Apply(const base::Value& updates);
  // Data as the server sends it for whole parts. `quietly`: nothing of it is news.
  void Merge(const base::Value& data, bool quietly = false);
  // The same in place of what stands at these paths, as the server writes them.
  void Replace(const base::Value& paths, const base::Value& data);
  void Delete(std::string_view path);
  void Clear();  // somebody else signs in

  // A point of stamina has come back by itself, at this time as the server writes it.
  void AddStamina(const std::string& now);

  // What changes in its lifetime is told at its end, at once.
  class Gathering {
   public:
    explicit Gathering(Player& player) : player_(&player) { ++player.gathering_; }
    ~Gathering() { player_->EndGathering(); }
    Gathering(const Gathering&) = delete;
    Gathering& operator=(const Gathering&) = delete;

   private:
    const base::Ref<Player> player_;
  };

  // For the shell.
  std::function<void(std::vector<std::string>, Answer, std::string uid)> fetch;

 private:
  struct Listener;
  void EndGathering();
  void Tell();

  Facade& facade_;
  BagTally tally_;
  int gathering_ = 0;
  base::Value changed_ = base::Value::List(), deleted_ = base::Value::List();  // paths
  std::vector<base::Ref<Listener>> listeners_;
};

}  // namespace core
