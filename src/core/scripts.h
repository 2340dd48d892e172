// scripts.h
// The interpreters of the game, one for each kind of data that brings scripts: a script does what
// the data beside it may do, and no more. The rooms enter what theirs may name:
//
//   ground.scripts.stages.Allow(SceneManagerClass(world));
#pragma once

#include "script/script_manager.h"

namespace base {
class Random;
}
namespace net {
class CNet;
}
namespace platform::app {
class Application;
}
namespace platform::storage {
class Files;
}

namespace core {

class TraceDebug;

class Scripts {
 public:
  Scripts(platform::app::Application& app, const platform::storage::Files& files, net::CNet& net,
          base::Random& random, TraceDebug& trace);

  script::Script stages;  // levels, characters and cameras
  script::Script panels;

 private:
  script::Script signing_;  // the fight's ticket

 public:
  script::ScriptManager signatures;
};

}  // namespace core
