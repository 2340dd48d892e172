// What the fights bring home, as three players have it:
//
//   showroom heroes                  the bag of a new player
//   showroom heroes middle shop      of one who has played some evenings
//   showroom heroes rich missions    of one who has everything
//
// Screens: bag shop missions role grow.
#include <algorithm>

#include "core/screen_state.h"
#include "core/states/state_records.h"
#include "showroom/game/player_page.h"
#include "showroom/page.h"

namespace showroom {
namespace {

using Words = std::vector<std::string>;

// The words that choose a screen. The order counts when several are given: Named takes the first
// entry here that matches, so "shop bag" opens the bag.
constexpr struct {
  const char* name;
  int state;
} kScreens[] = {{"bag", core::STAGE_BAG},
                {"shop", core::STATE_SHOP},
                {"missions", core::STATE_DAYMISSION},
                {"role", core::STATE_ROLE},
                {"grow", core::STATE_GROW}};

// Each record is handed to PlayerPage as JSON text, so an edit must keep it parseable. With both
// names among the words, "middle" wins, as it stands first.
constexpr struct {
  const char *name, *record;
} kPlayers[] = {
    {"middle", R"({"0":{"guideRemember":{"first":1},"gameMoney":8640,"userMoney":131},
       "1":{"roles":{"role0":{"level":4,"exp":1120,"wsL":1,"ssL":1,"atk":6,"def":3,"life":70,
         "dress":{"dress0":{"level":4,"exp":30,"soul":9}}},"role1":{"grow":60}}},
       "2":{"props":{"p1":{"id":"prop1","num":4},"p3":{"id":"prop4","num":7},
         "p4":{"id":"prop6","num":2},"p5":{"id":"prop8","num":11},"p6":{"id":"prop7","num":1}},
         "chushiPropNum":[2,0,0,0,0]},
       "7":{"war":{"now_g":"1","now_i":"0"}}})"},
    {"rich", R"({"0":{"guideRemember":{"first":1},"gameMoney":231000000,"userMoney":98700},
       "1":{"roles":{"role0":{"level":9,"exp":32000,"wsL":4,"ssL":4,"atk":13,"def":11,"life":150,
         "dress":{"dress0":{"level":9,"soul":420}}},
         "role1":{"state":1,"grow":100,"jumpSkill":1,"level":9,"exp":32000,"wsL":4,"ssL":4,
         "dress":{"dress0":{"level":9,"soul":300}}}}},
       "2":{"fas":{"f1":{"id":"fas2","level":9},"f2":{"id":"fas3","level":9},
         "f3":{"id":"fas4","level":9},"f4":{"id":"fas5","level":9},
         "f5":{"id":"fas6","level":9},"f6":{"id":"fas7","level":9}},
         "props":{"p1":{"id":"prop1","num":99},"p2":{"id":"prop535","num":120},
         "p3":{"id":"prop2","num":60},"p4":{"id":"prop3","num":1500},"p5":{"id":"prop536","num":31},
         "p6":{"id":"prop4","num":400},"p7":{"id":"prop5","num":52},"p8":{"id":"prop6","num":8},
         "p9":{"id":"prop7","num":77},"p10":{"id":"prop8","num":640},"p11":{"id":"prop553","num":3},
         "p12":{"id":"prop555","num":2}},"chushiPropNum":[9,30,0,0,0]},
       "7":{"war":{"now_g":"1","now_i":"2"}}})"},
};

// The one that the words name, or the first.
template <class Entries>
const auto* Named(const Words& words, const Entries& entries) {
  // Goes through the entries in their own order, not that of the words. Without a match the result
  // is the end of the array, which must not be dereferenced: both callers compare it with std::end
  // first and supply their own default.
  return std::ranges::find_if(
      entries, [&](const auto& entry) { return std::ranges::count(words, entry.name) > 0; });
}

// The words are read twice: for the record, before the base class is built, and for the screen,
// once OnHome's delay is over. Every way to a screen ends in Open, which is what makes the page
// ready.
class HeroesPage : public PlayerPage {
 public:
  explicit HeroesPage(platform::app::Application& app)
      : PlayerPage(app, RecordFor(app.device.facts.arguments)) {}

 private:
  // Static because it runs while the base class's arguments are being made, when this object has
  // no members yet.
  static std::string RecordFor(const Words& words) {
    const auto* player = Named(words, kPlayers);
    return player == std::end(kPlayers) ? kKnowsTheWay : player->record;
  }
  void OnHome() override {
    constexpr double kUntilHeStands = 2500;  // ms
    // The screen is changed from a timer and not at once, so the page stays unready for these 2500
    // ms.
    game().ground.app.time.timers.After(
        kUntilHeStands,
        {this, [this] {
           const auto* screen = Named(game().ground.app.device.facts.arguments, kScreens);
           const int state = screen == std::end(kScreens) ? core::STAGE_BAG : screen->state;
           // STATE_GROW can't be opened directly like the others, since it needs a roleId set
           // beforehand. MeetSleeper sets it and calls Open later.
           state == core::STATE_GROW ? MeetSleeper() : Open(state);
         }});
  }
  void Open(int state) {
    game().SetState(state);
    isOpen_ = true;
  }
  // The hub shows the lantern first.
  void MeetSleeper() {
    constexpr const char* kSleeps = "role1";
    constexpr double kUntilItStands = 2000;  // ms
    // Goes idle first, and sets both roleIds before STATE_HOUSE is requested, so that the hub and
    // then the grow screen find "role1" when they open.
    game().SetState(core::STATE_IDLE);
    game().facade.GetStateItem<core::StateSafeHouse>().roleId = kSleeps;
    game().facade.GetStateItem<core::StateGrow>().roleId = kSleeps;
    game().SetState(core::STATE_HOUSE);
    game().ground.app.time.timers.After(kUntilItStands, {this, [this] { Open(core::STATE_GROW); }});
  }
  // True only after Open. For "grow" both delays add up: 2500 ms before MeetSleeper and 2000 ms in
  // it, so 4500 ms after OnHome.
  bool isReady() const override { return isOpen_; }

  bool isOpen_ = false;
};

const Page page("heroes", "Bag, shop, missions and heroes, as several players have them",
                OpenPlayerPage<HeroesPage>);

}  // namespace
}  // namespace showroom
