/*
 * Reads markup into styled text and compares the runs with a compact notation, so that one string
 * shows both the format and the extent of each run. Tables pair the input with the expected
 * notation for tags, entities, paragraphs and malformed markup. The last test passes markup
 * through CloseMarkup first and checks that text appended to it keeps clear of its formats.
 */
#include "platform/draw2d/text/layout/markup.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "base/text/text.h"

namespace platform::draw2d {
namespace {

// Each run as its text, behind what sets it apart: "a(b,#ff0000)c".
std::string Describe(const StyledText& text) {
  std::string all;
  // A run stores only its end and begins where the one before it ended, so the runs have to be in
  // order.
  std::size_t begin = 0;
  for (const TextRun& run : text.runs) {
    const TextFormat& format = run.format;
    std::string look;
    if (format.bold) look += "b,";
    if (format.italic) look += "i,";
    if (format.underline) look += "u,";
    if (format.colour) look += fmt::format("#{:06x},", *format.colour);
    if (format.size) look += fmt::format("{},", *format.size);
    if (format.font) look += *format.font + ",";
    if (format.align) look += std::string(WordOf(*format.align)) + ",";
    if (!run.link.empty()) look += "to " + run.link + ",";
    if (!run.picture.source.empty()) {
      const InlinePicture& picture = run.picture;
      look += fmt::format("{} {}x{},", picture.source, picture.width, picture.height);
    }
    // The last comma becomes the colon before the text; a run with nothing set gets no prefix.
    if (!look.empty()) look.back() = ':';
    const std::u16string units = text.units.substr(begin, run.end - begin);
    all += "[" + look + base::ToUtf8(units) + "]";
    begin = run.end;
  }
  // The last run has to reach the end of the text, or some units would have no format.
  EXPECT_EQ(begin, text.units.size());
  return all;
}

TEST(Markup, ReadsWhatTextsAreWrittenIn) {
  const std::pair<const char*, const char*> cases[] = {
      {"", "[]"},
      {"plain", "[plain]"},
      {"a<b>b<i>c</i></b>d", "[a][b:b][b,i:c][d]"},
      {"<FONT COLOR='#FF0000' size=\"30\" Face=Arial>x</Font>", "[#ff0000,30,Arial:x]"},
      {"<font color=#0>x</font><font color='0x00ff00'size='0'>y</font>", "[#000000:x][#00ff00:y]"},
      {"<u>a<br/>b</u>", "[u:a\nb]"},
      {"<p align='center'>a</p><p>b</p>", "[center:a\n][b]"},
      {"a<p>b</p>c", "[a\n][b\n][c]"},
      {"<a href='event:x&amp;1'>go</a>", "[to event:x&1:go]"},
      {"a<img src='class_Face' width='20' height='30'>b", "[a][class_Face 20x30:\uFFFC][b]"},
      // Entities, known and not.
      {"&lt;b&gt; &amp;lt; &quot;&apos;&#65;&#x4e2d;", "[<b> &lt; \"'A中]"},
      {"&copy; & &#0; &#xD800; &;", "[&copy; & &#0; &#xD800; &;]"},
      // Blanks and line breaks stay as they are written.
      {"a        b\r\nc", "[a        b\r\nc]"},
      // Unknown tags vanish; what opens no tag is text.
      {"<span class='>'>a</span><!b", "[a][<!b]"},
      {"1 < 2 <3 <中> <", "[1 < 2 <3 <中> <]"},
      // Broken markup.
      {"<b>a", "[b:a]"},
      {"a</b></i>b", "[ab]"},
      {"<b><i>a</b>b</i>c", "[b,i:a][bc]"},
      {"<b", "[<b]"},
      {"<font color='#ff0000>x</font>", "[<font color='#ff0000>x]"},
      {"<font color='red' size='big'>x", "[#000000:x]"},
  };
  // A paragraph breaks the line only where other text adjoins it, so "a<p>b</p>c" has two breaks
  // and a final paragraph has none after it. A closing tag also ends what was opened inside it: in
  // "<b><i>a</b>b</i>c" the italics end with the bold, and the later "</i>" does nothing. An
  // unreadable colour counts as black, while an unreadable or zero size is ignored.
  for (const auto& [markup, expected] : cases) {
    EXPECT_EQ(Describe(ReadMarkup(markup, {})), expected) << markup;
  }
}

TEST(Markup, GoesNoDeeperThanItShould) {
  std::string markup;
  // The sizes run from 1 to 1000, yet "x" gets 32, the size of the 32nd tag; tags nested deeper
  // leave the format alone. Once all are closed, "y" is plain again.
  for (int i = 0; i < 1000; ++i) markup += "<font size='" + std::to_string(i + 1) + "'>";
  markup += "x";
  for (int i = 0; i < 1000; ++i) markup += "</font>";
  EXPECT_EQ(Describe(ReadMarkup(markup + "y", {})), "[32:x][y]");
}

TEST(Markup, ThatIsClosedLeavesWhatFollowsAlone) {
  const std::pair<const char*, const char*> cases[] = {
      {"a", "[a+]"},
      {"<b>a</b>", "[b:a][+]"},
      {"<font color='#FF0000'><b>a", "[b,#ff0000:a][+]"},
      {"<b><i>a</b>", "[b,i:a][+]"},
      {"a<font color=\"", "[a<font color=\"+]"},
      {"1 < 2 &amp; 3", "[1 < 2 & 3+]"},
      {"a<", "[a<+]"},
  };
  for (const auto& [markup, read] : cases) {
    // The "+" stands for whatever text comes next. It forms a run of its own where a format had to
    // be ended, and joins the run before it where there was none. An unfinished tag such as "a<"
    // must not swallow it either.
    EXPECT_EQ(Describe(ReadMarkup(CloseMarkup(markup) + "+", {})), read) << markup;
  }
}

}  // namespace
}  // namespace platform::draw2d
