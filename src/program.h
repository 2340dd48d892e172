// program.h
// The whole game, put together: the only place that knows all rooms. The program runs it in a
// window, a journey on a driver.
#pragma once

#include "ai/game_world.h"
#include "channels/login_and_pay.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "cutscene/cutscenes.h"
#include "effects/effect_manager.h"
#include "guild/guild_room.h"
#include "heroes/heroes.h"
#include "hub/hub.h"
#include "hud/hud.h"
#include "map/map_room.h"
#include "shell/shell.h"
#include "social/social.h"
#include "stage/main_world_fun.h"
#include "ui/sl_ui_maker.h"

class Program {
 public:
  // `server` is the address of the game server, with "/" at its end.
  Program(platform::app::Application& app, core::Ground::Options options,
          const std::string& server);
  ~Program();

  // The order counts: each stands on those before it, and ends before them.
  core::Ground ground;
  core::GameManager game{ground};
  ui::SLUIMaker maker{game};
  stage::MainWorldFun fights{game, maker};
  effects::EffectManager effects{effects::Of(ground, fights.world)};
  hud::Hud hud{maker, fights};
  ai::GameWorld mind{fights.world};
  cutscene::Cutscenes films{fights, effects.particles};
  shell::Shell shell{game, maker};
  channels::LoginAndPay store{game, shell.slots};
  map::MapRoom map{shell};
  guild::GuildRoom guild{shell};
  social::Social social{shell, fights};
  hub::Hub hub{shell};
  heroes::Heroes heroes{shell};

 private:
  using Photo = base::Ref<platform::draw2d::Bitmap>;
  bool TakePhoto(base::Callback<const Photo&> taken);
};
