// A level, as it is fought: title card, loading, hero, monsters and their thoughts.
//
//   showroom level level1
//   showroom level level1 --picture level1.png --frames 90     so long after the first moment
//
//   showroom level level1 win --picture won.png                is won, or with "lose" lost, at once
//   showroom level foreign                                     see `foreign.h`
//
// Keys are those of `stage_page.h`; "v" wins and "l" loses.
#include "showroom/fight/foreign.h"
#include "showroom/fight/stage_page.h"

namespace showroom {
namespace {

class LevelPage : public StagePage {
 public:
  explicit LevelPage(platform::app::Application& app) : StagePage(app, LevelOf(app)) {
    if (level_ == kForeignLevel) WriteForeignLevel(ground.files);
  }

 private:
  static std::string LevelOf(const platform::app::Application& app) {
    const auto& words = app.device.facts.arguments;
    return words.empty() ? "level1" : words.front();
  }
  void OnStage(stage::GameCopyBase& stage) override {
    const auto& words = ground.app.device.facts.arguments;
    if (words.size() > 1) stage.GameOver(words[1] == "win");
  }
  void OnKey(int code) override {
    StagePage::OnKey(code);
    const auto stage = fights_.currentGame();
    if (stage && (code == 'V' || code == 'L')) stage->GameOver(code == 'V');
  }
};

const Page page("level", "A level, as it is fought", OpenStagePage<LevelPage>);

}  // namespace
}  // namespace showroom
