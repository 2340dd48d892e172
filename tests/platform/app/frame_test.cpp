// The order of a frame, timers, and what a picture shows.
#include <gtest/gtest.h>

#include "platform/app/driver.h"

namespace platform::app {
namespace {

// Writes down what happens to it; draws one colour.
class Probe : public Renderer {
 public:
  // The log is held by reference so that the probes of one test write into a single list, where
  // their order against each other can be compared.
  Probe(std::string name, std::vector<std::string>& log) : name_(std::move(name)), log_(log) {}
  void BeginFrame() override { log_.push_back(name_ + " begins"); }
  void Advance(double seconds) override {
    // Renderers advance by a fixed thirtieth of a second, and this is checked wherever a probe
    // advances.
    EXPECT_DOUBLE_EQ(seconds, 1.0 / 30);
    log_.push_back(name_ + " advances");
  }
  // Writes nothing to the log, so a log of pictures holds draws alone. It answers with whatever
  // preview the test has set.
  Preview Prepare(double blend) override {
    this->blend = blend;
    return preview;
  }
  void Draw() override { log_.push_back(name_ + " draws"); }
  // The expected blends lie between 0 and 1, so -1 shows that Prepare has not been called.
  double blend = -1;
  Preview preview;

 private:
  std::string name_;
  std::vector<std::string>& log_;
};

struct FrameTest : testing::Test {
  Driver driver;
  Application& app = driver.app;
  std::vector<std::string> log;

  // The text is copied into the callback, but the log is reached through the fixture.
  auto Write(std::string text) {
    return [this, text] { log.push_back(text); };
  }
  // The caller gets the very probe that the list holds, so a test can change its flags between
  // pictures.
  base::Ref<Probe> Add(std::string name) {
    auto probe = base::MakeRef<Probe>(std::move(name), log);
    app.loop.renderers.Insert(probe);
    return probe;
  }
};

TEST_F(FrameTest, DoesItsStepsInOrder) {
  // The classic renderer is set first but is expected to come last, because top stands apart from
  // the list.
  app.loop.renderers.top = base::MakeRef<Probe>("classic", log);
  Add("house");
  Add("main");
  app.loop.input = Write("input");
  // A frame lasts 1000 / 30 = 33.3 ms, so a timer of 33 ms is due within the single Step below.
  driver.time.timers.After(33, Write("timer"));
  const auto listener = driver.time.frames.EveryFrame(Write("frame"));
  driver.time.frames.world = Write("world");
  const auto before = app.loop.BeforeStages(Write("stages"));
  driver.Step();
  EXPECT_EQ(log, (std::vector<std::string>{"house begins", "main begins", "classic begins", "input",
                                           "timer", "frame", "world", "stages", "house advances",
                                           "main advances", "classic advances"}));
}

TEST_F(FrameTest, BlendsPicturesBetweenTheLastTwoFrames) {
  const auto main = Add("main");
  app.TakePicture();
  EXPECT_EQ(main->blend, 1);  // pictures that are kept show the newest state
  driver.Step(2);
  const double frame = driver.clock.now();
  app.loop.Draw(frame + base::Frames::kFrameMs / 4);
  EXPECT_NEAR(main->blend, 0.25, 1e-9);
  // Long after the frame the blend stays at 1 and does not run on past the newest state.
  app.loop.Draw(frame + 1000);
  EXPECT_EQ(main->blend, 1);

  // A renderer with drawn off still begins and advances with each frame; only its draw is missing
  // from the log.
  main->drawn = false;
  log.clear();
  driver.Step();
  driver.Picture();
  EXPECT_EQ(log, (std::vector<std::string>{"main begins", "main advances"}));
}

// A picture that equals the last one is not drawn; whatever may have lost that is a reason to.
TEST_F(FrameTest, DrawsNothingForNothing) {
  const auto back = Add("back"), front = Add("front");
  // Returns what one Draw wrote. The log is emptied first, so an empty result means that the loop
  // skipped the picture.
  const auto drawn = [&] {
    log.clear();
    app.loop.Draw(0);
    return log;
  };
  using Log = std::vector<std::string>;
  const Log both{"back draws", "front draws"}, none;
  app.TakePicture();
  back->preview = front->preview = {.changed = false};
  const std::pair<const char*, std::function<void()>> reasons[] = {
      {"a picture was kept", [&] { app.TakePicture(); }},
      {"the window was uncovered", [&] { app.loop.Renew(); }},
      {"another size",
       [&] {
         driver.Resize({800, 600});
       }},
      {"another context", [&] { app.RenewGraphics(); }},
      {"another colour behind all", [&] { app.loop.SetClearColour(0xFF0000); }},
  };
  // Each reason must cause exactly one new picture. The second Draw finds nothing new, which also
  // leaves a settled state for the next reason.
  for (const auto& [reason, happens] : reasons) {
    happens();
    EXPECT_EQ(drawn(), both) << reason;
    EXPECT_EQ(drawn(), none) << reason;
  }
  front->drawn = false;
  EXPECT_EQ(drawn(), Log{"back draws"});
  front->drawn = true;
  EXPECT_EQ(drawn(), both);
  // One changed renderer is enough to have both drawn again.
  back->preview.changed = true;
  EXPECT_EQ(drawn(), both);
}

// While something comes there it is drawn now and then all the same, so that this is ready when it
// is seen.
TEST_F(FrameTest, LeavesOutWhatIsCovered) {
  const auto back = Add("back"), front = Add("front");
  app.TakePicture();
  front->preview = {.changed = false, .covers = true};
  app.loop.Draw(0);
  log.clear();
  EXPECT_FALSE(app.loop.Draw(0)) << "what moves below is no news";
  // From here on front reports a change for each picture; otherwise the loop would skip them and
  // there would be nothing to count.
  front->preview.changed = true;
  const auto drawn = [&](const char* what, int pictures) {
    log.clear();
    for (int i = 0; i < pictures; ++i) app.loop.Draw(0);
    return std::ranges::count(log, what);
  };
  back->preview.grows = true;
  EXPECT_EQ(drawn("front draws", 400), 400);
  // Back is hidden but growing, so it is drawn in one picture of ten: 400 / 10 = 40.
  EXPECT_EQ(drawn("back draws", 400), 40);
  back->preview.grows = false;
  // The count is ignored here, because hidden drawing goes on for a while after the growth ends.
  // These 400 pictures let it run out.
  drawn("back draws", 400);
  EXPECT_EQ(drawn("back draws", 400), 0) << "nothing has come for long";
  back->preview.grows = true;
  EXPECT_EQ(drawn("back draws", 100), 10);
}

TEST_F(FrameTest, WalksAListThatChanges) {
  struct Leaver : Probe {
    using Probe::Probe;
    // Removes itself while the list is being walked, which moves b and c from places 1 and 2 to 0
    // and 1. The last one must still get its turn.
    void Advance(double seconds) override {
      Probe::Advance(seconds);
      list->Remove(this);
    }
    RenderList* list = nullptr;
  };
  const auto leaver = base::MakeRef<Leaver>("leaver", log);
  leaver->list = &app.loop.renderers;
  app.loop.renderers.Insert(leaver);
  Add("b");
  Add("c");
  driver.Step();
  EXPECT_EQ(log.back(), "c advances");
  EXPECT_EQ(app.loop.renderers.size(), 2);
  EXPECT_EQ(app.loop.renderers.indexOf(leaver.get()), -1);
  EXPECT_EQ(app.loop.renderers.Insert(leaver, 0), 0);
  // The list holds three again, at places 0 to 2, so 3 is one past the end and gives null.
  EXPECT_EQ(app.loop.renderers.at(3), nullptr);
}

TEST_F(FrameTest, PicturesSurviveTheLossOfTheContext) {
  app.loop.SetClearColour(0xFF8000);
  const auto colour = [](const Pixels& picture, int x, int y) {
    // Four bytes a pixel, row after row. Red, green and blue are joined to 0xRRGGBB and alpha is
    // left out.
    const std::uint8_t* at = &picture.rgba[4 * (std::size_t(y) * picture.width + x)];
    return at[0] << 16 | at[1] << 8 | at[2];
  };
  EXPECT_EQ(colour(driver.Picture(), 0, 0), 0xFF8000);

  const auto lost = app.graphics.Listen("lost", [this](base::Event&) { log.push_back("lost"); });
  const auto created = app.graphics.Listen("created", [&](base::Event&) {
    // The new context is already in place when its listeners are called.
    EXPECT_EQ(app.graphics.context(), 2);
    log.push_back("created");
  });
  app.RenewGraphics();
  EXPECT_EQ(log, (std::vector<std::string>{"lost", "created"}));

  app.surface.Fix();
  driver.Resize({1336, 640});  // 100 pixels of black on either side
  const Pixels picture = driver.Picture();
  EXPECT_EQ(picture.width, 1336);
  // The picture fills columns 100 to 1235, so both sides of each border are looked at.
  EXPECT_EQ(colour(picture, 99, 320), 0);
  EXPECT_EQ(colour(picture, 100, 320), 0xFF8000);
  EXPECT_EQ(colour(picture, 1235, 639), 0xFF8000);
  EXPECT_EQ(colour(picture, 1236, 0), 0);
}

}  // namespace
}  // namespace platform::app
