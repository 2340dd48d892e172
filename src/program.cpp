/*
 * Connects the rooms by filling their callbacks, so that shell, map, guild and hub reach media,
 * fights and effects through this class. The constructor's body runs when all members exist, and
 * the callbacks look up what they need when they are called. They hold `this`, so the Program must
 * stay at its address and outlive their calls.
 */
#include "program.h"

#include "core/debug/trace_debug.h"
#include "core/ground_options.h"
#include "core/module_parts.h"
#include "core/names.h"
#include "core/server/error_log.h"
#include "core/server/statistics.h"
#include "device/device.h"
#include "device/media/media.h"
#include "protocol/constants.h"
#include "social/mail/send_email.h"
#include "stage/game/cmd_game.h"
#include "stage/game/game.h"
#include "stage/game/proxy_game.h"
#include "stage/order/order.h"
#include "ui/widgets/widgets.h"

namespace {

// The shell's opening video on the device's player.
class Opening : public shell::VideoPlayer {
 public:
  explicit Opening(base::Ref<device::VideoPlayer> player) : player_(std::move(player)) {
    Add(player_);
  }
  void AllowSkip(int how) override { player_->allowSkip = how; }
  void Play(const std::string& file, base::Callback<> finished) override {
    // The player gets its own skip setting back as an argument, so AllowSkip has to come before
    // Play.
    player_->playVideo(file, std::move(finished), {}, player_->allowSkip);
  }

 private:
  const base::Ref<device::VideoPlayer> player_;
};

}  // namespace

Program::Program(platform::app::Application& app, core::Ground::Options options,
                 const std::string& server)
    : ground(app, std::move(options)) {
  ground.servers.SetUrlArr({server + std::string(protocol::kServerList)});
  game.errorLog.host = game.statistics.host = server;
  ui::RegisterWidgets(maker);
  mind.Attach(fights.desk);
  films.Attach(shell.slots);
  shell.slots.MakeVideoPlayer = [this] {
    return base::MakeRef<Opening>(ground.media->makeVideoPlayer());
  };
  shell.slots.TakePhoto = [this](auto taken) { return TakePhoto(std::move(taken)); };
  fights.world.trace = [this](const std::string& line) { ground.trace.Print(line); };
  // The callback startFight below fetches the proxy by module and name, and relies on this
  // registration.
  game.Module(core::ModuleConfige::game)
      .Ui<stage::Game>(fights)
      .Proxy<stage::ProxyGame>(core::ConstGame::proxyGame)
      .Command<stage::CmdGame>(core::ConstGame::cmdGame);
  map.startFight = [this](world::FightOrder order) {
    const auto& [module, name] = stage::ProxyGame::kName;
    game.facade.retrieveProxy(module, name).as<stage::ProxyGame>()->Start(std::move(order));
  };
  shell.slots.BeginFirstFight = [this] { map.startFight(stage::FirstFight(game)); };
  // The letter form opens on the screen of the gang module, which has to be there by then.
  guild.writeLetter = [this](const std::string& to, const std::string& text,
                             base::Callback<const std::string&> written) {
    const auto* screen = game.facade.retrieveUi(core::ModuleConfige::gang);
    screen->ui->Add(base::MakeRef<social::SendEmail>(maker, to, text, std::move(written)));
  };
  hub.particles.preloadParticle = [this](const auto& names, base::Callback<> ready) {
    effects.particles.Preload(names, std::move(ready));
  };
  hub.particles.play = [this](const hub::Particles::Play& wish) -> std::function<void()> {
    const auto playing = effects.particles.Play(
        {.name = wish.className, .place = wish.place, .container = wish.container});
    // The caller gets a function that releases the particles; when none were started, it does
    // nothing.
    return [playing] {
      if (playing) playing->Release();
    };
  };
}

// False means that nothing was changed and `taken` will not be called. Otherwise the answer closes
// the camera and its screen first and calls `taken` last, so the receiver finds both closed.
bool Program::TakePhoto(base::Callback<const Photo&> taken) {
  if (!ground.media->camera.isSupported()) return false;
  const auto answer = [this, taken = std::move(taken)](const Photo& photo) {
    ground.media->camera.dispose();
    game.facade.SetBaseUiState(core::BaseUiName::camera, false);
    taken(photo);
  };
  const platform::app::Size size = ground.device.equipment.gameSize();
  game.facade.SetBaseUiState(core::BaseUiName::camera, true);
  ground.media->camera.setup(answer);
  ground.media->camera.showCamera(size.width, size.height,
                                  [this](const auto& view) { game.layers.contain->Add(view); });
  return true;
}

// This runs before any member is destroyed, so the world is emptied while the members built on it,
// such as mind and films, still live; they end before fights does.
Program::~Program() { fights.world.Empty(); }
