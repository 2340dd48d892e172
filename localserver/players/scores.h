// scores.h
// Who has fought best, so that no call has to read every record: of each ranking ("s0" of the first
// chapter, "a2" of the third activity) the best players with their scores. It follows what stands
// in part "6" of their own records, and what is lost comes back as they sign in.
#pragma once

#include <string>

#include "base/value/value.h"
#include "platform/storage/kept_files.h"

namespace localserver {

class Player;

class Scores {
 public:
  explicit Scores(const std::string& folder);

  // {uid: score}, in no order.
  const base::Value& Of(const std::string& ranking) const { return data_[ranking]; }
  void Follow(const Player& player);

  // For `World`, which ends the change.
  bool isChanged() const { return !before_.isNothing(); }
  platform::storage::KeptFiles::File file() const;
  void Settle() { before_ = {}; }
  void Undo();

 private:
  void Note(std::string_view ranking, const std::string& uid, int score);

  base::Value data_ = base::Value::Record();
  base::Value before_;  // none without a change
};

// What a record's part "6" says for a ranking.
int ScoreOf(const base::Value& progress, const std::string& ranking);

}  // namespace localserver
