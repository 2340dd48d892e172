#include "device/sound/sound_manager.h"

#include <algorithm>

namespace device {

using platform::media::Group;

namespace {

constexpr std::pair<std::string_view, Group> kTypes[] = {
    {SoundManager::Type_Bgm, Group::Music}, {SoundManager::Type_Sound, Group::Effects}};

}  // namespace

SoundManager::SoundManager(base::Ref<SoundBase> engine, net::Cookie& cookie,
                           DeviceInformation& information)
    : engine_(std::move(engine)), cookie_(cookie) {
  for (const auto& [type, group] : kTypes) engine_->SetVolume(group, GetSoundVolume(type));
  if (information.isSupported()) {
    engine_->DuringSilence({&information, &DeviceInformation::apply});
  }
}

void SoundManager::PlayBgm(const std::string& source, double fadeIn, double fadeOut) {
  isOn_ = true;
  if (!source.empty() && source != music_.source) {
    Stop(music_);
    music_ = {.source = source};
  }
  if (pauseState || !active_ || muted_ || music_.source.empty()) return;
  PlayNoise();
  if (GetSoundVolume(Type_Bgm) == 0) return;  // it plays once it is turned up
  const bool isInside = music_.position > 0;
  music_.key =
      engine_->PlaySound(music_.source, {.loops = 0,
                                         .start = music_.position,
                                         .fadeIn = isInside ? std::max(fadeIn, kFadeMs) : fadeIn,
                                         .fadeOut = fadeOut,
                                         .group = Group::Music});
}

void SoundManager::StopBgm(bool forget) {
  isOn_ = false;
  Stop(noise_);
  const std::string key = music_.key;
  Stop(music_);
  if (!forget) return;
  if (!key.empty()) engine_->DropSound(key);
  music_.source.clear();
}

void SoundManager::SetNoise(const std::string& source) {
  if (source == noise_.source) return;
  Stop(noise_);
  noise_ = {.source = source};
}

void SoundManager::PlayNoise() {
  if (noise_.source.empty() || !noise_.key.empty()) return;
  noise_.key = engine_->PlaySound(
      noise_.source, {.loops = 0, .start = noise_.position, .fadeIn = kFadeMs, .fadeOut = kFadeMs});
}

void SoundManager::Stop(Endless& sound) {
  if (sound.key.empty()) return;  // the place of the last stop stays
  sound.position = engine_->StopSound(sound.key);
  sound.key.clear();
}

std::string SoundManager::PlaySound(const std::string& source, int loops, double volume,
                                    double start, double end, PlayEvent callback) {
  if (pauseState || !active_ || GetSoundVolume(Type_Sound) == 0) return "";
  return engine_->PlaySound(source, {.volume = std::clamp(volume, 0.0, 1.0),
                                     .loops = loops,
                                     .start = start,
                                     .end = end,
                                     .callback = std::move(callback),
                                     .loopFromZero = false,
                                     .keep = true});
}

double SoundManager::GetSoundVolume(std::string_view type) {
  base::Value store = cookie_.baseCookie();
  if (!isType(type) || !store.isRecord()) return 0;
  if (!store["sound"].isRecord()) store.Set("sound", base::Value::Record());
  base::Value volumes = store["sound"];
  if (!volumes[type]["volume"].isNumber()) {
    volumes.Set(type, base::Value::Record({{"volume", 1}}));
    cookie_.FlushCookie();
  }
  return std::clamp(volumes[type]["volume"].toNumber(), 0.0, 1.0);
}

void SoundManager::SetSoundVolume(std::string_view type, double volume) {
  base::Value store = cookie_.baseCookie();
  if (!isType(type) || !store.isRecord()) return;
  volume = std::clamp(volume, 0.0, 1.0);
  const double before = GetSoundVolume(type);
  if (volume == before) return;
  base::Value(store["sound"][type]).Set("volume", volume);
  cookie_.FlushCookie();
  engine_->SetVolume(type == Type_Bgm ? Group::Music : Group::Effects, volume);
  if (type == Type_Bgm && before == 0 && isOn_ && music_.key.empty())
    PlayBgm();  // it was not begun
}

void SoundManager::Mute(bool on) {
  if (on == muted_) return;
  muted_ = on;
  Rest(on);
}

void SoundManager::SetActive(bool active) {
  active_ = active;
  Rest(!active);
}

void SoundManager::Rest(bool on) {
  if (!on && isOn_) PlayBgm();
  if (!on) return;
  Stop(noise_);
  Stop(music_);
  StopAllSounds();
}

}  // namespace device
