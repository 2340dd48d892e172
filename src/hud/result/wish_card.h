// wish_card.h
// A line of the server on a card of its own length. The letter of a grade at its end is painted:
// "少挨 2 下，就是A".
#pragma once

#include "hud/sheet.h"

namespace hud {

// Its right end stands at `right`.
Ref<Container> WishCard(const Sheet& sheet, std::string text, double right, double top);

}  // namespace hud
