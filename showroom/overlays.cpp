// What the core itself lays above every screen: the busy sign and the plain lines of the start.
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/draw2d/tree/quad.h"
#include "showroom/page.h"

namespace {

class Overlays : public base::Counted {
 public:
  explicit Overlays(platform::app::Application& app)
      : ground_(app, {.sound = platform::media::Mixer::Output::Clock}), game_(ground_) {
    // Four stripes stand in for a screen, so that one can see how the signs look on different
    // colours. At 284 units each they start at 0, 284, 568 and 852 and fill a width of 1136.
    constexpr std::uint32_t kColours[] = {0x2E4057, 0x66A182, 0xEDAE49, 0xD1495B};
    for (int i = 0; i < 4; ++i) {
      const auto screen = base::MakeRef<platform::draw2d::Quad>(284, 640, kColours[i]);
      screen->SetX(284 * i);
      game_.layers.uiCtn->Add(screen);
    }
    game_.baseTip.ShowBaseTip("tables: 120 ms");
    game_.baseTip.ShowBaseTip("pictures: 85 ms");
    // No call here takes the sign away again.
    game_.ShowLoadTip("正在加载，请稍候...");
  }

 private:
  // game_ is built from ground_, so ground_ must be declared first; it is then also destroyed
  // last.
  core::Ground ground_;
  core::GameManager game_;
};

const showroom::Page page("overlays", "The busy sign and the lines of the start, above a screen",
                          [](platform::app::Application& app) {
                            return base::MakeRef<Overlays>(app);
                          });

}  // namespace
