#include "content/tool/figures/motion/parts_timeline.h"

#include <algorithm>

namespace content::figures {

bool PartsTimeline::Read(const std::string& word, Line& line) {
  if (word == "joint") {
    Joint joint{line.Word()};
    joint.parent = line.Take("-") ? -1 : Find(line);
    joint.place.x = line.Number();
    joint.place.y = line.Number();
    joint.place.z = line.Number();
    joints_.push_back(joint);
  } else if (word == "clip") {
    Act act{line.Word()};
    act.frames = static_cast<int>(line.Number());
    act.loops = line.Take("loop");
    acts_.push_back(act);
  } else if (word == "key") {
    ReadKey(line);
  } else {
    return false;
  }
  return true;
}

int PartsTimeline::Find(Line& line) const {
  const auto name = line.Word();
  const auto found = std::find_if(joints_.begin(), joints_.end(),
                                  [&](const Joint& joint) { return joint.name == name; });
  if (found == joints_.end()) line.Fail("unknown joint '" + name + "'");
  return static_cast<int>(found - joints_.begin());
}

void PartsTimeline::ReadKey(Line& line) {
  static const std::array<std::string, kChannels> kNames{"side",  "up",  "forward",
                                                         "pitch", "yaw", "roll"};
  if (acts_.empty()) line.Fail("a key needs a clip before it");
  auto& steps = acts_.back().steps;
  Step step{.frame = line.Number(), .ease = ReadEase(line, Ease::kSoft)};
  step.offsets = steps.empty() ? Offsets(joints_.size()) : steps.back().offsets;
  while (line.more()) {
    const auto word = line.Word();
    const auto dot = word.find('.');
    const auto isNamed = [&](const Joint& other) { return other.name == word.substr(0, dot); };
    const auto joint = std::find_if(joints_.begin(), joints_.end(), isNamed);
    const auto channel = std::find(kNames.begin(), kNames.end(),
                                   dot == std::string::npos ? "" : word.substr(dot + 1));
    if (channel == kNames.end() || joint == joints_.end())
      line.Fail("unknown channel '" + word + "'");
    step.offsets[joint - joints_.begin()][channel - kNames.begin()] = line.Number();
  }
  steps.push_back(step);
}

PartsTimeline::Offsets PartsTimeline::At(const Act& act, float frame) {
  size_t next = 0;
  while (next < act.steps.size() && act.steps[next].frame <= frame) ++next;
  if (next == 0) return act.steps.front().offsets;
  if (next == act.steps.size()) return act.steps.back().offsets;
  const auto &a = act.steps[next - 1], &b = act.steps[next];
  const float t = Eased(b.ease, (frame - a.frame) / (b.frame - a.frame));
  auto offsets = a.offsets;
  for (size_t joint = 0; joint < offsets.size(); ++joint)
    for (int i = 0; i < kChannels; ++i)
      offsets[joint][i] += (b.offsets[joint][i] - a.offsets[joint][i]) * t;
  return offsets;
}

std::vector<Clip> PartsTimeline::Bake() const {
  std::vector<Clip> clips;
  for (const auto& act : acts_) {
    Clip clip{act.name, act.loops, {}};
    for (int frame = 0; frame < act.frames && !act.steps.empty(); ++frame) {
      const auto offsets = At(act, frame);
      RigPose pose(joints_.size());
      for (size_t i = 0; i < pose.size(); ++i) {
        const auto& now = offsets[i];
        const auto rest = joints_[i].parent < 0
                              ? joints_[i].place
                              : joints_[i].place - joints_[joints_[i].parent].place;
        pose[i] = {Turned(now[kPitch], now[kYaw], now[kRoll]),
                   rest + FromForward(now[kSide], now[kUp], now[kForward])};
      }
      clip.frames.push_back(pose);
    }
    clips.push_back(clip);
  }
  return clips;
}

}  // namespace content::figures
