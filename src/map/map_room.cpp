/*
 * Registers the map's screen, command and proxy with the game, and lends the resource loader a
 * download panel through three slots. The loader calls the slots to show, hide or release that
 * panel; what the player does there comes back through `OnPanel`, which shows plain messages
 * itself and passes the rest on. The slots hold `this`, so the destructor empties them before it
 * releases the panel.
 */
#include "map/map_room.h"

#include "core/ground.h"
#include "core/module_parts.h"
#include "core/names.h"
#include "map/map.h"
#include "map/proxy_map.h"
#include "net/packs/res_loader.h"

namespace map {

using core::BaseUiName::loadRes;

MapRoom::MapRoom(shell::Shell& shell)
    : game_(shell.game), panel_(MakeRef<loadingUI>(shell.maker, std::string(loadRes))) {
  game_.Module(core::ModuleConfige::map)
      .Ui<Map>(shell, startFight)
      .Command<CmdMap>(core::ConstMap::cmdMap, startFight)
      .Proxy<ProxyMap>(core::ConstMap::proxyMap);
  panel_->Listen(mapEvent::MAP_CLICK, {this, &MapRoom::OnPanel});
  net::ResLoader::Slots& slots = game_.ground.resources.slots;
  slots.ShowPanel = [this](const std::vector<std::string>& resList) {
    game_.facade.SetBaseUiState(loadRes, true);
    panel_->Open(resList);
  };
  slots.HidePanel = [this] {
    panel_->hide();
    game_.facade.SetBaseUiState(loadRes, false);
  };
  slots.ReleasePanel = [this] {
    panel_->release();
    game_.facade.SetBaseUiState(loadRes, false);
  };
}

MapRoom::~MapRoom() {
  net::ResLoader::Slots& slots = game_.ground.resources.slots;
  slots.ShowPanel = {};
  slots.HidePanel = slots.ReleasePanel = {};
  panel_->release();
}

void MapRoom::OnPanel(base::Event& event) {
  const mapEvent& told = mapEvent::Of(event);
  if (told.verb() == loadingUI::MSG) return game_.AddMsg(std::string(told.fields()));
  // To the loader this number means that the player has closed the panel.
  const bool silent =
      told.verb() == loadingUI::ERR && Value(told.fields()).toInt() == net::CODE_PACK_OUTTIME;
  // Only the number is exchanged, the verb stays ERR; every other message goes on word for word.
  const std::string message =
      silent ? std::string(loadingUI::ERR) + "@" + std::to_string(net::CODE_PACK_LOAD_ERR)
             : told.message;
  game_.ground.resources.OnPanel(message);
}

}  // namespace map
