// frame_clip.h
// An animation of pictures, moved on by the clock of its stage. It starts playing and loops. Frames
// count from 1.
#pragma once

#include "platform/draw2d/motion/animation_clock.h"
#include "platform/draw2d/tree/image.h"

namespace platform::draw2d {

class FrameClip : public Image, public Animated {
 public:
  explicit FrameClip(std::vector<Ref<Texture>> frames, double fps = 12);

  bool loop = true;
  double fps() const { return fps_; }
  void SetFps(double fps) { fps_ = fps; }

  void Play();
  void Pause() { playing_ = false; }  // keeps the frame
  void Stop();                        // back to the first one
  void GoTo(int frame);
  int currentFrame() const { return frame_; }
  int frameCount() const { return static_cast<int>(frames_.size()); }
  bool playing() const { return playing_; }

  void Advance(double seconds) override;

  const base::PropertyTable& properties() const override;
  static const base::PropertyTable& Properties();

 protected:
  void OnAdded() override;
  void OnRemoved() override;

 private:
  std::vector<Ref<Texture>> frames_;
  double fps_;
  double passed_ = 0;  // of the present frame, in seconds
  int frame_ = 1;
  bool playing_ = true;
  AnimationClock* clock_ = nullptr;
};

}  // namespace platform::draw2d
