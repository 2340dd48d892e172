// picture.h
// Pictures as files hold them: PNG, JPEG and textures that were packed for graphics cards, told
// apart by their first bytes and never by a name.
//
//   scope_.Own(DecodePicture(workers, bytes, [this](const Picture& picture) {
//     if (picture.bitmap) Show(picture.bitmap);
//   }));
#pragma once

#include <functional>
#include <span>
#include <string>

#include "base/life/scope.h"
#include "base/text/bytes.h"
#include "platform/draw2d/texture/bitmap.h"

namespace base {
class Workers;
}

namespace platform::draw2d {

// Either a bitmap, which all who ask for it share and nobody changes, or the text of an error.
struct Picture {
  Ref<Bitmap> bitmap;
  std::string error;
};

// Beside the frames; one answer on a later pass.
base::Handle<> DecodePicture(base::Workers& workers, Ref<base::Bytes> bytes,
                             std::function<void(const Picture&)> answer);
// Inside the call.
Picture DecodePicture(std::span<const std::uint8_t> bytes);

// Read from the first bytes alone; 0 x 0 when they are no picture.
struct PictureSize {
  int width = 0, height = 0;
};
PictureSize SizeOfPicture(std::span<const std::uint8_t> bytes);

Ref<base::Bytes> EncodePng(const Bitmap& bitmap);
Ref<base::Bytes> EncodeJpeg(const Bitmap& bitmap, int quality = 60);  // transparent becomes black

// Pixels without a head: four bytes each, of which the first counts for nothing. The last four
// bytes hold height and width; none when these do not fit.
Ref<Bitmap> RawPicture(const base::Bytes& bytes);

}  // namespace platform::draw2d
