/*
 * Checks lines of text that take turns by sliding, with the driver's clock deciding when. The
 * fixture shows three lines before each test begins, so times count from there, and Shown reads
 * the line that rests at 0.
 */
#include "base/codec/json.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/widgets/texts/sl_text_change_show.h"

namespace ui {
namespace {

struct Lines : WidgetTest {
  const Ref<SLTextChangeShow> lines = Show<SLTextChangeShow>(
      {2, base::ParseJson(R"([{"text": "一"}, {"text": "二二"}, {"text": "三"}])"), 0.5});
  // The line that shows alone, or "".
  std::string Shown() const {
    for (const auto& line : lines->children()) {
      if (line->y() == 0) return line.as<SLTextfield>()->text();
    }
    return "";
  }
};

TEST_F(Lines, TakeTurns) {
  EXPECT_EQ(Shown(), "一");
  driver.Advance(1990);
  EXPECT_EQ(Shown(), "一");
  // The turn begins at 2000 and slides for 500, so 2290 is in the midst of it.
  driver.Advance(300);
  EXPECT_EQ(Shown(), "") << "they slide";
  lines->SetProperty("textArr", Value::List({"not now"}));
  driver.Advance(400);
  EXPECT_EQ(Shown(), "二二");
  driver.Advance(4000);
  // Turns begin at 2000, 4000 and 6000, so at 6690 the third has brought back the first line.
  EXPECT_EQ(Shown(), "一");
  driver.clock.Stall(60'000);
  driver.Advance(1000);
  EXPECT_EQ(Shown(), "二二") << "one step for the whole minute";
}

TEST_F(Lines, StartAgainWithOtherTexts) {
  driver.Advance(2700);
  lines->SetProperty("textArr", Value::List({"a", "b"}));
  EXPECT_EQ(Shown(), "a");
  driver.Advance(2700);
  EXPECT_EQ(Shown(), "b");
  lines->Stop();
  lines->SetText(1, "c");
  driver.Advance(9000);
  // Once stopped, the first line is back in place and stays.
  EXPECT_EQ(Shown(), "a");
  lines->Start();
  driver.Advance(2700);
  EXPECT_EQ(Shown(), "c");

  const auto alone = Show<SLTextChangeShow>({1, base::ParseJson(R"([{"text": "alone"}])")});
  driver.Advance(5000);
  EXPECT_EQ(alone->at(0)->y(), 0);
}

}  // namespace
}  // namespace ui
