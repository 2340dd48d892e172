// song.h
// A piece of music or a sound effect as a list of notes, read from a score.
#pragma once

#include <string>
#include <vector>

#include "content/tool/sounds/play/instrument.h"
#include "content/tool/sounds/play/voice.h"
#include "content/tool/sounds/score/chord.h"

namespace content::sounds {

constexpr int kDrumPitch = 60;  // what "x" plays on a track without a pitch of its own

struct Track {
  std::string name;
  std::string instrument;
  std::string place;  // of its line, for messages
  float level = 0;  // loudness against the other tracks, dB
  float pan = 0;    // -1 left … 1 right
  float room = 0;   // share sent to the room, 0 … 1
  float echo = 0;   // share sent to the echo, 0 … 1
  int from = -1;    // lowest pitch for chords and scale steps; -1 = the track has single notes only
  float hold = 0.9f;  // how much of its written length a note is held
};

struct SongNote {
  size_t track = 0;
  double start = 0;  // seconds
  Note note;
};

struct SongChord {
  double start = 0;  // seconds
  double end = 0;
  std::string name;
  Chord chord;
};

struct Song {
  std::string name;
  float loudness = -16;  // LUFS of the finished file
  bool loops = false;
  double length = 0;  // seconds; an effect rings on behind it
  double beat = 0.5;  // seconds
  float roomSeconds = 0.7f;
  std::vector<Track> tracks;
  std::vector<SongNote> notes;
  std::vector<SongChord> chords;
};

// One piece of music (see scores/title.song for the notation).
Song ReadSong(const std::filesystem::path& path);
// All effects of a file (see scores/game.effects).
std::vector<Song> ReadEffects(const std::filesystem::path& path);

}  // namespace content::sounds
