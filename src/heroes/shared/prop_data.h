// prop_data.h
// One item as a list shows it.
#pragma once

#include <string>

namespace heroes {

struct PropData {
  int id = 0;       // N of "propN"
  std::string pid;  // "propN", its key in the table "propsCon"
  int num = 0;      // how many the player has
  std::string key;  // of the entry: in the player's record, or in the table
  int picID = 0;
  int pow = 0;  // the heaviest goods stand first
  bool canUse = false;

  bool operator==(const PropData&) const = default;
};

}  // namespace heroes
