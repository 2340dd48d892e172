/*
 * Keeps the best scores of each ranking in memory, reads them from a file at the start and hands
 * them out as a file to be written. Follow takes the scores from a player's record, and Note
 * enters each that differs. The rankings from before the first change are kept until Settle
 * accepts the changes or Undo takes them back.
 */
#include "localserver/players/scores.h"

#include <algorithm>

#include "base/codec/json.h"
#include "localserver/players/player.h"

namespace localserver {
namespace {

using base::Value;

constexpr const char* kFile = "scores.json";
constexpr std::size_t kMost = 50;  // of each ranking

// "s0", beside what else stands there ("sdt").
bool isChapter(std::string_view key) {
  return key.size() > 1 && key[0] == 's' && key.find_first_not_of("0123456789", 1) == key.npos;
}

}  // namespace

Scores::Scores(const std::string& folder) {
  platform::storage::KeptFiles files{platform::storage::Folder(folder)};
  const auto take = [this](std::string_view text) {
    const Value read = base::ParseJson(text);
    // JSON of another kind than a record is turned down as well, and the rankings stay empty.
    if (read.isRecord()) data_ = read;
    return read.isRecord();
  };
  using Found = platform::storage::KeptFiles::Found;
  if (files.Read(kFile, take) == Found::Damaged) files.PutAside(kFile);
}

void Scores::Follow(const Player& player) {
  const Value progress = player.Get("6");
  for (const auto& [key, score] : progress["story"].entries()) {
    if (isChapter(key)) Note(key, player.uid(), score.toInt());
  }
  for (const auto& [key, activity] : progress["actwar"].entries()) {
    Note(key, player.uid(), activity["nowScoce"].toInt());
  }
}

void Scores::Note(std::string_view ranking, const std::string& uid, int score) {
  // A lower score replaces a higher one too, since the ranking follows the record.
  if (score <= 0 || data_[ranking][uid].toInt() == score) return;
  // Works on a clone, because `before_` would otherwise share the data and change with it.
  Value changed = data_.Clone();
  if (!changed.has(ranking)) changed.Set(ranking, Value::Record());
  Value best = changed[ranking];
  best.Set(uid, score);
  if (best.size() > kMost) {
    const auto scores = best.items();
    const auto least =
        std::ranges::min_element(scores, {}, [](const Value& s) { return s.toInt(); });
    // Relies on items and keys having the same order. Of several with the least score, the first
    // goes.
    best.Remove(best.keys()[std::size_t(least - scores.begin())]);
    // The clone is dropped, so this doesn't count as a change.
    if (!best.has(uid)) return;  // he has come last
  }
  // Only the first of several changes stores the old state, so Undo takes back all of them.
  if (!isChanged()) before_ = data_;
  data_ = changed;
}

void Scores::Undo() {
  if (isChanged()) data_ = before_;
  Settle();
}

platform::storage::KeptFiles::File Scores::file() const {
  return {kFile, base::WriteJson(data_).value()};
}

int ScoreOf(const Value& progress, const std::string& ranking) {
  const bool isOfChapter = isChapter(ranking);
  return (isOfChapter ? progress["story"][ranking] : progress["actwar"][ranking]["nowScoce"])
      .toInt();
}

}  // namespace localserver
