// return_data.h
// Values that the server wants back with the result: some as they are when the fight begins, others
// at its end. Level and ticket each may ask for some.
#pragma once

#include "base/value/value.h"

namespace stage {

class GameCopyBase;

class ReturnData {
 public:
  static constexpr char kStart[] = "start", kEnd[] = "end";

  ReturnData() = default;
  // Both are {start, end}, lists of {type, key, id}; type 0 is the stage, 1 the hero, 2 the object
  // `id`.
  ReturnData(const base::Value& level, const base::Value& ticket);

  void Fill(const char* list, GameCopyBase& stage);
  const base::Value& data() const { return data_; }  // none when nobody asks

 private:
  base::Value data_;
};

}  // namespace stage
