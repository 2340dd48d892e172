// The hub after a sign-in, and what it looks like to other players:
//
//   showroom hub                 a new player
//   showroom hub tired vip mail  several at once; also: reward, asleep, awake
//
// In the window the keys 1 to 6 do the same, in this order.
#include <chrono>
#include <thread>

#include "core/names.h"
#include "core/states/state_records.h"
#include "hub/data/stamina.h"
#include "localserver/local_server.h"
#include "program.h"
#include "showroom/page.h"
#include "tests/support/temporary.h"

namespace showroom {
namespace {

using base::Value;
using platform::storage::Files;

class HubPage : public base::Counted {
 public:
  explicit HubPage(platform::app::Application& app)
      : server_({.data = folder_.path("server"), .content = Files::UsualPlaces().application}),
        program_(app,
                 {.places = {.application = Files::UsualPlaces().application,
                             .storage = folder_.path("player")}},
                 server_.address()) {
    game().init();
    scope_.Own(app.time.frames.EveryFrame({this, [this] { SignIn(); }}));
    program_.maker.keys.AddKeyboardEvent(true, {this, [this](const auto& key) {
                                           (this->*kLooks[key.code - '1'].change)();
                                         }},
                                         {'1', '2', '3', '4', '5', '6'});
  }

  // A picture is taken at once: goes on until the hub stands and looks as the words say.
  void Await(base::ManualClock& clock) {
    const auto step = [&](int frames) {
      for (; frames > 0; --frames) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        game().ground.app.time.workers.Settle();
        clock.Advance(base::Frames::kFrameMs);
      }
    };
    for (int i = 0; i < 3000 && game().facade.curState() != core::STATE_HOUSE; ++i) step(1);
    step(60);
    for (const std::string& word : game().ground.app.device.facts.arguments) {
      for (const Look& look : kLooks) {
        if (word == look.name) (this->*look.change)();
      }
      step(60);
    }
  }

 private:
  struct Look {
    const char* name;
    void (HubPage::*change)();
  };
  static const Look kLooks[6];

  core::GameManager& game() { return program_.game; }

  void SignIn() {
    if (game().facade.curState() != core::STATE_LOGIN || std::exchange(asked_, true)) return;
    game().facade.DispatchEvent(
        core::ModuleConfige::userAccount, core::ConstUserAccount::cmdUserAccount,
        Value::Record({{"type", core::ConstUserAccount::cmdTypeLogin}}));
  }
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

  const Temporary folder_;
  localserver::LocalServer server_;
  Program program_;
  bool asked_ = false;
  base::Scope scope_;
};

const HubPage::Look HubPage::kLooks[] = {{"tired", &HubPage::Tire},   {"vip", &HubPage::Pay},
                                         {"mail", &HubPage::Write},   {"reward", &HubPage::Reward},
                                         {"asleep", &HubPage::Sleep}, {"awake", &HubPage::Awake}};

const Page page("hub", "The hub: its hero, cards and buttons, as several players have it",
                [](platform::app::Application& app) {
                  const auto page = base::MakeRef<HubPage>(app);
                  auto* clock = dynamic_cast<base::ManualClock*>(&app.time.clock);
                  if (clock) page->Await(*clock);
                  return page;
                });

}  // namespace
}  // namespace showroom
