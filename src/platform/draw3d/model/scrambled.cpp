#include "platform/draw3d/model/scrambled.h"

#include "base/events/error.h"

namespace platform::draw3d::scrambled {
namespace {

constexpr std::size_t kLost = 2;  // letters of the head

// What stands behind the lost letters tells them. A 3ds file goes on with its length.
std::string_view LettersOf(std::string_view file) {
  for (const std::string_view head : {"AD3\x01", "AWD\x02", "MD5Version", "MM"}) {
    if (file.substr(kLost).starts_with(head.substr(kLost))) return head.substr(0, kLost);
  }
  return "";
}

}  // namespace

std::vector<std::uint8_t> Restore(std::span<const std::uint8_t> scrambled) {
  if (scrambled.size() < kMark.size() + kLost) throw base::DataError("scrambled and cut off");
  std::vector<std::uint8_t> file(scrambled.begin() + kMark.size(), scrambled.end());
  for (const int which : {1, 0}) Exchange(file, which);
  const auto letters = LettersOf({reinterpret_cast<const char*>(file.data()), file.size()});
  std::copy(letters.begin(), letters.end(), file.begin());
  return file;
}

}  // namespace platform::draw3d::scrambled
