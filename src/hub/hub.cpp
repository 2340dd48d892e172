/*
 * Joins the hub to the shell and the game. The constructor fills parts_ with makers for the
 * overlay, the scene and the name question, then registers the module with its screen, command and
 * proxy. The makers run later, when a House asks for them.
 */
#include "hub/hub.h"

#include "core/module_parts.h"
#include "core/names.h"
#include "hub/calls/cmd_safe_house.h"
#include "hub/calls/proxy_safe_house.h"
#include "hub/overlay/window_view.h"
#include "hub/safe_house.h"
#include "hub/scene/safe_view_3d.h"
#include "shell/shell.h"

namespace hub {

Hub::Hub(shell::Shell& shell) : game_(shell.game) {
  ui::SLUIMaker& maker = shell.maker;
  parts_.overlay = [&shell](HouseData& data, const StageSize& stage) {
    return MakeRef<WindowView>(shell, data, stage);
  };
  parts_.scene = [&maker, this](HouseData& data, const StageSize& stage,
                                HouseSourceManager& pictures) {
    // Reads particles through this when a scene is made, so they can be filled after the
    // constructor.
    return MakeRef<SafeView3D>(maker, data, stage, pictures, particles);
  };
  parts_.practice = MakeRef<HandlerXSC>(game_);
  parts_.askName = [&shell](base::Callback<> named) { shell.setUserName->init(std::move(named)); };
  maker.game.Module(core::ModuleConfige::safehouse)
      .Ui<SafeHouse>(parts_)
      .Command<CmdSafeHouse>(core::ConstSafeHouse::cmdSafeHouse)
      .Proxy<ProxySafeHouse>(core::ConstSafeHouse::proxySafeHouse);
}

Hub::~Hub() {
  // Done in the body, while parts_ and particles are still whole; members are destroyed after it.
  game_.CloseModules();
}

}  // namespace hub
