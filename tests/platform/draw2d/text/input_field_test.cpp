/*
 * Drives editable text fields through a simulated app: taps, keys, typed and composed text enter
 * at the driver, and the tests read back text, caret, selection and focus. The fixture puts two
 * fields on one stage and gathers the names of their events in one string, so that order is
 * checked along with occurrence. Typing reaches the field that has the focus, which a test first
 * gives by a press or by Focus().
 */
#include "platform/draw2d/text/input_field.h"

#include <gtest/gtest.h>

#include "platform/app/driver.h"
#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

namespace key = app::key;

class InputFieldTest : public testing::Test {
 protected:
  InputFieldTest() {
    driver.app.loop.renderers.top = stage;
    name = Add(100);
    other = Add(200);
  }
  // The body runs before the members are destroyed, so the loop lets go of the stage while both
  // still exist.
  ~InputFieldTest() override { driver.app.loop.renderers.top = nullptr; }

  Ref<InputField> Add(double y) {
    auto field = MakeRef<InputField>(driver.app, 200, 40);
    field->SetDefaultFormat({.size = 20});
    field->SetPosition(100, y);
    for (const base::Name event :
         {event::kChange, event::kFocusIn, event::kFocusOut, event::kKeyDown}) {
      field->Listen(event, [this, event](base::Event&) { heard += event.text() + " "; });
    }
    stage->root->Add(field);
    return field;
  }

  // Declared first and so destroyed last, because the listeners of the fields write into it. The
  // driver likewise has to precede the stage, whose initialiser uses it.
  std::string heard;
  app::Driver driver;
  Ref<Stage2D> stage = MakeRef<Stage2D>("classic", driver.app, app::PointerStep::ClassicNodes);
  Ref<InputField> name, other;
};

TEST_F(InputFieldTest, TakesComposedChineseUpToItsLimit) {
  name->SetMaxChars(4);
  driver.Tap({110, 110});
  driver.Compose("an quan wu");
  EXPECT_EQ(name->text(), "");
  EXPECT_GT(name->textWidth(), 60);  // but it is to be seen
  // Five characters meet a limit of 4, so the last one is dropped.
  driver.Type("安全屋真好");
  EXPECT_EQ(name->text(), "安全屋真");
  // The committed text goes in a single undo step, and the key is heard before the change it
  // causes.
  driver.Key('Z', true);
  EXPECT_EQ(name->text(), "");
  EXPECT_EQ(heard, "focusIn change keyDown change ");
}

TEST_F(InputFieldTest, OneFieldHasTheFocus) {
  name->Focus();
  driver.Tap({110, 210});
  driver.Type("x");
  EXPECT_EQ(other->text(), "x");
  driver.Tap({600, 500});  // a press elsewhere changes nothing
  EXPECT_TRUE(other->focused());
  other->RemoveFromParent();
  EXPECT_FALSE(other->focused());
  driver.Type("y");
  EXPECT_EQ(name->text() + other->text(), "x");
  EXPECT_EQ(heard, "focusIn focusOut focusIn change focusOut ");

  int back = 0;
  driver.app.lifecycle.Listen("Keyboard_Back", [&](base::Event&) { ++back; });
  name->Focus();
  // The focused field uses up the first Escape to give up its focus. Only the second one, with no
  // field focused, arrives as Keyboard_Back.
  driver.Key(key::kEscape);
  EXPECT_FALSE(name->focused());
  EXPECT_EQ(back, 0);
  driver.Key(key::kEscape);
  EXPECT_EQ(back, 1);
}

TEST_F(InputFieldTest, EditsLikeEveryField) {
  name->Focus();
  name->SetText("ab cd");  // by the program: no change is told
  EXPECT_EQ(heard, "focusIn ");
  // Selects from the end back over one word, so the copy takes "cd"; pasted at the start it gives
  // "cdab cd".
  driver.Key(key::kLeft, true, true);
  driver.Key('C', true);
  driver.Key(key::kHome);
  driver.Key('V', true);
  EXPECT_EQ(name->text(), "cdab cd");
  driver.Key(key::kEnter);
  EXPECT_EQ(name->text(), "cdab cd");  // one line
  name->SetMultiline(true);
  driver.Key(key::kEnter);
  EXPECT_EQ(name->text(), "cd\nab cd");
  driver.Key(key::kUp);
  driver.Key(key::kEnd);
  EXPECT_EQ(name->caret(), 2);

  // A password field lets nothing be cut: the text stays whole, and the clipboard still holds the
  // "cd" copied before.
  name->SetDisplayAsPassword(true);
  driver.Key('A', true);
  driver.Key('X', true);
  EXPECT_EQ(name->text(), "cd\nab cd");
  EXPECT_EQ(driver.app.device.clipboard(), "cd");
}

TEST_F(InputFieldTest, WalksThroughWrappedLines) {
  name->SetMultiline(true);
  name->SetWordWrap(true);
  name->SetText("一二三四五六七八九十一二三");  // nine characters fit
  name->Focus();
  // The lines cover 0 to 9 and 9 to 13, so caret 9 is both the end of the first and the start of
  // the second. The field has to remember which is meant: after End on the first line, Home leads
  // to 0, and Down leads to 13 even with Shift pressed in between.
  const std::pair<int, int> steps[] = {{key::kHome, 9},  {key::kUp, 0},   {key::kEnd, 9},
                                       {key::kHome, 0},  {key::kEnd, 9},  {key::kShift, 9},
                                       {key::kDown, 13}, {key::kHome, 9}, {key::kRight, 10},
                                       {key::kUp, 1},    {key::kUp, 0}};
  for (const auto& [code, caret] : steps) {
    driver.Key(code);
    EXPECT_EQ(name->caret(), caret) << code;
  }
}

TEST_F(InputFieldTest, SelectsByMouseAndScrollsToTheCaret) {
  name->SetText("一二三四五六七八九十一二三");
  driver.Press({104, 110});
  driver.Move({143, 110});
  driver.Release({143, 110});
  // This move comes after the release and must not extend the selection. The drag covered 143 -
  // 104 = 39, about two characters of 20.
  driver.Move({180, 110});
  EXPECT_EQ(name->selectionBegin(), 0);
  EXPECT_EQ(name->selectionEnd(), 2);
  driver.Key(key::kEnd);
  const app::SurfaceRect caret = driver.app.textEntry.caret();
  // Thirteen characters of 20 are 260 wide in a field of 200, so the text scrolls until the caret
  // is just inside the right edge at 100 + 200 = 300. The tap at 290 then hits the scrolled end.
  EXPECT_GT(caret.x, 280);
  EXPECT_LE(caret.x + caret.width, 300);
  driver.Tap({290, 110});
  EXPECT_EQ(name->caret(), 13);
}

}  // namespace
}  // namespace platform::draw2d
