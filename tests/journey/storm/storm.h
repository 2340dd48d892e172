// storm.h
// A game of the whole program in which everything from outside is spoiled, while fingers do what
// fingers do. Then the world is honest again, and the player wants to go home.
//
//   EXPECT_EQ(storm::Storm(7).Play(), "");
#pragma once

#include "tests/journey/storm/bad_weather.h"
#include "tests/journey/players/road_player.h"

namespace storm {

class Storm {
 public:
  explicit Storm(std::uint64_t seed);

  // What kept the player from the hub; "" when he came home.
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
  void PressKey();
  void Open();
  void Speak();  // somebody in the chat
  void AddOrders(base::Value& reply, base::Random& chance);

  // What a player does who wants to go home.
  bool isHome() const;
  std::string GoHome();
  std::string TryToGoHome(int attempt);
  bool TapTop(std::string_view name);

  base::Random chance_;
  double seconds_ = 1e9;             // of the processor, until the last frame
  std::string excess_;               // of time or memory
  std::vector<base::Value> panels_;  // descriptions of the content
  std::vector<std::string> names_;   // of what can be touched on them
  BadWeather* weather_ = nullptr;    // belongs to the player's program
  std::unique_ptr<RoadPlayer> player_;
};

}  // namespace storm
