// sound_base.h
// The engine under music and effects: one entry for each sound, with any number of plays. A play is
// known by its key, SOUND_playItemID_NUMBER.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/time/timers.h"
#include "platform/media/mixer.h"

namespace device {

// What a play tells: one of these, and the number of passes that have ended.
struct PlayItem {
  static constexpr const char* TYPE_PLAY_START = "play_start";
  static constexpr const char* TYPE_PLAY_OVER = "play_over";
  static constexpr const char* TYPE_NO_SOUNDCHANNEL = "no_sound_channel";  // tried again
};
using PlayEvent = std::function<void(std::string_view type, int loop)>;

struct PlayStyle {
  double volume = 1;
  int loops = 1;              // passes; 0 = endless
  double start = 0, end = 0;  // ms; end 0 = the sound's end
  double fadeIn = 0, fadeOut = 0;
  bool newChannel = false;  // else the sound's first play begins anew, under its key
  PlayEvent callback;
  bool loopFromZero = true;  // later passes begin at 0, not at `start`
  bool keep = false;         // the sound stays loaded when its plays have ended
  platform::media::Group group = platform::media::Group::Effects;
};

class SoundBase : public base::Counted {
 public:
  SoundBase(base::Timers& timers, platform::media::Mixer& mixer) : timers_(timers), mixer_(mixer) {}

  // Where a source lies: the file of a library sound, the downloaded or shipped copy of a path.
  // Without it every source is an address.
  std::function<std::string(std::string_view source)> addressOf;

  // `source` is an address or the name of a library sound. The play begins as soon as the sound is
  // there; what it tells comes after this call. Empty when nothing can be played.
  std::string PlaySound(const std::string& source, PlayStyle style);
  std::string PlaySound(const base::Ref<platform::media::Sound>& sound, PlayStyle style);

  // Ends one play, softly when it has a fade-out. Answers where in the sound it ends, or 0.
  double StopSound(std::string_view key);
  // Ends all plays of the key's sound and forgets it.
  void DropSound(std::string_view key);
  void StopSoundAll();
  bool SetVolume(std::string_view key, double volume);
  void SetVolume(platform::media::Group group, double volume) { mixer_.SetVolume(group, volume); }

  // Calls back, once, while silence plays: some devices notice their silent switch only then.
  void DuringSilence(base::Callback<> call);

 private:
  static constexpr const char* kSeparator = "_playItemID_";
  static constexpr double kRetryMs = 100;

  struct Play {
    std::string key;
    PlayStyle style;
    base::Handle<platform::media::Channel> channel;
    int turn = 0;  // how often it was begun: answers of earlier turns are void
  };
  struct SoundItem {
    base::Ref<platform::media::Sound> sound;
    std::vector<Play> list;
    int index = 0;  // the last play's number
    bool keep = false;
  };

  std::string Begin(const std::string& name, SoundItem& item, PlayStyle style);
  void Start(const std::string& key);
  void Tell(const std::string& key, int turn, const char* type, int loop);
  void End(const std::string& key, int turn);
  void OnKnown(const std::string& name);
  SoundItem* ItemOf(std::string_view key);
  Play* Find(std::string_view key);

  base::Timers& timers_;
  platform::media::Mixer& mixer_;
  std::map<std::string, SoundItem, std::less<>> items_;
  int anonymous_ = 0;
  base::Ref<platform::media::Sound> silence_;  // until it has played
  base::Scope scope_;
};

}  // namespace device
