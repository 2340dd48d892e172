#include "content/tool/scramble.h"

#include <iterator>

#include "base/codec/codec.h"
#include "content/tool/write_file.h"
#include "platform/draw3d/model/checks.h"
#include "platform/draw3d/model/scrambled.h"

namespace content {

namespace scrambled = platform::draw3d::scrambled;

std::vector<std::uint8_t> Scramble(std::span<const std::uint8_t> model, int digits) {
  std::vector<std::uint8_t> mixed(model.begin(), model.end());
  if (mixed.size() < scrambled::kFirst) throw base::DataError("this is no model");
  mixed[0] = static_cast<std::uint8_t>('0' + digits / 10);
  mixed[1] = static_cast<std::uint8_t>('0' + digits % 10);
  for (const int which : {0, 1}) scrambled::Exchange(mixed, which);
  mixed.insert(mixed.begin(), scrambled::kMark.begin(), scrambled::kMark.end());
  if (!std::ranges::equal(scrambled::Restore(mixed), model)) {
    throw base::DataError("the game would not know this model again");
  }
  return mixed;
}

void ScrambleFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("cannot read " + path.string());
  const std::string model(std::istreambuf_iterator<char>(file), {});
  if (model.starts_with(scrambled::kMark)) return;
  const std::span bytes(reinterpret_cast<const std::uint8_t*>(model.data()), model.size());
  const int digits = static_cast<int>(base::Crc32(bytes) % 100);
  WriteFile(path, platform::draw3d::ReadAt(path.string(), [&] { return Scramble(bytes, digits); }));
}

}  // namespace content
