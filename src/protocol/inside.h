// inside.h
// The game server inside the program, as its own list of servers calls it.
#pragma once

namespace protocol {

inline constexpr char kInside[] = "local";  // its "servercode"

}  // namespace protocol
