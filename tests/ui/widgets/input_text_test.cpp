// What was typed, in a screen, and the two editors in which it is typed.
#include "base/codec/json.h"
#include "platform/draw2d/text/input_field.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/widgets/typing/sl_input_text_field.h"

namespace ui {
namespace {

namespace key = platform::app::key;
using platform::app::SurfacePoint;

struct InputTexts : WidgetTest {
  std::vector<std::string> heard;
  const Value hear = Value::FunctionOf([this](std::span<const Value> text) {
    heard.push_back(text[0].toText());
    return Value();
  });

  // The item reports a confirmed text through hear. SetProperty says whether it knows the name, so
  // a misspelt property fails here.
  Ref<SLInputTextField> Make(std::initializer_list<std::pair<const char*, Value>> properties = {}) {
    const auto item = Show<SLInputTextField>({true, Value(), Value(), hear});
    for (const auto& [name, value] : properties)
      EXPECT_TRUE(item->SetProperty(name, value)) << name;
    return item;
  }
  // Goes to the item directly and not through the driver. With endsThere false the finger was
  // lifted elsewhere. The step gives the editor time to appear.
  void Tap(const Ref<SLInputTextField>& item, bool endsThere = true) {
    item->TouchEventCallback(SLMouseEvent::TYPE_DOWN, 0, 0, true);
    item->TouchEventCallback(SLMouseEvent::TYPE_UP, 0, 0, endsThere);
    driver.Step();
  }
  // Holds for an item without border and back: with them the text is the third child, and this
  // cast would meet something else.
  static const SLTextfield& TextOf(const SLInputTextField& item) {
    return *item.at(1).as<SLTextfield>().get();
  }
  bool open() const { return !driver.Find("inputOverlay").empty(); }
  SurfacePoint At(std::string_view name) const {
    const auto found = driver.Find(name);
    if (found.empty()) throw std::runtime_error("not there: " + std::string(name));
    return {found[0].area.x + found[0].area.width / 2, found[0].area.y + found[0].area.height / 2};
  }
};

TEST_F(InputTexts, ShowTheTipWhileEmpty) {
  const auto item = Make({{"inputTip", "your name"}, {"width", 200}, {"height", 40}});
  // The tip stays on the stage when it is hidden, so it is looked up again and asked whether it is
  // visible.
  const auto tip = [&] { return driver.Find("your name").at(0).visible; };
  EXPECT_TRUE(tip());
  item->SetText("a<b>c");
  EXPECT_FALSE(tip());
  EXPECT_EQ(driver.Find("a<b>c").size(), 1u) << "not read as markup";
  item->SetText("");
  EXPECT_TRUE(tip());
  EXPECT_EQ(item->width(), 200);
  EXPECT_EQ(item->height(), 40);

  item->SetProperty("displayAsPassword", true);
  item->SetText("abc");
  EXPECT_EQ(driver.Find("●●●").size(), 1u);
  // The dots are only shown; the item still gives out the real text.
  EXPECT_EQ(item->GetProperty("text").text(), "abc");
  item->SetProperty("displayAsPassword", false);
  EXPECT_TRUE(item->isSecret()) << "the player looks at it, and nobody else";
}

TEST_F(InputTexts, StandInTheirRoom) {
  const std::string longText(60, 'm');
  // The "?" stands for an unknown layout, which is expected to behave like left.
  for (const char* layout : {"left", "center", "right", "?"}) {
    const auto item = Make({{"width", 100}, {"layout", layout}});
    item->SetText("m");
    const auto& text = TextOf(*item);
    const double width = text.width();
    EXPECT_FALSE(text.clip());
    // There is a margin of 5 on both sides. The middle is cut to whole numbers: a text 17.4 wide
    // gives (100 - 17) / 2 = 41 instead of 41.3, which the tolerance of 0.6 below allows.
    const double places[] = {5, double((100 - int(width)) / 2), 95 - width};
    const int place = layout == std::string("center") ? 1 : layout == std::string("right") ? 2 : 0;
    EXPECT_NEAR(text.x(), places[place], 0.6) << layout;

    item->SetText(longText);
    ASSERT_TRUE(text.clip());
    // The room of 100 without its two margins.
    EXPECT_EQ(text.clip()->width, 90);
    EXPECT_EQ(text.x() + text.clip()->x, 5) << "the window stands still";
    // Left and middle show the beginning of a long text. On the right, a text 600 wide has its
    // window at 500 and itself stands at -495, which again makes 5.
    EXPECT_EQ(text.clip()->x, place == 2 ? text.width() - 100 : 0);
    item->Dispose();
  }
}

TEST_F(InputTexts, HaveABorderAndABack) {
  // Both numbers are the same white, 0xFFFFFF, with an alpha of zero.
  const auto item = Make({{"border", 0xFFFFFF}, {"backColor", 16777215}});
  EXPECT_EQ(item->count(), 3) << "a colour without alpha is none";
  item->SetProperty("border", 0xFF102030);
  item->SetProperty("backColor", 0xFF102030);
  EXPECT_EQ(item->count(), 8);
  item->autoSize = true;
  item->SetText("some words");
  const double wide = item->width();
  // With a back and a border the text has moved to index 2. The back is wider than it by the two
  // margins of 5.
  EXPECT_EQ(item->at(0)->width(), item->at(2).as<SLTextfield>()->width() + 10);
  item->SetText("some");
  EXPECT_LT(item->width(), wide) << "what takes touches shrinks too";

  // Init after Dispose has to begin afresh, without the border, the back and autoSize.
  item->Dispose();
  item->Init({});
  EXPECT_EQ(item->count(), 3);
  EXPECT_FALSE(item->autoSize);
}

TEST_F(InputTexts, AreTypedInADialog) {
  const auto item = Make({{"maxChars", 4}, {"inputInfo", "Who are you?"}});
  item->SetText("小");
  Tap(item);
  EXPECT_EQ(driver.Find("Who are you?").size(), 1u);
  // Letters still being composed are not part of the text, so "mao" leaves no trace in the result.
  driver.Compose("mao");
  driver.Type("猫和一只狗");
  driver.Key(key::kEnter);
  // The text that was there counts too: with 小 in place, three of the five typed characters fit
  // into maxChars.
  EXPECT_EQ(item->text(), "小猫和一");
  EXPECT_EQ(heard, std::vector<std::string>{"小猫和一"});
  EXPECT_FALSE(open());

  Tap(item);
  driver.Type("!");
  driver.Key(key::kEscape);
  EXPECT_EQ(item->text(), "小猫和一");
  EXPECT_EQ(heard.size(), 1u) << "a cancelled edit is none";
  EXPECT_FALSE(open());

  Tap(item, false);
  EXPECT_FALSE(open()) << "the finger went elsewhere, or was taken away";

  // An item that takes no input ignores even a complete tap.
  item->input = false;
  Tap(item);
  EXPECT_FALSE(open());
}

TEST_F(InputTexts, CloseOnlyTheEditorThatTheyOpened) {
  const auto item = Make();
  const auto other = Make();
  Tap(item);
  // This item did not open the editor, so its end must leave the editor alone.
  other->Dispose();
  EXPECT_TRUE(open());
  item->Dispose();
  EXPECT_FALSE(open());
}

TEST_F(InputTexts, MayCloseTheirScreen) {
  Ref<SLInputTextField> item;
  // The callback needs the item that it is given to, so it refers to the variable, which is filled
  // afterwards.
  const Value close = Value::FunctionOf([&](std::span<const Value>) {
    item->Dispose();
    return Value();
  });
  item = Show<SLInputTextField>({true, Value(), Value(), close});
  item->autoSize = true;
  Tap(item);
  driver.Type("x");
  driver.Key(key::kEnter);
  // The callback has emptied the item, and the confirmed "x" must not be written into it
  // afterwards.
  EXPECT_EQ(item->text(), "");
  EXPECT_FALSE(open());
}

// ---- The editors, as screens ask for them

struct Editors : InputTexts {
  std::vector<std::string> answers;

  // Replaces any callBack in the box, so that the answers end up in the list.
  void Open(core::InputBox box = {}) {
    box.callBack = [this](const std::string& text, bool confirmed) {
      answers.push_back(text + (confirmed ? " yes" : " no"));
    };
    game.ShowInputTextBox(box);
    driver.Step();
  }
  // Takes the answer out, so a second call shows whether another one came later.
  std::string Answer() {
    EXPECT_LE(answers.size(), 1u) << "one showing, one answer";
    return answers.empty() ? "" : std::exchange(answers, {}).back();
  }
};

TEST_F(Editors, EndWithAnyTap) {
  // Close to the right edge of the 1136 wide window, away from the dialog.
  const SurfacePoint beside{1130, 320};
  struct Case {
    const char* name;
    std::function<void()> act;
    std::string answer;
  };
  const auto drag = [this](SurfacePoint from, SurfacePoint to) {
    driver.Press(from);
    driver.Move(to);
    driver.Release(to);
  };
  // An empty answer means that the editor stays open. A tap beside the dialog confirms, while a
  // drag between two places does neither.
  const Case cases[] = {
      {"confirm", [&] { driver.Tap(At("sure")); }, "x yes"},
      {"cancel", [&] { driver.Tap(At("cancel")); }, "x no"},
      {"beside", [&] { driver.Tap(beside); }, "x yes"},
      {"from one button to the other", [&] { drag(At("cancel"), At("sure")); }, ""},
      {"out of the field", [&] { drag(At("x"), beside); }, ""},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    Open({.text = "x"});
    each.act();
    EXPECT_EQ(Answer(), each.answer);
    EXPECT_EQ(open(), each.answer.empty());
    // Clears the stage for the next case. Closing in this way must not answer, not even for an
    // editor that was still open.
    game.HideInputTextBox();
    EXPECT_EQ(Answer(), "");
  }
}

TEST_F(Editors, HoldTouchesOffWhatLiesBelow) {
  int clicks = 0;
  // As large as the window, so a touch that got through would click wherever it fell.
  Paint({{"picture", 1136, 640}});
  maker.MakeSLUIByConfig(
      "below",
      base::ParseJson(R"([{"type": "add", "key": "all", "className": "picture", "event": 1}])"), {},
      {}, [&](const ItemTouch& touch) { clicks += touch.type == SLMouseEvent::TYPE_CLICK; });
  driver.Step();
  Open();
  Open();  // instead of the first, which is not answered
  driver.Tap(At("sure"));
  EXPECT_EQ(Answer(), " yes");
  EXPECT_EQ(clicks, 0);
  // The touches below come back with the next step and not with the closing tap itself.
  driver.Step();
  driver.Tap({5, 5});
  EXPECT_EQ(clicks, 1);
}

TEST_F(Editors, EndWithTheirCaller) {
  struct Caller : base::Counted {
    void Hear(const std::string&, bool) { FAIL(); }
  };
  auto caller = base::MakeRef<Caller>();
  // The callback is bound to the caller, so the editor can notice that the caller is gone. It then
  // closes by the next step without calling Hear, which would fail the test.
  game.ShowInputTextBox({.callBack = {caller.get(), &Caller::Hear}});
  driver.Step();
  EXPECT_TRUE(open());
  caller.reset();
  driver.Step();
  EXPECT_FALSE(open());
}

TEST_F(Editors, OfAndroidKeepOneLine) {
  driver.app.device.facts.platform = "android";
  Open({.text = "ab"});
  driver.Key(key::kLeft);
  // The caret stands between a and b, and Enter breaks the line there instead of confirming, so
  // one line means "a" in the end.
  driver.Key(key::kEnter);
  EXPECT_TRUE(open());
  driver.Tap(At("sure"));
  EXPECT_EQ(Answer(), "a yes") << "what stood behind the break goes too";

  Open({.text = "ab", .multiline = true});
  driver.Key(key::kEnter);
  driver.Tap(At("cancel"));
  // With multiline the break stays, and a cancelled edit still hands over what was typed.
  EXPECT_EQ(Answer(), "ab\n no");
}

}  // namespace
}  // namespace ui
