// What the system reports to a real window (SDL's offscreen driver) and how the program hears it.
#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "platform/app/application.h"

namespace platform::app {
namespace {

// Runs a real Application on a clock moved by hand. Tests push SDL events into the queue, and
// nothing is heard until the clock steps. The members depend on each other in the order in which
// they are declared.
struct WindowTest : testing::Test {
  base::ManualClock clock;
  base::Time time{clock};
  Application app{time, {.title = "Test"}};
  std::vector<std::string> log;

  void SetUp() override {
    clock.Step();  // the window's first events
    app.pointers.Listen(PointerStep::First, [this](PointerEvent& event) {
      // Indexed by the phase, so the words must stay in the order of PointerPhase.
      const char* phases[] = {"down", "move", "up", "hover", "gone"};
      log.push_back(phases[int(event.phase)] + std::to_string(event.id) + " " +
                    std::to_string(int(event.surface.x)));
    });
  }

  static void Mouse(Uint32 type, int x, int button = SDL_BUTTON_LEFT) {
    SDL_Event event{};
    event.type = type;
    // SDL_Event is a union, so only the member that belongs to the type may be filled.
    if (type == SDL_MOUSEMOTION) {
      event.motion.x = x;
    } else {
      event.button.button = static_cast<Uint8>(button);
      event.button.x = x;
    }
    SDL_PushEvent(&event);
  }
  static void Finger(Uint32 type, int finger, float x) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = finger;
    // SDL gives finger positions as a share of the window. This one is 1136 wide, so 0.25 is heard
    // as 284.
    event.tfinger.x = x;
    SDL_PushEvent(&event);
  }
  static void Key(SDL_Scancode place, SDL_Keycode sign) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    // SDL reports both the place of a key and the sign that the layout puts there; the layout test
    // needs them to differ.
    event.key.keysym.scancode = place;
    event.key.keysym.sym = sign;
    SDL_PushEvent(&event);
  }
  static void Window(Uint8 what) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = what;
    SDL_PushEvent(&event);
  }
  std::vector<std::string> Heard() {
    // The step has the queued events handled; only then does the log hold what they caused.
    clock.Step();
    return std::exchange(log, {});
  }
};
using Log = std::vector<std::string>;

TEST_F(WindowTest, MovesAreMergedButNeverAcrossAPress) {
  Mouse(SDL_MOUSEMOTION, 1);
  Mouse(SDL_MOUSEMOTION, 2);
  Mouse(SDL_MOUSEBUTTONDOWN, 2);
  Mouse(SDL_MOUSEMOTION, 3);
  Mouse(SDL_MOUSEMOTION, 4);
  Mouse(SDL_MOUSEBUTTONUP, 4);
  Mouse(SDL_MOUSEBUTTONDOWN, 4, SDL_BUTTON_RIGHT);
  // The moves to 1 and 2 become one, and so do those to 3 and 4, but the press between them keeps
  // its place. The right button is not heard at all.
  EXPECT_EQ(Heard(), (Log{"hover0 2", "down0 2", "move0 4", "up0 4"}));
}

TEST_F(WindowTest, FingersTakeTheLowestFreeNumber) {
  Finger(SDL_FINGERDOWN, 71, 0.25f);
  Finger(SDL_FINGERDOWN, 72, 0.5f);
  Finger(SDL_FINGERUP, 71, 0.25f);
  // Finger 71 has left number 0 free, so 73 takes it, while 72 keeps number 1 until it lifts.
  Finger(SDL_FINGERDOWN, 73, 0.75f);
  Finger(SDL_FINGERMOTION, 72, 0.25f);
  EXPECT_EQ(Heard(), (Log{"down0 284", "down1 568", "up0 284", "down0 852", "move1 284"}));
}

TEST_F(WindowTest, TheMouseIsOneFingerMore) {
  Finger(SDL_FINGERDOWN, 71, 0.25f);
  Mouse(SDL_MOUSEMOTION, 1);
  Mouse(SDL_MOUSEBUTTONDOWN, 2);
  Mouse(SDL_MOUSEMOTION, 3);
  Finger(SDL_FINGERUP, 71, 0.25f);
  Mouse(SDL_MOUSEMOTION, 4);
  // Pressed as number 1, the mouse keeps that number to its release though finger 0 has gone. Only
  // the hover afterwards moves down to 0.
  Mouse(SDL_MOUSEBUTTONUP, 5);
  Mouse(SDL_MOUSEMOTION, 6);
  EXPECT_EQ(Heard(), (Log{"down0 284", "hover1 1", "down1 2", "move1 3", "up0 284", "move1 4",
                          "up1 5", "hover0 6"}));
}

// Screens name keys by Latin letters.
TEST_F(WindowTest, EveryLayoutHasTheKeysThatScreensName) {
  // Matched by index with the signs of each layout: the first sign is what the key at W gives.
  constexpr SDL_Scancode kPlaces[] = {SDL_SCANCODE_W, SDL_SCANCODE_A, SDL_SCANCODE_S,
                                      SDL_SCANCODE_D, SDL_SCANCODE_I, SDL_SCANCODE_M};
  const struct {
    const char* layout;
    std::u32string_view signs;
    const char* keys;
  } cases[] = {{"Russian", U"цфывшь", "WASDIM"},
               {"Greek", U"ςασδιμ", "WASDIM"},
               {"Arabic", U"صشسيهة", "WASDIM"},
               {"Turkish", U"wasdım", "WASDIM"},
               {"French", U"zqsdi,", "ZQSDI-"}};
  std::string keys;
  // A key without a code is written as '-'. In the French row the Latin z counts as Z though it
  // lies at W, and the comma has no code; the Cyrillic, Greek and Arabic signs fall back on the
  // place.
  app.keys.Listen([&](KeyEvent& event) { keys += event.code ? char(event.code) : '-'; });
  for (const auto& each : cases) {
    keys.clear();
    for (std::size_t i = 0; i < each.signs.size(); ++i) Key(kPlaces[i], SDL_Keycode(each.signs[i]));
    clock.Step();
    EXPECT_EQ(keys, each.keys) << each.layout;
  }
}

// The system may have lost what it showed.
TEST_F(WindowTest, IsDrawnAnewWhenItWasUncovered) {
  // The first Draw settles the picture, so that the second has no reason of its own to draw.
  app.loop.Draw(0);
  EXPECT_FALSE(app.loop.Draw(0));
  Window(SDL_WINDOWEVENT_EXPOSED);
  clock.Step();
  EXPECT_TRUE(app.loop.Draw(0));
}

TEST_F(WindowTest, LosingTheFocusTakesAFingerAway) {
  Mouse(SDL_MOUSEBUTTONDOWN, 7);
  Window(SDL_WINDOWEVENT_FOCUS_LOST);
  // The finger went with the focus, at its last place 7, so this release belongs to nobody and is
  // not heard.
  Mouse(SDL_MOUSEBUTTONUP, 9);
  EXPECT_EQ(Heard(), (Log{"down0 7", "gone0 7"}));
}

TEST(WindowSizeTest, NothingMakesItTooSmall) {
  base::ManualClock clock;
  base::Time time{clock};
  const Application app(time, {.size{640, 360}, .smallest{800, 480}});
  // Both sides are below the smallest size and both are raised to it.
  EXPECT_EQ(app.surface.size(), (Size{800, 480}));
}

TEST_F(WindowTest, ClosingEndsTheLoopAfterTheFrame) {
  SDL_Event quit{};
  quit.type = SDL_QUIT;
  SDL_PushEvent(&quit);
  app.lifecycle.Listen("exiting", [&](base::Event&) { log.push_back("exiting"); });
  time.frames.EveryFrame([&] { log.push_back("frame"); });
  // The frame in which the window is closed still runs to its end.
  EXPECT_EQ(Heard(), (Log{"exiting", "frame"}));
  app.Run();  // returns at once
}

TEST(Window, TellsOfADisplayThatDoesNotAnswer) {
  // Copied into a string, because the pointer from getenv need not outlive unsetenv. The value is
  // put back at the end for tests that run later in the same process.
  const std::string driver = std::getenv("SDL_VIDEODRIVER");
  unsetenv("SDL_VIDEODRIVER");
  unsetenv("WAYLAND_DISPLAY");
  setenv("DISPLAY", "localhost:77", 1);
  base::ManualClock clock;
  base::Time time(clock);
  EXPECT_THROW(Application(time, {}), std::runtime_error);
  setenv("SDL_VIDEODRIVER", driver.c_str(), 1);
}

}  // namespace
}  // namespace platform::app
