// Modules and their items, from the description to the release.
#include "ui/modules/modules.h"
#include "core/module_parts.h"
#include "core/patterns/base_ui.h"
#include "script/as_script_manager.h"
#include "tests/ui/fixture.h"

namespace {

using base::Value;

// Works on the maker's modules directly, by name. Most tests compare item keys, which show what
// was built, changed or left over.
struct Modules : MakerTest {
  // Lists the items that the module holds itself, not those inside its children. A blank follows
  // each key, so expected strings end in one. The module has to exist, since the result of Find is
  // used unchecked.
  std::string KeysOf(const char* module) {
    std::string keys;
    for (const auto& item : maker.modules.Find(module)->items) keys += item->key + " ";
    return keys;
  }
  void Change(const char* module, const char* json) {
    maker.ResetItemShow(module, base::ParseJson(json));
  }
  // A file of the game.
  void Write(const std::string& path, const std::string& text) {
    ASSERT_TRUE(ground.files.storage().Write(path, text));
  }
};

TEST_F(Modules, KeepTheKeysThatTheyGave) {
  // Two of the three items have no key and are given one: the draw item takes the module name and
  // a number, the child has "_child_" between them. "b" keeps its own and uses up no number, which
  // is why the shop goes on with 2.
  const Value items = base::ParseJson(R"([{"type": "draw", "className": "a"},
                                          {"type": "child", "childCfgC": []},
                                          {"type": "draw", "key": "b", "className": "b"}])");
  maker.MakeSLUIByConfig("bag", items);
  EXPECT_EQ(KeysOf("bag"), "bag0 bag_child_1 b ");
  Build("shop", R"([{"type": "draw", "className": "a"}])");
  EXPECT_EQ(KeysOf("shop"), "shop2 ") << "one counter for all";
  // The same Value goes in again after the counter has moved past 2, and still the first keys come
  // out. They have to stay with the description, or code that remembers "bag0" would lose its item
  // after a reopening.
  maker.ReleaseSLModuleUI("bag");
  maker.MakeSLUIByConfig("bag", items);
  EXPECT_EQ(KeysOf("bag"), "bag0 bag_child_1 b ");
}

TEST_F(Modules, AreChangedByASecondBuild) {
  Build("shop", R"([{"type": "dytext", "key": "gold", "text": "5"}])");
  Build("shop",
        R"([{"key": "gold", "text": "6"}, {"type": "draw", "key": "new", "className": "a"}])");
  EXPECT_EQ(maker.GetItemByKey<Plate>("shop", "gold")->text, "6");
  // A second build of a standing module changes the items it knows by key and adds none: "new"
  // came with a full description and is still not there.
  EXPECT_EQ(KeysOf("shop"), "gold ");
  // The same key twice is one item.
  maker.MakeSLUIItemByCfg("shop", base::ParseJson(R"({"key": "gold", "text": "7"})"));
  EXPECT_EQ(maker.GetItemByKey<Plate>("shop", "gold")->text, "7");
}

TEST_F(Modules, ThatCannotBeBuiltLeaveNothing) {
  Build("low", R"([{"type": "button", "key": "low"}])");
  // In both cases a good part is described before the bad one, and in the second the bad one sits
  // inside a child. So there is something half built to be cleared away when the error is thrown.
  const struct {
    const char *items, *error;
  } cases[] = {
      {R"([{"type": "button", "key": "a"}, {"type": "house"}])",
       "config has no property type!!!house"},
      {R"([{"type": "child", "key": "a", "childCfgC": [{"type": "custom", "className": "Card"}]}])",
       "class has not defined:Card"},
  };
  for (const auto& [items, error] : cases) {
    try {
      // With this pow and stopEvent, a window left behind would lie above "low" and keep the tap
      // from it. The tap after the error therefore proves that nothing invisible remains.
      Build("high", items, R"({"pow": 9, "stopEvent": true})");
      ADD_FAILURE() << items;
    } catch (const std::exception& thrown) {
      EXPECT_EQ(thrown.what(), std::string(error));
    }
    EXPECT_EQ(maker.modules.all().size(), 1u);
    driver.Tap({10, 10});
    EXPECT_EQ(Heard(), "low:began low:ended low:slMouseEventType_click ");
  }
}

TEST_F(Modules, ComeFromFiles) {
  Write("res/cfg/shop.cfg", R"({"childConfig": [{"type": "button", "key": "buy"}]})");
  int built = 0;
  // Opens the file as the module "shop" and lets the reading finish. The callback counts completed
  // builds, so an opening that finds the module standing, or that fails, leaves the number as it
  // was.
  const auto open = [&](const char* file, bool force = false) {
    maker.MakeUIByLoadConfig("shop", file, {}, screen->touchFun, screen, {[&] { ++built; }}, force);
    ReadFiles();
  };
  open("res/cfg/shop.cfg");
  EXPECT_EQ(built, 1);
  open("res/cfg/shop.cfg");
  EXPECT_EQ(built, 1) << "it stands";
  const auto button = maker.GetItemByKey<Plate>("shop", "buy");
  // Leaves a mark on the button before the forced rebuild. The same object comes back with its
  // lives at 2, and the mark must be gone, or a reused item would carry the look of its former
  // use.
  button->SetProperty("blendMode", "add");
  open("res/cfg/shop.cfg", true);
  EXPECT_EQ(built, 2);
  EXPECT_EQ(maker.GetItemByKey("shop", "buy"), button) << "from the pool";
  EXPECT_EQ(button->lives, 2);
  EXPECT_EQ(button->GetProperty("blendMode").toText(), "normal");
  maker.ReleaseSLModuleUI("shop");

  const ReportedErrors errors;
  Write("res/cfg/broken.cfg", R"({"childConfig": [)");
  // One file breaks off in the middle and one does not exist. Neither may leave a module or call
  // back, and the good file must open afterwards under the same name.
  for (const auto* file : {"res/cfg/broken.cfg", "res/cfg/missing.cfg"}) {
    open(file);
    EXPECT_FALSE(maker.modules.Find("shop")) << file;
  }
  EXPECT_EQ(built, 2);
  open("res/cfg/shop.cfg");
  EXPECT_EQ(built, 3) << "the next attempt works";
}

TEST_F(Modules, FindItemsInTheirChildren) {
  // Both lists hold an item with the key "name". A search from "shop" goes down into the children
  // and takes the first, "one"; the second is reached through the name of its child module, made
  // of "shop", "_child_" and the key "more".
  Build("shop", R"([{"type": "draw", "key": "back", "className": "a"},
                    {"type": "child", "key": "list", "childCfgC": [
                      {"type": "dytext", "key": "name", "text": "one"}]},
                    {"type": "child", "key": "more", "childCfgC": [
                      {"type": "dytext", "key": "name", "text": "two"}]}])");
  EXPECT_EQ(maker.GetItemByKey<Plate>("shop", "name")->text, "one");
  EXPECT_EQ(maker.GetItemByKey<Plate>("shop_child_more", "name")->text, "two");
  EXPECT_EQ(maker.GetItemByKey("shop", "list"), maker.GetModuleParent("shop_child_list"));
  Change("shop", R"({"key": "name", "text": "three", "x": 20, "alpha": 0.5})");
  // "house" is no attribute of the item and is left out of the answer, instead of appearing there
  // as an empty value.
  const Value look = maker.GetItemAttri("shop", "name", {"text", "x", "alpha", "house"});
  EXPECT_EQ(base::WriteJson(look), R"({"text":"three","x":20,"alpha":0.5})");
  EXPECT_FALSE(maker.GetItemByKey("shop", "house"));
  EXPECT_FALSE(maker.GetItemByKey("house", "name"));
}

TEST_F(Modules, DrawItemsInTheOrderOfTheirRules) {
  // The rule of a names c, which is described after it, so it can be worked out only when c has
  // its place: c stands at 1 behind b, and a goes to 1 + 1 = 2.
  Build("shop", R"([{"type": "draw", "key": "a", "className": "a", "showPow": "@c@+1"},
                    {"type": "draw", "key": "b", "className": "b"},
                    {"type": "draw", "key": "c", "className": "c"}])");
  const auto order = [&] {
    std::string names;
    for (const auto& child : maker.GetModuleParent("shop")->children()) names += child->name;
    return names;
  };
  EXPECT_EQ(order(), "bca");
  // When c goes to 0, a stays last. Had its rule been applied after the move, a would stand at 0 +
  // 1 and the order would be "cab".
  Change("shop", R"({"key": "c", "showPow": "0"})");
  EXPECT_EQ(order(), "cba") << "each rule sees the order that the earlier ones left";
  maker.SwapChildren("shop", "c", "b");
  EXPECT_EQ(order(), "bca");
}

// A script that cannot be loaded takes its module with it.
TEST_F(Modules, BringScriptsAlong) {
  // The class starts with a size of 1 and the action sets 7, so reading 7 shows that the action
  // ran on the instance.
  Build("shop", R"([{"type": "aScript", "config": [
      {"type": "regist", "className": "Shelf", "codeStr": "package { class Shelf { var size = 1; } }",
       "doAction": [{"type": "setParam", "param": [{"name": "size", "value": 7}]}]}]}])");
  const auto size = [&] {
    return maker.scripts.GetClassInstance("Shelf")->GetProperty("size", base::kData);
  };
  EXPECT_EQ(size().toInt(), 7);
  driver.Key('D', false, true);
  EXPECT_EQ(size().toInt(), 1) << "a new one";
  const ReportedErrors errors;
  // Broken code costs one reported error and the module stays with its other items. The bag below
  // differs: its script is a file that nobody wrote, and the module stands until the reading has
  // failed.
  Build("till", R"([{"type": "aScript", "config": [{"type": "regist", "codeStr": "class {"}]},
                    {"type": "draw", "key": "a", "className": "a"}])");
  EXPECT_TRUE(maker.GetItemByKey("till", "a"));
  EXPECT_EQ(errors.texts.size(), 1u);
  Build("bag", R"([{"type": "aScript", "config": [
      {"type": "regist", "className": "Bag", "url": "res/script/bag.as"}]}])");
  EXPECT_EQ(maker.GetModuleState("bag"), 1);
  ReadFiles();
  EXPECT_FALSE(maker.modules.Find("bag"));
}

// What a screen made itself outlives the module; what it put there by hand does not.
TEST_F(Modules, GiveBackWhatScreensAdded) {
  Build("shop", R"([{"type": "child", "key": "list", "childCfgC": []}])");
  const auto row = base::MakeRef<Plate>(maker), loose = base::MakeRef<Plate>(maker);
  row->Init({});
  loose->Init({});
  // The row goes into the child "list" but is later removed through "shop", so removal has to look
  // into the children too.
  maker.AddItemToModule("shop", row, base::ParseJson(R"({"key": "row", "x": 200, "event": 1})"),
                        "list");
  maker.AddItemToModule("shop", loose, base::ParseJson(R"({"x": 400})"));
  driver.Tap({210, 10});
  EXPECT_EQ(Heard(), "row:began row:ended row:slMouseEventType_click ");
  maker.RemoveItemFromModule("shop", "row");
  driver.Tap({210, 10});
  EXPECT_EQ(Heard(), "");
  maker.AddItemToModule("shop", row, base::ParseJson(R"({"key": "row"})"), "list");
  maker.ReleaseSLModuleUI("shop");
  EXPECT_FALSE(row->parent());
  // The count of 1 is the reference this test holds, so the module has let go of the row. The
  // loose item, added without a key or a place, is at 0 although the variable still points to it.
  EXPECT_EQ(row->count(), 1);
  EXPECT_EQ(loose->count(), 0) << "disposed";
}

TEST_F(Modules, ShowAndHideWhatIsTiedToThem) {
  Build("shop", "[]");
  Build("list", "[]");
  // The first module follows the second: hiding and showing "shop" takes "list" along. Tying them
  // the other way round as well is refused with a reported error.
  maker.TieModule("list", "shop");
  maker.HideSLModuleUI("shop");
  EXPECT_EQ(maker.GetModuleState("list"), 0);
  maker.ShowSLModuleUI("shop");
  EXPECT_EQ(maker.GetModuleState("list"), 1);
  const ReportedErrors errors;
  maker.TieModule("shop", "list");
  EXPECT_EQ(errors.texts.size(), 1u) << "a ring would never end";
}

TEST_F(Modules, HaveACloseButtonAtTheirCorner) {
  Build("shop", R"([{"type": "draw", "key": "back", "className": "a", "x": 200, "y": 100,
                     "width": 400, "height": 300}])");
  // The second round finds the button already there and must leave it in place. The right edge of
  // "back" is 200 + 400 = 600, so the button begins at 600 + 15 - 100 = 515, and its top is 100 -
  // 15 = 85.
  for (int i = 0; i < 2; ++i) {
    maker.SetCloseButVisible("shop", true);
    EXPECT_EQ(maker.GetItemArea("shop", ui::SLUIMaker::CloseButtonKey),
              (ui::Rect{600 + 15 - 100, 100 - 15, 100, 50}));
  }
  driver.Tap({625, 90});
  EXPECT_EQ(Heard(),
            "stelvo_closeBut:began stelvo_closeBut:ended "
            "stelvo_closeBut:slMouseEventType_click ");
  // The button counts towards the size: from 200 to 615 are 415 across, and from 85 to 400 are 315
  // down.
  EXPECT_EQ(maker.GetModuleParentArea("shop"), (ui::Rect{0, 0, 415, 315}));
  maker.SetCloseButVisible("shop", false);
  driver.Tap({605, 90});
  EXPECT_EQ(Heard(), "");
}

TEST_F(Modules, AskTheScreenForContent) {
  // Keeps the answer function instead of calling it, so that the test decides when and in which
  // order answers arrive. The property table is what lets a description reach Ask by its name.
  struct Provider : Screen {
    Value Ask(const Value& answer, const std::string& request) {
      this->answer = answer;
      this->request = request;
      return {};
    }
    const base::PropertyTable& properties() const override {
      static const auto table = base::PropertyTable(
          base::PropertyTable::Of<Provider>("provider").Method<&Provider::Ask>("Ask"));
      return table;
    }
    Value answer;
    std::string request;
  };
  const auto provider = base::MakeRef<Provider>();
  screen = provider;
  Build("shop", R"([{"type": "dytext", "key": "name", "getFun": "Ask"}])");
  EXPECT_EQ(provider->request, "shop_name");
  // The first answer function has to be saved here, because the request made by Change overwrites
  // it in the provider.
  const Value late = provider->answer;
  Change("shop", R"({"key": "name", "getFun": "Ask"})");
  // The newer request is answered first and the older one after it, as may happen on a slow line.
  // The late text must not replace "new".
  provider->answer({"shop_name", "new", base::ParseJson(R"({"x": 30})")});
  late({"shop_name", "old"});
  const auto text = maker.GetItemByKey<Plate>("shop", "name");
  EXPECT_EQ(text->text, "new") << "the last request counts";
  EXPECT_EQ(text->x(), 30);
}

// The maker goes before the game does, and closes its screens while they can still use it.
TEST(MakerEnds, AfterTheScreens) {
  // Static, because a local class cannot use the local variables of the function around it. It
  // points to a string outside the inner block, which is still there when the screen is released
  // at the block's end.
  static std::string* log;
  std::string heard;
  log = &heard;
  struct Shop : core::BaseUi {
    Shop(core::GameManager& game, ui::SLUIMaker& maker) : BaseUi(game), maker(maker) {}
    void init() override { maker.MakeSLUIByConfig("shop", Value::List()); }
    // A state of 1 shows that the module still stands when the screen is told to go, so a screen
    // may use the maker in its release.
    void release() override {
      *log += "open " + std::to_string(maker.GetModuleState("shop"));
      maker.ReleaseSLModuleUI("shop");
    }
    ui::SLUIMaker& maker;
  };
  {
    TestUi test;
    test.game.Module(core::ModuleConfige::shop).Ui<Shop>(test.maker);
    test.game.SetState(core::STATE_SHOP);
  }
  EXPECT_EQ(heard, "open 1");
}

TEST_F(Modules, LeaveNothingBehind) {
  const Value items = base::ParseJson(R"([{"type": "button", "key": "a"},
      {"type": "child", "key": "list", "childCfgC": [{"type": "dytext", "key": "b"}]}])");
  const Value settings = base::ParseJson(
      R"({"tweenCfg": {"time": 0.25, "config": "FADE_IN"}, "backColor": 2148801325})");
  const auto nodes = [&] { return driver.Find("").size(); };
  const std::size_t before = nodes();
  for (int i = 0; i < 1000; ++i) {
    maker.MakeSLUIByConfig("shop", items, {}, settings, screen->touchFun, screen);
    // Of the 1000 rounds, 100 release the module after a step and 900 at once, with the fade
    // hardly begun. Both ways have to give back their nodes.
    if (i % 10 == 0) driver.Step();
    maker.ReleaseSLModuleUI("shop");
  }
  driver.Step(2);
  EXPECT_EQ(nodes(), before);
  EXPECT_TRUE(maker.modules.all().empty());
  maker.MakeSLUIByConfig("shop", items, {}, settings);
  // One and the same button served the 1000 rounds and this last build. A smaller number would
  // mean that some round had lost it to the pool.
  EXPECT_EQ(maker.GetItemByKey<Plate>("shop", "a")->lives, 1001);
}

}  // namespace
