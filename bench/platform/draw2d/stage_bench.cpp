// A screen as full as it gets: 10,000 pictures from 8 atlases in 500 containers, 500 texts of which
// 50 change in every picture, 20 clips. What the tree, a touch and the gathering of draw calls cost
// the processor, and the whole way to the pixels of a hub, driver included.
#include <GLES3/gl3.h>

#include "bench/support/allocations.h"
#include "platform/app/driver.h"
#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/paint/card_painter.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/stage.h"
#include "platform/draw2d/tree/touch.h"

namespace platform::draw2d {
namespace {

// Times a stage of the 2D tree in two ways. FullStage moves a crowded tree on by one frame and
// gathers it into a painter of its own, while DrawnHub lets the driver draw a hub and waits for
// the graphics to finish. Both scenes build on Screen, which hangs its stage into the driver's
// loop and cuts atlases into textures. FullScreen also keeps its boxes and texts in vectors beside
// the tree, so that Advance can reach them by index.
constexpr double kWidth = 1136, kHeight = 640;

struct Screen {
  app::Driver driver;
  Ref<Stage2D> stage = MakeRef<Stage2D>("main", driver.app, app::PointerStep::MainStage);

  Screen() { driver.app.loop.renderers.Insert(stage); }

  // A picture of its own on the card, cut into squares.
  static std::vector<Ref<Texture>> MakeAtlas(int side, int piece, std::uint32_t seed) {
    auto bitmap = MakeRef<Bitmap>(side, side);
    std::vector<Ref<Texture>> pieces;
    for (int y = 0; y < side; y += piece) {
      for (int x = 0; x < side; x += piece) {
        // The arithmetic wraps at 32 bits, which unsigned numbers allow, so a given seed yields
        // the same colours in every run.
        seed = seed * 1664525 + 1013904223;
        // The shift binds tighter than the |: the upper 24 bits of the seed become the colour and
        // the top byte stays FF. The square keeps 2 pixels clear on each side, so a piece of 32
        // gets a square of 28.
        bitmap->Fill({x + 2.0, y + 2.0, piece - 4.0, piece - 4.0}, 0xFF000000 | seed >> 8);
      }
    }
    const auto atlas = Texture::Make(bitmap);
    for (int y = 0; y < side; y += piece) {
      for (int x = 0; x < side; x += piece) {
        pieces.push_back(atlas->Sub({double(x), double(y), double(piece), double(piece)}));
      }
    }
    return pieces;
  }
};

struct FullScreen : Screen {
  std::vector<Ref<Container>> boxes;
  std::vector<Ref<TextField>> texts;
  int number = 100'000;

  FullScreen() {
    std::vector<std::vector<Ref<Texture>>> atlases;
    for (std::uint32_t i = 0; i < 8; ++i) atlases.push_back(MakeAtlas(1024, 32, i));
    for (int i = 0; i < 500; ++i) {
      auto box = MakeRef<Container>();
      // 25 boxes to a row: box 26 stands at 44, 31 and the last one, 499, at 1056, 589.
      box->SetPosition(i % 25 * 44, i / 25 * 31);
      for (int k = 0; k < 20; ++k) {
        // Neighbours in a box come from different atlases, so the painter meets another texture at
        // each picture: box 3 takes atlas 3 for its first picture, 4 for the second, and is back
        // at 0 for the sixth.
        const auto& atlas = atlases[std::size_t(i + k) % 8];
        auto image = MakeRef<Image>(atlas[std::size_t(i * 20 + k) % atlas.size()]);
        image->SetPosition(k % 5 * 8, k / 5 * 7);
        image->SetScale(0.8);
        box->Add(image);
      }
      auto text = MakeRef<TextField>(44, 20, i % 2 ? "背包" : "Lv 12", "", 14, 0xFFFFFF);
      if (i % 10 == 0) text->SetEffects({Glow{.colour = 0}});
      box->Add(text);
      if (i % 25 == 0) box->SetClip(Rect{2, 2, 36, 24});
      stage->root->Add(box);
      boxes.push_back(box);
      texts.push_back(text);
    }
  }

  // One frame of the game and one touch. A tenth of the boxes moves.
  void Advance() {
    stage->BeginFrame();
    // Keeps the number at six digits, between 100,007 and 200,006, so the texts stay about equally
    // long. Adding 7 turns odd into even and back in each frame, which the boxes below rely on.
    number = number % 100'000 + 100'000 + 7;
    for (std::size_t i = 0; i < 500; i += 10) {
      // Texts 1, 11, 21 and so on change; the glowing ones are the multiples of 10, so no glow has
      // to be made anew here.
      texts[i + 1]->SetText(std::to_string(number + int(i)));
      // One pixel right in one frame and back in the next, so the boxes don't wander off however
      // long the benchmark runs.
      boxes[i + 2]->SetX(boxes[i + 2]->x() + (number % 2 ? 1 : -1));
    }
    stage->Advance(1.0 / 30);
    // The touched point moves with the number: 100,007 gives 39, 167.
    benchmark::DoNotOptimize(stage->NodeAt({double(number % 1136), double(number % 640)}));
  }
};

// Everything but the driver.
void FullStage(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  FullScreen screen;
  screen.driver.Picture();
  CardPainter painter;
  const auto gather = [&] {
    screen.Advance();
    Look look = painter.Begin();
    look.between = 0.5;
    screen.stage->root->Draw(painter, look);
  };
  // What is built at first use is done in these rounds, before allocations and time are taken.
  for (int i = 0; i < 100; ++i) gather();
  const Allocations taken;
  for (auto _ : state) gather();
  Tell(state, taken);
  painter.Finish();
  state.counters["calls"] = painter.drawCalls();
}
BENCHMARK(FullStage)->Unit(benchmark::kMillisecond);

// The map of the hub: five cards of six pictures that lean, buttons, texts and running tweens over
// a picture that fills the screen.
struct Hub : Screen {
  Hub() {
    const auto back = MakeRef<Bitmap>(int(kWidth), int(kHeight), 0xFF243559);
    stage->root->Add(MakeRef<Image>(Texture::Make(back)));
    const auto pieces = MakeAtlas(1024, 256, 1);
    for (int card = 0; card < 5; ++card) {
      auto box = MakeRef<Container>();
      box->SetPosition(90 + card * 200, 120);
      for (std::size_t i = 0; i < 6; ++i) {
        auto picture = MakeRef<Image>(pieces[i]);
        // The middle card stands straight and the outer ones lean most, by 16 either way. On the
        // last card, picture 1 gets a left edge from 26 to 294 and a right edge from -6 to 326.
        const double inset = 10.0 * double(i), lean = 8.0 * (card - 2);
        picture->SetCorners({{{inset, inset + lean},
                              {180 - inset, inset - lean},
                              {inset, 320 - inset - lean},
                              {180 - inset, 320 - inset + lean}}});
        box->Add(picture);
      }
      stage->root->Add(box);
      // So long and so far that it is still running when the benchmark ends, while the cards creep
      // along by about one pixel per unit of time.
      auto tween = MakeRef<Tween>(box, 1e6, Transition::Linear);
      tween->Lead("x", 1e6);
      tween->Start(stage->clock);
    }
    const auto buttons = MakeAtlas(1024, 96, 2);
    for (std::size_t i = 0; i < 30; ++i) {
      auto button = MakeRef<Image>(buttons[i]);
      button->SetPosition(10 + double(i % 15) * 74, i < 15 ? 4 : 530);
      button->SetScale(0.75);
      stage->root->Add(button);
      auto label = MakeRef<TextField>(74, 20, "背包 12", "", 14, 0xFFFFFF);
      label->SetEffects({Glow{.colour = 0x3C2300, .blurX = 3, .blurY = 3, .strength = 10}});
      label->SetPosition(button->x(), button->y() + 74);
      stage->root->Add(label);
    }
  }
};

void DrawnHub(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  Hub hub;
  hub.driver.Step();
  hub.driver.Picture();
  for (auto _ : state) {
    hub.driver.Step();
    hub.driver.app.loop.DrawNewest();
    // OpenGL may only queue the calls; waiting here puts the work of drawing into the round it
    // belongs to. Hence also the real time below, as a waiting thread uses little processor time.
    glFinish();
  }
  state.counters["calls"] = hub.stage->drawCalls();
}
BENCHMARK(DrawnHub)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace platform::draw2d
