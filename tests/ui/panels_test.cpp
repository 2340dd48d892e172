// Panels that data opens, and what their descriptions make them do.
#include "base/codec/json.h"
#include "core/actions/back_key.h"
#include "net/loads/cnet.h"
#include "net/packs/pack_res_load.h"
#include "platform/draw2d/texture/picture.h"
#include "tests/support/panel_acts.h"
#include "tests/ui/fixture.h"
#include "ui/modules/modules.h"
#include "ui/panels/sl_control_pub.h"
#include "ui/panels/sl_timer_manager.h"

namespace {

using base::Value;

// Opens panels from descriptions and keeps a written record of what they ask of the game, in the
// order of the calls. Tests compare that record, so they see both what was asked and what came
// first.
struct Panels : MakerTest {
  // Notes what is asked of the game; each call is also made.
  Panels() {
    HandOverPanelActs(maker);
    ground.net.SetDomainUrl("http://server/");
    for (const char* name : {"ShowMsg", "ShowExpound", "OpenModule", "RunWeb", "RunWebSystem",
                             "DispatchEvent", "SetBaseUiState"}) {
      // Writes a call as its name with the arguments between brackets, containers as JSON and the
      // rest as text. A missing value that is passed on reads "undefined".
      maker.host.RegistFunction(name, [this, name](ui::Arguments given) {
        asked += std::string(name) + "(";
        for (std::size_t i = 0; i < given.size(); ++i) {
          asked += (i ? "," : "") +
                   (given[i].isContainer() ? base::WriteJson(given[i]).value() : given[i].toText());
        }
        asked += ") ";
        return Value();
      });
    }
    game.slots.ShowPct = [this](const core::Loading& loading) {
      asked += "ShowPct(" + std::to_string(int(loading.percent)) + loading.added + ") ";
    };
    game.slots.HidePct = [this](double, const core::PctCall&, int) { asked += "HidePct() "; };
  }
  // The recording functions write into this object, while the game belongs to the base fixture and
  // lives longer. So the control is ended first, while its last calls can still be noted, and the
  // slots are emptied after it.
  ~Panels() {
    maker.control.dispose();  // which still speaks to the game
    game.slots.ShowPct = {};
    game.slots.HidePct = {};
  }
  // Hands over the record and empties it. A call whose result is not used just drops what the
  // opening wrote.
  std::string Asked() { return std::exchange(asked, ""); }

  void Write(const std::string& path, const std::string& text) {
    ASSERT_TRUE(ground.files.storage().Write(path, text));
  }
  // From a file of its own.
  void Open(const std::string& module, const std::string& description) {
    // The number makes the path new each time, so a module opened twice under one name does not
    // meet its earlier description.
    const std::string path = "panels/" + module + std::to_string(files++) + ".cfg";
    Write(path, description);
    maker.control.CreateUI(module, path);
    ReadFiles();
  }
  void Act(const char* module, const char* actions) {
    maker.control.DoAction(module, base::ParseJson(actions));
  }
  // Names the modules that the control runs, in the order in which the maker holds them. What was
  // built with the maker alone is not listed.
  std::string Running() const {
    std::string names;
    for (const auto& module : maker.modules.all()) {
      if (maker.control.IsModuleRun(module->moduleName)) names += module->moduleName + " ";
    }
    return names;
  }

  std::string asked;
  int files = 0;
};

constexpr const char* kEmpty = R"({"childConfig": []})";

TEST_F(Panels, RunUntilTheyAreClosed) {
  for (const char* name : {"a", "b", "c"}) Open(name, kEmpty);
  EXPECT_EQ(Asked(),
            "SetBaseUiState(a,1) SetBaseUiState(b,1) SetBaseUiState(c,1) ");
  // The list names what is to stay: a and c go on, and b is closed.
  maker.control.ReleaseModule(base::ParseJson(R"(["a", "c"])"));
  EXPECT_EQ(Running(), "a c ");
  EXPECT_EQ(Asked(), "SetBaseUiState(b,0) ");
  // Closes the panel opened last, which is c.
  game.backKey.Exit(true);
  EXPECT_EQ(Running(), "a ");
  driver.Key(';');
  EXPECT_EQ(Running(), "a ") << "without Ctrl";
  // Released through the maker and not through the control, which still has to notice it and
  // report the state 0 for a.
  maker.ReleaseSLModuleUI("a");
  EXPECT_EQ(Running(), "");
  EXPECT_EQ(Asked(), "SetBaseUiState(c,0) SetBaseUiState(a,0) ");
  EXPECT_FALSE(game.slots.panels.IsModuleRun());
}

TEST_F(Panels, AnswerClicksWithTheActionsOfTheirDescription) {
  Open("other", kEmpty);
  // "addClose" ties "other" to this panel, and both go when the close button is tapped. The
  // actions of that button run after the closing, so they must not depend on the panel still being
  // there.
  Open("panel", R"({"childConfig": [{"type": "button", "key": "go"},
                                    {"type": "button", "key": "stelvo_closeBut", "x": 200}],
                    "mainConfig": {"addClose": ["other"]},
                    "doAction": {"go": [{"type": "addMsg", "info": "hello", "title": "you"}],
                                 "stelvo_closeBut": [{"type": "addMsg", "info": "bye"}]}})");
  Asked();
  driver.Tap({10, 10});
  EXPECT_EQ(Asked(), "ShowMsg(hello,you) ");
  driver.Tap({210, 10});
  EXPECT_EQ(Asked(), "SetBaseUiState(panel,0) SetBaseUiState(other,0) ShowMsg(bye,undefined) ");
  EXPECT_EQ(Running(), "");
}

TEST_F(Panels, RunListsOfActions) {
  Open("panel", R"({"childConfig": [{"type": "dytext", "key": "gold", "text": "5"}]})");
  Asked();
  // An unknown type is passed over without stopping the list, and a notice with a single parameter
  // sends nothing. For runWeb, "system" selects the second function.
  const struct {
    const char *actions, *asked;
  } cases[] = {
      {R"([{"type": "expound", "title": "a", "info": "b"}, {"type": "house"}])",
       "ShowExpound(a,b) "},
      {R"([{"type": "notice", "param": ["shell", "cmdGuide"]}, {"type": "notice", "param": ["x"]}])",
       "DispatchEvent(shell,cmdGuide,undefined) "},
      {R"([{"type": "runWeb", "url": "u"}, {"type": "runWeb", "url": "v", "system": true}])",
       "RunWeb(u) RunWebSystem(v) "},
      {R"([{"type": "openModule", "moduleName": "bag"}, {"type": "addMsg", "info": "i", "title": ""}])",
       R"(OpenModule({"type":"openModule","moduleName":"bag"}) ShowMsg(i,) SetBaseUiState(panel,0) )"},
  };
  // No module is named in the action, so it works on the panel that runs the list.
  Act("panel", R"([{"type": "refreshUI", "param": [{"key": "gold", "text": "6"}]}])");
  EXPECT_EQ(maker.GetItemByKey<Plate>("panel", "gold")->text, "6");
  // The case with openModule has to stay last because it closes the panel. That happens once the
  // list is through, which is why the message comes before the state 0.
  for (const auto& [actions, expected] : cases) {
    Act("panel", actions);
    EXPECT_EQ(Asked(), expected) << actions;
  }
}

TEST_F(Panels, OpenOthersInTheirPlace) {
  Write("panels/next.cfg", kEmpty);
  for (const char* name : {"a", "b", "c"}) Open(name, kEmpty);
  // "keep" decides what survives the new panel: b goes, and so does c, which ran the action.
  // Without the entry a would go too.
  Act("c",
      R"([{"type": "createUI", "moduleName": "next", "url": "panels/next.cfg", "keep": ["a"]}])");
  ReadFiles();
  EXPECT_EQ(Running(), "a next ");
  // A panel may be replaced by one of its own name. With nothing to keep, a is closed as well and
  // the new one stands alone.
  Act("next",
      R"([{"type": "createUI", "moduleName": "next", "url": "panels/next.cfg", "keep": []}])");
  ReadFiles();
  EXPECT_EQ(Running(), "next ");
  // The description is taken from the other file, but the panel keeps the name it was opened with.
  // Nothing is said about keeping, and "next" stays open.
  Open("from", R"({"loadForCreate": "panels/next.cfg"})");
  ReadFiles();
  EXPECT_EQ(Running(), "next from ");
}

TEST_F(Panels, CloseWhenThePlayerTapsBeside) {
  // The area takes its x from the button: 100 to 200 across and 0 to 50 down. A tap at 150 is
  // inside and changes nothing; one at 50 is beside it, closes the panel and then runs the
  // actions.
  Open("panel", R"({"childConfig": [{"type": "button", "key": "back", "x": 100}],
      "refreshConfig": [{"type": "clickCall", "area": {"x": "@back.x@", "y": 0, "width": 100, "height": 50},
                         "param": {"doAction": [{"type": "addMsg", "info": "gone", "title": ""}]}}]})");
  driver.Tap({150, 10});
  EXPECT_EQ(Running(), "panel ");
  Asked();
  driver.Tap({50, 10});
  EXPECT_EQ(Asked(), "SetBaseUiState(panel,0) ShowMsg(gone,) ");
  driver.Tap({50, 10});
  EXPECT_EQ(Asked(), "") << "its registration went too";

  // Nothing is left to be closed, and taps go on to others.
  Open("panel", kEmpty);
  for (const char* module : {"", "panel"}) {  // of a timer, of a list that closes it
    Act(module, R"([{"type": "closeUI"},
                    {"type": "clickCall", "area": {"x": 0, "y": 0, "width": 9, "height": 9}}])");
  }
  Open("other", R"({"childConfig": [{"type": "button", "key": "go", "x": 100}],
                    "doAction": {"go": [{"type": "addMsg", "info": "hello", "title": ""}]}})");
  Asked();
  // This lies outside the area of 9 by 9. If one of the two registrations had been kept, the tap
  // would count as one beside a panel that no longer exists.
  driver.Tap({150, 10});
  EXPECT_EQ(Asked(), "ShowMsg(hello,) ");
}

// ---- Requests

TEST_F(Panels, FillInWhatTheirRequestsName) {
  // The ampersand shows where escaping happens: Fill leaves it as it is, and AddressOf writes it
  // as %26, or it would start a new parameter.
  game.session.uid = "7&8";
  Build("panel", R"([{"type": "dytext", "key": "name", "text": "cat"}])");
  // The two "Val" entries are replaced by one named after the item, with its text, or with an
  // empty text where there is no such item. UID and act_platform are filled whatever was given,
  // and page passes through.
  const Value filled = maker.control.values.Fill(base::ParseJson(
      R"({"inputVal": "panel.name", "comboboxVal": "panel.none", "UID": 0, "act_platform": 0, "page": 2})"));
  EXPECT_EQ(base::WriteJson(filled),
            R"({"name":"cat","none":"","UID":"7&8","act_platform":"pc","page":2})");

  Write("here.php", "");
  // A file that exists and a full address stay as they are; the rest is put behind the domain.
  // Names in brackets become parameters, an unknown one standing for itself, and what follows the
  // closing bracket is dropped.
  const struct {
    const char *url, *address;
  } cases[] = {
      {"here.php", "here.php"},
      {"https://other/list.php", "https://other/list.php"},
      {"list.php", "http://server/list.php?act_platform=pc"},
      {"list.php?a=1", "http://server/list.php?a=1&act_platform=pc"},
      {"list.php?[UID,foo]", "http://server/list.php?UID=7%268&foo=foo&k="},
      {"list.php?a=1[act_platform]more", "http://server/list.php?a=1&act_platform=pc&k="},
  };
  for (const auto& [url, expected] : cases) {
    const std::string address = maker.control.values.AddressOf(url);
    // Cuts off the value behind "&k=" but keeps those three characters. Without "&k=" find gives
    // npos, nothing is added to it, and the whole address is compared.
    EXPECT_EQ(
        address.substr(0, address.find("&k=") + (address.find("&k=") < address.size() ? 3 : 0)),
        expected);
  }
}

// Data may ask for what is typed into its own panels, not for the password of the sign-in dialog.
TEST_F(Panels, LeavePasswordsAlone) {
  // Stands in for an input field: a Plate that also carries isSecret. Its table continues that of
  // Plate, so the usual properties such as text can still be reached by name.
  struct Field : Plate {
    using Plate::Plate;
    bool isSecret = true;
    const base::PropertyTable& properties() const override {
      static const auto table =
          base::PropertyTable(base::PropertyTable::Of<Field>("field", &Plate::properties())
                                  .Bool<&Field::isSecret>("isSecret"));
      return table;
    }
  };
  // Registered before anything is built, so that "inputText" in the descriptions below makes a
  // Field.
  maker.widgets.Add(ui::CLASSPATH_INPUTTEXT,
                    [](ui::SLUIMaker& maker) { return base::MakeRef<Field>(maker); });
  const char* items =
      R"([{"type": "child", "key": "c", "childCfgC": [{"type": "inputText", "key": "word", "text": "secret"}]}])";
  // Built by the maker itself, not from data. The loop then opens both names from data with the
  // same items, so the name is what differs between the two reads.
  Build("login", items);
  for (const char* name : {"panel", "login"}) {  // whatever name it takes
    Open(name, std::string(R"({"childConfig": )") + items + "}");
  }
  // The filled value is stored under the item's key, "word", and not under the key of the request.
  const auto read = [&](const char* key, const char* place) {
    return maker.control.values.Fill(Value::Record({{key, place}}))["word"].toText();
  };
  EXPECT_EQ(read("inputVal", "panel.word"), "secret");
  EXPECT_EQ(read("inputVal", "login.word"), "");
  EXPECT_EQ(read("comboboxVal", "login.word"), "");
}

TEST_F(Panels, AskTheWebForChanges) {
  Open("panel", R"({"childConfig": [{"type": "dytext", "key": "gold", "text": "5"}]})");
  const char* ask = R"([{"type": "getPHP", "url": "list.php", "param": {"page": 2}}])";
  Asked();
  Act("panel", ask);
  EXPECT_TRUE(game.loadingTip.isShow());
  // A copy, because the later requests of this test change what last() returns.
  const platform::net::Request request = http->last().request;
  // The address carries no query; the parameter travels as a field of the post.
  EXPECT_EQ(request.address, "http://server/list.php");
  EXPECT_EQ(request.method, platform::net::Method::Post);
  EXPECT_EQ(TestGame::FieldOf(request, "page"), "2");
  // The reply is itself a list of actions. The one for a module that does not exist is skipped,
  // and the message after it is still shown.
  http->last().Reply(
      R"([{"type": "refreshUI", "moduleName": "panel", "refresh": [{"key": "gold", "text": "6"}]},
                         {"type": "refreshUI", "moduleName": "none", "refresh": []},
                         {"type": "msg", "info": "a", "title": "b"}])");
  EXPECT_FALSE(game.loadingTip.isShow());
  EXPECT_EQ(maker.GetItemByKey<Plate>("panel", "gold")->text, "6");
  EXPECT_EQ(Asked(), "ShowMsg(a,b) ");
  // A message without a text and a reply that is no JSON are both swallowed: the record is still
  // empty at the end of the test.
  for (const char* reply : {R"({"type": "msg"})", "no data"}) {
    Act("panel", ask);
    http->last().Reply(reply);
  }
  Act("panel", ask);
  http->last().Fail("gone");
  EXPECT_FALSE(game.loadingTip.isShow());
  EXPECT_EQ(Asked(), "");
}

// ---- The game server's panels

struct ServerPanels : Panels {
  // The request leaves with the step and not within the call, so a test that looks for it has to
  // step first.
  void Ask() {
    game.ShowHelp(4);
    driver.Step();
  }
  // An entry of "act" is one string: the name of the action, a bar, and its description as JSON,
  // escaped because it lies inside JSON. The refreshConfig makes the panel send a request of its
  // own when it opens.
  static constexpr const char* kReply =
      R"({"msg":"ok","act":["crateUI|{\"moduleName\":\"help\",\"childConfig\":[],\"refreshConfig\":[{\"type\":\"cb\",\"cbType\":5422}]}"]})";
};

TEST_F(ServerPanels, ComeWithTheReply) {
  Ask();
  EXPECT_EQ(base::WriteJson(payload()), R"({"ct":4,"moduleName":"help"})");
  EXPECT_TRUE(game.loadingTip.isShow());
  Answer(kReply);
  EXPECT_EQ(Running(), "help ");
  EXPECT_FALSE(game.loadingTip.isShow());
}

// On a slow line the sign stays until the panel stands: a player who thinks that nothing happens
// would go elsewhere. Then one tap reaches what is seen, and nothing that is hidden.
TEST_F(ServerPanels, AreAwaitedWhileTheirPicturesLoad) {
  // Both buttons lie at the same spot, and the one in the child page has the higher evtPow. It
  // would win the tap if it still counted while its page is hidden.
  const char* panel =
      R"({"moduleName": "help", "sourceConfig": [[{"url": "a.png"}, {"url": "a.xml"}]],
      "childConfig": [{"type": "button", "key": "seen"},
                      {"type": "child", "key": "page", "childCfgC": [
                          {"type": "button", "key": "hidden", "evtPow": 9}]}],
      "doAction": {"seen": [{"type": "addMsg", "info": "seen", "title": ""}],
                   "hidden": [{"type": "addMsg", "info": "hidden", "title": ""}]}})";
  Ask();
  Answer(*base::WriteJson(
      Value::Record({{"msg", "ok"}, {"act", Value::List({std::string("crateUI|") + panel})}})));
  driver.Step();
  EXPECT_TRUE(game.loadingTip.isShow());
  EXPECT_EQ(Running(), "");
  const auto picture = platform::draw2d::EncodePng(*base::MakeRef<ui::Bitmap>(1, 1, 0xFFFFFFFF));
  // The two files are asked for in the order of the description, so the picture is the last but
  // one and the atlas the last. The panel must wait for both.
  http->asked[http->asked.size() - 2]->Reply(picture);
  http->last().Reply("<TextureAtlas/>");
  ReadFiles();
  EXPECT_EQ(Running(), "help ");
  EXPECT_FALSE(game.loadingTip.isShow());
  maker.HideSLModuleUI("help_child_page");
  Asked();
  driver.Tap({50, 25});
  EXPECT_EQ(Asked(), "ShowMsg(seen,) ");
}

// A panel whose own request fails is shown as it was described, and does not ask again and again.
TEST_F(ServerPanels, AskOnceWhileTheNetIsAway) {
  Ask();
  Answer(kReply);
  Asked();
  // The limit of five ends the test even if each failure led to a new request. A panel that
  // behaves has no call left before that.
  for (int i = 0; i < 5 && !calls().empty(); ++i) {
    calls().at(0)->Fail("gone");
    driver.Step();
  }
  EXPECT_TRUE(calls().empty());
  EXPECT_EQ(Asked(), "SetBaseUiState(help,1) ");
  // What the player has closed stays closed when its request fails.
  Act("help", R"([{"type": "cb", "cbType": 5422}])");
  game.backKey.Exit(true);
  calls().at(0)->Fail("gone");
  EXPECT_EQ(Running(), "");
}

// ---- What cannot be opened

TEST_F(Panels, EndWellWhenTheyCannotBeOpened) {
  // The two files form a ring: a creates b while it opens, and b takes its description from a,
  // which would create b again.
  Write(
      "panels/a.cfg",
      R"({"childConfig": [], "refreshConfig": [{"type": "createUI", "moduleName": "b", "url": "panels/b.cfg"}]})");
  Write("panels/b.cfg", R"({"loadForCreate": "panels/a.cfg"})");
  Write("panels/broken.cfg", R"({"childConfig": [)");
  Write("panels/type.cfg", R"({"childConfig": [{"type": "house"}]})");
  Write("panels/err.cfg", R"({"err": "closed today"})");
  Write("panels/atlas.cfg",
        R"({"childConfig": [], "sourceConfig": [[{"url": "no.png"}, {"url": "no.xml"}]]})");
  // The columns are the file, the expected calls of the failure callback, and what the player is
  // told. "err" is a message sent in place of a panel, so it is shown and not counted as a
  // failure.
  const struct {
    const char* file;
    int failed;
    const char* asked;
  } cases[] = {
      {"broken", 1, "ShowMsg(加载配置文件失败！,) "},
      {"type", 1, ""},
      {"err", 0, "ShowMsg(closed today,) "},
  };
  const ReportedErrors errors;
  for (const auto& [file, expected, said] : cases) {
    int failed = 0;
    maker.control.CreateUI(file, std::string("panels/") + file + ".cfg", {[&] { ++failed; }});
    ReadFiles();
    EXPECT_EQ(failed, expected) << file;
    EXPECT_EQ(Asked(), said) << file;
    EXPECT_EQ(Running(), "") << file;
    EXPECT_FALSE(game.loadingTip.isShow()) << file;
  }
  maker.control.CreateUI("atlas", "panels/atlas.cfg");
  ReadFiles();
  // Runs over a copy, since a failing load may start another one and change the list during the
  // loop.
  for (const auto& load : std::vector(http->asked)) load->Fail("gone");
  EXPECT_TRUE(Asked().find("ShowMsg(加载文件") != std::string::npos);
  EXPECT_FALSE(game.loadingTip.isShow());

  maker.control.CreateUI("a", "panels/a.cfg");
  // Gives the ring several rounds to go on. It has to end by itself, with a still open and the
  // message as the last thing asked.
  for (int i = 0; i < 5; ++i) ReadFiles();
  EXPECT_EQ(Running(), "a ") << "a opens b, which is a again";
  EXPECT_TRUE(Asked().ends_with("ShowMsg(加载配置文件失败！,) "));
  EXPECT_FALSE(game.loadingTip.isShow());
}

// ---- Packs

struct PackPanels : Panels {
  // Two lists with one pack each, so that one can fail while the other arrives.
  static constexpr const char* kLists = R"({"childConfig": [], "sourcePack": [
      [{"url": "/a.pack", "ver": 1, "size": 7, "dsavepath": "res/a.bin"}],
      [{"url": "b.pack", "key": "b", "ver": 1, "size": 7, "dsavepath": "res/b.bin"}]]})";

  // The pack that is waited for, by its name; "" when there is none.
  std::string Wanted() {
    // The workers are settled first, so that a request they lead to is already running when it is
    // looked up. An address ending in "/b.pack" gives "b.pack".
    driver.time.workers.Settle();
    const auto running = http->running();
    return running.empty() ? "" : running.back().substr(running.back().rfind('/') + 1);
  }
  void Reply(bool good) {
    const auto& asked = http->asked;
    // Takes the oldest request that is still open. There has to be one, since the result of the
    // search is used unchecked.
    const auto pack = *std::ranges::find_if(asked, [](const auto& one) { return one->active(); });
    // The length is given because the bytes begin with zeros and would otherwise end at the first.
    // It equals the size of 7 in the lists.
    good ? pack->Reply(std::string_view("\0\0\0\7abc", 7)) : pack->Fail("gone");
    driver.time.workers.Settle();
    driver.Step();
  }
};

TEST_F(PackPanels, AreBuiltOnceTheirPacksAreThere) {
  ground.packs.PushErrMsg = {};
  Open("panel", kLists);
  EXPECT_EQ(Wanted(), "a.pack");
  http->last().Receive(6, 12);
  EXPECT_EQ(Asked(), "ShowPct(10 ) ShowPct(85资源加载中，请稍候...) ");
  Reply(false);
  EXPECT_EQ(Wanted(), "b.pack") << "a failed list is left out";
  Reply(true);
  EXPECT_EQ(Asked(), "HidePct() SetBaseUiState(panel,1) ");

  // b is on the device by now, so a alone is asked for, although the first opening went on without
  // it.
  maker.control.LoadConfigCall("panel", {});
  EXPECT_EQ(Wanted(), "a.pack") << "the next opening asks for what is missing";
  Reply(true);
  EXPECT_EQ(Wanted(), "");
  Asked();
  Open("other", kLists);
  EXPECT_EQ(Wanted(), "") << "the device has them all";
  EXPECT_EQ(Asked(), "SetBaseUiState(other,1) ");
}

// Who waits behind the loading screen keeps it, whoever came first.
TEST_F(PackPanels, LeaveTheLoadingScreenOfOthers) {
  ground.packs.PushErrMsg = {};
  // The loading screen is taken by someone else before the panel opens in the first round and
  // after it in the second. In neither may the failing panel ask to hide it; the call at the end
  // of the round gives it back.
  for (const bool before : {true, false}) {
    if (before) game.ShowPct();
    Open("panel" + std::to_string(before), kLists);
    if (!before) game.ShowPct();
    Asked();
    // Both packs fail, one reply each. With none of them there the panel is not built, and the
    // player gets a message.
    Reply(false);
    Reply(false);
    EXPECT_EQ(Asked(), "ShowMsg(资源加载失败，请稍后再试！,) ") << before;
    game.HidePct();
  }
}

TEST_F(PackPanels, WaitForEachOther) {
  ground.packs.PushErrMsg = {};
  Open("one", kLists);
  Open("two", kLists);
  Reply(true);
  EXPECT_EQ(Wanted(), "b.pack");
  Asked();
  // Now the second list fails after the first has come, and panel "one" is given up with a
  // message. "two" was waiting and starts its own attempt, which needs b alone.
  Reply(false);
  EXPECT_EQ(Running(), "");
  EXPECT_EQ(Asked(), "HidePct() ShowMsg(资源加载失败，请稍后再试！,) ");
  EXPECT_EQ(Wanted(), "b.pack") << "for the second panel, which has the first pack already";
  Reply(true);
  EXPECT_EQ(Running(), "two ");
}

// ---- Timers

TEST_F(Panels, HaveTimersThatRestWhileTheyAreHidden) {
  Open("panel", R"({"childConfig": [
      {"type": "timer", "delay": 0, "time": 1000, "times": 3, "actArr": [{"type": "addMsg", "info": "t"}]},
      {"type": "frame", "delay": 0, "frame": 1, "key": "f", "actArr": [{"type": "runWeb", "url": "f"}]}]})");
  // Counts how often the text occurs in the record without emptying it, unlike Asked. Moving on by
  // one character after a hit keeps the search from finding the same place again.
  const auto count = [&](const char* what) {
    int count = 0;
    for (std::size_t at = 0; (at = asked.find(what, at)) != asked.npos; ++at) ++count;
    return count;
  };
  // With no delay the timer runs at 0 and at 1000, so two of its three times are used, and 500 are
  // left until the third. The frame timer runs far more often in the same time.
  driver.Advance(1500);
  EXPECT_EQ(count("ShowMsg"), 2);
  EXPECT_GT(count("RunWeb"), 40);
  maker.HideSLModuleUI("panel");
  Asked();
  driver.Advance(3500);
  EXPECT_EQ(asked, "");
  maker.ShowSLModuleUI("panel");
  // The frame timer has no end here and would keep writing into the record, so it is removed by
  // its key before the record is expected to stay empty.
  maker.timers.DeleteEvent("panel", "f");
  // The 3500 spent hidden do not count. After 400 the remaining 500 are not over, and with 200
  // more they are.
  driver.Advance(400);
  EXPECT_EQ(count("ShowMsg"), 0);
  driver.Advance(200);
  EXPECT_EQ(count("ShowMsg"), 1) << "it waits for what was left";
  Asked();
  // Three times were allowed and three have run, so this long wait brings nothing more.
  driver.Advance(3000);
  EXPECT_EQ(asked, "");

  Open("brief",
       R"({"childConfig": [{"type": "timer", "time": 10, "actArr": [{"type": "addMsg"}]}]})");
  // Closes the panel before its first 10 are over. Its timer has to go with it, or the message
  // would come from a panel that is gone.
  maker.control.ReleaseLastModule();
  Asked();
  driver.Advance(100);
  EXPECT_EQ(asked, "");
}

}  // namespace
