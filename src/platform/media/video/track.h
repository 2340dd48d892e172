// track.h
// The pictures or the sound of a media file, or of a camera, decoded one after another. Only the
// sources of this room include it: it brings the library's headers.
#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include <memory>
#include <string>

namespace platform::media {

// Frees what the library has made.
template <auto free>
struct Free {
  template <class T>
  void operator()(T* object) const {
    free(&object);
  }
};
using AvFrame = std::unique_ptr<AVFrame, Free<av_frame_free>>;

class Track {
 public:
  enum class Kind { Pictures, Sound };

  // Null when nothing of that kind can be played. `place` is a path on this device.
  static std::unique_ptr<Track> Open(const std::string& place, Kind kind);
  // A camera. Reading from it never waits.
  static std::unique_ptr<Track> OpenCamera(const std::string& name, const AVInputFormat* input);

  // Valid until the next call; null at the end, where the file is broken, and when a camera has
  // nothing new.
  const AVFrame* Next();
  bool ended() const { return ended_; }

  // Of the last frame, from the beginning of the file.
  double ms() const { return ms_; }
  double frameMs() const;  // how long a picture lasts
  const AVCodecContext& codec() const { return *codec_; }

 private:
  using Format = std::unique_ptr<AVFormatContext, Free<avformat_close_input>>;
  static std::unique_ptr<Track> Open(Format format, Kind kind);
  Track() = default;
  bool Feed();
  void ReadTime();

  Format format_;
  std::unique_ptr<AVCodecContext, Free<avcodec_free_context>> codec_;
  std::unique_ptr<AVPacket, Free<av_packet_free>> packet_{av_packet_alloc()};
  AvFrame frame_{av_frame_alloc()};
  AVStream* stream_ = nullptr;
  double ms_ = 0;
  bool ended_ = false;
};

}  // namespace platform::media
