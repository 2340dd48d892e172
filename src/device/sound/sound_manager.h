// sound_manager.h
// The sound of the whole application: one music, which goes on where it was stopped, and any number
// of effects, under the player's two volumes. Three gates keep it quiet: a pause, an application in
// the background, and a muting while a voice message is heard. No music is cut off: it fades.
#pragma once

#include <string>

#include "device/sound/sound_base.h"
#include "device/system/device_information.h"
#include "net/files/cookie.h"

namespace device {

class SoundManager : public base::Counted {
 public:
  static constexpr const char* Type_Bgm = "bgm";
  static constexpr const char* Type_Sound = "sound";
  static constexpr double kFadeMs = 500;

  SoundManager(base::Ref<SoundBase> engine, net::Cookie& cookie, DeviceInformation& information);

  // A source is an address or the name of a library sound. The same music again, or none, goes on
  // from where it was stopped; after that pass it begins at 0. What is asked for behind a closed
  // gate is heard once that opens.
  void PlayBgm(const std::string& source = "", double fadeIn = 0, double fadeOut = kFadeMs);
  // With `forget` a later call without a source plays nothing.
  void StopBgm(bool forget = false);
  // What the place sounds like, over and over: it is heard while its music is on, as loud as the
  // effects are. None for "".
  void SetNoise(const std::string& source);

  // The play's key, or "" when nothing plays: effects are off, or a gate is closed.
  std::string PlaySound(const std::string& source, int loops = 1, double volume = 1,
                        double start = 0, double end = 0, PlayEvent callback = {});
  // Where the play ends, in ms.
  double StopSound(const std::string& key) { return engine_->StopSound(key); }
  void StopAllSounds() {
    engine_->StopSoundAll();
    noise_.key.clear();
  }

  // 0 to 1, kept on this device; 0 when nothing can be kept there and for an unknown type.
  double GetSoundVolume(std::string_view type);
  void SetSoundVolume(std::string_view type, double volume = 1);

  // Stops music and sounds, or lets the music go on, unless it was off. Effects that start while
  // muted play.
  void Mute(bool on = true);
  // The same for an application in the background, where nothing starts.
  void SetActive(bool active);

  bool pauseState = false;  // while true nothing starts

 private:
  // One that goes on where it was stopped.
  struct Endless {
    std::string source, key;  // the key while it plays
    double position = 0;      // of the last stop, ms
  };
  void Stop(Endless& sound);
  void PlayNoise();
  void Rest(bool on);
  static bool isType(std::string_view type) { return type == Type_Bgm || type == Type_Sound; }

  base::Ref<SoundBase> engine_;
  net::Cookie& cookie_;
  Endless music_, noise_;
  bool isOn_ = false;  // the music is meant to be heard, whatever keeps it quiet
  bool active_ = true, muted_ = false;
};

}  // namespace device
