// voices.h
// What players have said in the chat, as sound files. The newest ones are kept.
#pragma once

#include <optional>
#include <string>

#include "base/numbers/random.h"
#include "platform/storage/folder.h"

namespace localserver {

class Voices {
 public:
  static constexpr std::size_t kKept = 200;
  static constexpr std::size_t kLargest = 1 << 20;  // bytes

  Voices(const std::string& folder, base::Random random)
      : folder_(folder + "/voices"), random_(std::move(random)) {}

  // Somebody has paid for one. Its bytes do not say who sends them: what nobody has paid for would
  // push out what players say.
  void Await() { ++awaited_; }
  // The id under which it is found, of letters and digits; nothing when nobody has paid for it, or
  // it is no MP3 file, too large, or cannot be kept.
  std::optional<std::string> Add(std::string_view mp3, std::int64_t epochMs);
  base::Ref<base::Bytes> Read(const std::string& id) const { return folder_.Read(FileOf(id)); }

 private:
  static std::string FileOf(const std::string& id) { return id + ".mp3"; }

  platform::storage::Folder folder_;
  base::Random random_;
  int awaited_ = 0;
};

}  // namespace localserver
