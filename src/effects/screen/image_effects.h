// image_effects.h
// Full-screen pictures behind those who fight: speed lines tear the scenery away. The layer counts
// frames of the program, so it goes on while the world holds its breath.
#pragma once

#include <vector>

#include "base/events/callback.h"
#include "effects/surroundings.h"
#include "platform/draw2d/texture/atlas.h"

namespace effects {

class ImageEffects_vyr {
 public:
  explicit ImageEffects_vyr(const Surroundings& around) : around_(around) {}
  ~ImageEffects_vyr() { Clear(); }

  // Loads the pictures; answers once, also when there are none.
  void Init(base::Callback<> done = {});
  enum Type { kFlicker = 1, kJump = 2, kTurn = 3, kPulse = 4 };
  enum Variant { kClockwise = 3, kShrinks = 5 };
  // `begins` when it shows, `ends` after so many seconds; another play takes its place. Without
  // pictures it ends at once and never begins.
  void Play(int type, int variant, double seconds, std::function<void()> begins,
            std::function<void()> ends);
  void Clear();

 private:
  using Picture = base::Ref<platform::draw2d::Node>;
  void Add(const char* name, double ratio = 1);
  void OnFrame();
  void Step();
  void Pulse();
  void End();

  const Surroundings& around_;
  base::Ref<platform::draw2d::Atlas> atlas_;
  base::Ref<platform::draw2d::Container> layer_;
  std::vector<Picture> images_;   // of the play under way
  std::vector<Picture> waiting_;  // for their next pulse
  int type_ = 0, variant_ = 0, left_ = 0;
  std::function<void()> ends_;
  base::Handle<> frames_, loading_;
};

}  // namespace effects
