/*
 * Builds paragraphs from markup and checks their pictures, their limits, what taps report and
 * which clips play. Each test makes a Flow, which puts a TextFlow on a stage that the driver
 * renders, so that taps and steps given to the driver reach the paragraphs. A paragraph from Make
 * can be measured by itself; tests that need it on the stage use Add, which also appends it.
 */
#include "platform/draw2d/text/paragraphs/text_flow.h"

#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "platform/app/driver.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/texture/picture.h"
#include "platform/draw2d/tree/frame_clip.h"
#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

struct Flow {
  // Every file name yields the same picture of 320 x 80. Its four frames are 80 x 80 each, and the
  // scale of 0.5 shows them as 40 x 40.
  SymbolLibrary library{[](std::string_view) { return EncodePng(Bitmap(320, 80, 0xFF102030)); }};
  // Has to stand before stage, whose initializer uses driver.app: members are made in the order of
  // their declaration.
  app::Driver driver;
  const Ref<Stage2D> stage =
      MakeRef<Stage2D>("classic", driver.app, app::PointerStep::ClassicNodes);
  Ref<TextFlow> flow;

  Flow() {
    library.Add(base::ParseJson(
        R"({"face": {"kind": "clip", "file": "x", "frames": 4, "fps": 30, "scale": 0.5}})"));
    flow = MakeRef<TextFlow>(library, 600, TextFormat{.size = 24, .leading = 6});
    driver.app.loop.renderers.Insert(stage);
    stage->root->Add(flow);
  }
  ~Flow() { driver.app.loop.renderers.Remove(stage.get()); }
  Ref<Paragraph> Add(std::string_view markup) {
    const auto paragraph = flow->Make(markup);
    flow->Append(paragraph);
    return paragraph;
  }
};

TEST(TextFlow, PutsLivePicturesIntoTheMiddleOfTheirLines) {
  Flow test;
  const double line = test.flow->Make("x")->textHeight();
  struct Case {
    const char* markup;
    std::size_t pictures;
    double width, height;  // of the first one
    bool tall;             // the picture stretches its line
  } const cases[] = {
      {"a<img src=\"class_face\"></img>b", 1, 40, 40, true},
      {"a<img src='class_face' width='20' height='10'>", 1, 20, 10, false},
      {"a<img src='class_nobody'>b<img src='other'>", 0, 0, 0, false},
      {"a<br>", 0, 0, 0, false},  // no second line
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.markup);
    const auto paragraph = test.flow->Make(c.markup);
    EXPECT_EQ(paragraph->textHeight() > line, c.tall);
    ASSERT_EQ(paragraph->pictures().size(), c.pictures);
    if (c.pictures == 0) continue;
    const Rect picture = paragraph->pictures()[0]->Bounds(paragraph.get());
    EXPECT_EQ(picture.width, c.width);
    EXPECT_EQ(picture.height, c.height);
    EXPECT_GT(picture.x, 5);
    EXPECT_NEAR(picture.y + c.height / 2, paragraph->textHeight() / 2, 1);
  }
}

TEST(TextFlow, BoundsWhatOthersWrite) {
  Flow test;
  std::string faces;
  for (int i = 0; i < 300; ++i) faces += "<img src='class_face'>";
  EXPECT_EQ(test.flow->Make(faces)->pictures().size(), 200u);
  std::string text;
  while (text.size() < 100'000) text += "很";
  const std::string shown = test.flow->Make(text)->shownText();
  // Each character takes 3 bytes in UTF-8 and 65535 is 3 x 21845, so the cut falls between two
  // characters.
  EXPECT_EQ(shown, text.substr(0, 65535));  // whole characters
}

TEST(TextFlow, TellsWhatWasTappedAndNotWhatWasDragged) {
  Flow test;
  const auto first = test.Add("one");
  const auto second =
      test.Add("<a href='event:7|a'>name <img src='class_face'></a> plain <img src='class_face'>");
  std::string heard;
  test.flow->tapped = {test.flow.get(), [&](const Paragraph::Hit& hit) {
                         heard += hit.link + (hit.picture ? "+" + hit.picture->name : "") + ";";
                       }};
  const auto at = [&](int picture) {
    const Rect area = second->pictures()[picture]->Bounds();
    return app::SurfacePoint{area.x + 20, area.y + 20};
  };
  const double middle = second->y() + second->textHeight() / 2;
  // The first three taps meet the linked text, the picture in the link and the picture without
  // one. The next lands 30 left of the second picture, on plain text, and the one after it on the
  // first paragraph; neither is heard. Nor is the press that moves by 20 before its release.
  test.driver.Tap({10, middle});
  test.driver.Tap(at(0));
  test.driver.Tap(at(1));
  test.driver.Tap({at(1).x - 50, middle});
  test.driver.Tap({10, 10});
  test.driver.Press({10, middle});
  test.driver.Move({30, middle});
  test.driver.Release({30, middle});
  EXPECT_EQ(heard, "event:7|a;event:7|a+face;+face;");

  // A link that spans lines is one.
  test.flow->Clear();
  heard.clear();
  const auto wrapped =
      test.Add("很长的话很长的话很长的话很长的话<a href='x'>很长的话很长的话很长的话</a>");
  // The line has 28 characters of 24, thus 672 in a width of 600, and the link starts at the 17th.
  // One tap meets it near the end of the first line, the other at the start of the last.
  test.driver.Tap({560, 10});
  test.driver.Tap({10, wrapped->textHeight() - 10});
  EXPECT_EQ(heard, "x;x;");
}

TEST(TextFlow, OnlyPicturesInSightMove) {
  Flow test;
  std::vector<Ref<Paragraph>> lines;
  for (int i = 0; i < 20; ++i) lines.push_back(test.Add("<img src='class_face'>"));
  const auto clip = [&](int line) { return lines[line]->pictures()[0].as<FrameClip>(); };
  clip(1)->Stop();  // it stands by itself
  test.flow->SetScroll(Rect{0, 0, 600, 100});
  test.driver.Step(3);
  EXPECT_TRUE(clip(0)->playing());
  EXPECT_FALSE(clip(19)->playing());
  test.flow->SetScroll(Rect{0, test.flow->textHeight() - 100, 600, 100});
  test.driver.Step(3);
  EXPECT_FALSE(clip(0)->playing());
  EXPECT_TRUE(clip(19)->playing());
  // Without an area to scroll in, clips play again, but not the one that was stopped by hand: the
  // flow must not start what it did not halt.
  test.flow->SetScroll({});
  test.driver.Step(3);
  EXPECT_TRUE(clip(0)->playing());
  EXPECT_FALSE(clip(1)->playing());
}

}  // namespace
}  // namespace platform::draw2d
