/*
 * Runs the whole program against a local server, both on a temporary folder, until the player has
 * come home. The frame listener sends one login when the login state is reached and calls OnHome()
 * once at the house state. For a picture, Await() pushes a manual clock on until the page is calm.
 */
#include "showroom/game/player_page.h"

#include <chrono>
#include <thread>

#include "core/debug/trace_debug.h"
#include "core/ground_options.h"
#include "core/names.h"
#include "core/overlay/loading_tip.h"
#include "showroom/page.h"

namespace showroom {

using platform::storage::Files;

namespace {

std::string Prepared(std::string folder, const std::function<void(const std::string&)>& prepare) {
  if (prepare) prepare(folder);
  return folder;
}

}  // namespace

// The members are built in the order folder, server, program, and each needs the one before.
// `prepare` runs while the server's options are put together, hence before the server exists.
PlayerPage::PlayerPage(platform::app::Application& app, std::string record,
                       const std::function<void(const std::string& server)>& prepare)
    : server_({.data = Prepared(folder_.path("server"), prepare),
               .content = Files::UsualPlaces().application,
               .newcomer = std::move(record)}),
      program_(app,
               {.places = {.application = Files::UsualPlaces().application,
                           .storage = folder_.path("player")}},
               server_.address()) {
  program_.ground.trace.reader = ReadAloud;
  game().init();
  scope_.Own(app.time.frames.EveryFrame({this, &PlayerPage::OnFrame}));
}

void PlayerPage::OnFrame() {
  const int state = game().facade.curState();
  if (state == core::STATE_LOGIN && !std::exchange(asked_, true)) {
    game().facade.DispatchEvent(
        core::ModuleConfige::userAccount, core::ConstUserAccount::cmdUserAccount,
        base::Value::Record({{"type", core::ConstUserAccount::cmdTypeLogin}}));
  }
  if (state == core::STATE_HOUSE && !std::exchange(isHome_, true)) OnHome();
}

void PlayerPage::Step(int frames) {
  auto& time = game().ground.app.time;
  auto* clock = dynamic_cast<base::ManualClock*>(&time.clock);
  // Without a manual clock nothing is stepped. The real sleep gives other threads a chance to run
  // between two steps of the clock.
  for (; clock && frames > 0; --frames) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    time.workers.Settle();
    clock->Advance(base::Frames::kFrameMs);
  }
}

void PlayerPage::Await() {
  constexpr int kMost = 3000, kCalm = 60;  // frames
  for (int i = 0, calm = 0; i < kMost && calm < kCalm; ++i) {
    Step(1);
    // Calm frames must come in a row: a loading sign after 59 of them sets the count back to 0.
    // After 3000 frames the waiting ends, ready or not.
    calm = isReady() && !game().loadingTip.isShow() ? calm + 1 : 0;
  }
}

}  // namespace showroom
