// The pager and the frame animation.
#include "net/loads/cnet.h"
#include "platform/draw2d/texture/picture.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/widgets/pictures/sl_frame_clip.h"
#include "ui/widgets/sl_turn_page.h"

namespace ui {
namespace {

struct Pages : WidgetTest {
  Ref<SLTurnPage> pager;
  std::string told;

  void Open(int page, int pages, bool loop) {
    Paint({{"back", 40, 60}, {"on", 40, 60}, {"first", 30, 60}, {"last", 30, 60}});
    const auto tell = Value::FunctionOf([this](std::span<const Value> turn) {
      told = fmt::format("{} {} {}", turn[0].toText(), turn[1].toText(), turn[2].toInt());
      return Value();
    });
    pager = Show<SLTurnPage>({"back", "on", "first", "last", page, pages, loop, tell});
    pager->name = "pager";
  }
  // Calls the pager itself, without the driver. Only the release carries the active flag; the
  // press is always active.
  void Tap(double from, double to, bool active = true) {
    pager->TouchEventCallback(SLMouseEvent::TYPE_DOWN, from, 30, true);
    pager->TouchEventCallback(SLMouseEvent::TYPE_UP, to, 30, active);
  }
  std::string text() const { return pager->children().back().as<SLTextfield>()->text(); }
};

TEST_F(Pages, AreTurnedByArrows) {
  // The first arrow from 0, the one back from 50, the one on from 190, the last one from 250.
  constexpr double kFirst = 10, kBack = 60, kOn = 200, kLast = 260;
  struct Case {
    int page, pages;
    bool loop;
    double arrow;
    const char *text, *told;
  };
  // Pages count from 0 but are shown from 1. At an end without loop the page stays and the
  // callback is told all the same; with loop page 4 of 5 is followed by 0. With no pages at all
  // the index stays 0, even for the last arrow, and does not become -1.
  const Case cases[] = {
      {4, 5, false, kOn, "5/5", "pager nextPage 4"},
      {4, 5, true, kOn, "1/5", "pager nextPage 0"},
      {0, 5, false, kBack, "1/5", "pager prePage 0"},
      {0, 5, true, kBack, "5/5", "pager prePage 4"},
      {2, 5, false, kFirst, "1/5", "pager firstPage 0"},
      {2, 5, false, kLast, "5/5", "pager lastPage 4"},
      {0, 0, false, kOn, "1/0", "pager nextPage 0"},
      {0, 0, true, kLast, "1/0", "pager lastPage 0"},
  };
  for (const Case& c : cases) {
    Open(c.page, c.pages, c.loop);
    Tap(c.arrow, c.arrow);
    EXPECT_EQ(text(), c.text);
    EXPECT_EQ(told, c.told);
  }
  told.clear();
  // Neither a release on another arrow nor one that is not active turns a page.
  Tap(kOn, kBack);
  Tap(kOn, kOn, false);
  EXPECT_EQ(told, "");
  pager->ResetPageNum(2, 10);
  // Without a count the earlier 10 is kept, and index 3 is shown as 4.
  pager->ResetPageNum(3);
  EXPECT_EQ(text(), "4/10");
}

struct Frames : WidgetTest {
  // Frames of a strip of this size, of which each is 64 x 64.
  static int Count(SLFrameClip& clip, int width, int height) {
    const auto bitmap = base::MakeRef<platform::draw2d::Bitmap>(width, height, 0xFF00FF00);
    clip.SetSrcTextureData(Texture::Make(bitmap));
    const auto frames = clip.at(0).as<platform::draw2d::FrameClip>();
    return frames ? frames->frameCount() : 0;
  }
};

TEST_F(Frames, AreCutRowByRow) {
  const auto clip = Show<SLFrameClip>({});
  EXPECT_THROW(clip->SetSrcTextureData(nullptr), base::DataError);
  clip->setRect = Rect{0, 0, 64, 64};
  // 256 / 64 gives 4 columns and 100 / 64 is rounded up to 2 rows, so a row that is cut off still
  // counts.
  EXPECT_EQ(Count(*clip, 256, 100), 8);
  // Columns are rounded down: 250 / 64 gives 3, times 2 rows. A strip of 60 therefore has no
  // column and no frames.
  EXPECT_EQ(Count(*clip, 250, 128), 6);
  EXPECT_EQ(Count(*clip, 60, 128), 0);
  // This would be 25000 columns by 12800 rows, 320 million frames, which must be refused before
  // they are made.
  clip->setRect = Rect{0, 0, 0.01, 0.01};
  EXPECT_THROW(Count(*clip, 250, 128), base::DataError) << "nobody has room for so many";
  clip->setRect = Rect{0, 0, 64, 64};
  Count(*clip, 64, 100);
  // Frames count from 1. The second one has only 100 - 64 = 36 rows of pixels left in the strip.
  clip->at(0).as<platform::draw2d::FrameClip>()->GoTo(2);
  EXPECT_EQ(clip->height(), 64) << "the last row is as high as the others";
}

TEST_F(Frames, WaitForTheirStart) {
  int ready = 0;
  const auto clip = Show<SLFrameClip>({Value::FunctionOf([&](std::span<const Value>) {
    ++ready;
    return Value();
  })});
  EXPECT_FALSE(clip->loop());
  clip->SetLoop(false);
  clip->setRect = Rect{0, 0, 64, 64};
  Count(*clip, 256, 64);
  const auto frames = clip->at(0).as<platform::draw2d::FrameClip>();
  EXPECT_FALSE(frames->loop);
  EXPECT_EQ(frames->fps(), 12);
  // At 12 frames a second this would be 6 frames, but nothing runs before play.
  driver.Advance(500);
  EXPECT_EQ(frames->currentFrame(), 1);
  clip->play();
  // A frame lasts 83.3 ms, so 200 ms pass two of them and end within the third.
  driver.Advance(200);
  clip->pause();
  EXPECT_EQ(frames->currentFrame(), 3);
  // Pausing kept the frame; stopping goes back to the first.
  clip->stop();
  EXPECT_EQ(frames->currentFrame(), 1);
  EXPECT_EQ(ready, 1);
}

// Two strips are under way; the answer to the first one comes last, or into another life.
TEST_F(Frames, ComeFromTheLastSourceAlone) {
  ground.net.SetDomainUrl("https://game.example/");
  // Settles the workers and then takes a step, so that the answer has had its full effect before
  // the frames are counted.
  const auto reply = [&](ScriptedHttp::Asked& asked, int width) {
    const Bitmap strip(width, 64, 0xFF00FF00);
    asked.Reply(platform::draw2d::EncodePng(strip)->view());
    driver.time.workers.Settle();
    driver.Step();
  };
  const auto clip = Show<SLFrameClip>({});
  const auto count = [&] {
    const auto frames = clip->at(0).as<platform::draw2d::FrameClip>();
    return frames ? frames->frameCount() : 0;
  };
  clip->setRect = Rect{0, 0, 64, 64};
  clip->LoadSource("res/one.png");
  // Held here because the next LoadSource puts its own request at the back.
  const auto one = http->asked.back();
  clip->LoadSource("res/two.png");
  const auto two = http->asked.back();
  reply(*two, 128);
  EXPECT_EQ(count(), 2);
  // This strip would make 64 / 64 = 1 frame, so the 2 shows that the late answer was dropped.
  reply(*one, 64);
  EXPECT_EQ(count(), 2);

  clip->LoadSource("res/three.png");
  // The request outlives this life of the clip. The object is the same after Init, so its identity
  // alone cannot tell that the answer is out of date.
  clip->Dispose();
  clip->Init();
  reply(http->last(), 64);
  EXPECT_EQ(count(), 0);
  clip->setRect = Rect{0, 0, 64, 64};
  clip->LoadSource("res/four.png");
  http->last().Fail("gone");
  driver.Step();
  EXPECT_EQ(count(), 0);
}

}  // namespace
}  // namespace ui
