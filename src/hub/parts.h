// parts.h
// What the hub's screen is put together from. A test puts others in their place.
#pragma once

#include <functional>

#include "core/slots.h"
#include "hub/calls/handler_xsc.h"
#include "hub/data/house_data.h"
#include "hub/data/stage_size.h"
#include "hub/overlay/overlay.h"
#include "hub/scene/chouse_db.h"
#include "hub/scene/scene.h"

namespace hub {

struct Parts {
  std::function<base::Ref<Overlay>(HouseData&, const StageSize&)> overlay;
  std::function<base::Ref<Scene>(HouseData&, const StageSize&, HouseSourceManager&)> scene;
  core::Slot<void(base::Callback<>)> askName;  // the player has none yet; then he goes on
  base::Ref<HandlerXSC> practice;
};

}  // namespace hub
