// parts_timeline.h
// Things with a few stiff parts, such as a lid or a page: their joints and clips.
#pragma once
#include <array>
#include <map>

#include "content/tool/figures/motion/timeline.h"
#include "content/tool/figures/read/text.h"
#include "content/tool/figures/shape/model.h"

namespace content::figures {

class PartsTimeline {
 public:
  // False when `word` begins no statement of this kind ("joint", "clip", "key").
  bool Read(const std::string& word, Line& line);
  int Find(Line& line) const;  // the joint named next

  const std::vector<Joint>& joints() const { return joints_; }
  std::vector<Clip> Bake() const;

 private:
  enum Channel { kSide, kUp, kForward, kPitch, kYaw, kRoll, kChannels };
  using Offsets = std::vector<std::array<float, kChannels>>;  // one for each joint
  struct Step {
    float frame = 0;
    Ease ease = Ease::kSoft;
    Offsets offsets;
  };
  struct Act {
    std::string name;
    int frames = 1;
    bool loops = false;
    std::vector<Step> steps;
  };

  void ReadKey(Line& line);
  static Offsets At(const Act& act, float frame);

  std::vector<Joint> joints_;
  std::vector<Act> acts_;
};

}  // namespace content::figures
