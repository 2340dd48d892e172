#include "control/special/game_user_input_catch.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/codec/json.h"
#include "protocol/fight_names.h"
#include "world/objects/monster.h"
#include "world/world.h"

namespace control {

using namespace protocol;
using world::WorldEvent;

namespace {

const ButtonRow kButtons[] = {
    {"attack", "gongji", kPadB, true, 4, 24, platform::draw2d::Rect{0, 0, 500, 500}}};

constexpr char kLanded[] = "pickUpThrow_1";  // the end of a throw
constexpr int kWays = 12;                     // round a point

world::Vector Away(const world::Vector& from, int way, double distance) {
  const double angle = 2 * std::numbers::pi * way / kWays;
  return from + world::Vector{distance * std::cos(angle), 0, distance * std::sin(angle)};
}

// Of who sits in a jail: nothing is pressed any more, and his frames may ask where he is.
class Jailed : public InputBase {
  std::optional<double> GetValueByName(std::string_view name) override {
    return name == "jailed" ? std::optional(1.0) : std::nullopt;
  }
};

}  // namespace

GameUserInputCatch::GameUserInputCatch(Desk desk, Joystick::Mode mode)
    : GameUserInputDevice(std::move(desk), mode) {
  InitButton(kButtons);
  for (const base::Value& jail : desk_.level["prisons"].items()) {
    jails_.push_back(
        {jail[0].toNumber(), jail[1].toNumber(), jail[2].toNumber(), jail[3].toNumber()});
  }
  for (const base::Value& net : desk_.level["nets"].items()) nets_.push_back(net.toText());
}

void GameUserInputCatch::OnKey(std::string_view) {
  SceneObject* hero = target();
  if (!hero || !hero->isBreakOff()) return;
  hero->PlayAction(hero->catchSlave ? "throw" : "catch", {.times = 0});
  if (const auto enemy = hero->catchSlave.Lock()) {
    enemy->ignoreLine = true;  // he flies over lines and nets
    enemy->Listen(WorldEvent::CHANGE_ACTION, {this, &GameUserInputCatch::OnAction});
  }
  if (!hero->playerControlMove()) hero->Stop(false);
}

void GameUserInputCatch::OnAction(base::Event& event) {
  if (event.data["newAction"].text() != kLanded) return;
  const base::Ref<base::Dispatcher> landed(event.target);
  landed->Unlisten(WorldEvent::CHANGE_ACTION, {this, &GameUserInputCatch::OnAction});
  if (const auto enemy = landed.as<SceneObject>()) OnLanded(*enemy);
}

void GameUserInputCatch::OnLanded(SceneObject& enemy) {
  enemy.ignoreLine = false;
  enemy.Stop(false);  // the push of the throw ends here
  if (!target() || !IsCaughtAt(enemy.place())) return;
  world::World& world = enemy.world;
  enemy.SetInput(base::MakeRef<Jailed>());
  enemy.isBeAttacked = 0;
  SitDown(enemy);
  catchMonster_.insert(enemy.id);
  target()->SetScore(target()->score() + kScore);
  static const base::Value kNet =
      base::ParseJson(R"([{"id": "sound", "className": "res/sound/net.mp3"}])");
  world.effects().Play(kNet, {}, &enemy);
  world.scene.Dispatch(WorldEvent::INPRISION, enemy.id);
  if (left() == 0 && world.scene.currentGame()) world.scene.currentGame()->GameOver(true);
}

// Who lands on the rim or on somebody's lap rolls to the nearest seat that is free.
void GameUserInputCatch::SitDown(SceneObject& enemy) const {
  constexpr double kRoll = 7, kStep = 10, kFarthest = 150;
  if (IsFree(enemy.place())) return;
  for (double away = kStep; away < kFarthest; away += kStep) {
    for (int i = 0; i < kWays; ++i) {
      const world::Vector seat = Away(enemy.place(), i, away);
      if (!IsFree(seat)) continue;
      enemy.speed = kRoll;
      enemy.ignoreLine = true;  // the net itself would keep him out
      return enemy.MoveTo(seat, {.playReady = false});
    }
  }
}

// With room for a whole body inside the jail, and nobody there.
bool GameUserInputCatch::IsFree(const world::Vector& seat) const {
  constexpr double kBody = 45, kLap = 65;
  const bool isInside = checkin(seat.x - kBody, seat.z) && checkin(seat.x + kBody, seat.z) &&
                        checkin(seat.x, seat.z - kBody) && checkin(seat.x, seat.z + kBody);
  return isInside && std::none_of(catchMonster_.begin(), catchMonster_.end(), [&](const auto& id) {
           const auto* other = target()->world.scene.GetObject<SceneObject>(id);
           return other && std::hypot(other->x() - seat.x, other->z() - seat.z) < kLap;
         });
}

int GameUserInputCatch::left() const {
  int left = 0;
  if (!target()) return left;
  target()->world.scene.Each([&](world::DisplayObject& object) {
    left += dynamic_cast<world::Monster*>(&object) && !catchMonster_.contains(object.id);
    return true;
  });
  return left;
}

bool GameUserInputCatch::IsCaughtAt(const world::Vector& landed) const {
  constexpr double kBefore = 50;
  if (checkin(landed.x, landed.z)) return true;
  for (int i = 0; i < kWays; ++i) {
    const world::Vector beside = Away(landed, i, kBefore);
    if (checkin(beside.x, beside.z)) return true;
  }
  return false;
}

world::DisplayObject* GameUserInputCatch::aimedNet() const {
  constexpr double kThrow = 226;  // so far everybody flies
  const SceneObject* hero = target();
  if (!hero || !hero->catchSlave || !hero->isBreakOff()) return nullptr;
  const double way = hero->actionAngle() * std::numbers::pi / 180;
  const world::Vector end =
      hero->place() + world::Vector{kThrow * std::cos(way), 0, -kThrow * std::sin(way)};
  if (!IsCaughtAt(end)) return nullptr;
  world::DisplayObject* nearest = nullptr;
  double least = 1e9;
  for (const std::string& id : nets_) {
    auto* net = hero->world.scene.GetObject<world::DisplayObject>(id);
    if (!net || net->bodyList().empty()) continue;
    const auto middle = net->bodyList().front()->WorldBounds().center();
    const double distance = std::hypot(middle.x - end.x, middle.z - end.z);
    if (distance >= least) continue;
    least = distance;
    nearest = net;
  }
  return nearest;
}

void GameUserInputCatch::Update() {
  GameUserInputDevice::Update();
  light_.Show(aimedNet());
}

void GameUserInputCatch::Release() {
  light_.Show(nullptr);
  GameUserInputDevice::Release();
}

bool GameUserInputCatch::checkin(double x, double z) const {
  return std::ranges::any_of(jails_, [x = std::trunc(x), z = std::trunc(z)](const Jail& jail) {
    return jail.minX < x && x < jail.maxX && jail.minZ < z && z < jail.maxZ;
  });
}

}  // namespace control
