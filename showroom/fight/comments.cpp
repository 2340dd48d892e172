// Comments over an empty stage: those of the first level, and what is typed. Enter sends one, and
// "!" in front of it makes a caption of it.
#include "social/comments/comments.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/draw2d/text/input_field.h"
#include "platform/draw2d/tree/quad.h"
#include "showroom/ui/game_page.h"
#include "stage/main_world_fun.h"

namespace showroom {
namespace {

using namespace platform::draw2d;

// Feeds comments from two sources into one container over a plain background: a level's script,
// moved on by a timer, and a line of text that the user types. Open sets up the background before
// the comments and the script before the clock, so that each step has something to work on. OnKey
// then sends what was typed, either as a comment or as a caption.
class CommentsPage : public GamePage {
 public:
  explicit CommentsPage(platform::app::Application& app) : GamePage(app) {}

 private:
  void Open() override {
    const auto& size = ground.device.equipment.gameSize();
    contain_->Add(MakeRef<Quad>(size.width, size.height, 0x3A2740));
    ground.device.layers.stelvoContain->Add(contain_);
    comments_.InitDanMu(contain_, {.level = "level1"});
    const auto script = ground.files.Read("res/world/gamelevel/level1/danmu");
    const auto fonts = ground.files.Read("res/font/FntConfig.txt");
    // A file that cannot be read counts as empty text, so the page still opens and typed comments
    // can be sent.
    comments_.OpenNativeDanMu(script ? script->view() : "", fonts ? fonts->view() : "");
    // The progress goes up by one every 1.5 seconds and starts with 1.
    clock_ =
        ground.app.time.timers.Every(1500, {this, [this] { comments_.addTitles(++progress_); }});

    line_ = MakeRef<InputField>(ground.app, 800, 40);
    line_->SetDefaultFormat({.size = 24, .colour = 0x141B2D});
    line_->backColour = 0xFFFFF3DC;
    line_->SetPosition((size.width - 800) / 2, size.height - 60);
    line_->Listen(event::kKeyUp, {this, &CommentsPage::OnKey});
    game.layers.uiCtn->Add(line_);
  }

  void OnKey(base::Event& event) {
    if (static_cast<platform::app::KeyEvent&>(event).code != platform::app::key::kEnter) return;
    // A copy, taken before the line is cleared for the next comment.
    const std::string text = line_->text();
    line_->SetText("");
    // The mark itself is cut off: "!Round one" becomes the caption "Round one".
    if (text.starts_with('!')) return captions_.CreateTextEffect(contain_, text.substr(1));
    comments_.addSingleTitle(base::Value::Record({{"text", text}}));
  }

  const Ref<Container> contain_ = MakeRef<Container>();
  // Has to stand before comments_ and captions_, which are both made with its world.
  stage::MainWorldFun fights_{game, maker};
  social::DanMuFun comments_{ground, fights_.world};
  social::Captions captions_{ground, fights_.world};
  int progress_ = 0;
  base::TimerHandle clock_;
  Ref<InputField> line_;
};

const Page page("comments", "Comments and captions over an empty stage; write another one",
                [](platform::app::Application& app) { return OpenGamePage<CommentsPage>(app); });

}  // namespace
}  // namespace showroom
