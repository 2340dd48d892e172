// What the scripts of panels reach, and what not.
#include <fmt/core.h>

#include "core/ground.h"
#include "core/mvc/facade.h"
#include "core/names.h"
#include "core/overlay/loading_tip.h"
#include "core/scripts.h"
#include "tests/ui/fixture.h"
#include "ui/modules/modules.h"
#include "ui/panels/sl_control_module.h"
#include "ui/panels/sl_control_pub.h"

namespace {

// Three modules with a button "go" to be touched by scripts: "screen" is built by the game and has
// no script, "scripted" is built the same way but brings one, and "panel" is opened from data.
// Tests act through Run, as a script would, and look at the outcome from outside through `maker`.
struct Scripts : MakerTest {
  Scripts() {
    const auto plate = base::MakeRef<script::HostClass>("Plate");
    // A script's `new Plate()` ends here, and the test gets hold of the same object through
    // `last`.
    plate->construct = [this](auto) { return last = base::MakeRef<Plate>(maker); };
    ground.scripts.panels.Allow(plate);
    Build("screen", R"([{"type": "button", "key": "go", "text": "go"}])");
    // The script lies inside a child list, so it has to be found at any depth and not just among
    // the module's own items.
    Build("scripted", R"([{"type": "button", "key": "go", "text": "go"},
        {"type": "child", "key": "list", "childCfgC": [{"type": "aScript", "config": []}]}])");
    maker.control.LoadConfigCall("panel", base::ParseJson(R"({"childConfig": [
        {"type": "button", "key": "go", "text": "go"},
        {"type": "child", "key": "list", "childCfgC": [{"type": "button", "key": "row"}]}]})"));
  }
  // What a script's method gives whose body begins with `ui` in hand.
  Value Run(const std::string& body) {
    ground.scripts.panels.LoadFromString(
        "class Test { function run() { var ui = SLUIMaker.GetInstance(); " + body + " } }");
    return ground.scripts.panels.New("Test")->call("run");
  }
  std::string TextOf(const char* module) const {
    return maker.GetItemByKey(module, "go")->GetProperty("text").toText();
  }

  base::Ref<Plate> last;  // made by a script
};

TEST_F(Scripts, TouchPanelsOfDataAndModulesThatBringThem) {
  const ReportedErrors errors;
  // Opening a panel under a screen's name doesn't make it one of data.
  maker.control.LoadConfigCall("screen", base::ParseJson(R"({"childConfig": []})"));
  // Each script runs on its own, so a refused call does not keep the next from being tried.
  for (const char* module : {"screen", "scripted", "panel"}) {
    const std::string name(module);
    Run("ui.ResetItemShow('" + name + "', {key: 'go', text: 'gone'});");
    Run("ui.RefreshSLUI('" + name + "', [{key: 'go', alpha: 0}]);");
    Run("ui.RemoveItemFromModule('" + name + "', 'go');");
    Run("ui.HideSLModuleUI('" + name + "');");
    const Value seen = Run("return ui.GetItemAttri('" + name + "', 'go', ['text']);");
    const bool open = name != "screen";
    EXPECT_EQ(maker.GetItemByKey(name, "go") == nullptr, open) << name;
    EXPECT_EQ(maker.GetModuleState(name), open ? 0 : 1) << name;
    // Nothing comes back for all three, but for different reasons: "screen" is refused, while in
    // the other two the button has already gone.
    EXPECT_TRUE(seen.isNothing()) << name;
  }
  EXPECT_EQ(TextOf("screen"), "go");
  // Five calls for "screen" were refused, yet the same message is told once.
  EXPECT_EQ(errors.texts,
            std::vector<std::string>{
                "script Test.run, line 1: screen is no panel that scripts may touch"});
  // Hiding what is not open is no error, so the script reaches its next statement.
  EXPECT_EQ(Run("ui.HideSLModuleUI('closed'); return 'runs on';").text(), "runs on");
}

TEST_F(Scripts, ReachNoScreenByTheEndOfATween) {
  // One refresh action up to its module's name, which is added below. The screen's comes first, so
  // the panel's also shows that a refused action does not hold up the next.
  const std::string change =
      "{type: 'refreshUI', refresh: [{key: 'go', text: 'gone'}], moduleName: ";
  Run("ui.ShowSLModuleUI('panel', {time: 0.1, config: {alpha: 0}, callback: 'RefreshAction', "
      "callbackArgs: [" +
      change + "'screen'}, " + change + "'panel'}]});");
  // The actions run at the end of the tween, 100 ms on, when the script itself has long returned.
  // The limit has to hold there as well.
  driver.Advance(200);
  EXPECT_EQ(TextOf("screen"), "go");
  EXPECT_EQ(TextOf("panel"), "gone");
}

TEST_F(Scripts, ReadPlainValuesOfItems) {
  maker.GetItemByKey<Plate>("panel", "go")->texture = base::MakeRef<Screen>();
  const Value seen =
      Run("return ui.GetItemAttri('panel', 'go', ['text', 'alpha', 'texture', '?']);");
  // The texture is an object and "?" is unknown. Both are left out without an error, and the plain
  // values stay.
  EXPECT_EQ(base::WriteJson(seen), R"({"text":"go","alpha":1})");
}

TEST_F(Scripts, PutThingsIntoPanelsThatGoWithThem) {
  // With a key, without one, and with the same key again but inside the list. The last is the one
  // that `last` holds after the loop.
  for (const char* where : {"{key: 'new'}", "{}", "{key: 'new'}, 'list'"}) {
    Run("ui.AddItemToModule('panel', new Plate(), " + std::string(where) + ");");
    EXPECT_TRUE(last->stage()) << where;
  }
  const base::Ref<Plate> inList = last;
  // The listener is there only to show at the end that the thing has been ended and not merely
  // taken off the stage.
  inList->Listen("x", [](base::Event&) {});
  Run("ui.RemoveItemFromModule('panel', 'new');");
  EXPECT_TRUE(inList->stage()) << "that of the module itself comes first";
  maker.ReleaseSLModuleUI("panel");
  EXPECT_FALSE(inList->stage());
  EXPECT_FALSE(inList->hasListener("x")) << "it has ended";
}

TEST_F(Scripts, HaveAPlaceAboveTheScreens) {
  Run("_root.addChild(new Plate());");
  ASSERT_TRUE(last->parent());
  // The quad covers the spot tapped next, where the screens have their button, and the button must
  // still hear the tap.
  last->Add(base::MakeRef<platform::draw2d::Quad>(1136, 640));
  driver.Tap({50, 25});
  EXPECT_NE(Heard(), "") << "touches go through it";
  // A script cannot climb from _root to what holds it.
  EXPECT_TRUE(Run("return _root.parent;").isNothing());
  game.facade.DispatchEvent(core::ModuleConfige::shell, core::ConstShell::cmdAct,
                            Value::Record({{"type", "relogin"}}));
  EXPECT_FALSE(last->parent()) << "the next player finds nothing of it";

  const ReportedErrors errors;
  // The loop has no end of its own. The limit on children stops it with an error.
  Run("while (true) { _root.addChild(new Plate()); }");
  EXPECT_EQ(errors.texts.at(0), "script Test.run, line 1: _root is full");
}

TEST_F(Scripts, AskTheGameForWhatIsHarmless) {
  const ReportedErrors errors;
  const auto asked = std::make_shared<std::string>();  // panels say a last word when they go
  // The first five calls are let through and the last four refused. OpenModule is in both groups:
  // "map" may be opened, "web" not.
  const std::pair<const char*, const char*> calls[] = {
      {"ShowMsg", "5"},
      {"ShowExpound", "5"},
      {"OpenModule", "{moduleName: 'map', param: {goWhere: 1, closeOpen: {callFun: 'RunWeb'}}}"},
      {"ShowLoadingTip", "5"},
      {"HideLoadingTip", "5"},
      {"OpenModule", "{moduleName: 'web', param: {url: 'http://s'}}"},
      {"CallCB", "5"},
      {"DispatchEvent", "5"},
      {"RunWeb", "5"}};
  for (const auto& [name, argument] : calls) {
    // The refused functions are registered as well, so it is not for want of a function that they
    // stay silent.
    maker.host.RegistFunction(name, [asked, name = std::string(name)](ui::Arguments given) {
      *asked += name + base::WriteJson(given[0]).value_or("") + " ";
      return Value();
    });
    Run(fmt::format("var game = SLControlPub.GetInstance(); game.CallFunction('{}', {});", name,
                    argument));
  }
  EXPECT_EQ(errors.texts.size(), 4u);
  // "map" keeps goWhere but loses closeOpen, which would have brought in a call of RunWeb.
  EXPECT_EQ(*asked, R"(ShowMsg5 ShowExpound5 OpenModule{"moduleName":"map","param":{"goWhere":1}} )"
                    "ShowLoadingTip5 HideLoadingTip5 ");
}

TEST_F(Scripts, LockNobodyOut) {
  const ReportedErrors errors;
  // The script fails right after showing the tip, so nothing in it will hide the tip again. It has
  // to go by itself, within ten seconds.
  Run("var game = SLControlPub.GetInstance(); game.CallFunction('ShowLoadingTip', '...'); "
      "oh.no();");
  EXPECT_TRUE(game.loadingTip.isShow());
  driver.clock.Advance(10'000);
  EXPECT_FALSE(game.loadingTip.isShow());
}

TEST_F(Scripts, WithoutEndAreToldOnceAndThePanelGoesOn) {
  const ReportedErrors errors;
  maker.control.LoadConfigCall("endless", base::ParseJson(R"({
      "childConfig": [
        {"type": "aScript", "config": [{"type": "regist", "className": "Endless", "codeStr":
          "class Endless { function run() { while (true) { new Plate(); } } }"}]},
        {"type": "button", "key": "run", "y": 100}],
      "doAction": {"run": [
        {"type": "asScript", "param": [{"type": "doFun", "className": "Endless", "funName": "run"}]},
        {"type": "refreshUI", "param": [{"key": "run", "text": "runs on"}]}]}})"));
  // The button begins at y 100, so each tap starts the endless script and then the refresh. Three
  // taps give one report, and the refresh is reached although the script before it was cut off.
  for (int i = 0; i < 3; ++i) driver.Tap({50, 125});
  EXPECT_EQ(errors.texts.size(), 1u);
  EXPECT_EQ(maker.GetItemByKey("endless", "run")->GetProperty("text").text(), "runs on");
  EXPECT_EQ(Run("return 'and so do others';").text(), "and so do others");
}

}  // namespace
