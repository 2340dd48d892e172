// hub.h
// The room of the hub: made once, after the shell. Whoever plays effects fills `particles`.
#pragma once

#include "hub/parts.h"
#include "hub/scene/particles.h"

namespace shell {
class Shell;
}

namespace hub {

class Hub {
 public:
  explicit Hub(shell::Shell& shell);
  ~Hub();  // closes the game's modules, which speak to it to their end

  Particles particles;

 private:
  core::GameManager& game_;
  Parts parts_;
};

}  // namespace hub
