#include "program.h"

#include "core/names.h"
#include "protocol/constants.h"
#include "social/mail/send_email.h"
#include "stage/game/cmd_game.h"
#include "stage/game/game.h"
#include "stage/game/proxy_game.h"
#include "ui/widgets/widgets.h"

Program::Program(platform::app::Application& app, core::Ground::Options options,
                 const std::string& server)
    : ground(app, std::move(options)) {
  ground.servers.SetUrlArr({server + std::string(protocol::kServerList)});
  game.errorLog.host = game.statistics.host = server;
  ui::RegisterWidgets(maker);
  mind.Attach(fights.desk);
  films.Attach(shell.slots);
  fights.world.trace = [this](const std::string& line) { trace->Print(line); };
  game.Module(core::ModuleConfige::game)
      .Ui<stage::Game>(fights)
      .Proxy<stage::ProxyGame>(core::ConstGame::proxyGame)
      .Command<stage::CmdGame>(core::ConstGame::cmdGame);
  guild.writeLetter = [this](const std::string& to, base::Callback<const std::string&> written) {
    const auto* screen = game.facade.retrieveUi(core::ModuleConfige::gang);
    screen->ui->Add(base::MakeRef<social::SendEmail>(maker, to, std::move(written)));
  };
  hub.particles.preloadParticle = [this](const auto& names, base::Callback<> ready) {
    effects.particles.Preload(names, std::move(ready));
  };
  hub.particles.play = [this](const hub::Particles::Play& wish) -> std::function<void()> {
    const auto playing = effects.particles.Play(
        {.name = wish.className, .place = wish.place, .container = wish.container});
    return [playing] {
      if (playing) playing->Release();
    };
  };
}

Program::~Program() { fights.world.Empty(); }
