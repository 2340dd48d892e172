// The map and its panels, as several players have them:
//
//   showroom map                       a new player before his first stage
//   showroom map middle stage          two stages are won; also: end, who has won all
//   showroom map end ranking           panels: stage locked achievements download sweep gift
//                                      ranking activities activity weekend prizes
//
// It taps its way there; from then on the window is yours.
#include <fmt/format.h>

#include <algorithm>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "core/states/state_records.h"
#include "showroom/game/player_page.h"
#include "showroom/page.h"

namespace showroom {
namespace {

using base::Value;
using platform::app::SurfacePoint;

// Who has won that many stages, the first of them with an S.
std::string WhoHasWon(int stages) {
  constexpr int kOfAChapter = 3, kScore = 6400;
  Value story = Value::Record();
  for (int i = 0; i < stages; ++i) {
    const int chapter = i / kOfAChapter, place = i % kOfAChapter;
    story.Set(fmt::format("g{}_i{}", chapter, place),
              base::ParseJson(fmt::format(
                  R"({{"bastJudge":"{}","nowScoce":{},"roles":{{"role0":{{"winTimes":3}}}}}})",
                  place + 1, kScore)));
    story.Set(fmt::format("s{}", chapter), kScore * (place + 1));
  }
  const int last = stages - 1;
  const Value war = Value::Record({{"now_g", std::to_string(last / kOfAChapter)},
                                   {"now_i", std::to_string(stages ? last % kOfAChapter : -1)}});
  const Value record =
      Value::Record({{"0", base::ParseJson(R"({"guideRemember":{"first":1}})")},
                     {"4", Value::Record({{"nickName", base::EncodeBase64("夜猫子")}})},
                     {"6", Value::Record({{"story", story}})},
                     {"7", Value::Record({{"war", war}})}});
  return base::WriteJson(record).value();
}

constexpr std::pair<const char*, int> kPlayers[] = {
    {"new", 0}, {"middle", 2}, {"end", 6}, {"half", 3}};

struct Panel {
  const char* name;
  int mapType = 0;
  std::vector<SurfacePoint> taps;
  const char* stage = "";  // that opens at once
};
const Panel kPanels[] = {{"stage", 0, {{232, 478}}},
                         {"locked", 0, {{564, 478}}},
                         {"achievements", 0, {{232, 478}, {500, 340}}},
                         {"sweep", 0, {{232, 478}, {500, 545}}},
                         {"download", 1, {}, "instance3"},
                         {"gift", 0, {{108, 54}}},
                         {"ranking", 0, {{215, 55}}},
                         {"activities", 1, {}},
                         {"activity", 1, {{190, 330}}},
                         {"weekend", 1, {{340, 80}}},
                         {"prizes", 1, {{340, 80}, {270, 520}}}};

bool Has(const std::vector<std::string>& words, const char* name) {
  return std::ranges::count(words, name) > 0;
}

std::string RecordFor(const std::vector<std::string>& words) {
  int stages = 0;
  for (const auto& [name, won] : kPlayers) {
    if (Has(words, name)) stages = won;
  }
  return WhoHasWon(stages);
}

class MapPage : public PlayerPage {
 public:
  explicit MapPage(platform::app::Application& app)
      : PlayerPage(app, RecordFor(app.device.facts.arguments)) {}

 private:
  void OnHome() override {
    for (const Panel& panel : kPanels) {
      if (Has(game().ground.app.device.facts.arguments, panel.name)) panel_ = panel;
    }
    auto& map = game().facade.GetStateItem<core::StateMap>();
    map.type = panel_.mapType;
    map.sltInstance = panel_.stage;
    game().SetState(core::STATE_MAP);
    Wait();
  }
  bool isReady() const override { return isOpen_ && panel_.taps.empty(); }

  void Wait() {
    constexpr double kUntilItStands = 2500;  // ms
    isOpen_ = true;
    if (panel_.taps.empty()) return;
    game().ground.app.time.timers.After(kUntilItStands, {this, &MapPage::Tap});
  }
  void Tap() {
    auto& pointers = game().ground.app.pointers;
    const SurfacePoint at = panel_.taps.front();
    panel_.taps.erase(panel_.taps.begin());
    pointers.Press(0, at);
    pointers.Release(0, at);
    Wait();
  }

  Panel panel_{""};
  bool isOpen_ = false;
};

const Page page("map", "The map: chapters, stages and all panels, as several players have them",
                OpenPlayerPage<MapPage>);

}  // namespace
}  // namespace showroom
