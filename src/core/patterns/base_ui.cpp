#include "core/patterns/base_ui.h"

#include <algorithm>

#include "base/numbers/rounding.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "protocol/constants.h"

namespace core {
namespace {

// A screen may be made before the device has been measured.
device::Size GameSize(const Ground& ground) {
  const auto& metrics = ground.device.equipment.metrics();
  if (metrics) return metrics->gameSize;
  return {double(protocol::sizeBulid.width), double(protocol::sizeBulid.height)};
}

}  // namespace

int BaseUi::STAGEW() const { return base::Cut(GameSize(game.ground).width); }
int BaseUi::STAGEH() const { return base::Cut(GameSize(game.ground).height); }

int BaseUi::GetPropsNum(const base::Value& id, const base::Value& items) {
  int sum = 0;
  if (id.isNothing()) return sum;
  for (const base::Value& item : items.items()) {
    if (base::LooseEqual(item["id"], id)) sum += std::max(0, item["num"].toInt());
  }
  return sum;
}

}  // namespace core
