// What the core itself lays above every screen: the busy sign and the plain lines of the start.
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/ground_options.h"
#include "core/overlay/base_tip.h"
#include "platform/draw2d/tree/image.h"
#include "platform/media/mixer.h"
#include "showroom/page.h"
#include "showroom/sheet.h"

namespace {

// Builds a game of its own without any sign-in, lays one picture into the UI layer as the screen
// below, and then asks for the tips that belong above it.
class Overlays : public base::Counted {
 public:
  explicit Overlays(platform::app::Application& app)
      : ground_(app, {.sound = platform::media::Mixer::Output::Clock}), game_(ground_) {
    const auto room = showroom::OpenAtlas(ground_.files, "res/ui/more")->Get("house_bg");
    game_.layers.uiCtn->Add(base::MakeRef<platform::draw2d::Image>(room));
    // Two calls in a row, so that the page shows how a second line goes with the first.
    game_.baseTip.ShowBaseTip("tables: 120 ms");
    game_.baseTip.ShowBaseTip("pictures: 85 ms");
    game_.ShowLoadTip("正在加载，请稍候...");
  }

 private:
  // Must stay above game_, which is constructed from it and has to be destroyed before it.
  core::Ground ground_;
  core::GameManager game_;
};

const showroom::Page page("overlays", "The busy sign and the lines of the start, above a screen",
                          [](platform::app::Application& app) {
                            return base::MakeRef<Overlays>(app);
                          });

}  // namespace
