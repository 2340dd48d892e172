// The hub after a sign-in, and what it looks like to other players:
//
//   showroom hub                 a new player
//   showroom hub tired vip mail  several at once; also: reward, asleep, awake
//
// In the window the keys 1 to 6 do the same, in this order.
#include "core/player/menu_badges.h"
#include "core/states/state_records.h"
#include "hub/data/stamina.h"
#include "showroom/game/player_page.h"
#include "showroom/page.h"
#include "ui/touches/sl_keyboard_event.h"

namespace showroom {
namespace {

using base::Value;

class HubPage : public PlayerPage {
 public:
  explicit HubPage(platform::app::Application& app) : PlayerPage(app) {
    program_.maker.keys.AddKeyboardEvent(
        true, {this, [this](const auto& key) { (this->*kLooks[key.code - '1'].change)(); }},
        {'1', '2', '3', '4', '5', '6'});
  }

  // And until it looks as the words say.
  void Await() {
    PlayerPage::Await();
    for (const std::string& word : game().ground.app.device.facts.arguments) {
      for (const Look& look : kLooks) {
        if (word == look.name) (this->*look.change)();
      }
      Step(60);
    }
  }

 private:
  struct Look {
    const char* name;
    void (HubPage::*change)();
  };
  static const Look kLooks[6];

  void Update(std::initializer_list<Value> updates) {
    game().server.ReturnUpdata(Value::List(updates));
  }
  void Reopen(const char* hero) {
    game().SetState(core::STATE_IDLE);
    game().facade.GetStateItem<core::StateSafeHouse>().roleId = hero;
    game().SetState(core::STATE_HOUSE);
  }

  // One of sixty points is due in five seconds.
  void Tire() {
    constexpr int kInterval = 360, kLeft = 5;  // seconds
    const std::int64_t last = game().clock.GetTime() - (kInterval - kLeft) * 1000;
    Update({"0|tl|10", "0|lastaddTime|" + hub::CreateDateString(last)});
  }
  void Pay() { Update({"0|vipLevel|7"}); }
  void Write() { game().badges.RefreshMailNum(3, 0); }
  void Reward() {
    Update({"0|lxjl|1"});
    Reopen("role0");
  }
  void Sleep() {
    Update({"1|roles.role1.state|0", "1|roles.role1.grow|60"});
    Reopen("role1");
  }
  void Awake() { Update({"1|roles.role1.state|1"}); }
};

const HubPage::Look HubPage::kLooks[] = {{"tired", &HubPage::Tire},   {"vip", &HubPage::Pay},
                                         {"mail", &HubPage::Write},   {"reward", &HubPage::Reward},
                                         {"asleep", &HubPage::Sleep}, {"awake", &HubPage::Awake}};

const Page page("hub", "The hub: its hero, cards and buttons, as several players have it",
                OpenPlayerPage<HubPage>);

}  // namespace
}  // namespace showroom
