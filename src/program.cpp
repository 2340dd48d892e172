#include "program.h"

#include "protocol/constants.h"
#include "ui/widgets/widgets.h"

Program::Program(platform::app::Application& app, core::Ground::Options options,
                 const std::string& server)
    : ground(app, std::move(options)) {
  ground.servers.SetUrlArr({server + std::string(protocol::kServerList)});
  game.errorLog.host = game.statistics.host = server;
  ui::RegisterWidgets(maker);
  mind.Attach(fights.desk);
}

Program::~Program() { fights.world.Empty(); }
