#include "device/sharing/file_utils.h"

#include <iconv.h>

#include <algorithm>

#include "base/numbers/rounding.h"
#include "base/text/text.h"
#include "platform/draw2d/texture/picture.h"

namespace device {
namespace {

// Nothing when the system does not know the character set or a byte does not belong to it.
std::optional<std::string> ToUtf8(std::string_view text, const std::string& charset) {
  const iconv_t converter = iconv_open("UTF-8", charset.c_str());
  if (converter == iconv_t(-1)) return std::nullopt;
  std::string result(text.size() * 4, '\0');
  char* from = const_cast<char*>(text.data());  // iconv does not write there
  char* to = result.data();
  std::size_t left = text.size(), room = result.size();
  const bool good = iconv(converter, &from, &left, &to, &room) != std::size_t(-1);
  iconv_close(converter);
  result.resize(result.size() - room);
  return good ? std::optional(result) : std::nullopt;
}

}  // namespace

bool FileUtils::writeFile(std::string_view path, const base::Bytes& bytes) {
  return files_.storage().Write(path, bytes.span());
}

std::optional<base::XmlNode> FileUtils::readXml(std::string_view path,
                                                const std::string& charset) const {
  const auto bytes = files_.Read(path);
  if (!bytes) return std::nullopt;
  const auto text = ToUtf8(bytes->view(), charset);
  return text ? base::ParseXml(*text) : std::nullopt;
}

FileUtils::Picture FileUtils::transformBitmap(const Picture& picture, int limitWidth,
                                              int limitHeight) {
  if (!picture || limitWidth <= 0 || limitHeight <= 0) return nullptr;
  const double scale =
      std::min(1.0 * limitWidth / picture->width(), 1.0 * limitHeight / picture->height());
  const auto side = [&](int pixels) { return std::max(1, base::Cut(pixels * scale)); };
  return picture->Scaled(side(picture->width()), side(picture->height()));
}

std::string FileUtils::writeBitmapDataToLocal(const Picture& picture, const Saved& how) {
  if (!picture) return "";
  const bool limited = how.isThumb && how.limitWidth > 0 && how.limitHeight > 0;
  const bool large = picture->width() >= how.limitWidth || picture->height() >= how.limitHeight;
  const Picture saved =
      limited && large ? transformBitmap(picture, how.limitWidth, how.limitHeight) : picture;
  const bool png = how.type == "png";
  const auto bytes =
      png ? platform::draw2d::EncodePng(*saved) : platform::draw2d::EncodeJpeg(*saved, how.quality);
  const std::string path =
      how.folder + "/" + how.name + (how.isThumb ? "Thumb" : "") + (png ? ".png" : ".jpg");
  if (!writeFile(path, *bytes)) return "";
  return platform::storage::PlaceOfUrl(files_.storage().Url(path));
}

}  // namespace device
