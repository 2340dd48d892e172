// server_home.h
// Each server has a folder of its own on this device: no player, password, table or download of one
// reaches another. The server inside the program has the plain folder.
//
//   places.storage = net::HomeOf("https://play.example/", places.storage, time);
#pragma once

#include <string>

#include "base/time/time.h"

namespace net {

// The secret by which a server knows a guest of this device.
inline constexpr char kGuestKey[] = "com.oru.tvqe";

// `server` is its address, "" for the one inside. Whoever signed in there last while all players
// still lay in the plain folder has moved in; those of whom that is not known stay where they are.
std::string HomeOf(const std::string& server, const std::string& storage, base::Time& time);

}  // namespace net
