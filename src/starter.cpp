#include "starter.h"

#include "core/ground.h"
#include "protocol/constants.h"

namespace {

platform::app::Size SizeOf(protocol::DesignSize size) {
  return {double(size.width), double(size.height)};
}

}  // namespace

void Starter::execute(core::NoticeEvent& event) {
  if (event.body["type"].text() != core::ConstShell::gameStart) return;
  game.ground.device.equipment.Init({this, &Starter::OnMeasured}, SizeOf(protocol::sizeBulid),
                                    SizeOf(protocol::sizeMax));
}

void Starter::OnMeasured() {
  device::Device& device = game.ground.device;
  device.layers.Init({this, &Starter::OnLayers}, device.equipment.gameScale());
}

void Starter::OnLayers() { game.ground.device.equipment.ReleaseLogo(); }
