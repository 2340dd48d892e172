/*
 * Plays sounds under tags, a new play silently replacing the one under the same tag. Begin checks
 * the kind and opens the sound, and Start takes a mixer channel once that sound is ready; OnKnown
 * retries the plays that waited for loading. End tells the callback, then clears the tag.
 * Callbacks can change totalSGroup_, so tags are looked up anew by name and a turn number tells a
 * play from its successor.
 */
#include "device/sound/sound_mg.h"

#include <algorithm>

namespace device {

using platform::media::Sound;

void SoundMG::playSoundNew(const std::string& sound, TaggedPlay play) {
  Begin(SOUND_TYPE, std::move(play), [&] { return Open(sound); });
}
void SoundMG::playBgmNew(const std::string& sound, TaggedPlay play) {
  Begin(BGM_TYPE, std::move(play), [&] { return Open(sound); });
}
// Sounds given as bytes are not kept in sounds_, so each call opens them again; a null file ends
// as SOUND_NULL.
void SoundMG::playSoundNew(const base::Ref<base::Bytes>& file, TaggedPlay play) {
  Begin(SOUND_TYPE, std::move(play), [&] {
    return file ? mixer_.Open(file, {this, &SoundMG::OnKnown}) : base::Ref<Sound>();
  });
}

// The old play under the tag is cleared even when the new one is refused. A refused play never
// runs its opener, so it loads nothing. The index also grows with named tags: after one named
// effect, the first made-up tag is souMG_sou1.
void SoundMG::Begin(Type type, TaggedPlay play, const Opener& open) {
  Kind& kind = kinds_[type];
  const int index = kind.index++;
  if (play.tag.empty()) play.tag = kind.tagBase + std::to_string(index);
  const std::string tag = play.tag;
  clearSound(tag);
  const bool isHeard = kind.on && mixer_.volume(kind.group) > 0;
  const base::Ref<Sound> sound = isHeard ? open() : nullptr;
  if (!sound) {
    if (play.callBack) play.callBack(isHeard ? SOUND_NULL : SOUND_PLAY_FORBID, tag);
    return;
  }
  Tag& made = totalSGroup_[tag];
  made.type = type;
  made.loops = std::max(play.loops, 1);
  made.at = play.start;
  made.turn = ++turns_;
  made.play = std::move(play);
  made.sound = sound;
  Start(tag);
}

// Plays of one name share one sound; a failed one is opened afresh at the next request.
base::Ref<Sound> SoundMG::Open(const std::string& name) {
  if (name.empty()) return {};
  base::Ref<Sound>& sound = sounds_[name];
  if (sound && sound->state() != Sound::State::Failed) return sound;
  sound = mixer_.Open(addressOf ? addressOf(name) : name, {this, &SoundMG::OnKnown});
  return sound;
}

// Begins what has waited for its sound, or ends it.
void SoundMG::OnKnown() {
  // Names are gathered first because End and its callbacks can erase or add tags, which would
  // upset a walk over the map.
  std::vector<std::string> waiting;
  for (const auto& [name, tag] : totalSGroup_) {
    if (!tag.channel.task()) waiting.push_back(name);
  }
  for (const std::string& name : waiting) {
    const auto tag = totalSGroup_.find(name);
    if (tag == totalSGroup_.end() || tag->second.channel.task()) continue;
    if (tag->second.sound->state() == Sound::State::Failed) {
      End(name, SOUND_STREAM_LOAD_ERROR);
    } else {
      Start(name);
    }
  }
}

// Does nothing while the tag is paused or its sound is not ready. A resumed play begins where it
// stopped, but later passes begin at play.start: with start 200 and a stop at 900, it goes on from
// 900, then loops from 200.
void SoundMG::Start(const std::string& name) {
  Tag& tag = totalSGroup_.at(name);
  if (tag.paused || tag.sound->state() != Sound::State::Ready) return;
  const int turn = tag.turn;
  tag.channel = mixer_.Play(
      tag.sound, {.startMs = tag.at,
                  .endMs = tag.play.end,
                  .passes = tag.loops,
                  .loopFromMs = tag.play.start,
                  .volume = tag.play.volume * kinds_[tag.type].volume,
                  .group = kinds_[tag.type].group,
                  .passEnded = {this,
                                [this, name, turn](int) {
                                  const auto found = totalSGroup_.find(name);
                                  if (found != totalSGroup_.end() && found->second.turn == turn) {
                                    // Counts the passes left, so a play stopped after one of 3
                                    // passes asks for 2 when it goes on.
                                    --found->second.loops;
                                  }
                                }},
                  .completed = {this, [this, name, turn] {
                                  const auto found = totalSGroup_.find(name);
                                  if (found != totalSGroup_.end() && found->second.turn == turn) {
                                    End(name, PLAY_COMPLETE);
                                  }
                                }}});
  if (!tag.channel.active()) End(name, NO_SOUND_CHANNEL);
}

// The tag must exist. The callback is copied because it may clear the very entry that holds it.
void SoundMG::End(const std::string& tag, const char* result) {
  const auto found = totalSGroup_.find(tag);
  const int turn = found->second.turn;
  const TaggedPlay::CallBack callBack = found->second.play.callBack;
  const std::string name = tag;
  if (callBack) callBack(result, name);
  // The callback may have begun another play under the tag.
  const auto still = totalSGroup_.find(name);
  if (still != totalSGroup_.end() && still->second.turn == turn) clearSound(name);
}

void SoundMG::clearSound(const std::string& tag) {
  const auto found = totalSGroup_.find(tag);
  if (found == totalSGroup_.end()) return;
  found->second.channel.Cancel();
  totalSGroup_.erase(found);
}

double SoundMG::stopOneSound(const std::string& name) {
  const auto found = totalSGroup_.find(name);
  // Pausing twice answers 0 and keeps the first position. A play still loading answers the place
  // where it will begin.
  if (found == totalSGroup_.end() || std::exchange(found->second.paused, true)) return 0;
  Tag& tag = found->second;
  if (tag.channel.active()) tag.at = tag.channel->positionMs();
  tag.channel.Cancel();
  return tag.at;
}

double SoundMG::startOneSound(const std::string& name) {
  const auto found = totalSGroup_.find(name);
  if (found == totalSGroup_.end() || !std::exchange(found->second.paused, false)) return 0;
  // Read before Start, which can end the play and erase its tag.
  const double at = found->second.at;
  Start(name);
  return at;
}

// The volume falls evenly from its value at the call: from 0.6, frame 15 sets 0.3, frame 29 sets
// 0.02, and frame 30 clears the tag.
void SoundMG::soundFadeOut(const std::string& tag) {
  constexpr int kFrames = 30;
  const auto found = totalSGroup_.find(tag);
  if (found == totalSGroup_.end()) return;
  const double volume = found->second.play.volume;
  for (int i = 1; i < kFrames; ++i) {
    scope_.Own(time_.frames.AfterFrames(
        i, {this, [this, tag, volume, i] { SetTagVolume(tag, volume - i * volume / kFrames); }}));
  }
  scope_.Own(time_.frames.AfterFrames(kFrames, {this, [this, tag] { clearSound(tag); }}));
}

void SoundMG::setBgmState(bool on) {
  if (on == kinds_[BGM_TYPE].on) return;
  kinds_[BGM_TYPE].on = on;
  std::vector<std::string> music;
  for (const auto& [name, tag] : totalSGroup_) {
    if (tag.type == BGM_TYPE) music.push_back(name);
  }
  for (const std::string& tag : music) on ? startOneSound(tag) : stopOneSound(tag);
}

void SoundMG::SetKindVolume(Type type, double volume) {
  kinds_[type].volume = volume;
  for (auto& [name, tag] : totalSGroup_) {
    if (tag.type == type) SetTagVolume(name, tag.play.volume);
  }
}

void SoundMG::SetTagVolume(const std::string& name, double volume) {
  const auto found = totalSGroup_.find(name);
  if (found == totalSGroup_.end()) return;
  Tag& tag = found->second;
  tag.play.volume = volume;
  if (tag.channel.active()) tag.channel->SetVolume(volume * kinds_[tag.type].volume);
}

}  // namespace device
