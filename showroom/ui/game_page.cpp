#include "showroom/ui/game_page.h"

#include "content/sheets.h"
#include "platform/draw2d/text/font.h"
#include "protocol/constants.h"
#include "ui/widgets/widgets.h"

namespace showroom {

using namespace platform::draw2d;

GamePage::GamePage(platform::app::Application& app)
    : ground(app, {.places = {.application = platform::storage::Files::UsualPlaces().application,
                              .storage = folder_.path("player")}}),
      game(ground),
      maker(game) {
  ui::RegisterWidgets(maker);
  const auto size = [](protocol::DesignSize design) {
    return platform::app::Size{double(design.width), double(design.height)};
  };
  ground.device.equipment.Init({this, &GamePage::OnMeasured}, size(protocol::sizeBulid),
                               size(protocol::sizeMax));
}

void GamePage::OnMeasured() {
  ground.device.layers.Init({this, &GamePage::OnLayers}, ground.device.equipment.gameScale());
}

void GamePage::OnLayers() {
  ground.device.equipment.ReleaseLogo({}, 0);
  LoadPictures();
  maker.InitSlSource();
  Open();
}

void GamePage::LoadPictures() {
  for (const auto& [name, x, y, width, height] : content::ScaleGridCfg) {
    maker.grids.RegistScaleGrid(name, {double(x), double(y), double(width), double(height)});
  }
  for (const auto& [url, name, xml] : content::TextureRes) {
    maker.atlas.SetTextureAtlas(MakeRef<Atlas>(Texture::Decode(ground.files.Read(url)), xml), name);
  }
}

}  // namespace showroom
