// heroes_game.h
// The hub and the screens that its heroes need, as a player has them after signing in.
#pragma once

#include "heroes/heroes.h"
#include "tests/hub/hub_game.h"

struct HeroesGame : HubGame {
  using HubGame::HubGame;

  heroes::Heroes heroes{shell};

  // From the hub, by its button.
  bool Open(std::string_view button, int state) {
    TapButton(button);
    Step(30);
    return game.facade.curState() == state;
  }
  int Num(const std::string& item) { return Own("2.props." + item + ".num").toInt(); }
  bool HearsThatHeBought() {
    const auto sound = ground.files.Read("res/sound/bought.mp3");
    const auto isIt = [&](const auto& heard) {
      return std::ranges::equal(*heard->file(), sound->span());
    };
    return Until([&] { return std::ranges::any_of(ground.mixer.heard(), isIt); }, 0.2);
  }
  int Gold() { return Own("0.gameMoney").toInt(); }
};
