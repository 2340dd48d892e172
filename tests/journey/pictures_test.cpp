// What is left out of the pictures is never missed: through all screens and into a fight, the
// window shows what drawing everything would show.
#include <gtest/gtest.h>

#include "device/device.h"
#include "device/screen/device_manager.h"
#include "platform/draw2d/paint/card_painter.h"
#include "tests/journey/players/road_player.h"
#include "tests/journey/players/screens.h"

namespace {

using platform::app::Pixels;

class Onlooker : public RoadPlayer {
 public:
  Onlooker() {
    driver.Picture();  // there is a window
    onFrame = [this] {
      if (++frame_ % kEvery == 0) Look();
    };
  }

  int pictures = 0, drawn = 0;  // of the window
  std::string where;

 private:
  static constexpr int kEvery = 5, kUnseen = 2;  // of 255

  void Look() {
    platform::app::Application& app = driver.app;
    const double blend = frame_ % 7 / 7.0;
    const double now = driver.time.frames.nextDue() - (1 - blend) * base::Frames::kFrameMs;
    Draw(blend, Wanted::Halves);
    bool draws = false;
    Pixels next = app.graphics.TakePicture([&] { draws = app.loop.Draw(now); });
    if (draws) window_ = std::move(next);
    drawn += draws;
    ++pictures;
    const Pixels whole = app.graphics.TakePicture([&] { Draw(blend, Wanted::All); });
    if (window_.rgba == whole.rgba) return;
    int different = 0;
    ASSERT_EQ(window_.rgba.size(), whole.rgba.size());
    for (std::size_t i = 0; i < whole.rgba.size(); ++i) {
      different = std::max(different, std::abs(window_.rgba[i] - whole.rgba[i]));
    }
    EXPECT_LE(different, kUnseen) << where << ", frame " << frame_;
  }
  // Everything that is there. Copies of pictures that are shown small are made on the way, and must
  // be there for both.
  enum class Wanted { Halves, All };
  void Draw(double blend, Wanted wanted) {
    const platform::app::Graphics& graphics = driver.app.graphics;
    graphics.Clear(program.ground.device.layers.view->surfaceColor);
    driver.app.loop.renderers.ForEach([&](platform::app::Renderer& renderer) {
      if (!renderer.drawn) return;
      graphics.BindTarget();
      const auto* stage = dynamic_cast<const platform::draw2d::Stage2D*>(&renderer);
      if (stage) stage->Gather(painter_, blend);
      if (wanted == Wanted::Halves) return;
      stage ? painter_.Finish() : renderer.Draw();  // the 3D view as it was prepared
    });
  }

  int frame_ = 0;
  Pixels window_;
  platform::draw2d::CardPainter painter_;
};

TEST(Pictures, ShowWhatDrawingEverythingWouldShow) {
  Onlooker player;
  const auto look = [&](const char* where, int frames) {
    player.where = where;
    player.Pause(frames);
  };
  player.where = "start";
  ASSERT_TRUE(player.AwaitState(core::STATE_LOGIN));
  look("title", 60);
  player.where = "the way into the house";
  ASSERT_TRUE(player.Begin());
  for (const Screen& screen : kScreens) {
    player.program.game.SetState(screen.state);
    look(screen.name, 60);
  }
  player.where = "the way into a fight";
  ASSERT_TRUE(player.Fight());
  look("fight", 30);
  EXPECT_LT(player.drawn, player.pictures * 3 / 4) << "most screens stand still";
}

}  // namespace
