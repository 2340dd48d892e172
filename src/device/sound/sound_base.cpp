#include "device/sound/sound_base.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace device {

using platform::media::Sound;

namespace {

// A WAV file of eight samples.
constexpr char kSilence[] =
    "RIFF\x2c\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0"
    "data\x08\0\0\0\x80\x80\x80\x80\x80\x80\x80\x80";

}  // namespace

std::string SoundBase::PlaySound(const std::string& source, PlayStyle style) {
  if (source.empty()) return "";
  const auto [found, isNew] = items_.try_emplace(source);
  if (isNew) {
    found->second.sound = mixer_.Open(addressOf ? addressOf(source) : source,
                                      {this, [this, source] { OnKnown(source); }});
  }
  return Begin(source, found->second, std::move(style));
}

std::string SoundBase::PlaySound(const base::Ref<Sound>& sound, PlayStyle style) {
  if (!sound || sound->lengthMs() == 0) return "";
  const std::string name = "sound" + std::to_string(anonymous_++);
  SoundItem& item = items_[name];
  item.sound = sound;
  return Begin(name, item, std::move(style));
}

std::string SoundBase::Begin(const std::string& name, SoundItem& item, PlayStyle style) {
  item.keep = style.keep;
  if (style.newChannel || item.list.empty()) {
    item.list.push_back({name + kSeparator + std::to_string(++item.index)});
  }
  Play& play = style.newChannel ? item.list.back() : item.list.front();
  play.channel.Cancel();
  play.style = std::move(style);
  ++play.turn;
  const std::string key = play.key;
  Start(key);
  return key;
}

void SoundBase::Start(const std::string& key) {
  SoundItem* item = ItemOf(key);
  Play* play = Find(key);
  if (!play || item->sound->state() != Sound::State::Ready) return;
  const PlayStyle& style = play->style;
  const int turn = play->turn;
  platform::media::PlayOptions options;
  options.startMs = std::max(style.start, 0.0);
  options.endMs = std::max(style.end, 0.0);
  options.passes = std::max(style.loops, 0);
  if (style.loopFromZero) options.loopFromMs = 0;
  options.volume = style.volume;
  options.group = style.group;
  options.fadeInMs = style.fadeIn;
  options.fadeOutMs = style.fadeOut;
  options.passEnded = {this, [this, key, turn](int passed) {
                         Tell(key, turn, PlayItem::TYPE_PLAY_OVER, passed - 1);
                       }};
  options.completed = {this, [this, key, turn] { End(key, turn); }};
  play->channel = mixer_.Play(item->sound, std::move(options));

  const bool playing = play->channel.active();
  scope_.Own(timers_.After(playing ? 0 : kRetryMs,
                           {this, [this, key, turn, playing] {
                              if (playing) return Tell(key, turn, PlayItem::TYPE_PLAY_START, 0);
                              Tell(key, turn, PlayItem::TYPE_NO_SOUNDCHANNEL, 0);
                              const Play* waiting = Find(key);
                              if (waiting && waiting->turn == turn) Start(key);
                            }}));
}

void SoundBase::Tell(const std::string& key, int turn, const char* type, int loop) {
  const Play* play = Find(key);
  if (!play || play->turn != turn || !play->style.callback) return;
  const PlayEvent callback = play->style.callback;
  base::Guarded("sound event", [&] { callback(type, loop); });
}

void SoundBase::End(const std::string& key, int turn) {
  const Play* play = Find(key);
  if (!play || play->turn != turn) return;
  const auto found = items_.find(key.substr(0, key.rfind(kSeparator)));
  std::erase_if(found->second.list, [&](const Play& other) { return other.key == key; });
  if (found->second.list.empty() && !found->second.keep) items_.erase(found);
}

void SoundBase::OnKnown(const std::string& name) {
  const auto found = items_.find(name);
  if (found == items_.end()) return;
  if (found->second.sound->state() == Sound::State::Failed) {
    items_.erase(found);
    return;
  }
  std::vector<std::string> keys;
  for (const Play& play : found->second.list) keys.push_back(play.key);
  for (const std::string& key : keys) Start(key);
}

double SoundBase::StopSound(std::string_view key) {
  Play* play = Find(key);
  if (!play) return 0;
  double position = play->style.start;  // while it waits for its sound
  if (play->channel.active()) {
    const PlayStyle& style = play->style;
    position = play->channel->positionMs();
    if (style.fadeOut > 0) {
      play->channel->FadeTo(0, style.fadeOut, true);
      // The fade runs on past the end of a pass into the next one: from the very end, nothing would
      // play.
      const double end = style.end > 0 ? style.end : ItemOf(key)->sound->lengthMs();
      const double begin = style.loopFromZero ? 0 : style.start;
      position += style.fadeOut;
      if (position > end - 1 && end > begin) {
        position = begin + std::fmod(std::max(position - end, 0.0), end - begin);
      }
    } else {
      play->channel.Cancel();
    }
  }
  End(std::string(key), play->turn);
  return position;
}

void SoundBase::DropSound(std::string_view key) {
  SoundItem* item = ItemOf(key);
  if (!item) return;
  for (Play& play : item->list) play.channel.Cancel();
  items_.erase(items_.find(key.substr(0, key.rfind(kSeparator))));
}

void SoundBase::StopSoundAll() {
  for (auto& [name, item] : std::exchange(items_, {})) {
    for (Play& play : item.list) play.channel.Cancel();
  }
}

bool SoundBase::SetVolume(std::string_view key, double volume) {
  Play* play = Find(key);
  if (!play) return false;
  play->style.volume = std::clamp(volume, 0.0, 1.0);
  if (play->channel.active()) play->channel->SetVolume(play->style.volume);
  return true;
}

void SoundBase::DuringSilence(base::Callback<> call) {
  const auto file = base::MakeRef<base::Bytes>(std::string_view(kSilence, sizeof kSilence - 1));
  silence_ = mixer_.Open(file, {this, [this, call] {
                                  auto playing = mixer_.Play(silence_, {.passes = 0});
                                  base::Guarded("silence", call);
                                  playing.Cancel();
                                  silence_.reset();
                                }});
}

SoundBase::SoundItem* SoundBase::ItemOf(std::string_view key) {
  const auto found = items_.find(key.substr(0, key.rfind(kSeparator)));
  return found == items_.end() ? nullptr : &found->second;
}

SoundBase::Play* SoundBase::Find(std::string_view key) {
  SoundItem* item = ItemOf(key);
  if (!item) return nullptr;
  const auto found = std::find_if(item->list.begin(), item->list.end(),
                                  [&](const Play& play) { return play.key == key; });
  return found == item->list.end() ? nullptr : &*found;
}

}  // namespace device
