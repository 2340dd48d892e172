// game_type.h
// The kinds of fights, as tables, requests and results name them ("gameType").
#pragma once

namespace protocol {

enum class GameType : int {
  Story = 0,
  Activity = 1,
  Other = 2,      // a stage that a screen hands to the map, such as a guild's
  Practice = 10,  // from the book in the hub
};

}  // namespace protocol
