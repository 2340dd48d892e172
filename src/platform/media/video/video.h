// video.h
// One video file. Its pictures are decoded beside the frames, a few ahead, into bitmaps that are
// used again; each shows when the sound has come so far. Without sound the clock leads.
//
//   video_ = MakeRef<Video>(time, mixer, place, Callback<>(this, &Screen::Close));
//   image->SetTexture(video_->texture);
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/media/mixer.h"

namespace platform::media {

class Video : public base::Counted {
 public:
  // `place` is a path on this device. `ended` comes once, after this call: at the end, and when the
  // file cannot be played or breaks.
  Video(base::Time& time, Mixer& mixer, std::string place, base::Callback<> ended);

  // What shows now. It is black until the first picture comes, which may have another size.
  const base::Ref<draw2d::Texture> texture;

  void Pause();
  void Resume();
  double positionMs() const { return at_; }

 private:
  static constexpr int kAhead = 5;  // pictures

  struct Reader;  // on a worker at one time, here at another
  struct Picture {
    base::Ref<draw2d::Bitmap> bitmap;
    double ms = 0;
  };

  void OnReleased() override;
  void OnOpened(std::unique_ptr<Decoder> sound);
  void ReadMore();
  void OnFrame();
  void MoveOn();
  void ShowDue();
  void End();

  base::Time& time_;
  Mixer& mixer_;
  base::Callback<> ended_;
  std::shared_ptr<Reader> reader_;
  std::unique_ptr<Decoder> sound_;  // until it plays
  base::Handle<Channel> channel_;
  std::vector<base::Ref<draw2d::Bitmap>> free_;
  std::deque<Picture> ready_;
  base::Ref<draw2d::Bitmap> shown_;
  bool reading_ = false, allRead_ = false, playing_ = false, paused_ = false;
  double endMs_ = 0;             // of the last picture
  double at_ = 0, movedAt_ = 0;  // ms: in the video, on the clock
  base::Scope scope_;
};

}  // namespace platform::media
