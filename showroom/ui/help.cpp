// A panel that the game server describes: help, for each topic.
//
//   showroom help        a question mark for each topic; Escape closes
//   showroom help 4      opens the one of topic 4
#include "base/codec/json.h"
#include "core/actions/back_key.h"
#include "device/device.h"
#include "device/system/native_application_manager.h"
#include "showroom/game/guest.h"
#include "showroom/ui/game_page.h"
#include "tests/support/panel_acts.h"

namespace showroom {
namespace {

using base::Value;

// Signs a guest in to a game server kept in a folder of its own and opens help panels by topic
// number. A topic comes either from a word on the command line or from a click on a question mark,
// and both ways end in Show.
class HelpPage : public GamePage {
 public:
  // The folder used here is the member below, not the private one of the base class, which holds
  // the player's files. The arguments are copied, as they are needed only later, in Open.
  explicit HelpPage(platform::app::Application& app)
      : GamePage(app), guest_(game, folder_.path("server")), words_(app.device.facts.arguments) {
    // The back key is passed on to the game, so that it closes a panel here in the way the game
    // does it.
    ground.device.life.AddFun({this, [this](base::Event& event) {
                                 if (event.type == "Keyboard_Back") game.backKey.Exit();
                               }});
  }

 private:
  void Open() override {
    // Comes before the first description is built and before a panel is shown.
    HandOverPanelActs(maker);
    // The key of a button is the topic it opens, as text: "-1" and "4". The labels beside them
    // have no key.
    const Value marks = base::ParseJson(R"json([
        {"type": "draw", "pureColor": "0xFF3A3350", "width": "%stageW", "height": "%stageH"},
        {"type": "button", "key": "-1", "upState": "help_64", "shadowState": "", "x": 40, "y": 540},
        {"type": "text", "text": "安全屋", "x": 112, "y": 552, "format": [["size", 24]]},
        {"type": "button", "key": "4", "upState": "help_64", "shadowState": "", "x": 240, "y": 540},
        {"type": "text", "text": "摇杆", "x": 312, "y": 552, "format": [["size", 24]]}])json");
    maker.MakeSLUIByConfig("marks", marks, {}, {}, {this, &HelpPage::OnTouch});
    // Signing in has to come before the first Show, because the panels are described by the
    // server.
    guest_.SignIn();
    // Several words open several topics, one after the other in the order they were typed.
    for (const std::string& word : words_) Show(int(base::ParseInt(word)));
  }
  void OnTouch(const ui::ItemTouch& touch) {
    if (touch.type == ui::SLMouseEvent::TYPE_CLICK) Show(int(base::ParseInt(touch.key)));
  }
  // Asks the game for the topic, then has the guest wait until the loading tip is gone, which
  // marks the end of the request. With several topics this keeps one request from running into the
  // next.
  void Show(int topic) {
    game.ShowHelp(topic);
    guest_.Await([this] { return !game.loadingTip.isShow(); });
  }

  // Declared before the guest, whose constructor takes a path from it; swapping the two would use
  // a folder that isn't built yet.
  const Temporary folder_;
  Guest guest_;
  const std::vector<std::string> words_;
};

const Page page("help", "A panel from the game server, and what it says on each topic",
                [](platform::app::Application& app) { return OpenGamePage<HelpPage>(app); });

}  // namespace
}  // namespace showroom
