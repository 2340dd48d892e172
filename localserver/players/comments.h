// comments.h
// What players have written across a stage, for those who come after them. Each level keeps its
// newest ones.
#pragma once

#include <optional>
#include <string>

#include "base/value/value.h"
#include "platform/storage/kept_files.h"

namespace localserver {

class Comments {
 public:
  explicit Comments(const std::string& folder) : files_(platform::storage::Folder(folder)) {}

  // The newest ones as JSON lines, oldest first; "" when there is none.
  std::string Newest(const std::string& level, int most);
  // The level's file with one more, of which it has what readers know and nothing else. Nothing
  // when the comment says nothing.
  std::optional<platform::storage::KeptFiles::File> With(const std::string& level,
                                                         const base::Value& comment);

 private:
  base::Value Read(const std::string& level);
  platform::storage::KeptFiles files_;
};

}  // namespace localserver
