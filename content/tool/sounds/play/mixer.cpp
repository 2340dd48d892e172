#include "content/tool/sounds/play/mixer.h"

#include "content/tool/sounds/play/echo.h"
#include "content/tool/sounds/play/filter.h"
#include "content/tool/sounds/play/master.h"
#include "content/tool/sounds/play/room.h"

namespace content::sounds {

namespace {

constexpr double kRingOut = 2.5;  // seconds an effect may go on behind its last note
constexpr float kSilence = -62;   // dB below which its end is cut off
constexpr double kFade = 0.02;    // seconds
constexpr double kBeforeLoop =
    0.03;  // a loop starts this much before its first beat, where it is calm …
constexpr double kBeforeEffect =
    0.008;  // … and an effect just late enough for MP3 to catch its first blow

struct Buses {
  Stereo direct, room, echo;
  explicit Buses(size_t frames) : direct(frames), room(frames), echo(frames) {}
};

// All notes of one track. In a loop, what rings on behind the end goes on at the start.
Stereo PlayTrack(const Song& song, size_t track, const Instrument& instrument, size_t frames) {
  Stereo out(frames);
  for (const auto& note : song.notes) {
    if (note.track != track) continue;
    const auto sound = PlayNote(instrument, note.note);
    const size_t start = Frames(note.start + (song.loops ? kBeforeLoop : kBeforeEffect));
    for (size_t i = 0; i < sound.frames(); ++i) {
      const size_t at = (start + i) % frames;
      out.left[at] += sound.left[i];
      out.right[at] += sound.right[i];
    }
  }
  return out;
}

// A track is as loud as its score says, whatever instrument plays it.
void Add(const Stereo& sound, const Track& track, Buses& buses) {
  const float gain = Gain(track.level - Loudness(sound));
  const float left = gain * std::min(1.0f, 1 - track.pan),
              right = gain * std::min(1.0f, 1 + track.pan);
  for (size_t i = 0; i < sound.frames(); ++i) {
    const float l = left * sound.left[i], r = right * sound.right[i];
    buses.direct.left[i] += l;
    buses.direct.right[i] += r;
    buses.room.left[i] += track.room * l;
    buses.room.right[i] += track.room * r;
    buses.echo.left[i] += track.echo * (l + r) / 2;
  }
}

// Brings room and echo in. A loop is played twice and the second time kept: by then the end rings
// into the start.
Stereo Mix(const Buses& buses, const Song& song) {
  const size_t frames = buses.direct.frames();
  Stereo out(frames);
  Room room(song.roomSeconds);
  Echo echo(song.beat);
  Filter lowLeft, lowRight;
  lowLeft.Tune(35, 0.7f);
  lowRight.Tune(35, 0.7f);
  for (size_t i = 0; i < frames * (song.loops ? 2 : 1); ++i) {
    const size_t at = i % frames;
    float echoLeft, echoRight, roomLeft, roomRight;
    echo.Process(buses.echo.left[at], echoLeft, echoRight);
    room.Process(buses.room.left[at] + 0.3f * echoLeft, buses.room.right[at] + 0.3f * echoRight,
                 roomLeft, roomRight);
    lowLeft.Process(buses.direct.left[at] + echoLeft + roomLeft);
    lowRight.Process(buses.direct.right[at] + echoRight + roomRight);
    out.left[at] = lowLeft.high();
    out.right[at] = lowRight.high();
  }
  return out;
}

// Effects are mono files, so their loudness is set as one channel.
void MakeMono(Stereo& sound) {
  for (size_t i = 0; i < sound.frames(); ++i)
    sound.left[i] = sound.right[i] = (sound.left[i] + sound.right[i]) / 2;
}

void CutSilence(Stereo& sound) {
  float peak = 0;
  for (size_t i = 0; i < sound.frames(); ++i)
    peak = std::max({peak, std::abs(sound.left[i]), std::abs(sound.right[i])});
  const float quiet = peak * Gain(kSilence);
  size_t end = sound.frames();
  while (end > 1 && std::abs(sound.left[end - 1]) < quiet && std::abs(sound.right[end - 1]) < quiet)
    --end;

  end = std::min(sound.frames(), end + Frames(kFade));
  sound.left.resize(end);
  sound.right.resize(end);
  for (size_t i = 0; i < std::min(end, Frames(kFade)); ++i) {
    const float share = static_cast<float>(i) / static_cast<float>(Frames(kFade));
    sound.left[end - 1 - i] *= share;
    sound.right[end - 1 - i] *= share;
  }
}

}  // namespace

Stereo Render(const Song& song, const Instruments& instruments) {
  double length = song.length;
  if (!song.loops) {
    for (const auto& note : song.notes)
      length = std::max(length, note.start + note.note.length + kRingOut);
  }

  Buses buses(Frames(length));
  for (size_t i = 0; i < song.tracks.size(); ++i) {
    const auto& track = song.tracks[i];
    const auto instrument = instruments.find(track.instrument);
    if (instrument == instruments.end())
      throw std::runtime_error(track.place + ": there is no instrument " + track.instrument);
    Add(PlayTrack(song, i, instrument->second, buses.direct.frames()), track, buses);
  }

  auto sound = Mix(buses, song);
  if (!song.loops) {
    MakeMono(sound);
    CutSilence(sound);
  }
  Master(sound, song.loudness, song.loops);
  return sound;
}

}  // namespace content::sounds
