// comments.h
// What players have written across a stage, for those who come after them. Each level keeps its
// newest ones.
#pragma once

#include <string>

#include "base/value/value.h"
#include "platform/storage/folder.h"

namespace localserver {

class Comments {
 public:
  explicit Comments(const std::string& folder) : folder_(folder) {}

  // The newest ones as JSON lines, oldest first; "" when there is none.
  std::string Newest(const std::string& level, int most) const;
  // Keeps what readers know of a comment, nothing else. False when it says nothing.
  bool Add(const std::string& level, const base::Value& comment);

 private:
  base::Value Read(const std::string& level) const;
  platform::storage::Folder folder_;
};

}  // namespace localserver
