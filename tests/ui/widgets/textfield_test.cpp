/*
 * Checks text fields: the size of their box, when a new look takes effect, filters, passwords and
 * pictures in place of letters. Expected sizes are measured with the field's own format, so that
 * they hold for whatever font is there. Field reaches the drawn text inside the widget, which may
 * differ from the text that the widget was given.
 */
#include "ui/widgets/texts/sl_textfield.h"

#include "base/codec/codec.h"
#include "platform/draw2d/text/measure.h"
#include "tests/ui/widgets/fixture.h"

namespace ui {
namespace {

using platform::draw2d::TextField;

struct Texts : WidgetTest {
  static const TextField& Field(const SLTextfield& text) {
    return *text.at(0).as<TextField>().get();
  }
};

TEST_F(Texts, HaveABoxAroundThem) {
  const auto markup = Show<SLTextfield>({"<b>金币</b> 5110"});
  const auto plain = Show<SLTextfield>({"金币 5110", true});
  const auto text = platform::draw2d::Measure("金币 5110", plain->textformat());
  EXPECT_EQ(Field(*markup).text(), "金币 5110");
  // The tags are gone from the text, and the box adds 4 to the measured height.
  EXPECT_EQ(markup->height(), text.height + 4);
  EXPECT_EQ(Field(*plain).width(), text.width + 9);
  EXPECT_EQ(Field(*plain).height(), text.height + 9);
  EXPECT_EQ(plain->width(), text.width + 2) << "to the end of the letters";

  plain->SetProperty("textWidth", 200);
  plain->SetProperty("textHeight", 50);
  // Sizes that were set win over the measured ones when the text is laid out again.
  plain->SetText("other");
  EXPECT_EQ(Field(*plain).width(), 200);
  EXPECT_EQ(Field(*plain).height(), 50);

  markup->SetText("");
  EXPECT_EQ(markup->width(), platform::draw2d::Measure(" ", markup->textformat()).width + 4);
}

TEST_F(Texts, TakeTheirLookWithTheNextText) {
  const auto text = Show<SLTextfield>({"12"});
  const double before = text->width();
  text->SetText("12");
  text->SetProperty("fontSize", 24);
  EXPECT_EQ(text->width(), before);
  // The same text must not be skipped as unchanged, because this call is what applies the new
  // size.
  text->SetText("12");
  EXPECT_GT(text->width(), before);
  text->CallMethod("SetFormat", std::vector{Value::List({Value::List({"color", "0xFF0000"})})});
  EXPECT_EQ(*text->textformat().colour, 0xFF0000u);
  // The colour is added to the format; the size set earlier stays.
  EXPECT_EQ(*text->textformat().size, 24);
}

TEST_F(Texts, HaveFiltersByName) {
  const auto text = Show<SLTextfield>({"12"});
  text->SetProperty("textFilters", Value::List({"GlowFilters_Coffee", "nobody's"}));
  text->SetProperty("filters", "ColorMatrixFilter_Grey");
  // One known name from each property; the unknown one is passed over without an error.
  EXPECT_EQ(Field(*text).effects().size(), 2u);
  text->SetProperty("filters", "");
  EXPECT_EQ(Field(*text).effects().size(), 1u);
}

TEST_F(Texts, OfPlayersAreShownAsTyped) {
  const auto text = Show<SLTextfield>({});
  text->markup = false;
  text->SetText("a<b>c");
  EXPECT_EQ(Field(*text).text(), "a<b>c");
  text->SetDisplayAsPassword(true);
  text->SetText("a<b>c");
  // Each of the five characters typed, brackets included, becomes a dot, while the widget still
  // gives back the real text.
  EXPECT_EQ(Field(*text).text(), "●●●●●");
  EXPECT_EQ(text->text(), "a<b>c");
}

TEST_F(Texts, MayBePictures) {
  Paint({{base::Md5("背包").c_str(), 90, 40}});
  const auto text = Show<SLTextfield>({});
  text->textToImage = true;
  text->SetText("背包");
  EXPECT_EQ(text->width(), 90);
  text->SetText("商店");
  // There is no picture for this text, so letters take over, and the old picture must be gone for
  // the count to be 1.
  EXPECT_NE(text->width(), 90);
  EXPECT_EQ(text->count(), 1);
}

}  // namespace
}  // namespace ui
