// file_utils.h
// Small helpers for files and pictures that leave the program, such as those to be shared.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/codec/xml.h"
#include "platform/draw2d/texture/bitmap.h"
#include "platform/storage/files.h"

namespace device {

class FileUtils {
 public:
  using Picture = base::Ref<platform::draw2d::Bitmap>;

  explicit FileUtils(platform::storage::Files& files) : files_(files) {}

  base::Ref<base::Bytes> readFile(std::string_view path) const { return files_.Read(path); }
  bool writeFile(std::string_view path, const base::Bytes& bytes);
  // In a character set that the system knows; nothing when the file is missing or damaged.
  std::optional<base::XmlNode> readXml(std::string_view path,
                                       const std::string& charset = "gb2312") const;

  // The picture scaled to fit; none when a limit is not above 0.
  static Picture transformBitmap(const Picture& picture, int limitWidth = 150,
                                 int limitHeight = 150);

  struct Saved {
    std::string name = "wxChatShare";
    std::string folder = "res/wxChat";
    std::string type = "jpg";             // or "png"
    bool isThumb = false;                 // "Thumb" is added to the name
    int quality = 30;                     // of a JPEG
    int limitWidth = 0, limitHeight = 0;  // of a thumbnail; 0 = none
  };
  // The device's own path of the new file; "" when it cannot be written or there is no picture.
  std::string writeBitmapDataToLocal(const Picture& picture, const Saved& how);

 private:
  platform::storage::Files& files_;
};

}  // namespace device
