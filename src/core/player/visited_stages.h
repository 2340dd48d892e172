// visited_stages.h
// Which stages the player has visited on this device, and which one is next.
#pragma once

#include <string>

#include "net/files/cookie.h"

namespace core {

class VisitedStages {
 public:
  explicit VisitedStages(net::Cookie& cookie) : cookie_(cookie) {}

  bool GetInstanceState(const std::string& group, const std::string& instance) const;
  void SetInstanceState(const std::string& group, const std::string& instance);

  struct Stage {
    std::string sltGroup, sltInstance;  // "group0", "instance0"
  };
  // The first open stage that was not visited, else the last of the table. Marks open stages in the
  // table: `lock` 0 when visited, else `localLock` 0.
  Stage GetCurInstance(base::Value table);

 private:
  net::Cookie& cookie_;
};

}  // namespace core
