// particle_clock.h
// The time of one effect, which all its layers follow. It runs on while the world stands still.
#pragma once

#include <string>
#include <vector>

#include "platform/draw3d/model/animator_base.h"

namespace platform::draw3d {

class ParticleClock : public AnimatorBase {
 public:
  // Told as "occur" with the name, when its time has come.
  struct Moment {
    double ms;
    std::string name;
  };
  std::vector<Moment> moments;

  double time() const { return now_; }  // ms
  // Pictures show it there at once.
  void SetTime(double ms) { now_ = last_ = ms; }
  // Between the last two frames.
  double Shown(float blend) const { return last_ + (now_ - last_) * double(blend); }
  // A frame opens.
  void Remember() { last_ = now_; }

 protected:
  void Update(double ms) override;

 private:
  double now_ = 0, last_ = 0;
};

}  // namespace platform::draw3d
