// picture_scaler.h
// Turns decoded pictures, whatever their colours and size, into the pixels of a bitmap.
#pragma once

#include <cstdint>
#include <memory>

struct AVFrame;
struct SwsContext;

namespace platform::media {

class PictureScaler {
 public:
  PictureScaler();
  ~PictureScaler();

  // Rows from the top: red, green, blue, 255. False when the picture cannot be read.
  bool Write(const AVFrame& frame, std::uint8_t* rgba, int width, int height);

 private:
  SwsContext* context_ = nullptr;  // of the last picture's kind
};

}  // namespace platform::media
