// Small screens and what lies above all of them: pages of the web, the opening video, films, and the
// bubble that explains.
#include <gtest/gtest.h>

#include "platform/native/scripted_extension.h"
#include "shell/pages/run_web.h"
#include "tests/support/errors.h"
#include "tests/support/whole_game.h"

namespace {

using base::Value;
using platform::app::SurfaceRect;

// The fixture is itself the whole game, so a test calls Step, Tap, Shows and Until as its own.
// SetUp signs in first, and a failed ASSERT there keeps the body of the test from running at all,
// so each test may take the house as its starting point.
struct Pages : testing::Test, WholeGame {
  void SetUp() override { ASSERT_TRUE(SignIn()); }
};

TEST_F(Pages, OfTheWebShowInsideWhereTheDeviceCan) {
  game.RunWeb("https://safehouse.example/news");
  EXPECT_EQ(game.facade.curState(), core::STATE_HOUSE) << "the browser has it";

  const auto view = base::MakeRef<platform::native::ScriptedExtension>(driver.time.timers);
  ground.extensions.Add(shell::RunWeb::kWebView, view);
  // With the view in place these three still leave the state alone. None of them reaches the view
  // either, as the calls compared at the end begin with the show for the news page.
  for (const char* refused : {"", "file:///etc/passwd", "javascript:alert(1)"}) game.RunWeb(refused);
  EXPECT_EQ(game.facade.curState(), core::STATE_HOUSE);
  game.RunWeb("https://safehouse.example/news");
  EXPECT_EQ(game.facade.curState(), core::STATE_WEB);
  Step(2);
  Save("web");
  ASSERT_TRUE(Tap("prev"));
  // A second address while the page is open goes into the same view: the list below holds one show
  // and two loads.
  game.RunWeb("https://safehouse.example/more");
  ASSERT_TRUE(Tap("close"));
  EXPECT_EQ(game.facade.curState(), core::STATE_HOUSE);
  EXPECT_EQ(view->TakeCalls(),
            (std::vector<std::string>{"show(0,82,1136,558)", R"(load("https://safehouse.example/news"))",
                                      "prev()", R"(load("https://safehouse.example/more"))",
                                      "close()"}));
}

// Whoever shows or hides it in between, and when it never stood.
TEST_F(Pages, TheLoadingScreenTellsAllWhoWaitForItsEnd) {
  // The letters gather in the order of the calls, so one comparison finds a waiter who was left
  // out, told twice or told too early.
  std::string told;
  const auto tell = [&](const char* who) {
    return core::PctCall{.onHidden = [&told, who] { told += who; }};
  };
  game.HidePct(0, tell("a"));
  Step(2);
  EXPECT_EQ(told, "a");
  // Two ask for the end with different first arguments, and then the screen is shown and hidden
  // once more without a waiter. Both b and c must outlast that and be told once, in the order they
  // asked.
  game.ShowPct();
  game.HidePct(1, tell("b"));
  game.HidePct(0, tell("c"));
  game.ShowPct();
  game.HidePct();
  Step(40);
  EXPECT_EQ(told, "abc");
}

// Plays until it is told to end.
struct Video : shell::VideoPlayer {
  void AllowSkip(int how) override { allowSkip = how; }
  // Keeps the callback instead of calling it, so that the test decides when the film ends, and how
  // often.
  void Play(const std::string&, base::Callback<> finished) override { end = std::move(finished); }
  base::Callback<> end;
  int allowSkip = 0;
};

TEST_F(Pages, TheOpeningLeadsOnOnceHoweverItEnds) {
  int ends = 0;
  const auto show = [&](const char* file) {
    // The callback gets the list under param as its arguments, so one ending adds 5 to ends. The
    // sum tells endings apart from endings that lost their argument.
    game.SetState(core::STATE_OPENSHOW,
                  Value::Record({{"url", file},
                                 {"passTime", 3},
                                 {"param", Value::List({5})},
                                 {"callBackFun", Value::FunctionOf([&](auto given) {
                                    ends += given[0].toInt();
                                    return Value();
                                  })}}));
  };
  show("res/cfg/language.cfg");
  // No step lies between, so without a player the callback has to come within SetState itself.
  EXPECT_EQ(ends, 5) << "there is no player";
  game.SetState(core::STATE_HOUSE);

  const auto video = base::MakeRef<Video>();
  shell.slots.MakeVideoPlayer = [&] { return video; };
  show("res/cfg/language.cfg");
  EXPECT_EQ(video->allowSkip, Video::kNever);
  // A passTime of 3 keeps the film from being skipped at first; after these steps a tap may end
  // it.
  Step(95);
  EXPECT_EQ(video->allowSkip, Video::kTap);
  // The player reports its end twice, and the second report must count for nothing: 5 from before
  // and 5 now make 10, not 15.
  for (int i = 0; i < 2; ++i) video->end();
  EXPECT_EQ(ends, 10);
}

TEST_F(Pages, AFilmWithoutItsRoomEndsBehindTheLoadingScreen) {
  int ends = 0;
  game.facade.DispatchEvent(core::ModuleConfige::shell, core::ConstShell::cmdGuide,
                            Value::Record({{"guideId", 1}, {"callBackFun", Value::FunctionOf([&](auto) {
                                                              ++ends;
                                                              return Value();
                                                            })}}));
  ASSERT_TRUE(Until([&] { return ends > 0; }, 1));
  // A second call would come late, if at all, so some steps pass before the count is compared.
  Step(10);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(game.facade.hasBase());
}

TEST_F(Pages, TheBubbleStaysOnTheScreenAndKeepsItsText) {
  struct Case {
    int x, y;
    SurfaceRect at;
  };
  // Hidden before a single step has passed. The request must be dropped with it, or the bubble
  // would turn up later with nobody to hide it.
  game.ShowExplain("one", 500, 300);
  game.HideExplain();
  Step(5);
  EXPECT_FALSE(Shows("kuang_425")) << "it was gone before it stood";
  // The bubble's corner lies 170 left of the point and 82 above it: 568 and 300 give 398 and 218.
  // At x 0 it would be -170 and is held at 0, at 1130 it would be 960 and is held at 796, and at y
  // 5 it is held at 0.
  const Case cases[] = {{568, 300, {398, 218}},
                        {0, 300, {0, 218}},
                        {1130, 300, {796, 218}},
                        {568, 5, {398, 0}},
                        {568, 300, {398, 218}}};
  for (const Case& each : cases) {
    // Found by its address, so the loop has to go over references. The last case repeats the
    // first, now after a restart.
    if (&each == std::end(cases) - 1) game.RestartGame();  // it stays for the next player
    game.ShowExplain("one", each.x, each.y);
    // While one explanation is wanted, another is ignored: both the text and the place stay those
    // of the first.
    game.ShowExplain("two", 10, 10);
    ASSERT_TRUE(Until([&] { return Shows("one"); }, 0.1));
    EXPECT_FALSE(Shows("two"));
    const auto area = driver.Find("kuang_425").at(0).area;
    EXPECT_EQ(area.x, each.at.x) << each.x;
    EXPECT_EQ(area.y, each.at.y) << each.x;
    game.HideExplain();
    EXPECT_FALSE(Shows("one"));
  }
}

}  // namespace
