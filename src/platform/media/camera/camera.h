// camera.h
// The live picture of one camera. It is read on a thread of its own, which is left behind when the
// camera no longer answers.
#pragma once

#include "base/events/callback.h"
#include "base/time/time.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/media/camera/cameras.h"

namespace platform::media {

class Camera : public base::Counted {
 public:
  // `changed` is told of each new picture. `lost` comes once, after this call, when the camera
  // cannot be opened, is pulled out or falls silent.
  Camera(base::Time& time, std::shared_ptr<const Cameras> cameras, std::string name,
         base::Callback<> changed, base::Callback<> lost);

  // The newest picture; none until the first one.
  const base::Ref<draw2d::Bitmap>& picture() const { return picture_; }

 private:
  static constexpr double kPatienceMs = 5000;

  void OnReleased() override;

  struct Shared;
  static void Read(std::shared_ptr<Shared> shared, std::shared_ptr<const Cameras> cameras,
                   std::string name);
  void Take(CameraPictures::Picture picture);
  void Wait();
  void Lose();

  base::Time& time_;
  base::Callback<> changed_, lost_;
  std::shared_ptr<Shared> shared_;
  base::Ref<draw2d::Bitmap> picture_;
  base::Scope scope_;
  base::TimerHandle waiting_;
};

}  // namespace platform::media
