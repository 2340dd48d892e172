// partical_player.h
// An effect of particles above the screens: stars where something has grown. Without its
// description or its picture nothing plays.
//
//   ParticalPlayer stars_{maker, "res/nomalRes/dress/zhuangbei.pex", "starW"};
//   stars_.playPartical({600, 100});
#pragma once

#include <optional>

#include "platform/draw2d/particles/particle_system.h"
#include "ui/sl_ui_maker.h"

namespace heroes {

class ParticalPlayer {
 public:
  ParticalPlayer(ui::SLUIMaker& maker, const char* description, const char* picture)
      : maker_(maker), description_(description), picture_(picture) {}
  ~ParticalPlayer() { Stop(); }

  // From its beginning, in game units. It ends by itself.
  void playPartical(platform::draw2d::Point at);
  // Those that are born from now on; nothing when none plays.
  void MoveTo(platform::draw2d::Point at);
  // At once, with all that still flies.
  void Stop();

 private:
  void Read();

  ui::SLUIMaker& maker_;
  const char *const description_, *const picture_;
  std::optional<platform::draw2d::ParticleRules> rules_;  // read at the first time
  base::Weak<platform::draw2d::ParticleSystem> playing_;
};

}  // namespace heroes
