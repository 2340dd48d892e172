// The panels of the sign-in, as they are in the content, with every widget at work.
#include "base/codec/json.h"
#include "content/sheets.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/widgets/combobox/sl_combobox.h"

namespace ui {
namespace {

namespace key = platform::app::key;
using platform::app::Size;

// The parameter is the size of the window. Positions are asked from the maker or found by text,
// never written down, so the same steps hold in each window.
struct AccountPanels : testing::TestWithParam<Size>, WidgetKit {
  std::vector<std::string> clicked;

  // The grids and atlases of the content are registered here, before a test opens its first panel.
  AccountPanels() : WidgetKit(GetParam()) {
    using namespace platform::draw2d;
    for (const auto& [name, x, y, width, height] : content::ScaleGridCfg) {
      maker.grids.RegistScaleGrid(name, {double(x), double(y), double(width), double(height)});
    }
    for (const auto& [url, name, xml] : content::TextureRes) {
      maker.atlas.SetTextureAtlas(MakeRef<Atlas>(Texture::Decode(ground.files.Read(url)), xml),
                                  name);
    }
  }
  // The check comes last, when the files have been read and time has passed. A failed ASSERT ends
  // this helper only, and the test goes on after it.
  void Open(const std::string& name) {
    maker.MakeUIByLoadConfig(name, "res/cfg/" + name + ".cfg", {}, [this](const ItemTouch& touch) {
      if (touch.type == SLMouseEvent::TYPE_CLICK) clicked.emplace_back(touch.key);
    });
    ReadFiles();
    driver.Advance(500);
    ASSERT_EQ(maker.GetModuleState(name), 1) << name;
  }
  void Tap(std::string_view module, std::string_view key) {
    const Rect area = maker.GetItemArea(module, key);
    driver.Tap({area.center().x, area.center().y});
    driver.Step();
  }
  // Gives the latest key and forgets the earlier ones, so an empty answer means that nothing was
  // clicked since the last call.
  std::string Clicked() { return clicked.empty() ? "" : std::exchange(clicked, {}).back(); }
  // Hidden texts can be found too, and one text may be found several times; a single visible one
  // is enough.
  bool Shows(std::string_view text) const {
    const auto found = driver.Find(text);
    return std::ranges::any_of(found, [](const auto& each) { return each.visible; });
  }
};

TEST_P(AccountPanels, SignIn) {
  Open("cfgAccountMain");
  const std::string panel = "cfgAccountMain";
  maker.ResetItemShow(panel, base::ParseJson(R"({"key": "combobox", "text": "aqi@home.cn",
      "SetSelectGroup": ["aqi@home.cn", "xiaoju@home.cn"]})"));

  const auto accounts = maker.GetItemByKey<SLCombobox>(panel, "combobox");

  // The list drops down over the dimmed panel; a tap beside it closes it and presses nothing else.
  EXPECT_FALSE(Shows("xiaoju@home.cn"));
  // The parts of the combobox live in a module of its own, so they are tapped by its name and not
  // by that of the panel.
  Tap(accounts->moduleName(), "selectArrow");
  EXPECT_TRUE(Shows("xiaoju@home.cn"));
  Tap(panel, "denglu");
  EXPECT_FALSE(Shows("xiaoju@home.cn"));
  EXPECT_EQ(Clicked(), "");
  // The same tap again: the first was spent on closing the list, this one reaches the button.
  Tap(panel, "denglu");
  EXPECT_EQ(Clicked(), "denglu");

  Tap(accounts->moduleName(), "selectArrow");
  const auto entry = driver.Find("xiaoju@home.cn").at(0).area;
  driver.Tap({entry.x + entry.width / 2, entry.y + entry.height / 2});
  driver.Step();
  EXPECT_EQ(accounts->text(), "xiaoju@home.cn");

  // What is typed after Tab is no part of the address.
  Tap(accounts->moduleName(), "input");
  driver.Key(key::kTab);
  driver.Type("ab 12!");
  EXPECT_TRUE(Shows("请输入密码"));
  driver.Key(key::kEnter);
  driver.Step();
  // The space and the exclamation mark of "ab 12!" are not taken over.
  EXPECT_EQ(maker.GetModuleInputTextVal(panel, "passWord"), "ab12");
  // One dot for each of the four characters that were kept.
  EXPECT_TRUE(Shows("●●●●"));
  EXPECT_FALSE(Shows("ab12"));
}

TEST_P(AccountPanels, RegisterAndChooseAServer) {
  Open("cfgAccountMain");
  // The dot belongs to the name, so Open reads "res/cfg/cfgRegistAccount..cfg".
  Open("cfgRegistAccount.");
  Tap("cfgRegistAccount.", "account");
  driver.Type("新来的@home.cn");
  driver.Key(key::kEnter);
  driver.Step();
  EXPECT_EQ(maker.GetModuleInputTextVal("cfgRegistAccount.", "account"), "新来的@home.cn");

  // Its screen closes while the player types.
  Tap("cfgRegistAccount.", "password");
  driver.Type("ab");
  maker.ReleaseSLModuleUI("cfgRegistAccount.");
  driver.Step();
  // The prompt is gone although the typing was neither confirmed nor cancelled.
  EXPECT_FALSE(Shows("请设一个密码"));
  Tap("cfgAccountMain", "zhuce");
  EXPECT_EQ(Clicked(), "zhuce") << "the panel below has its touches back";
  // Open checks by itself that the panel is there.
  Open("cfgSelectServer");
}

// Two wide windows of nearly the same shape, about 1.78 to 1, and a squarer one of 1.33 to 1.
INSTANTIATE_TEST_SUITE_P(Windows, AccountPanels,
                         testing::Values(Size{1136, 640}, Size{1920, 1080}, Size{1024, 768}));

}  // namespace
}  // namespace ui
