// A street on which one fights for as long as one likes: who has fallen is followed by others, a few
// more each time, with coins in between. Whoever builds figures or blows tries them here.
//
//   showroom fight
//
// Keys are those of `stage_page.h`; "1" to "4" call one more opponent.
#include "showroom/fight/stage_page.h"

#include "world/objects/monster.h"

namespace showroom {
namespace {

using base::Value;
using world::SceneObject;
using world::WorldEvent;

constexpr const char* kOpponents[] = {"grunt", "nipper", "lanky", "captain"};
// Who comes together, by the numbers above.
const std::vector<int> kWaves[] = {{0}, {0, 0}, {0, 1, 1}, {2, 0, 0}, {1, 1, 2, 0}, {3}, {2, 2, 0, 1, 1}};

class FightPage : public StagePage {
 public:
  explicit FightPage(platform::app::Application& app) : StagePage(app, "practice") {}

 private:
  void OnStage(stage::GameCopyBase& stage) override {
    wave_ = rest_ = 0;
    ticks_ = fights_.world.scene.Listen(WorldEvent::ENTER_FRAME,
                                        {this, [this](base::Event&) { OnTick(); }});
    hero_ = stage.Listen(WorldEvent::GAME_COMPLETE, {this, [this](base::Event&) { OnHero(); }});
  }
  void OnHero() {
    const auto hero = fights_.world.master.Lock();
    if (!hero) return;
    hero->Listen(WorldEvent::DIE, {this, [this](base::Event&) {
      constexpr double kLies = 60;  // ticks
      fights_.world.delay.DelayCall(kLies, [this] { fights_.Relife(); });
    }});
  }

  void OnTick() {
    constexpr int kRest = 40;  // ticks between the last blow and the next ones
    const auto stage = fights_.currentGame();
    if (!stage || !stage->initOk() || IsAnybodyLeft() || ++rest_ < kRest) return;
    rest_ = 0;
    if (wave_ > 0) ScatterCoins();
    for (int number : kWaves[wave_++ % std::size(kWaves)]) Call(number);
  }
  bool IsAnybodyLeft() const {
    bool found = false;
    fights_.world.scene.Each([&](world::DisplayObject& object) {
      found = dynamic_cast<world::Monster*>(&object);
      return !found;
    });
    return found;
  }

  // From beyond the edge of the picture, on either side.
  void Call(int number) {
    constexpr int kAside = 430, kNear = 215, kDeep = 200;
    base::Random& random = fights_.world.random;
    const double side = random.below(2) == 0 ? -1 : 1;
    Place(kOpponents[number], side * (kAside + random.below(80)), kNear + random.below(kDeep));
  }
  void ScatterCoins() {
    constexpr int kCoins = 5, kApart = 55;
    const auto hero = fights_.world.master.Lock();
    const double side = hero && hero->angle() > 90 && hero->angle() < 270 ? -1 : 1;
    for (int i = 1; i <= kCoins; ++i) Place("coin", side * (40 + i * kApart), hero ? hero->z() : 250);
  }
  void Place(const std::string& id, double fromHero, double z) {
    constexpr double kLeft = 40, kRight = 2360;  // of the street
    const auto hero = fights_.world.master.Lock();
    const auto stage = fights_.currentGame();
    if (!hero || !stage) return;
    double x = hero->x() + fromHero;
    if (x < kLeft || x > kRight) x = hero->x() - fromHero;
    stage->placements.ShowObject(id, {.x = int(x), .z = int(z)});
  }

  void OnKey(int code) override {
    StagePage::OnKey(code);
    if (code >= '1' && code <= '4') Call(code - '1');
  }

  int wave_ = 0, rest_ = 0;
  base::Handle<> ticks_, hero_;
};

const Page page("fight", "A street on which one fights for as long as one likes",
                OpenStagePage<FightPage>);

}  // namespace
}  // namespace showroom
