#include "platform/media/video/video.h"

#include "base/events/guarded.h"
#include "base/time/time.h"
#include "platform/media/video/picture_scaler.h"
#include "platform/media/video/track.h"
#include "platform/media/video/track_sound.h"

namespace platform::media {

using draw2d::Bitmap, draw2d::Texture;

struct Video::Reader {
  std::unique_ptr<Track> track;
  PictureScaler scaler;
  TrackSound::End soundEnd =
      std::make_shared<std::atomic<std::int64_t>>(TrackSound::kNoEnd);  // 0 without sound
  double endMs = 0;  // of the last picture that was read
  bool ended = false;

  // The next picture that lasts beyond `from`: one that is late anyway is not converted.
  bool Read(Bitmap& bitmap, std::uint8_t* pixels, double from, double& ms) {
    while (const AVFrame* frame = track->Next()) {
      ms = track->ms();
      endMs = ms + track->frameMs();
      if (endMs >= from) return scaler.Write(*frame, pixels, bitmap.width(), bitmap.height());
    }
    ended = true;
    return false;
  }
};

Video::Video(base::Time& time, Mixer& mixer, std::string place, base::Callback<> ended)
    : texture(Texture::Make(base::MakeRef<Bitmap>(1, 1, 0xFF000000, Bitmap::Alpha::Opaque))),
      time_(time),
      mixer_(mixer),
      ended_(std::move(ended)),
      reader_(std::make_shared<Reader>()) {
  const auto sound = std::make_shared<std::unique_ptr<Decoder>>();
  scope_.Own(time.workers.Run(
      [reader = reader_, sound, place = std::move(place)] {
        reader->track = Track::Open(place, Track::Kind::Pictures);
        if (!reader->track) return;
        auto track = Track::Open(place, Track::Kind::Sound);
        if (track) *sound = std::make_unique<TrackSound>(std::move(track), reader->soundEnd);
      },
      [this, sound] { OnOpened(std::move(*sound)); }));
}

void Video::OnReleased() {
  scope_.Cancel();
  channel_.Cancel();
}

void Video::OnOpened(std::unique_ptr<Decoder> sound) {
  if (!reader_->track) return End();
  sound_ = std::move(sound);
  const AVCodecContext& codec = reader_->track->codec();
  for (int i = 0; i < kAhead; ++i) {
    free_.push_back(
        base::MakeRef<Bitmap>(codec.width, codec.height, 0xFF000000, Bitmap::Alpha::Opaque));
  }
  scope_.Own(time_.frames.EveryFrame({this, &Video::OnFrame}));
  ReadMore();
}

void Video::ReadMore() {
  if (reading_ || free_.empty() || allRead_) return;
  reading_ = true;
  const auto picture = std::make_shared<Picture>(Picture{free_.back()});
  const auto read = std::make_shared<bool>(false);
  free_.pop_back();
  scope_.Own(time_.workers.Run(
      [reader = reader_, picture, read, from = at_, pixels = picture->bitmap->WritePixels()] {
        *read = reader->Read(*picture->bitmap.get(), pixels, from, picture->ms);
      },
      [this, picture, read] {
        reading_ = false;
        allRead_ = reader_->ended;
        endMs_ = reader_->endMs;
        if (*read) {
          ready_.push_back(std::move(*picture));
        } else {
          free_.push_back(std::move(picture->bitmap));
        }
        ReadMore();
      }));
}

void Video::OnFrame() {
  if (paused_) return;
  if (!playing_) {
    if (!free_.empty() && !allRead_) return;  // not enough to begin with
    playing_ = true;
    movedAt_ = time_.clock.now();
    channel_ = mixer_.Play(std::move(sound_));
    if (!channel_.active()) *reader_->soundEnd = 0;
  }
  MoveOn();
  ShowDue();
  const bool seen = allRead_ && ready_.empty() && at_ >= endMs_;
  if (seen && FramesOf(at_) >= *reader_->soundEnd) End();
}

// The clock leads from one look at the sound to the next, since a device takes its sound in pieces.
// When the two are far apart the sound has waited, and so do the pictures.
void Video::MoveOn() {
  constexpr double kApart = 60, kPull = 0.1;
  const double now = time_.clock.now();
  at_ += now - std::exchange(movedAt_, now);
  if (!channel_.active()) return;
  const double ahead = at_ - channel_->positionMs();
  at_ -= std::abs(ahead) > kApart ? ahead : ahead * kPull;
}

void Video::ShowDue() {
  base::Ref<Bitmap> due;
  while (!ready_.empty() && ready_.front().ms <= at_) {
    if (due) free_.push_back(std::move(due));
    due = std::move(ready_.front().bitmap);
    ready_.pop_front();
  }
  if (!due) return;
  texture->Update(due);
  if (shown_) free_.push_back(std::move(shown_));
  shown_ = std::move(due);
  ReadMore();
}

void Video::Pause() {
  paused_ = true;
  if (channel_.active()) channel_->Pause();
}

void Video::Resume() {
  if (!std::exchange(paused_, false)) return;
  movedAt_ = time_.clock.now();
  if (channel_.active()) channel_->Resume();
}

void Video::End() {
  scope_.Clear();
  channel_.Cancel();
  base::Guarded("video", std::exchange(ended_, {}));
}

}  // namespace platform::media
