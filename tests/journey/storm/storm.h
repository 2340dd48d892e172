// storm.h
// A game of the whole program in which everything from outside is spoiled, while fingers do what
// fingers do. Then the world is honest again, and the player wants to go home, and to look into his
// bag with one finger. A palm may rest on the glass all the while.
//
//   EXPECT_EQ(storm::Storm(7).Play(), "");
#pragma once

#include "tests/journey/players/road_player.h"
#include "tests/journey/storm/bad_weather.h"

namespace storm {

class Storm {
 public:
  explicit Storm(std::uint64_t seed);

  // What kept the player from the hub, or there from his bag; "" when he came home.
  std::string Play();

  // Told what happens, for whoever looks for the cause of a failure.
  std::function<void(const std::string&)> tell = [](const std::string&) {};

 private:
  void Step(int frames = 1);
  void Measure();
  void Rage(int frames);
  // What fingers do, by chance.
  void Act();
  void TapSomething();
  void Drag();
  void UseThumbs();
  void LookAway();
  void PressKey();
  void Open();
  void Speak();  // somebody in the chat
  void AddOrders(base::Value& reply, base::Random& chance);
  platform::app::SurfacePoint Anywhere();
  void LiftThumbs();
  void RestPalm();

  // What a player does who wants to go home.
  bool isHome() const;
  std::string GoHome();
  std::string TryToGoHome(int attempt);
  bool TapTop(std::string_view name);
  bool FollowTheLight();
  std::string LookIntoTheBag();
  bool FlickTheBag();

  base::Random chance_;
  double seconds_ = 1e9;             // of the processor, until the last frame
  std::string excess_;               // of time or memory
  std::optional<double> palm_;       // where one rests at the edge
  std::vector<base::Value> panels_;  // descriptions of the content
  std::vector<std::string> names_;   // of what can be touched on them
  BadWeather* weather_ = nullptr;    // belongs to the player's program
  std::unique_ptr<RoadPlayer> player_;
};

}  // namespace storm
