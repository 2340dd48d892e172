// The samples for who writes scripts, at play; docs/scripts.md tells about them.
//
//   showroom scripts quiz     a panel: three questions, and a vine for who knows them all
//
// What a script traces stands in the terminal. Change a sample, press "n", and it begins anew.
#include "platform/storage/files.h"
#include "shell/tooltip/top_left_leave.h"
#include "showroom/ui/game_page.h"
#include "tests/support/samples.h"
#include "ui/panels/sl_control_module.h"
#include "ui/touches/sl_keyboard_event.h"

namespace showroom {
namespace {

class QuizPage : public GamePage {
 public:
  explicit QuizPage(platform::app::Application& app) : GamePage(app) {}

 private:
  void Open() override {
    shell::TopLeftLeave::Register(maker);
    maker.keys.AddKeyboardEvent(true, {this, [this](const auto&) { Begin(); }}, {'n', 'N'});
    Begin();
  }
  void Begin() {
    for (const std::string name : {"Quiz.as", "quiz.json"}) {
      ground.files.storage().Write("script/" + name, Sample(name, SAMPLES));
    }
    maker.control.ReleaseUI();
    maker.control.CreateUI("quiz", "script/quiz.json");
  }
};

const Page page("scripts", "The samples for who writes scripts, at play",
                [](platform::app::Application& app) { return OpenGamePage<QuizPage>(app); });

}  // namespace
}  // namespace showroom
