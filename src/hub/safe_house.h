// safe_house.h
// The screen that the player comes home to. It stays built under every screen that is opened from
// it, and some of them borrow its hero:
//
//   const auto hub = hub::SafeHouse::Of(game);
//   const Value hero = hub->RoleStateObject();   // {state, roleId, name}
//   hub->changeDress("fas3");
//
// How the room is divided:
//
//   house.h     one life of the hub, from its opening to its end
//   data/       what it reads, and the heroes in their order
//   calls/      the ways out of it, and its calls to the server
//   overlay/    everything flat: scenery, money, buttons, cards
//   scene/      everything in 3D: the hero, book and chest
#pragma once

#include <vector>

#include "core/patterns/base_ui.h"
#include "hub/parts.h"

namespace hub {

class House;

class SafeHouse : public core::BaseUi {
 public:
  SafeHouse(core::GameManager& game, const Parts& parts);
  ~SafeHouse() override;

  static base::Ref<SafeHouse> Of(core::GameManager& game);  // null once the game ends

  void init() override;
  void release() override;
  void refresh() override;

  // ---- For the screens that show its hero. Without a hub they do nothing and give nothing.

  // How the screen is laid out: the 3D view stands in surface units.
  double stageWidth() const { return stage().width; }
  double stageHeight() const { return stage().height; }
  Point stageScale() const { return {stage().sx, stage().sy}; }

  // Calls as soon as a hero is on show: at once, unless the hub is being built anew, as it is after
  // a fight.
  void WhenBuilt(base::Callback<> call);
  // A hero by his key, else the one on show; null when there is none. `roleId` is his key in the
  // player's record.
  Value RoleStateObject(std::string_view key = "") const;
  // A hero who sleeps gives way to one who is awake.
  void ShowAwakeHero();
  void ShowHero(const std::string& key);
  // He tries this clothing on, where he stands. His own comes back with the hub.
  void changeDress(const std::string& clothing);
  void setPMKProperty(const Scene::Pose& pose);
  // Meanwhile the hub leaves its 3D view alone, whatever comes to lie above it.
  void Borrow(bool on);
  std::optional<Point> get3DPositionTo2D() const;
  // Of a button, as the tutorial points at it: in game units; none where it doesn't stand.
  std::optional<Rect> PlaceOf(std::string_view key) const;

  // A practice fight begins: the next opening of the hub tells the server how long it took.
  void setReportWarT();

 private:
  StageSize stage() const;
  void ReportFight();

  const Parts& parts_;
  base::Ref<House> house_;                  // while it is open
  std::vector<base::Callback<>> awaiting_;  // the hub
  std::optional<std::int64_t> fightBegan_;  // ms since 1970
};

}  // namespace hub
