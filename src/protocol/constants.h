// constants.h
// What client and server must agree on, and the numbers of this build.
#pragma once

#include <string_view>

namespace protocol {

// The version of the program and of its resources.
inline constexpr std::string_view ver = "1.0.0";
inline constexpr std::string_view resVer = "1";

// The script that answers game calls, relative to the chosen server line.
inline constexpr std::string_view phpLogic = "logic.php";
// The server list, relative to the server's address.
inline constexpr std::string_view kServerList = "servers.json";
// Milliseconds taken off when the offset of the server's time is set.
inline constexpr double TIME_DELAY = 0;

// Loaders that run side by side.
inline constexpr int threadCount = 8;
inline constexpr bool debug = false;
inline constexpr bool localDebug = false;

// How the very first fight ended, as the player's record remembers it, and what a win brings.
inline constexpr std::string_view kFirstFightWon = "guideEnd", kFirstFightLeft = "guideLeft";
struct FirstReward {
  int gold, experience, souls;
};
inline constexpr FirstReward kFirstReward{110, 100, 1};

// The smallest and the largest size that screens are drawn for, in points.
struct DesignSize {
  int width, height;
};
inline constexpr DesignSize sizeBulid{1136, 640};
inline constexpr DesignSize sizeMax{1136, 640};

// The Base64 alphabet and the key of signed payloads: 64 signs and the padding. Both are public;
// they detect damage and protect nothing.
inline constexpr std::string_view BASE64_CHARS_Encode =
    "6cmEUu9oPyjz_v73kfheq2SNaldpbKZs1M5J8rinWwOVXxI0RQCHgLBtYD4G-TAF~";
inline constexpr std::string_view MD5_CHARS_Encode = "PxSa2Mtj";

}  // namespace protocol
