#include "platform/media/mixer.h"

#include <SDL2/SDL.h>

#include <condition_variable>
#include <mutex>
#include <thread>

#include "base/events/guarded.h"
#include "base/time/time.h"
#include "platform/media/limiter.h"
#include "platform/media/voice.h"

namespace platform::media {
namespace {

constexpr double kPassMs = 10;    // between two looks at the plays
constexpr double kLookMs = 3000;  // and at the device

Playhead HeadOf(std::int64_t frames, const PlayOptions& options) {
  const auto inside = [&](double ms) { return std::clamp<std::int64_t>(FramesOf(ms), 0, frames); };
  Playhead head;
  head.from = inside(options.startMs);
  head.to = options.endMs > 0 ? inside(options.endMs) : frames;
  if (head.from > head.to) std::swap(head.from, head.to);
  head.passes = std::max(options.passes, 0);
  head.loopFrom = options.loopFromMs ? inside(*options.loopFromMs) : head.from;
  if (head.loopFrom >= head.to) head.loopFrom = head.from;  // a pass is never empty
  head.at = head.from;
  return head;
}

// The fades in frames. Sound that is cut off before its own end gets at least a soft one.
Fades FadesOf(const Playhead& head, std::int64_t frames, const PlayOptions& options) {
  const std::int64_t total = head.total();
  Fades fades{FramesOf(options.fadeInMs), FramesOf(options.fadeOutMs)};
  if (total == 0) return {fades.in, 0};
  if (head.to < frames) fades.out = std::max(fades.out, Voice::kSoft);
  fades.in = std::min(fades.in, total);
  fades.out = std::min(fades.out, total);
  if (fades.in + fades.out <= total) return fades;
  fades.in = fades.in * total / (fades.in + fades.out);
  return {fades.in, total - fades.in};
}

}  // namespace

// What the device's thread and the program share.
struct Mixer::Shared {
  std::mutex lock;
  std::vector<std::shared_ptr<Voice>> voices;
  std::vector<float> mix;
  Limiter limiter;

  const std::vector<float>& Mix(std::int64_t frames) {
    const std::lock_guard hold(lock);
    mix.assign(static_cast<std::size_t>(2 * frames), 0);
    for (const auto& voice : voices) voice->Mix(mix.data(), frames);
    limiter.Run(mix);
    return mix;
  }
  static void Serve(void* self, std::uint8_t* bytes, int size) {
    const std::vector<float>& mix =
        static_cast<Shared*>(self)->Mix(size / static_cast<int>(2 * sizeof(float)));
    std::memcpy(bytes, mix.data(), static_cast<std::size_t>(size));
  }
};

// Decodes long sounds ahead, beside the device's thread and the frames.
class Mixer::Feeder {
 public:
  explicit Feeder(std::shared_ptr<Shared> shared)
      : shared_(std::move(shared)), thread_([this] { Work(); }) {}
  ~Feeder() {
    {
      const std::lock_guard hold(lock_);
      ends_ = true;
    }
    wake_.notify_one();
    thread_.join();
  }

 private:
  void Work() {
    std::unique_lock hold(lock_);
    while (!ends_) {
      hold.unlock();
      std::vector<std::shared_ptr<Voice>> voices;
      {
        const std::lock_guard voicesHold(shared_->lock);
        voices = shared_->voices;
      }
      for (const auto& voice : voices) {
        if (voice->stream()) voice->stream()->Fill();
      }
      hold.lock();
      wake_.wait_for(hold, std::chrono::milliseconds(50), [this] { return ends_; });
    }
  }

  std::shared_ptr<Shared> shared_;
  std::mutex lock_;
  std::condition_variable wake_;
  bool ends_ = false;
  std::thread thread_;
};

class Mixer::Playing : public Channel {
 public:
  Playing(std::shared_ptr<Shared> shared, std::shared_ptr<Voice> voice, PlayOptions options,
          base::Ref<Sound> sound)
      : sound(std::move(sound)),
        shared_(std::move(shared)),
        voice_(std::move(voice)),
        options_(std::move(options)) {}

  const base::Ref<Sound> sound;  // none for that of a video

  double positionMs() const override {
    const std::lock_guard hold(shared_->lock);
    return MsOf(voice_->head().at);
  }
  void SetVolume(double volume) override {
    const std::lock_guard hold(shared_->lock);
    voice_->SetVolume(std::clamp(volume, 0.0, 1.0), true);
  }
  Group group() const { return options_.group; }
  void SetGroupVolume(double volume) {
    const std::lock_guard hold(shared_->lock);
    voice_->SetGroupVolume(volume, true);
  }
  void FadeTo(double volume, double ms, bool thenStop) override {
    const std::lock_guard hold(shared_->lock);
    voice_->FadeTo(std::clamp(volume, 0.0, 1.0), FramesOf(ms), thenStop);
  }
  void Pause() override {
    const std::lock_guard hold(shared_->lock);
    voice_->Pause(true);
  }
  void Resume() override {
    const std::lock_guard hold(shared_->lock);
    voice_->Pause(false);
  }

  // Tells what has happened since the last look; false when the play is over.
  bool Look() {
    int passed;
    bool ended, stopped;
    {
      const std::lock_guard hold(shared_->lock);
      passed = voice_->head().passed;
      ended = voice_->ended();
      stopped = voice_->stopped();
      if (ended) std::erase(shared_->voices, voice_);
    }
    while (told_ < passed && active()) {
      ++told_;
      base::Guarded("sound", [&] { options_.passEnded(told_); });
    }
    if (!ended) return true;
    const bool tells = active() && !stopped;
    Finish();
    if (tells) base::Guarded("sound", [&] { options_.completed(); });
    return false;
  }

 private:
  void OnCancel() override {
    const std::lock_guard hold(shared_->lock);
    voice_->Stop();
  }

  std::shared_ptr<Shared> shared_;
  std::shared_ptr<Voice> voice_;
  PlayOptions options_;
  int told_ = 0;  // passes
};

Mixer::Mixer(base::Time& time, net::Http& http, Output output)
    : time_(time), http_(http), shared_(std::make_shared<Shared>()), ranAt_(time.clock.now()) {
  if (output == Output::Device && SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
    device_ = OpenDevice();
    if (device_) feeder_ = std::make_unique<Feeder>(shared_);
    if (device_) SDL_PauseAudioDevice(device_, 0);
  }
  time.clock.Attach(*this);
}

Mixer::~Mixer() {
  time_.clock.Detach(*this);
  if (device_) SDL_CloseAudioDevice(device_);
}

// A paused one; 0 when there is none.
std::uint32_t Mixer::OpenDevice() const {
  SDL_AudioSpec wanted = {};
  wanted.freq = kFrameRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 512;
  wanted.callback = Shared::Serve;
  wanted.userdata = shared_.get();
  return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
}

// It was unplugged, or its sound server began anew: what plays goes on without a sound until there
// is another one.
void Mixer::FollowDevice() {
  if (ranAt_ < lookAt_) return;
  lookAt_ = ranAt_ + kLookMs;
  if (SDL_GetAudioDeviceStatus(device_) != SDL_AUDIO_STOPPED) return;
  const std::uint32_t other = OpenDevice();
  if (!other) return;
  SDL_CloseAudioDevice(std::exchange(device_, other));
  SDL_PauseAudioDevice(device_, 0);
}

base::Ref<Sound> Mixer::Open(std::string address, Sound::Known known) {
  auto sound = base::Ref<Sound>::Adopt(new Sound(time_, decoded_, std::move(known)));
  sound->Load(http_, std::move(address));
  return sound;
}

base::Ref<Sound> Mixer::Open(const base::Ref<base::Bytes>& bytes, Sound::Known known) {
  auto sound = base::Ref<Sound>::Adopt(new Sound(time_, decoded_, std::move(known)));
  sound->Take(bytes);
  return sound;
}

base::Handle<Channel> Mixer::Play(const base::Ref<Sound>& sound, PlayOptions options) {
  if (!sound || sound->state() != Sound::State::Ready || full()) return {};
  const Playhead head = HeadOf(sound->frames_, options);
  if (head.from == head.to) return {};
  std::shared_ptr<Stream> stream;
  if (sound->pcm_) {
    decoded_->Keep(*sound);
  } else {
    stream = std::make_shared<Stream>(sound->bytes_, head);
    stream->Fill();
    if (sound->frames_ <= Sound::kShort) sound->Decode();  // for the next play
  }
  auto voice = std::make_shared<Voice>(head, FadesOf(head, sound->frames_, options), sound->pcm_,
                                       std::move(stream));
  return Begin(std::move(voice), std::move(options), sound);
}

base::Handle<Channel> Mixer::Play(std::unique_ptr<Decoder> decoder) {
  if (!decoder || full()) return {};
  const Playhead head = HeadOf(decoder->frames(), {});
  auto stream = std::make_shared<Stream>(std::move(decoder), head);
  stream->Fill();
  return Begin(std::make_shared<Voice>(head, Fades(), nullptr, std::move(stream)), {});
}

bool Mixer::full() const {
  return std::count_if(plays_.begin(), plays_.end(),
                       [](const auto& play) { return play->active(); }) >= kMostChannels;
}

base::Handle<Channel> Mixer::Begin(std::shared_ptr<Voice> voice, PlayOptions options,
                                   base::Ref<Sound> sound) {
  voice->SetVolume(std::clamp(options.volume, 0.0, 1.0), false);
  voice->SetGroupVolume(volume(options.group), false);
  {
    const std::lock_guard hold(shared_->lock);
    shared_->voices.push_back(voice);
  }
  plays_.push_back(
      base::MakeRef<Playing>(shared_, std::move(voice), std::move(options), std::move(sound)));
  return base::Handle<Channel>(plays_.back());
}

std::vector<base::Ref<Sound>> Mixer::heard() const {
  std::vector<base::Ref<Sound>> sounds;
  for (const auto& play : plays_) {
    if (play->sound) sounds.push_back(play->sound);
  }
  return sounds;
}

void Mixer::SetVolume(Group group, double volume) {
  volumes_[int(group)] = std::clamp(volume, 0.0, 1.0);
  for (const auto& play : plays_) {
    if (play->group() == group) play->SetGroupVolume(volumes_[int(group)]);
  }
}

double Mixer::nextDue() const {
  return plays_.empty() && device_ ? base::kNever : ranAt_ + kPassMs;
}

void Mixer::Run() {
  ranAt_ = time_.clock.now();
  if (device_) FollowDevice();
  if (!device_) {
    for (const auto& voice : shared_->voices) {
      if (voice->stream()) voice->stream()->Fill();
    }
    const std::int64_t frames = FramesOf(ranAt_) - std::exchange(mixedFrames_, FramesOf(ranAt_));
    const std::vector<float>& mix = shared_->Mix(std::min<std::int64_t>(frames, kFrameRate));
    if (listener) listener(mix);
  }
  // Who hears of an end may play something new: that one is looked at the next time.
  std::size_t at = 0;
  for (std::size_t left = plays_.size(); left > 0; --left) {
    const base::Ref<Playing> play = plays_[at];
    if (play->Look()) {
      ++at;
    } else {
      std::erase(plays_, play);
    }
  }
}

}  // namespace platform::media
