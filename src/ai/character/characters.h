// characters.h
// A character is how somebody fights: how fast he reacts, how brave he is, which combos he knows,
// and when he becomes another one of his group. Fighters with the same description share the group
// that was read from it.
#pragma once

#include <string>
#include <vector>

#include "ai/character/combos.h"

namespace ai {

struct RChar : writing::CharacterFacts {
  enum class Mode { Normal, CustomScript, None };

  static RChar Read(const base::Value& record, int index);

  Mode ctrlMode = Mode::Normal;
  CustScript custScript;
  std::vector<base::Ref<ActCmb>> combos;
  JumpGroup jumpChar;
};

class AcdCharGroup : public base::Counted {
 public:
  // Throws CharacterError.
  explicit AcdCharGroup(const base::Value& group);

  const RChar* getRoleIndexChar(int index) const {
    return index >= 0 && index < static_cast<int>(chars_.size()) ? &chars_[index] : nullptr;
  }

 private:
  std::vector<RChar> chars_;
};

// The group as the present format has it; the one that was given stays as it is. Throws
// CharacterError.
base::Value LatestVersion(const base::Value& group);

}  // namespace ai
