// social_game.h
// The game with its hub and the screens where players meet.
#pragma once

#include "social/social.h"
#include "stage/main_world_fun.h"
#include "tests/hub/hub_game.h"

struct SocialGame : HubGame {
  using HubGame::HubGame;

  // What the server tells when it is asked for news.
  void Heartbeat() {
    game.Heartbeat();
    Step(3);
  }
  // A button of the hub's menu.
  bool OpenFromMenu(const char* button) {
    TapButton(SfConfig::MORE_BTN);
    Step(30);
    return Tap(button);
  }
  bool Press(const char* item) {
    const bool shows = Until([&] { return Shows(item); }, 0.2) && Tap(item);
    Step(20);  // until what it opens or closes has come to rest
    return shows;
  }

  stage::MainWorldFun fights{game, maker};
  social::Social social{shell, fights};
};
