/*
 * Exercises the editing model by itself, without a field or a device: insertion under limits,
 * movement, selection, undo and composition. Offsets count UTF-16 units, while the caret stops
 * only between whole characters. Seen writes text, caret and selection into one string, so a
 * single comparison also covers the direction of a selection. The results of inserting, erasing
 * and undoing tell whether anything was done.
 */
#include "platform/draw2d/text/edit/text_editor.h"

#include <gtest/gtest.h>

namespace platform::draw2d {
namespace {

// The text with "|" at the caret and "[" at the other end of a selection.
std::u16string Seen(const TextEditor& editor) {
  std::u16string text = editor.text();
  const bool forward = editor.anchor() < editor.caret();
  // The far end goes in first, since an insertion at the beginning would shift its offset. Without
  // a selection both ends coincide and forward is false, so a single "|" is written.
  text.insert(editor.selectionEnd(), forward ? u"|" : editor.hasSelection() ? u"[" : u"|");
  if (editor.hasSelection()) text.insert(editor.selectionBegin(), forward ? u"[" : u"|");
  return text;
}

TEST(Restriction, TakesCharactersAndRanges) {
  // An empty restriction takes all of the samples. "^" switches to refusing, so "0-9^5" takes 4
  // but not 5, and a restriction that begins with it takes the rest. A hyphen at either end stands
  // for itself, as does a sign behind a backslash.
  const struct {
    const char* restriction;
    std::u32string taken, refused;
  } cases[] = {
      {"", U"a1中 ", U""},      {"0-9", U"059", U"a-"}, {"a-zA-Z_", U"aZ_", U"0^"},
      {"^a-c", U"d中", U"abc"}, {"0-9^5", U"4", U"5a"}, {"\\^\\-\\\\", U"^-\\", U"a"},
      {"-a", U"-a", U"b"},      {"a-", U"a-", U"b"},    {"一-龥", U"中", U"a"},
  };
  for (const auto& [restriction, taken, refused] : cases) {
    const Restriction rule(restriction);
    for (const char32_t c : taken) EXPECT_TRUE(rule.Takes(c)) << restriction << " " << int(c);
    for (const char32_t c : refused) EXPECT_FALSE(rule.Takes(c)) << restriction << " " << int(c);
  }
}

TEST(TextEditor, DropsWhatIsRefusedAndKeepsTheRest) {
  TextEditor editor;
  editor.restriction = Restriction("0-9");
  editor.maxLength = 4;
  editor.SetText(u"a long text of the program");
  editor.SelectAll();
  EXPECT_TRUE(editor.Insert(u"1x2\n3"));
  EXPECT_EQ(Seen(editor), u"123|");
  EXPECT_FALSE(editor.Insert(u"x"));
  EXPECT_TRUE(editor.Insert(u"456"));
  EXPECT_EQ(Seen(editor), u"1234|");
  EXPECT_FALSE(editor.Insert(u"5"));
  // Two of the four characters are replaced, which leaves room for 7 and 8 but not for 9.
  editor.Select(1, 3);
  EXPECT_TRUE(editor.Insert(u"789"));  // room for what it replaces
  EXPECT_EQ(Seen(editor), u"178|4");

  // A character of two units is taken whole or not at all.
  TextEditor pairs;
  pairs.maxLength = 3;
  EXPECT_TRUE(pairs.Insert(u"😀😀"));
  EXPECT_EQ(pairs.text(), u"😀");

  TextEditor lines;
  lines.multiline = true;
  lines.Insert(u"a\r\nb\nc");
  EXPECT_EQ(lines.text(), u"a\nb\nc");
}

TEST(TextEditor, MovesByCharactersAndWords) {
  TextEditor editor;
  editor.SetText(u"go 中文, e\u0301😀");
  // Repeats one move until the caret stays put and gathers the stops; 99 lies beyond the text, so
  // the loop is sure to start. Each walk begins where the one before ended, so their order
  // matters.
  const auto walk = [&](void (TextEditor::*move)(bool, bool), bool word) {
    std::vector<std::size_t> stops;
    for (std::size_t last = 99; editor.caret() != last;) {
      last = editor.caret();
      (editor.*move)(word, false);
      if (editor.caret() != last) stops.push_back(editor.caret());
    }
    return stops;
  };
  using Stops = std::vector<std::size_t>;
  // The accent at 8 belongs to the "e" at 7, and the emoji takes units 9 and 10, so neither 8 nor
  // 10 is a stop.
  EXPECT_EQ(walk(&TextEditor::MoveBack, false), (Stops{9, 7, 6, 5, 4, 3, 2, 1, 0}));
  EXPECT_EQ(walk(&TextEditor::MoveOn, false), (Stops{1, 2, 3, 4, 5, 6, 7, 9, 11}));
  EXPECT_EQ(walk(&TextEditor::MoveBack, true), (Stops{9, 7, 5, 3, 0}));
  EXPECT_EQ(walk(&TextEditor::MoveOn, true), (Stops{3, 5, 7, 9, 11}));

  editor.Select(3, 5);
  editor.MoveBack(false, false);
  EXPECT_EQ(editor.caret(), 3u);  // a selection collapses to its edge
  editor.MoveOn(true, true);
  EXPECT_EQ(editor.selected(), u"中文");
  // A selection is erased as a whole. The erasure by word after it takes "go " along with its
  // blank.
  EXPECT_TRUE(editor.EraseOn());
  EXPECT_TRUE(editor.EraseBack(true));
  EXPECT_EQ(Seen(editor), u"|, e\u0301😀");
  EXPECT_FALSE(editor.EraseBack());
}

TEST(TextEditor, UndoesTypingAtOnceAndTheRestStepByStep) {
  TextEditor editor;
  editor.SetText(u"old ");
  for (const char16_t c : std::u16string(u"new")) editor.Insert({&c, 1});
  editor.Select(0, 3);
  editor.Insert(u"1");
  editor.EraseBack();
  EXPECT_EQ(Seen(editor), u"| new");
  // The three typed letters make one step, the last to be undone. Undoing a replacement brings
  // back the selection too, and SetText leaves no step of its own.
  for (const char16_t* expected : {u"1| new", u"[old| new", u"old |"}) {
    EXPECT_TRUE(editor.Undo());
    EXPECT_EQ(Seen(editor), expected);
  }
  EXPECT_FALSE(editor.Undo());
}

TEST(TextEditor, ComposedTextCountsForNothingUntilItIsCommitted) {
  TextEditor editor;
  editor.maxLength = 3;
  editor.SetText(u"好的");
  editor.Select(0, 1);
  // The composed text is shown in place of the selected character, while text() keeps it. The
  // caret is counted within the composed text, which begins at 0 here.
  editor.Compose(u"ni hao", 2);
  EXPECT_EQ(editor.text(), u"好的");
  EXPECT_EQ(editor.shownText(), u"ni hao的");
  EXPECT_EQ(editor.shownCaret(), 2u);
  // The limit of 3 less the one character that stays leaves room for two, so the third is dropped.
  EXPECT_TRUE(editor.Insert(u"你好吗"));
  EXPECT_FALSE(editor.composing());
  EXPECT_EQ(editor.shownText(), u"你好的");

  editor.Compose(u"zai", 3);
  editor.Compose(u"", 0);  // given up
  EXPECT_EQ(editor.shownText(), u"你好的");
}

}  // namespace
}  // namespace platform::draw2d
