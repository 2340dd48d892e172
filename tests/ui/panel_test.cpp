// Panels: how they tell of their coming and going, whatever their file says.
#include "ui/panel.h"

#include <gtest/gtest.h>

#include "tests/support/ui.h"

namespace ui {
namespace {

using Log = std::vector<std::string>;

struct PanelTest : testing::Test {
  TestUi test;
  const Ref<base::Host> screen = base::MakeRef<base::Host>();
  Log heard;

  // Answers the file that the panel has just asked for.
  void Answer(std::string_view description) {
    // Goes by index and reads the size anew in each round, so a request added by a reply is met as
    // well. Requests already finished are passed over.
    for (std::size_t i = 0; i < test.http->asked.size(); ++i) {
      if (test.http->asked[i]->active()) test.http->asked[i]->Reply(description);
    }
  }
  void Listen(Panel& panel) {
    // The callbacks write into the fixture, so a panel must not outlive it; the tests keep theirs
    // as locals.
    const auto note = [this](const char* what) { return [this, what] { heard.push_back(what); }; };
    panel.onBuilt = note("built");
    panel.onShown = note("shown");
    panel.onHidden = note("hidden");
  }
  Log Heard() { return std::exchange(heard, {}); }
};

TEST_F(PanelTest, TellsWhenItHasComeAndGone) {
  constexpr const char* kTween = R"({"time": 0.3, "config": [["alpha", 0, 1]]})";
  const struct {
    const char *settings, *closing;
    bool glides;
  } cases[] = {
      {"", "", false},
      {"tweenCfg", "hideTweenConfig", true},
      {"tweenCfg", "hideCfg", true},
  };
  for (const auto& each : cases) {
    // The file name contains the closing key, so each case asks for a new file and gets its own
    // description.
    Panel panel(test.maker, *screen, "res/cfg/a" + std::string(each.closing) + ".cfg");
    Listen(panel);
    panel.Open();
    // Gives nothing for an empty name, and otherwise a leading comma with the member, since it is
    // always put behind another one.
    const auto part = [&](const char* name) {
      return *name ? ", \"" + std::string(name) + "\": " + kTween : std::string();
    };
    Answer(R"({"childConfig": [], "mainConfig": {"pow": 1)" + part(each.settings) + "}" +
           part(each.closing) + "}");
    // Without a tween "shown" follows "built" within the same call; with one it waits for the 0.3
    // seconds to pass. Hiding follows the same rule.
    EXPECT_EQ(Heard(), each.glides ? Log{"built"} : (Log{"built", "shown"}));
    test.driver.Advance(1000);
    EXPECT_EQ(Heard(), each.glides ? Log{"shown"} : Log{});
    panel.Hide();
    EXPECT_EQ(Heard(), each.glides ? Log{} : Log{"hidden"});
    test.driver.Advance(1000);
    EXPECT_EQ(Heard(), each.glides ? Log{"hidden"} : Log{});
  }
}

TEST_F(PanelTest, IsSilentOnceItIsClosed) {
  Panel panel(test.maker, *screen, "res/cfg/b.cfg", "shop");
  Listen(panel);
  panel.Open();
  // The guard ties the callback to this opening, so calling it after Close does nothing.
  const base::Callback<> late = panel.opening.Guard([this] { heard.push_back("late"); });
  panel.Close();
  late();
  Answer(R"({"childConfig": [], "hideTween": {"time": 1, "config": [["alpha", 1, 0]]}})");
  EXPECT_EQ(Heard(), Log{});
  panel.Open();
  // Needs no answer: the file arrived after Close, told nobody, and is now at hand.
  EXPECT_EQ(Heard(), (Log{"built", "shown"}));
  panel.Hide();
  // Closing in the middle of the hiding tween also silences its "hidden".
  panel.Close();
  test.driver.Advance(2000);
  EXPECT_EQ(Heard(), Log{});
}

}  // namespace
}  // namespace ui
