// orders.h
// Diamonds for play money. A page or a store enters an order, which changes nothing; paying it
// credits the player once. The newest thousand are known, until the server ends.
#pragma once

#include <deque>
#include <map>
#include <set>
#include <string>

#include "base/value/value.h"

namespace localserver {

class Call;
class World;

// The fields of a form or a query.
using Form = std::map<std::string, std::string>;

struct Order {
  std::string id;  // nobody can guess it
  std::string uid, item;
  int number = 0;
  bool paid = false;
};

class OrderBook {
 public:
  // {propsid, num, uid}. Throws a Refusal when one of them is not good, as do those below.
  const Order& Enter(World& world, Form& wish);
  // The player has the diamonds, and his record is on the disk.
  const Order& Pay(World& world, const std::string& id);

  // An answer may be lost: from a purchase until the next sign-in every heartbeat tells of it.
  void TellOfPurchase(Call& call) const;
  void SignedIn(const std::string& uid) { buyers_.erase(uid); }

 private:
  std::deque<Order> orders_;
  std::set<std::string> buyers_;
};

// How many diamonds one of an item brings; 0 for all that is not sold for money.
int DiamondsOf(const base::Value& item);
// The panel that sells them.
void DiamondPanel(Call& call);
// An act that tells this text, with a button that opens the panel.
std::string OfferDiamonds(const std::string& text);

}  // namespace localserver
