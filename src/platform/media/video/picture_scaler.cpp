#include "platform/media/video/picture_scaler.h"

extern "C" {
#include <libavutil/frame.h>
#include <libswscale/swscale.h>
}

namespace platform::media {

PictureScaler::PictureScaler() = default;
PictureScaler::~PictureScaler() { sws_freeContext(context_); }

bool PictureScaler::Write(const AVFrame& frame, std::uint8_t* rgba, int width, int height) {
  SwsContext* const before = context_;
  context_ =
      sws_getCachedContext(context_, frame.width, frame.height, AVPixelFormat(frame.format), width,
                           height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
  if (!context_) return false;
  if (context_ != before) {
    constexpr int kHigh = 720;  // from this height on, files that tell no colours have those of HD
    const bool hd = frame.colorspace == AVCOL_SPC_BT709 ||
                    (frame.colorspace == AVCOL_SPC_UNSPECIFIED && frame.height >= kHigh);
    const int* colours = sws_getCoefficients(hd ? SWS_CS_ITU709 : SWS_CS_ITU601);
    constexpr int kOne = 1 << 16;
    sws_setColorspaceDetails(context_, colours, frame.color_range == AVCOL_RANGE_JPEG, colours, 1,
                             0, kOne, kOne);
  }
  std::uint8_t* const planes[] = {rgba};
  const int strides[] = {4 * width};
  return sws_scale(context_, frame.data, frame.linesize, 0, frame.height, planes, strides) > 0;
}

}  // namespace platform::media
