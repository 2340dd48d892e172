// pay_page.h
// What the browser shows when somebody buys diamonds. Every text is escaped: most of them come from
// an address that anybody may have written.
#pragma once

#include <string>

#include "localserver/players/orders.h"

namespace localserver {

// `server`: its name, as the player read it.
std::string OrderPage(const World& world, const Order& order, const std::string& server);
std::string PaidPage(const World& world, const Order& order);
std::string RefusalPage(const std::string& text);

}  // namespace localserver
