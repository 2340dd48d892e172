// The guilds and their panels, as several players have them:
//
//   showroom guild                     the list, for who has none
//   showroom guild card                another guild's card
//   showroom guild many                2,000 guilds; also: one, none
//   showroom guild leader members      the own guild; also: elder, member. Its panels: members
//                                      activities news apply gift list
//
// It taps its way there; from then on the window is yours.
#include <algorithm>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "platform/storage/folder.h"
#include "showroom/game/player_page.h"
#include "showroom/page.h"

namespace showroom {
namespace {

using base::Value;
using platform::app::SurfacePoint;

constexpr const char* kPlayer = "u10001";  // the first one of a server

bool Has(const std::vector<std::string>& words, std::string_view name) {
  return std::ranges::count(words, name) > 0;
}

std::string WithAName() {
  const Value record =
      Value::Record({{"0", base::ParseJson(R"({"guideRemember":{"first":1},"userMoney":500})")},
                     {"4", Value::Record({{"nickName", base::EncodeBase64("夜猫子")}})}});
  return base::WriteJson(record).value();
}

// The neighbours' guilds, with the player in one of them, or other ones.
Value BookFor(const std::vector<std::string>& words) {
  const platform::storage::Folder content(platform::storage::Files::UsualPlaces().application);
  const auto file = content.Read("server/guilds.json");
  Value book = file ? base::ParseJson(file->view()) : Value::Record();
  Value guilds = book["all"], home = guilds["4"];
  constexpr std::pair<const char*, const char*> kJobs[] = {
      {"member", "0"}, {"elder", "10"}, {"leader", "100"}};
  for (const auto& [name, job] : kJobs) {
    if (!Has(words, name)) continue;
    for (Value member : home["man"].items()) {
      if (std::string_view(job) == "100" && member["job"].text() == "100") member.Set("job", "10");
    }
    Value(home["man"]).Set(kPlayer, Value::Record({{"job", job}, {"ctbt", 340}}));
    Value(home["apply"]).Set("u134", base::ParseJson(R"({"at":"2026-01-01 10:00:00","apMsg":"我会修灯泡，也很能吃。让我住进来吧！"})"));
  }
  const int wanted = Has(words, "many") ? 2000 : Has(words, "one") ? 1 : Has(words, "none") ? 0 : -1;
  if (wanted < 0) return book;
  const Value pattern = guilds["5"];
  guilds.Clear();
  book.Set("ranks", Value::List());
  for (int i = 1; i <= wanted; ++i) {
    const std::string id = std::to_string(i);
    const Value guild = pattern.Clone();
    Value(guild).Set("id", id);
    Value(guild).Set("name", "街坊" + id);
    Value(guild).Set("pic", std::to_string(i % 12));
    Value(guild).Set("man", Value::Record());
    guilds.Set(id, guild);
  }
  return book;
}

struct Panel {
  const char* name;
  std::vector<SurfacePoint> taps;
};
const Panel kPanels[] = {{"card", {{400, 440}}},
                         {"members", {{202, 540}}},
                         {"activities", {{612, 86}}},
                         {"news", {{796, 86}}},
                         {"apply", {{796, 86}, {300, 180}}},
                         {"gift", {{612, 86}, {922, 229}}},
                         {"list", {{446, 540}}}};

class GuildPage : public PlayerPage {
 public:
  explicit GuildPage(platform::app::Application& app)
      : PlayerPage(app, WithAName(), [&app](const std::string& server) {
          platform::storage::Folder(server).Write(
              "guilds.json", base::WriteJson(BookFor(app.device.facts.arguments)).value());
        }) {}

 private:
  void OnHome() override {
    for (const Panel& panel : kPanels) {
      if (Has(game().ground.app.device.facts.arguments, panel.name)) taps_ = panel.taps;
    }
    game().SetState(core::STATE_GANG);
    Wait();
  }
  bool isReady() const override { return isOpen_ && taps_.empty(); }

  void Wait() {
    constexpr double kUntilItStands = 2500;  // ms
    isOpen_ = true;
    if (!taps_.empty()) {
      game().ground.app.time.timers.After(kUntilItStands, {this, &GuildPage::Tap});
    }
  }
  void Tap() {
    auto& pointers = game().ground.app.pointers;
    const SurfacePoint at = taps_.front();
    taps_.erase(taps_.begin());
    pointers.Press(0, at);
    pointers.Release(0, at);
    Wait();
  }

  std::vector<SurfacePoint> taps_;
  bool isOpen_ = false;
};

const Page page("guild", "Guilds: the list, a card and the own one, as several players have them",
                OpenPlayerPage<GuildPage>);

}  // namespace
}  // namespace showroom
