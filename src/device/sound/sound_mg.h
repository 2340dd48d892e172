// sound_mg.h
// A small player in which each sound is known by a tag: for the sounds of buttons and of
// cut-scenes. Its switches and volumes are its own and are not kept; the player's settings count
// beside them.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "base/time/time.h"
#include "platform/media/mixer.h"

namespace device {

struct TaggedPlay {
  // Told how the play ends; perhaps inside the starting call.
  using CallBack = std::function<void(std::string_view result, const std::string& tag)>;

  double volume = 1;
  std::string tag;            // empty: one is made up
  int loops = 0;              // 0 and 1: once; n passes
  double start = 0, end = 0;  // ms of every pass; end 0 = the sound's end
  CallBack callBack;
};

class SoundMG : public base::Counted {
 public:
  // How a play ends.
  static constexpr const char* PLAY_COMPLETE = "playComplete";
  static constexpr const char* NO_SOUND_CHANNEL = "noSoundChannel";
  static constexpr const char* SOUND_NULL = "soundNull";
  static constexpr const char* SOUND_PLAY_FORBID =
      "soundPlayForbid";  // its kind is off, here or in the settings
  static constexpr const char* SOUND_STREAM_LOAD_ERROR = "soundStreamLoadError";

  SoundMG(base::Time& time, platform::media::Mixer& mixer) : time_(time), mixer_(mixer) {}

  // Where a source lies: the file of a library sound, the downloaded or shipped copy of a path.
  // Without it every source is an address.
  std::function<std::string(std::string_view source)> addressOf;

  // `sound` is an address or the name of a library sound. A running play under the same tag ends
  // silently.
  void playSoundNew(const std::string& sound, TaggedPlay play = {});
  void playBgmNew(const std::string& sound, TaggedPlay play = {});
  // The same with the bytes of a sound file, which cut-scenes bring along.
  void playSoundNew(const base::Ref<base::Bytes>& file, TaggedPlay play = {});

  void clearSound(const std::string& tag);
  void clearBgm(const std::string& tag) { clearSound(tag); }
  // Pauses a tag, or lets it go on; both answer the place in ms, 0 when there was nothing to do.
  double stopOneSound(const std::string& tag);
  double startOneSound(const std::string& tag);
  // Over 30 frames, then the tag is cleared, whatever plays under it by then.
  void soundFadeOut(const std::string& tag);

  bool getBgmState() const { return kinds_[BGM_TYPE].on; }
  bool getSoundState() const { return kinds_[SOUND_TYPE].on; }
  // Music pauses and goes on with its switch; effects that play are left alone.
  void setBgmState(bool on);
  void setSoundState(bool on) { kinds_[SOUND_TYPE].on = on; }
  double getBgmVolume() const { return kinds_[BGM_TYPE].volume; }
  double getSoundVolume() const { return kinds_[SOUND_TYPE].volume; }
  void setBgmVolume(double volume) { SetKindVolume(BGM_TYPE, volume); }
  void setSoundVolume(double volume) { SetKindVolume(SOUND_TYPE, volume); }

 private:
  enum Type { SOUND_TYPE, BGM_TYPE };
  struct Kind {
    const char* tagBase;
    platform::media::Group group;
    bool on = true;
    double volume = 1;
    int index = 0;  // for made-up tags
  };
  struct Tag {
    Type type;
    base::Ref<platform::media::Sound> sound;
    TaggedPlay play;
    int loops = 1;  // passes left
    double at = 0;  // where it goes on, ms
    bool paused = false;
    base::Handle<platform::media::Channel> channel;  // none yet while the sound is loaded
    int turn = 0;
  };

  using Opener = std::function<base::Ref<platform::media::Sound>()>;
  void Begin(Type type, TaggedPlay play, const Opener& open);
  base::Ref<platform::media::Sound> Open(const std::string& name);
  void OnKnown();
  void Start(const std::string& tag);
  void End(const std::string& tag, const char* result);
  void SetKindVolume(Type type, double volume);
  void SetTagVolume(const std::string& tag, double volume);

  base::Time& time_;
  platform::media::Mixer& mixer_;
  Kind kinds_[2] = {{"souMG_sou", platform::media::Group::Effects},
                    {"souMG_bgm", platform::media::Group::Music}};
  std::map<std::string, base::Ref<platform::media::Sound>>
      sounds_;  // by name; short and often used
  std::map<std::string, Tag> totalSGroup_;
  int turns_ = 0;
  base::Scope scope_;
};

}  // namespace device
