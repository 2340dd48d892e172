// game_page.h
// A page on the whole game up to its widgets: the stages laid out as in the game, whatever the
// window's size, with all pictures loaded.
//
//   class Lists : public GamePage {
//     void Open() override { maker.MakeSLUIByConfig("lists", …); }
//   };
#pragma once

#include "core/game_manager.h"
#include "core/ground.h"
#include "showroom/page.h"
#include "tests/support/temporary.h"
#include "ui/sl_ui_maker.h"

namespace showroom {

class GamePage : public base::Counted {
 protected:
  explicit GamePage(platform::app::Application& app);

  // The stages stand.
  virtual void Open() = 0;

 private:
  const Temporary folder_;  // the game's own player stays as he is

 protected:
  core::Ground ground;
  core::GameManager game;
  ui::SLUIMaker maker;

 private:
  void OnMeasured();
  void OnLayers();
};

// Makes the page, lets it measure the screen and load what it shows; a picture is taken at once.
template <class T>
base::Ref<T> OpenGamePage(platform::app::Application& app) {
  const auto page = base::MakeRef<T>(app);
  auto* clock = dynamic_cast<base::ManualClock*>(&app.time.clock);
  if (!clock) return page;
  clock->Advance(1100);
  for (int i = 0; i < 4; ++i) {
    app.time.workers.Settle();
    clock->Advance(base::Frames::kFrameMs);
  }
  return page;
}

}  // namespace showroom
