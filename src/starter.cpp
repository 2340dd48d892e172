#include "starter.h"

#include <algorithm>

#include "core/ground.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "protocol/constants.h"

using namespace platform::draw2d;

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

void Starter::OnLayers() {
  maker_.InitSlSource();
  ShowPicture();
  // Drawing it for the first time takes a moment, and the frames that this costs are made up.
  const int frames = base::Frames::kMostMadeUp + 2;
  game.ground.app.time.frames.AfterFrames(
      frames, {this, [this] { game.ground.device.equipment.ReleaseLogo(); }});
}

void Starter::ShowPicture() {
  const device::Device& device = game.ground.device;
  const platform::app::Size stage = device.equipment.gameSize();
  const auto texture = Texture::Decode(game.ground.files.Read("res/progress/2.atf"));
  if (!texture) return;
  const auto room = MakeRef<Image>(texture);
  room->SetScale(std::max(stage.width / room->width(), stage.height / room->height()));
  room->SetPosition((stage.width - room->width()) / 2, stage.height - room->height());
  device.layers.stelvoContain->Add(room);

  const auto line = MakeRef<TextField>(stage.width, 70,
                                       "The lamp is on. The first screens are still being built.",
                                       "", 24, 0xFFF3DC);
  line->SetY(stage.height - line->height());
  device.layers.stelvoContain->Add(line);
}
