// bag_tally.h
// Notices when there is more of anything in the bag than before: then its badge shines.
#pragma once

#include <map>
#include <string>

#include "base/value/value.h"

namespace net {
class Cookie;
}

namespace core {

class Facade;

class BagTally {
 public:
  explicit BagTally(net::Cookie& cookie) : cookie_(cookie) {}

  // True when something has grown since the last count.
  bool Count(const base::Value& props);
  // Counts, and tells "shell" + "menuNumTipChange" of more.
  void Note(const base::Value& props, Facade& facade);
  void Clear() { items_.clear(); }

 private:
  net::Cookie& cookie_;
  std::map<std::string, double> items_;  // by id
};

}  // namespace core
