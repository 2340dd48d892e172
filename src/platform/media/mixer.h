// mixer.h
// Plays sounds, up to 32 at a time. With a sound device it runs beside the frames; without one, or
// on a clock that a test drives, the same mixer keeps the clock's time.
//
//   auto boom = mixer.Open("res/sound/boom.mp3");
//   if (auto channel = mixer.Play(boom, {.volume = 0.5})) ...
#pragma once

#include <functional>
#include <optional>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "base/time/clock.h"
#include "platform/media/sound.h"

namespace platform::media {

class Decoder;
class Voice;

// Whose loudness a sound has. All sounds meet here, so nobody else asks for the player's settings.
enum class Group {
  Effects,
  Music,
  Own,  // he has asked to hear it, whatever is switched off
};

struct PlayOptions {
  double startMs = 0, endMs = 0;     // the range, exact to the sample; 0 = the sound's end
  int passes = 1;                    // 0 = endless
  std::optional<double> loopFromMs;  // where later passes begin; else at the start of the range
  double volume = 1;                 // 0 to 1
  Group group = Group::Effects;
  // Over the whole play; together they are held to its length.
  double fadeInMs = 0, fadeOutMs = 0;

  // Told between frames; a play that is stopped tells nothing.
  base::Callback<int> passEnded;  // 1 for the first pass
  base::Callback<> completed;
};

// One play. It goes on when nobody holds it; cancelling it stops it.
class Channel : public base::Task {
 public:
  virtual double positionMs() const = 0;  // in the sound: jumps back with each pass
  virtual void SetVolume(double volume) = 0;
  virtual void FadeTo(double volume, double ms, bool thenStop) = 0;
  virtual void Pause() = 0;
  virtual void Resume() = 0;
  // Answers the position.
  double Stop() {
    const double position = positionMs();
    Cancel();
    return position;
  }
};

class Mixer : public base::Beat {
 public:
  static constexpr int kMostChannels = 32;

  enum class Output { Device, Clock };
  // Without a device it falls back on the clock.
  Mixer(base::Time& time, net::Http& http, Output output = Output::Device);
  ~Mixer() override;

  // A file or an address, as `net::Http` knows them.
  base::Ref<Sound> Open(std::string address, Sound::Known known = {});
  base::Ref<Sound> Open(const base::Ref<base::Bytes>& bytes, Sound::Known known = {});

  // Empty when the sound is not ready or all channels are in use.
  base::Handle<Channel> Play(const base::Ref<Sound>& sound, PlayOptions options = {});
  // Once, while it is decoded: the sound of a video.
  base::Handle<Channel> Play(std::unique_ptr<Decoder> decoder);

  // 0 to 1, beside the volume of each sound; what plays follows softly.
  void SetVolume(Group group, double volume);
  double volume(Group group) const { return volumes_[int(group)]; }

  // Gets every mixed sample, left and right in turn: for tests and recordings on the clock.
  std::function<void(std::span<const float>)> listener;
  // What is heard now, what fades out included.
  std::vector<base::Ref<Sound>> heard() const;

  double nextDue() const override;
  void Run() override;

 private:
  struct Shared;
  class Playing;
  class Feeder;
  std::uint32_t OpenDevice() const;
  void FollowDevice();
  bool full() const;
  base::Handle<Channel> Begin(std::shared_ptr<Voice> voice, PlayOptions options,
                              base::Ref<Sound> sound = {});

  base::Time& time_;
  net::Http& http_;
  std::shared_ptr<DecodedSounds> decoded_ = std::make_shared<DecodedSounds>();
  std::shared_ptr<Shared> shared_;
  std::unique_ptr<Feeder> feeder_;
  std::uint32_t device_ = 0;
  std::vector<base::Ref<Playing>> plays_;
  double volumes_[3] = {1, 1, 1};  // by `Group`
  double ranAt_ = 0, lookAt_ = 0;
  std::int64_t mixedFrames_ = 0;  // on the clock
};

}  // namespace platform::media
