// The tutorial over placeholder screens: a tap, a swipe, and a screen that never says that it is
// ready, which ends the tutorial after ten seconds.
#include "base/codec/json.h"
#include "core/guide/new_player_guide.h"
#include "core/mvc/facade.h"
#include "core/names.h"
#include "core/player/player.h"
#include "showroom/game/placeholders.h"
#include "showroom/ui/game_page.h"

namespace showroom {
namespace {

using base::Value;
using namespace core;

// The steps form a chain: nextIndex leads from entry 0 to 1 and on to 2, counted from zero. The
// last one, "silence", has no nextIndex, and kAreas leaves its name out on purpose for Measure.
constexpr const char* kTables = R"json({"guide_new": {"order": ["first"], "first": {
  "endDemand": [[{"type": "exists", "path": "0.never", "value": 1}]],
  "step": [
    {"state": 8, "list": {"fight": {"nextIndex": 1}}},
    {"state": 16, "list": {"chapter": {"nextIndex": 2, "evtType": 4, "type": 1}}},
    {"state": 512, "list": {"silence": {}}}]}}})json";

// Where the placeholders have them.
constexpr const char* kAreas = R"json({
  "fight": {"x": 584, "y": 170, "width": 222, "height": 360},
  "chapter": {"x": 520, "y": 432, "width": 100, "height": 100}})json";

class Tutorial : public GamePage {
 public:
  explicit Tutorial(platform::app::Application& app) : GamePage(app) {}

 private:
  void Open() override {
    AddPlaceholders(game);
    // Listens before SetState below, or the change to the first state would go unheard and no step
    // would be measured.
    game.facade.AddEventListener(ModuleConfige::shell, ConstShell::changeState,
                                 {this, &Tutorial::OnState});
    guide_ = base::MakeRef<NewPlayerGuide>(game);
    // The tables and the player's record are filled in before GuideStart, so that the guide finds
    // its steps and an empty memory of earlier ones.
    game.tables.Set("localPubinfo", base::ParseJson(kTables));
    game.player.Merge(base::ParseJson(R"({"0": {"guideRemember": {}}})"));
    game.session.isLogin = true;
    game.SetState(STATE_HOUSE);
    guide_->GuideStart();
  }
  // The screens' part, a little later, as if they had something to load.
  void OnState(NoticeEvent&) { ground.app.time.timers.After(600, {this, &Tutorial::Measure}); }
  void Measure() {
    // The state is looked up when the timer fires and not when it was set. If it has changed in
    // between, the newer state is the one measured.
    const auto record = game.facade.GetStateItem(game.facade.curState());
    const Value step = record ? record->guideCfg : Value();
    const Value areas = base::ParseJson(kAreas);
    for (const std::string& key : step["list"].keys()) {
      // A name without an area ends the work before ShowMask. This is how the "silence" step stays
      // unanswered, while "fight" and "chapter" get their rectangles.
      if (!areas.has(key)) return;
      // The rectangle is set through a temporary Value, so this relies on the temporary sharing
      // its record with step, which ShowMask gets below.
      Value(step["list"][key]).Set("rect", areas[key]);
    }
    // Without a state record, step is an empty Value and there is nothing to show.
    if (!step.isRecord()) return;
    // Stands in for the screen's report of a click: the first key goes back to the guide as the
    // result. At least one key must be passed; one that is not text counts as empty.
    Value(step).Set("clickCall", Value::FunctionOf([this](std::span<const Value> keys) {
                      guide_->ClickResult(keys[0].textOr(""), true);
                      return Value();
                    }));
    guide_->ShowMask(step);
  }

  // Held as a member because Measure and the click callback use it long after Open has returned.
  base::Ref<NewPlayerGuide> guide_;
};

const Page page("tutorial", "The tutorial's veil: a tap, a swipe, and a screen that never answers",
                [](platform::app::Application& app) { return OpenGamePage<Tutorial>(app); });

}  // namespace
}  // namespace showroom
