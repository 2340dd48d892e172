// The line of news: what it shows, and for how long.
#include <gtest/gtest.h>

#include "device/device.h"
#include "shell/ticker/c_text_line.h"
#include "tests/support/game.h"

namespace {

using shell::CTextLine;

struct Ticker : testing::Test {
  Ticker() {
    test.Start();
    test.ground.device.layers.stelvoStage->Add(line);
    line->Init(400);
  }
  // Each text with the number of frames for which it showed.
  std::string Watch(int frames) {
    // Writes runs of equal texts, so 300 frames can read "A16 B16 C268 ", and the numbers add up
    // to the frames watched. Anything over 20 bytes is written as "hint".
    std::string seen, last;
    int count = 0;
    for (int i = 0; i <= frames; ++i) {
      if (i < frames) test.driver.Step();
      // One turn more than there are frames, with a text that no test uses, so that the last run
      // is written, too.
      const std::string text = i < frames ? line->getTextShow().text() : "(end)";
      if (text != last && count > 0) {
        seen += (last.size() > 20 ? "hint" : last) + std::to_string(count) + " ";
        count = 0;
      }
      last = text;
      ++count;
    }
    return seen;
  }

  TestGame test;
  // Has to stand before the line, which is built from it.
  shell::Slots slots;
  const base::Ref<CTextLine> line = base::MakeRef<CTextLine>(slots);
};

TEST_F(Ticker, LinesFollowEachOtherAndTheLastOneStays) {
  for (const char* text : {"A", "B", "C"}) line->AppendText(text);
  EXPECT_EQ(Watch(300), "A16 B16 C268 ");
  line->canShowNowTime = true;
  EXPECT_EQ(Watch(5), "hint5 ");
  line->AppendText("D");
  EXPECT_EQ(Watch(160), "D149 hint11 ");
}

TEST_F(Ticker, StylesSayHowLongALineStays) {
  line->AppendText("A", 10);
  line->AppendText("B");
  Watch(5);
  // Clearing drops both A and the waiting B, and the lock holds C, so D waits through all 50
  // frames until Unlock.
  line->AppendText("C", 1, CTextLine::TEXTSTYLE_CLEAR | CTextLine::TEXTSTYLE_LOCK);
  line->AppendText("D");
  EXPECT_EQ(Watch(50), "C50 ");
  line->Unlock();
  EXPECT_EQ(Watch(3), "D3 ");
}

TEST_F(Ticker, TheTipComesBackAfterOtherLines) {
  line->canShowNowTime = true;
  for (int i = 0; i < 2; ++i) line->AppendTipText("tip");
  EXPECT_EQ(Watch(200), "tip200 ");
  line->AppendText("A");
  line->AppendText("B");
  EXPECT_EQ(Watch(200), "A16 B16 tip168 ");
  // A tip of one blank shows as a blank, so the result reads blank, 17, blank before the hint
  // takes over.
  line->AppendTipText(" ");
  EXPECT_EQ(Watch(20), " 17 hint3 ");
}

TEST_F(Ticker, RisesFromBelowTheStrip) {
  const auto top = [this](const char* text) { return test.driver.Find(text).at(0).area.y; };
  line->AppendText("A");
  line->AppendText("B");
  test.driver.Step(2);
  const double rest = top("A");
  // After 17 frames A has had its 16 and moves up out of the strip while B is still well below.
  // Twelve more bring B to the place where A had rested.
  test.driver.Step(15);
  EXPECT_GT(top("B"), rest + 20);
  EXPECT_LT(top("A"), rest);
  test.driver.Step(12);
  EXPECT_EQ(top("B"), rest);
}

TEST_F(Ticker, EndsALineThatIsTooLong) {
  const auto shown = [this](const std::string& text) {
    line->AppendText(text, 1, CTextLine::TEXTSTYLE_CLEAR);
    test.driver.Step();
    return line->getTextShow().text();
  };
  const std::string name = "<font color='#FFB545'>一二三四五六七八九十</font>",
                    fits = "甲乙丙丁戊己庚辛";
  // 18 * 22 is 396 and fits into 400; a nineteenth letter would need 418. The font tag takes no
  // room.
  EXPECT_EQ(shown(name + fits), "一二三四五六七八九十" + fits) << "18 letters of 22 units";
  EXPECT_EQ(shown(name + fits + "壬癸子丑"), "一二三四五六七八九十甲乙丙丁戊己庚…");
  // The cut falls inside the second tag's text: 17 letters stay, and the dots take the eighteenth
  // place.
  EXPECT_EQ(shown(name + name), "一二三四五六七八九十一二三四五六七…");
  EXPECT_LE(test.driver.Find("一二三四五六七八九十一二三四五六七…").at(0).area.width, 400);
}

TEST_F(Ticker, TellsTheFirstFaceInWords) {
  slots.chat.GetIconDesc = [](std::string_view face) { return "[" + std::string(face) + "]"; };
  line->AppendText(R"(a<img src="class_smile_1"></img>b)");
  test.driver.Step();
  EXPECT_EQ(line->getTextShow().text(), "a[smile_1]b");
}

}  // namespace
