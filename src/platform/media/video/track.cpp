#include "platform/media/video/track.h"

#include <initializer_list>
#include <utility>

namespace platform::media {
namespace {

constexpr int kLargestSide = 4096;  // pixels

// Options for the library, which takes out those that it knows.
class Options {
 public:
  Options(std::initializer_list<std::pair<const char*, std::string>> options) {
    for (const auto& [key, value] : options) av_dict_set(&dictionary_, key, value.c_str(), 0);
  }
  ~Options() { av_dict_free(&dictionary_); }
  Options(const Options&) = delete;
  Options& operator=(const Options&) = delete;
  AVDictionary** get() { return &dictionary_; }

 private:
  AVDictionary* dictionary_ = nullptr;
};

}  // namespace

std::unique_ptr<Track> Track::Open(const std::string& place, Kind kind) {
  av_log_set_level(AV_LOG_QUIET);  // damaged files are an everyday thing
  // Containers alone: a list of addresses would open other files, and the net.
  Options options{{"protocol_whitelist", "file"},
                  {"format_whitelist", "avi,flv,matroska,webm,mov,mp4,mpeg,mpegts,ogg"}};
  AVFormatContext* format = nullptr;
  if (avformat_open_input(&format, ("file:" + place).c_str(), nullptr, options.get()) < 0) {
    return nullptr;
  }
  return Open(Format(format), kind);
}

std::unique_ptr<Track> Track::OpenCamera(const std::string& name, const AVInputFormat* input) {
  av_log_set_level(AV_LOG_QUIET);
  // One that cannot do what is wished does what it likes.
  Options wish{{"video_size", "600x600"}, {"framerate", "15"}}, none{};
  for (Options* options : {&wish, &none}) {
    AVFormatContext* format = avformat_alloc_context();
    format->flags |= AVFMT_FLAG_NONBLOCK;
    if (avformat_open_input(&format, name.c_str(), input, options->get()) < 0) continue;
    return Open(Format(format), Kind::Pictures);
  }
  return nullptr;
}

std::unique_ptr<Track> Track::Open(Format format, Kind kind) {
  if (!(format->flags & AVFMT_FLAG_NONBLOCK) &&
      avformat_find_stream_info(format.get(), nullptr) < 0) {
    return nullptr;
  }
  const auto type = kind == Kind::Pictures ? AVMEDIA_TYPE_VIDEO : AVMEDIA_TYPE_AUDIO;
  const AVCodec* decoder = nullptr;
  const int index = av_find_best_stream(format.get(), type, -1, -1, &decoder, 0);
  if (index < 0 || !decoder) return nullptr;
  std::unique_ptr<Track> track(new Track);
  track->stream_ = format->streams[index];
  for (unsigned i = 0; i < format->nb_streams; ++i) {
    if (int(i) != index) format->streams[i]->discard = AVDISCARD_ALL;
  }
  track->format_ = std::move(format);
  track->codec_.reset(avcodec_alloc_context3(decoder));
  AVCodecContext& codec = *track->codec_;
  if (avcodec_parameters_to_context(&codec, track->stream_->codecpar) < 0) return nullptr;
  codec.pkt_timebase = track->stream_->time_base;
  if (avcodec_open2(&codec, decoder, nullptr) < 0) return nullptr;
  const bool fits = codec.width <= kLargestSide && codec.height <= kLargestSide;
  return fits ? std::move(track) : nullptr;
}

const AVFrame* Track::Next() {
  while (!ended_) {
    const int result = avcodec_receive_frame(codec_.get(), frame_.get());
    if (result == 0) {
      ReadTime();
      return frame_.get();
    }
    if (result != AVERROR(EAGAIN)) {
      ended_ = true;
    } else if (!Feed()) {
      return nullptr;
    }
  }
  return nullptr;
}

// Gives the decoder one more packet, or tells it that there are no more. False when a camera has
// nothing new.
bool Track::Feed() {
  const int result = av_read_frame(format_.get(), packet_.get());
  const bool waits = format_->flags & AVFMT_FLAG_NONBLOCK;
  if (result == AVERROR(EAGAIN) && waits) return false;
  if (result < 0) {
    avcodec_send_packet(codec_.get(), nullptr);
    ended_ = waits;  // a camera that has gone has nothing left to show
    return true;
  }
  // A damaged packet is left out.
  if (packet_->stream_index == stream_->index) avcodec_send_packet(codec_.get(), packet_.get());
  av_packet_unref(packet_.get());
  return true;
}

// A frame without a time of its own follows the last one.
void Track::ReadTime() {
  const std::int64_t at = frame_->best_effort_timestamp;
  const std::int64_t start = format_->start_time == AV_NOPTS_VALUE ? 0 : format_->start_time;
  ms_ = at == AV_NOPTS_VALUE
            ? ms_ + frameMs()
            : double(at) * av_q2d(stream_->time_base) * 1000 - double(start) * 1000 / AV_TIME_BASE;
}

double Track::frameMs() const {
  constexpr double kUsual = 1000.0 / 25;
  const AVRational rate = stream_->avg_frame_rate;
  return rate.num > 0 && rate.den > 0 ? 1000 / av_q2d(rate) : kUsual;
}

}  // namespace platform::media
