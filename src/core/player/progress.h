// progress.h
// How far the player has come, and the fight that he is in.
#pragma once

#include "common/rules/story_rules.h"
#include "protocol/record.h"

namespace core {

class Progress {
 public:
  explicit Progress(const base::Value& record) : record_(record) {}

  // The best one: 1 S, 2 A, 3 B, 4 C; 0: never won.
  int grade(common::StagePlace stage) const {
    return base::Value(common::getGrade(story(), stage)).toInt();
  }
  // He has fought there, however it ended.
  bool wasAt(common::StagePlace stage) const { return story().has(common::StageKey(stage)); }
  // The furthest stage won, and what the server has told of the present fight.
  const base::Value& ticket() const { return record_[protocol::record::kFight]["war"]; }

  const base::Value& story() const { return data()["story"]; }
  const base::Value& data() const { return record_[protocol::record::kProgress]; }

 private:
  const base::Value& record_;
};

}  // namespace core
