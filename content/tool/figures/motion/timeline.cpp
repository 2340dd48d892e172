#include "content/tool/figures/motion/timeline.h"

#include <algorithm>
#include <cmath>

namespace content::figures {

namespace {

const std::map<std::string, Ease> kEases{{"flow", Ease::kFlow},
                                         {"soft", Ease::kSoft},
                                         {"fast", Ease::kFast},
                                         {"slow", Ease::kSlow},
                                         {"over", Ease::kOver}};

}  // namespace

float Eased(Ease ease, float t) {
  const float left = 1 - t;
  switch (ease) {
    case Ease::kSoft:
      return t * t * (3 - 2 * t);
    case Ease::kFast:
      return 1 - left * left * left;
    case Ease::kSlow:
      return t * t;
    case Ease::kOver:
      return 1 + 2.7f * -left * left * left + 1.7f * left * left;
    case Ease::kFlow:
      break;
  }
  return t;
}

Ease ReadEase(Line& line, Ease otherwise) {
  for (const auto& [name, ease] : kEases)
    if (line.Take(name)) return ease;
  return otherwise;
}

namespace {

// Channel and value pairs up to the end of the line.
void ReadChannels(Line& line, Pose& pose) {
  while (line.more()) {
    const auto name = line.Word();
    const int channel = FindChannel(name);
    if (channel < 0) line.Fail("unknown channel or pose '" + name + "'");
    pose[channel] = line.Number();
  }
}

// [NAME [mirror]] channel value ...
Pose ReadPose(Line& line, const std::map<std::string, Pose>& poses) {
  Pose pose{};
  for (const auto& [name, known] : poses)
    if (line.Take(name)) {
      pose = line.Take("mirror") ? Mirrored(known) : known;
      break;
    }
  ReadChannels(line, pose);
  return pose;
}

class ClipReader {
 public:
  std::vector<Timeline> clips;
  bool mirrored = false;

  void Read(const std::string& path) {
    for (auto& line : ReadLines(path)) {
      const auto word = line.Word();
      if (word == "include")
        Read(path.substr(0, path.rfind('/') + 1) + line.Word());
      else if (word == "pose")
        AddPose(line);
      else if (word == "mirror")
        mirrored = true;
      else if (word == "clip")
        AddClip(line);
      else if (word == "key")
        AddKey(line);
      else if (word == "+" && open_)
        ReadChannels(line, *open_);
      else
        line.Fail("unknown statement '" + word + "'");
    }
  }

 private:
  void AddPose(Line& line) {
    const auto name = line.Word();
    const auto pose = ReadPose(line, poses_);
    open_ = &(poses_[name] = pose);
  }

  void AddClip(Line& line) {
    Timeline clip{.name = line.Word()};
    clip.frames = static_cast<int>(line.Number());
    clip.loops = line.Take("loop");
    if (line.Take("drag")) clip.drag = line.Number();
    if (line.Take("as")) clip.keys = StretchedKeys(line, clip.frames);
    std::erase_if(clips, [&](const Timeline& other) { return other.name == clip.name; });
    clips.push_back(clip);
  }

  // Those of another clip, in another time.
  std::vector<Key> StretchedKeys(Line& line, int frames) const {
    const std::string name = line.Word();
    for (const Timeline& other : clips) {
      if (other.name != name) continue;
      std::vector<Key> keys = other.keys;
      for (Key& key : keys) key.frame *= float(frames) / float(other.frames);
      return keys;
    }
    line.Fail("unknown clip '" + name + "'");
  }

  void AddKey(Line& line) {
    if (clips.empty()) line.Fail("a key needs a clip before it");
    Key key{.frame = line.Number(), .ease = ReadEase(line, Ease::kFlow)};
    key.pose = ReadPose(line, poses_);
    clips.back().keys.push_back(key);
    open_ = &clips.back().keys.back().pose;
  }

  std::map<std::string, Pose> poses_;
  Pose* open_ = nullptr;  // what a line with "+" goes on with
};

}  // namespace

Pose Timeline::At(float frame) const {
  Pose pose = Plain(frame);
  if (drag <= 0) return pose;
  const auto late = Plain(frame - drag / 2), later = Plain(frame - drag);
  std::copy(&late[kChestPitch], &late[kHeadPitch], &pose[kChestPitch]);
  std::copy(&later[kHeadPitch], &later[kStepL], &pose[kHeadPitch]);
  return pose;
}

Pose Timeline::Plain(float frame) const {
  const int count = static_cast<int>(keys.size());
  if (loops) frame = std::fmod(frame + frames, float(frames));
  int now = count - 1;
  while (now > 0 && keys[now].frame > frame) --now;
  // Keys beyond the ends: a loop goes round, other clips rest on their last key.
  const auto key = [&](int i) {
    if (!loops) return keys[std::clamp(i, 0, count - 1)];
    Key other = keys[(i + count) % count];
    other.frame += i < 0 ? -frames : i >= count ? frames : 0;
    return other;
  };
  const Key a = key(now), b = key(now + 1);
  if (b.frame <= a.frame || frame <= a.frame) return a.pose;
  const float span = b.frame - a.frame, t = Eased(b.ease, (frame - a.frame) / span);
  Pose pose;
  if (b.ease != Ease::kFlow) {
    for (int i = 0; i < kChannels; ++i) pose[i] = a.pose[i] + (b.pose[i] - a.pose[i]) * t;
    return pose;
  }
  const Key before = key(now - 1), after = key(now + 2);
  const float t2 = t * t, t3 = t2 * t;
  for (int i = 0; i < kChannels; ++i) {
    const auto slope = [&](const Key& from, const Key& to) {
      return to.frame > from.frame ? (to.pose[i] - from.pose[i]) / (to.frame - from.frame) * span
                                   : 0.f;
    };
    pose[i] = a.pose[i] * (2 * t3 - 3 * t2 + 1) + slope(before, b) * (t3 - 2 * t2 + t) +
              b.pose[i] * (3 * t2 - 2 * t3) + slope(a, after) * (t3 - t2);
  }
  return pose;
}

std::vector<Timeline> ReadTimelines(const std::string& path) {
  ClipReader reader;
  reader.Read(path);
  for (auto& clip : reader.clips)
    for (auto& key : clip.keys)
      if (reader.mirrored) key.pose = Mirrored(key.pose);
  return std::move(reader.clips);
}

}  // namespace content::figures
