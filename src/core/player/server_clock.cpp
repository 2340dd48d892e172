/*
 * Keeps the server's time as an offset added to the device clock, so it runs on between one
 * setting and the next.
 */
#include "core/player/server_clock.h"

#include <cmath>

#include "core/names.h"
#include "protocol/constants.h"

namespace core {

void ServerClock::SetTimestamp(const base::Value& serverTime) {
  const auto given = serverTime.number();
  if (!given || !std::isfinite(*given)) return;
  const std::int64_t now = clock_.epochMs();
  // TIME_DELAY comes off in both cases, so 0 gives the device's time less that delay.
  offset_ = (*given == 0 ? 0 : serverTime.toInt64() - now) -
            static_cast<std::int64_t>(protocol::TIME_DELAY);
  facade_.DispatchEvent(ModuleConfige::shell, ConstShell::timeChange);
}

}  // namespace core
