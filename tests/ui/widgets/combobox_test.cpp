/*
 * Drives a combobox through its life: open the list, take or delete an entry, close it by a tap
 * beside it. The fixture puts one box with five entries on the stage and collects in one string
 * what its two callbacks are told, so their order can be checked too. Its parts are found through
 * the module that the box makes for itself. The tests also look at what lies around it, such as
 * the shade, a panel below and a callback that disposes of the box.
 */
#include "ui/widgets/combobox/sl_combobox.h"

#include "base/codec/json.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace ui {
namespace {

struct Comboboxes : WidgetTest {
  // The box works on this very list, so what is deleted in the box is missing here as well.
  Value entries = base::ParseJson(R"(["aqi", "xiaoju", "adeng", "lvlv", "dada"])");
  Ref<SLCombobox> box;
  std::string told;

  Comboboxes() {
    Paint({{"field", 400, 50}, {"list", 400, 160}, {"arrow", 40, 40}, {"cross", 32, 32}});
    // The prefix tells the two callbacks apart in the shared record.
    const auto tell = [this](const char* what) {
      return Value::FunctionOf([this, what](std::span<const Value> text) {
        told += what + text[0].toText() + " ";
        return Value();
      });
    };
    const Value config = base::ParseJson(R"({
        "inputBack": {"className": "field"}, "selectBack": {"className": "list", "y": 50},
        "selectArrow": {"className": "arrow", "x": 350}, "deleteIcon": {"className": "cross"},
        "selectGroup": {"showW": 360, "showH": 100, "jiange": 10, "x": 20, "y": 70}})");
    box = maker.fun.GetItemFromPool<SLCombobox>(CLASSPATH_COMBOBOX);
    box->Init({config, 3, tell("text:"), tell("gone:")});
    box->SetPosition(100, 100);
    ground.device.layers.stelvoContain->Add(box);
    box->SetSelectGroup(entries);
    // Setting the text from code is not reported: told is still empty when a test begins.
    box->SetText("xiaoju");
  }
  // The list counts as open while its back is visible.
  bool open() const { return maker.GetItemByKey(box->moduleName(), "selectBack")->visible(); }
  std::string Shown() const {
    std::string shown;
    for (int i = 0; i < 3; ++i) {
      const auto entry = maker.GetItemByKey(box->moduleName(), "forSelect_" + std::to_string(i));
      if (entry->visible()) shown += entry->GetProperty("text").toText() + " ";
    }
    return shown;
  }
  void Tap(std::string_view key) {
    const Rect area = maker.GetItemArea(box->moduleName(), key);
    driver.Tap({area.center().x, area.center().y});
  }
};

TEST_F(Comboboxes, DropDownAndTakeAnEntry) {
  EXPECT_FALSE(open());
  Tap("selectArrow");
  EXPECT_TRUE(open());
  EXPECT_EQ(Shown(), "aqi xiaoju adeng ");
  // The shade covers the whole stage, though the box itself stands at (100, 100).
  EXPECT_EQ(box->at(0)->Bounds(), (Rect{0, 0, 1136, 640})) << "the shade";
  const Rect entry = maker.GetItemArea(box->moduleName(), "forSelect_2");
  // The tap is 100 to the right of the entry and still takes it.
  driver.Tap({entry.right() + 100, entry.center().y});  // its row
  EXPECT_FALSE(open());
  EXPECT_EQ(box->text(), "adeng");
  EXPECT_EQ(told, "text:adeng ");
}

TEST_F(Comboboxes, LetEntriesBeDeleted) {
  Tap("selectArrow");
  Tap("deleteBut_0");
  // The deletion is reported first, then the text of the box, even though that was xiaoju before.
  EXPECT_EQ(told, "gone:aqi text:xiaoju ");
  EXPECT_EQ(Shown(), "xiaoju adeng lvlv ");
  told.clear();
  Tap("deleteBut_0");
  EXPECT_EQ(told, "gone:xiaoju text:adeng ");
  EXPECT_TRUE(open());
  EXPECT_EQ(entries.size(), 3u) << "the list is the caller's";
  // The rows move up after each deletion, so the first button removes all three that are left.
  for (int i = 0; i < 3; ++i) Tap("deleteBut_0");
  EXPECT_EQ(Shown(), "");
  EXPECT_EQ(box->text(), "");
}

TEST_F(Comboboxes, CloseByATapBesideThatPressesNothing) {
  int pressed = 0;
  maker.MakeSLUIByConfig("panel",
                         base::ParseJson(R"([{"type": "draw", "key": "plate", "pureColor": 1,
      "x": 700, "y": 400, "width": 200, "height": 100, "event": 1}])"),
                         {}, Value::Record({{"pow", 3}}), [&](const ItemTouch&) { ++pressed; });
  Tap("selectArrow");
  driver.Tap({750, 450});
  EXPECT_FALSE(open());
  EXPECT_EQ(pressed, 0);
  driver.Tap({750, 450});
  EXPECT_GT(pressed, 0);
}

TEST_F(Comboboxes, MayCloseTheirScreen) {
  // The callback disposes of the box while the box is still busy with the tap. The reference in
  // the fixture keeps the object itself alive.
  box->InputChangeCall = Value::FunctionOf([this](std::span<const Value>) {
    box->Dispose();
    return Value();
  });
  Tap("selectArrow");
  Tap("forSelect_0");
  EXPECT_EQ(box->count(), 0);
  EXPECT_EQ(maker.GetModuleState(box->moduleName()), 0);
  EXPECT_EQ(box->text(), "");
}

}  // namespace
}  // namespace ui
