// device_life.h
// What the system and two fingers tell the whole game: back, away, in front again.
#pragma once

#include "core/patterns/game_calls.h"

namespace device {
struct Click;
}

namespace shell {

class DeviceLife : public base::Counted, core::GameCalls {
 public:
  explicit DeviceLife(core::GameManager& game) : GameCalls(game) {}

  void Listen();

 private:
  void OnLife(base::Event& event);
  void SetActive(bool active);
  void OnFingers(const device::Click& click);

  double lastDistance_ = 0;  // of two fingers, pixels
};

}  // namespace shell
