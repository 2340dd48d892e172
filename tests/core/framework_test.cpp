// Three screens that stand in for real ones: how they are made, shown, stacked and left.
#include <gtest/gtest.h>

#include "core/actions/back_key.h"
#include "core/module_parts.h"
#include "core/patterns/base_command.h"
#include "core/patterns/base_proxy.h"
#include "core/patterns/base_ui.h"
#include "core/states/state_records.h"
#include "tests/support/errors.h"
#include "tests/support/game.h"

namespace core {
namespace {

// Takes a GameManager through state changes, overlays, module making and the back key, with
// placeholder screens that write what happens to them into one shared string. The fixture
// registers these screens with their modules; SetState and ShowBaseUi then bring them up, and a
// listener on the shell module gathers the announced states. Tests read the string through Take(),
// which also empties it, so an expectation covers only what happened since the last call. The
// layer order is read separately, from the names of the children in the UI container.
std::string done;  // what the screens did, in order

// The string outlives a test, so the fixture also calls this first to drop what an earlier test
// left behind.
std::string Take() { return std::exchange(done, ""); }

// The mark serves twice: as prefix in the log, so that Hub writes "H+" when made ready, "H~" on
// refresh and "H-" on release, and as the name that stack() strings together.
template <char kMark>
struct Screen : BaseUi {
  explicit Screen(GameManager& game) : BaseUi(game) { name = kMark; }
  void Write(const char* what) {
    // The blank goes between entries only, so two calls give "H+ H~" with nothing before or after.
    if (!done.empty()) done += ' ';
    (done += kMark) += what;
  }
  void init() override { Write("+"); }
  void release() override { Write("-"); }
  void refresh() override { Write("~"); }
  using BaseUi::GetPropsNum;
  using BaseUi::STAGEW;
};
using Hub = Screen<'H'>;
struct Box : Screen<'B'> {
  explicit Box(GameManager& game) : Screen(game) {  // its module is only being made
    // Listens from its constructor on, independent of being shown: a closeCurMsg notice reaches
    // OnClose even after the box is hidden.
    AddEventListener(ModuleConfige::msgbox, ConstMsgBox::closeCurMsg, {this, &Box::OnClose});
  }
  void OnClose(NoticeEvent&) { Write("x"); }
};
// Leads on to the house from within its own opening. It doesn't call Screen::init, so no "D+" is
// written.
struct Missions : Screen<'D'> {
  using Screen::Screen;
  void init() override { SetState(STATE_HOUSE); }
};
// The type in the state record picks the behaviour: 2 throws during opening, 3 moves on to the
// house during opening, 4 asks for the map again while it is being released. Screen's own init and
// release run first, so the log has its entry even when the opening fails.
struct Map : Screen<'M'> {
  using Screen::Screen;
  void init() override {
    Screen::init();
    if (GetStateItem<StateMap>().type == 2) throw std::runtime_error("no such map");
    if (GetStateItem<StateMap>().type == 3) SetState(STATE_HOUSE);
  }
  void release() override {
    Screen::release();
    // The type is set to 0 before SetState runs. Were it still 4, the next release would ask for
    // the map again, and the map could never be left.
    if (std::exchange(GetStateItem<StateMap>().type, 0) == 4) SetState(STATE_MAP);
  }
};

struct CmdMap : BaseCommand {
  using BaseCommand::BaseCommand;
  // A body without text adds only "told ". No separator is written here; ProxyMap adds "; " after
  // its own notice.
  void execute(NoticeEvent& event) override { done += "told " + event.body.textOr(""); }
};
struct ProxyMap : BaseProxy {
  using BaseProxy::BaseProxy;
  // Speaks to its own module while that is still being made, so the command has to be found from
  // inside the registration.
  void onRegister() override {
    DispatchEvent(ModuleConfige::map, ConstMap::cmdMap, "by its proxy");  // nobody is there yet
    done += "; ";
  }
};

struct FrameworkTest : testing::Test {
  TestGame test;
  // References into test, which must therefore stay declared above them.
  GameManager& game = test.game;
  Facade& facade = game.facade;
  std::vector<int> states;

  FrameworkTest() {
    Take();
    game.Module(ModuleConfige::safehouse).Ui<Hub>();
    game.Module(ModuleConfige::map).Ui<Map>();
    game.Module(ModuleConfige::msgbox).Ui<Box>();
    game.Module(ModuleConfige::dayMission).Ui<Missions>();
    // Gathers the announced states, which are not the same as the calls of SetState: refused,
    // repeated and passed-over states don't show up here.
    facade.AddEventListener(ModuleConfige::shell, ConstShell::changeState,
                            [this](NoticeEvent& e) { states.push_back(e.body.toInt()); });
  }
  // Children are read from the bottom up, so "HM" means the map lies over the hub.
  std::string stack() const {
    std::string names;
    for (const auto& screen : game.layers.uiCtn->children()) names += screen->name;
    return names;
  }
};

TEST_F(FrameworkTest, StatesShowAndCloseScreens) {
  game.SetState(0);
  // Neither 0 nor STATE_SHOWMSG becomes the current state, and neither is announced.
  game.SetState(STATE_SHOWMSG);
  EXPECT_EQ(facade.curState(), 0);
  game.SetState(STATE_HOUSE);
  // Asking for the current state again refreshes the hub and is not announced a second time.
  game.SetState(STATE_HOUSE);
  EXPECT_EQ(Take(), "H+ H~");
  game.SetState(STATE_MAP);
  EXPECT_EQ(stack(), "HM");
  // A state without a screen still counts: the map is closed, the hub below is refreshed, and
  // STATE_SHOP is announced.
  game.SetState(STATE_SHOP);  // its room is not built yet
  EXPECT_EQ(Take(), "M+ H~ M- H~");
  game.SetState(STATE_MAP);
  // Idle clears the whole stack, the upper screen first: "M-" comes before "H-".
  game.SetState(STATE_IDLE);
  EXPECT_EQ(Take(), "M+ H~ M- H-");
  EXPECT_EQ(stack(), "");
  EXPECT_EQ(states, (std::vector<int>{STATE_HOUSE, STATE_MAP, STATE_SHOP, STATE_MAP, STATE_IDLE}));
}

TEST_F(FrameworkTest, AScreenThatFailsOrLeadsOnDoesNotStopTheGame) {
  const ReportedErrors errors;
  // Type 2 makes init throw. The error is reported under the module's name, the state stays and
  // the screen counts as working; the unknown property causes no report of its own.
  game.SetState(STATE_MAP, base::Value::Record({{"type", 2}, {"nonsense", 1}}));
  EXPECT_EQ(errors.texts, std::vector<std::string>{"screen map: no such map"});
  EXPECT_EQ(facade.retrieveUi("map")->state(), ViewItem::STATE_WORK);
  game.SetState(STATE_IDLE);
  // The map's init moves on to the house, so only STATE_HOUSE is announced; the map is passed over
  // in silence.
  game.SetState(STATE_MAP, base::Value::Record({{"type", 3}}));
  EXPECT_EQ(facade.curState(), STATE_HOUSE);
  EXPECT_EQ(stack(), "H");
  EXPECT_EQ(states.back(), STATE_HOUSE);
  // With type 4 the release asks for the map again, so the idle request below ends where it began
  // and adds nothing to the announced states.
  game.SetState(STATE_MAP, base::Value::Record({{"type", 4}}));
  game.SetState(STATE_IDLE);  // the map does not let go
  EXPECT_EQ(facade.curState(), STATE_MAP);
  EXPECT_EQ(stack(), "HM");
  game.SetState(STATE_DAYMISSION);  // the last of all modules
  EXPECT_EQ(states, (std::vector<int>{STATE_MAP, STATE_IDLE, STATE_HOUSE, STATE_MAP, STATE_HOUSE}));
}

TEST_F(FrameworkTest, OverlaysLieAboveEveryScreen) {
  game.SetState(STATE_HOUSE);
  facade.ShowBaseUi(ModuleConfige::msgbox);
  // The map isn't an overlay, so this call must not put it on the stack; the one "M" in "HMB"
  // comes from SetState.
  facade.ShowBaseUi(ModuleConfige::map);  // is none
  game.SetState(STATE_MAP);
  // The box was shown before the map was opened and still lies above it.
  EXPECT_EQ(stack(), "HMB");
  states.clear();
  facade.SetBaseUiState(BaseUiName::camera, true);
  // The camera still counts as an overlay, so hiding the box alone announces nothing. Only when
  // the camera is cleared too does hasBase() turn false.
  facade.HideBaseUi(ModuleConfige::msgbox);
  EXPECT_TRUE(states.empty());
  facade.SetBaseUiState(BaseUiName::camera);
  EXPECT_FALSE(facade.hasBase());
  facade.DispatchEvent(ModuleConfige::msgbox, ConstMsgBox::closeCurMsg);
  EXPECT_TRUE(Take().ends_with("Bx"));
  game.ShowPct();
  game.HidePct();
  // Round brackets make three copies of STATE_MAP; braces would make a list of the two numbers 3
  // and STATE_MAP. The current state is announced again once nothing covers it, without any change
  // of screen.
  EXPECT_EQ(states, (std::vector<int>(3, STATE_MAP)));
  EXPECT_EQ(stack(), "HM");
}

TEST_F(FrameworkTest, ModulesAreMadeWhenSomebodySpeaksToThem) {
  game.Module(ModuleConfige::map).Command<CmdMap>(ConstMap::cmdMap);
  game.Module(ModuleConfige::map).Proxy<ProxyMap>(ConstMap::proxyMap);
  // The return value counts the receivers of this notice alone, so it is 1 although the command
  // ran twice.
  EXPECT_EQ(facade.DispatchEvent(ModuleConfige::map, ConstMap::cmdMap, "hello"), 1);
  // The proxy's own word made the rest of the module.
  EXPECT_EQ(Take(), "told by its proxy; told hello");
  EXPECT_TRUE(facade.retrieveProxy(ModuleConfige::map, ConstMap::proxyMap).as<ProxyMap>());
  // A module nobody registered is harmless to ask or to speak to, giving null and 0, but Module()
  // throws for it.
  EXPECT_EQ(facade.retrieveProxy("guide", "proxy"), nullptr);
  EXPECT_EQ(facade.DispatchEvent("guide", "cmd"), 0);
  EXPECT_ANY_THROW(game.Module("guide"));
}

TEST_F(FrameworkTest, ModulesEndBeforeTheGame) {
  struct Last : Screen<'L'> {
    using Screen::Screen;
    // Writes "." only if the current state can still be read as the house, which shows that the
    // screen is destroyed while the facade still holds its state.
    ~Last() override { Write(curState() == STATE_HOUSE ? "." : "?"); }
  };
  // The optional lets the test end this second manager at a chosen moment, while the ground it was
  // built on stays.
  std::optional<GameManager> other(std::in_place, test.ground);
  other->Module(ModuleConfige::safehouse).Ui<Last>();
  other->SetState(STATE_HOUSE);
  other.reset();
  EXPECT_EQ(Take(), "L+ L- L.");
}

TEST_F(FrameworkTest, RecordsTellWithWhatAScreenOpens) {
  EXPECT_EQ(facade.GetStateItem(STATE_IDLE), nullptr);
  StateMap& map = facade.GetStateItem<StateMap>();
  // The typed and the untyped lookup give the same object, so changes through the reference are
  // seen by the facade.
  EXPECT_EQ(&map, facade.GetStateItem(STATE_MAP).get());
  EXPECT_EQ(map.backState, -1);
  EXPECT_TRUE(map.SetProperty("sltGroup", "group1"));
  // Text is turned into the type of the field: "1" is read back as the number 1 further down.
  EXPECT_TRUE(map.SetProperty("type", "1"));
  EXPECT_FALSE(map.SetProperty("nonsense", 1));
  map.closeOpen = 5;
  map.guideCfg = 6;
  const auto copy = map.clone().as<StateMap>();
  EXPECT_EQ(copy->sltGroup, "group1");
  // A clone takes the style fields such as sltGroup but not closeOpen. clearStyle is the reverse:
  // it empties sltGroup and keeps closeOpen and guideCfg, hence 5 + 6 = 11.
  EXPECT_TRUE(copy->closeOpen.isNull());
  map.clearStyle();
  EXPECT_EQ(map.sltGroup, "");
  EXPECT_EQ(map.closeOpen.toInt() + map.guideCfg.toInt(), 11);
  facade.SetState(STATE_MAP, copy);
  EXPECT_EQ(map.type, 1);
  // Runs through -1, 1, 2, 4 and so on, doubling up to STATE_DAYMISSION. A state without a record
  // passes by being compared with itself.
  for (int state = -1; state <= STATE_DAYMISSION; state = state < 0 ? 1 : state * 2) {
    const auto record = MakeState(state);
    EXPECT_EQ(record ? record->state() : state, state);
  }
}

TEST_F(FrameworkTest, ScreensKnowTheirRoomAndTheirThings) {
  const Screen<'S'> screen(game);
  EXPECT_EQ(screen.STAGEW(), 1136);
  const base::Value items =
      base::ParseJson(R"([{"id":7,"num":2},{"id":"7","num":-1},{"id":8,"num":5}])");
  // The number 7 and the text "7" are the same id here, and the entry with -1 does not lower the
  // result to 1. An empty id finds nothing and gives 0.
  EXPECT_EQ(screen.GetPropsNum("7", items), 2);
  EXPECT_EQ(screen.GetPropsNum({}, items), 0);
}

// What the back key meets, from the top down.
TEST_F(FrameworkTest, TheBackKeyClosesWhatLiesOnTop) {
  std::string log;
  // Empties the log before the press, so an empty answer means that none of the callbacks below
  // ran, not that the press had no effect.
  const auto back = [&](bool hard = true) {
    log.clear();
    game.backKey.Exit(hard);
    return log;
  };
  facade.AddEventListener(ModuleConfige::msgbox, ConstMsgBox::closeCurMsg,
                          [&](NoticeEvent&) { log = "box"; });
  // Closing clears the matching flag, so the next press meets what lies beneath. The box has no
  // flag and must be hidden by hand before the dialog can be reached.
  bool dialog = true, guide = true, panel = true;
  game.slots.setUserName.hasInit = [&] { return dialog; };
  game.slots.setUserName.closeMe = [&] { dialog = false, log = "dialog"; };
  game.slots.guide.isShown = [&] { return guide; };
  game.slots.panels.IsModuleRun = [&] { return panel; };
  game.slots.panels.ReleaseLastModule = [&] { panel = false, log = "panel"; };
  game.slots.channel.exit = [&] { log = "exit"; };

  game.SetState(STATE_MAP);
  facade.ShowBaseUi(ModuleConfige::msgbox);
  game.ShowLoadTip();
  EXPECT_EQ(back(), "");  // busy
  game.HideLoadTip();
  EXPECT_EQ(back(), "");  // tutorial
  guide = false;
  EXPECT_EQ(back(), "box");
  facade.HideBaseUi(ModuleConfige::msgbox);
  EXPECT_EQ(back(), "dialog");
  EXPECT_EQ(back(), "panel");

  // What stands over the screen; the newest first.
  std::vector<base::Handle<>> over;
  for (const char* page : {"lower", "upper"}) {
    over.push_back(game.backKey.Over({&game, [&, page](base::Event& key) {
                                        // Without this the older handler would run as well and
                                        // overwrite "upper" with "lower".
                                        key.Stop();
                                        log = page;
                                      }}));
  }
  EXPECT_EQ(back(), "upper");
  over.back().Cancel();
  EXPECT_EQ(back(), "lower");
  over.front().Cancel();
  // No callback runs this time: the press leads from the map back to the house, which the state
  // shows.
  EXPECT_EQ(back(), "");
  EXPECT_EQ(facade.curState(), STATE_HOUSE);
  // In the house a soft press does nothing, and a hard one leaves the game unless an exit is
  // already under way.
  EXPECT_EQ(back(false), "");
  EXPECT_EQ(back(), "exit");
  game.session.isExiting = true;
  EXPECT_EQ(back(), "");
  game.SetState(STATE_GAME);
  EXPECT_EQ(back(), "");
  panel = true;
  EXPECT_EQ(back(false), "") << "two thumbs in a fight are no pinch";
  EXPECT_EQ(back(), "panel");
  EXPECT_EQ(facade.curState(), STATE_GAME);
}

}  // namespace
}  // namespace core
