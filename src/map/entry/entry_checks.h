// entry_checks.h
// May this fight begin? The rules by which the fight button decides, without any screen. The server
// checks again what it can.
#pragma once

#include <optional>
#include <vector>

#include "map/map_data.h"

namespace map {

// What the player has chosen.
struct Choice {
  Selection stage;
  std::string role;                // a place among the stage's heroes; empty: none
  std::vector<std::string> buffs;  // items that he takes along
  std::string sltRole;             // the hero that another screen has chosen for him
};

// What the fight will need to know.
struct Entry {
  std::string sltRole;        // the hero's key; empty: none
  std::string sltLife = "0";  // stamina that it costs
  double sltBattlePower = 0;  // how far the hero is below the stage, 0 to 1
};

struct Refusal {
  enum Kind {
    Closing,  // ends the screen when no panel of the stage stands
    Plain,
    MorePlays,  // offers more plays of this activity
    OnePlay,    // offers one more play of those that all activities share
    Hungry,     // offers something to eat
  };
  std::string text;
  Kind kind = Closing;
};

// Fills `entry`, or tells why not.
std::optional<Refusal> CheckEntry(const MapData& data, const Choice& choice, Entry& entry);

}  // namespace map
