/*
 * Brings the game up behind a page in steps, each started by the callback of the one before. The
 * constructor asks for the screen to be measured, the measured scale is used to lay out the
 * layers, and when these stand the pictures are loaded and the page's own Open runs. Items built
 * in Open can therefore count on the stages and the pictures. Anything that needs them must not
 * move into a constructor.
 */
#include "showroom/ui/game_page.h"

#include "core/debug/trace_debug.h"
#include "core/ground_options.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/storage/files.h"
#include "protocol/constants.h"
#include "shell/start/pictures.h"
#include "ui/widgets/widgets.h"

namespace showroom {

// The members are built in the order of their declaration: the temporary folder before the ground
// that stores into it, then the game on the ground and the maker on the game. The application's
// files are read from their usual place, while what the player saves goes into the temporary
// folder.
GamePage::GamePage(platform::app::Application& app)
    : ground(app, {.places = {.application = platform::storage::Files::UsualPlaces().application,
                              .storage = folder_.path("player")}}),
      game(ground),
      maker(game) {
  ground.trace.reader = ReadAloud;
  ui::RegisterWidgets(maker);
  const auto size = [](protocol::DesignSize design) {
    return platform::app::Size{double(design.width), double(design.height)};
  };
  // Open is pure virtual here, and the derived page does not exist yet while this constructor
  // runs, so the chain that starts here must not reach Open before the constructor is done.
  ground.device.equipment.Init({this, &GamePage::OnMeasured}, size(protocol::sizeBulid),
                               size(protocol::sizeMax));
}

void GamePage::OnMeasured() {
  // The scale is a result of the measuring, which is why the layers can't be set up in the
  // constructor.
  ground.device.layers.Init({this, &GamePage::OnLayers}, ground.device.equipment.gameScale());
}

void GamePage::OnLayers() {
  ground.device.equipment.ReleaseLogo({}, 0);
  // Pictures and sources have to be there before Open, whose descriptions name pictures by
  // "className".
  shell::LoadPictures(maker);
  maker.InitSlSource();
  Open();
}

}  // namespace showroom
