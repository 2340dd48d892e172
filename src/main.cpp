// Opens a window, starts the small game server and runs the game.
#include <cstdio>
#include <memory>

#include "base/events/guarded.h"
#include "core/ground_options.h"
#include "core/server/error_log.h"
#include "localserver/local_server.h"
#include "net/files/server_home.h"
#include "options.h"
#include "platform/app/trouble.h"
#include "platform/storage/claim.h"
#include "program.h"

namespace {

using platform::storage::Files;

// The game server on this device; null when the player has named another one.
std::unique_ptr<localserver::LocalServer> OpenServer(const Options& options,
                                                     const Files::Places& places) {
  if (!options.server.empty()) return nullptr;
  return std::make_unique<localserver::LocalServer>(localserver::LocalServer::Options{
      .data = places.storage + "-server", .content = places.application, .firstFight = true, .lively = true});
}

// Tells the makers of the game what guards catch, on whatever thread.
class ErrorReports {
 public:
  explicit ErrorReports(core::GameManager& game) {
    base::SetErrorSink([&game](const base::Fault& fault) {
      std::fprintf(stderr, "%s: %s\n", fault.where.c_str(), fault.text.c_str());
      game.ground.app.time.workers.Post([&game, fault] {
        game.errorLog.PushErrMsg("出现异常:errorID = 0 message = " + fault.text +
                                 " code = " + fault.where);
      });
    });
  }
  ~ErrorReports() { base::SetErrorSink({}); }
};

void Run(const Options& options) {
  base::SystemClock clock;
  base::Time time(clock);
  Files::Places places = Files::UsualPlaces();
  places.storage = net::HomeOf(options.server, places.storage, time);
  const platform::storage::Claim claim(places.storage);
  if (!claim.granted()) throw std::runtime_error("it is running already");

  platform::app::Application app(time, options.window);
  const auto server = OpenServer(options, places);  // ends after those who talk to it
  const std::string address = server ? server->address() : options.server;
  // A second player on this device comes in by it, with a storage of his own.
  if (server) std::printf("Playing on %s\n", address.c_str());
  std::fflush(stdout);  // it may be a file that somebody reads meanwhile
  Program program(app, {.places = places}, address);
  const ErrorReports reports(program.game);
  program.game.init();
  app.Run();
}

}  // namespace

int main(int count, char** words) {
  try {
    Run(Options::Read({words + 1, static_cast<std::size_t>(count - 1)}));
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "Safehouse cannot start: %s\n", error.what());
    platform::app::ShowTrouble("Safehouse cannot start", error.what());
    return 1;
  }
}
