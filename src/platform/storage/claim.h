// claim.h
// Keeps a folder to one program at a time: two that hold the same records in memory would undo each
// other's changes. A claim ends with its owner, also when that is killed.
#pragma once

#include <string>

namespace platform::storage {

class Claim {
 public:
  explicit Claim(const std::string& place);
  ~Claim();
  Claim(const Claim&) = delete;
  Claim& operator=(const Claim&) = delete;

  // False while somebody else has the folder. One that cannot be written needs no owner.
  bool granted() const { return granted_; }

 private:
  int folder_ = -1;  // itself: a file in it could be deleted meanwhile
  bool granted_ = true;
};

}  // namespace platform::storage
