#include "platform/media/camera/camera.h"

#include <mutex>
#include <thread>

#include "base/events/guarded.h"

namespace platform::media {

// Between the camera's thread and the main one. Whoever is last frees it.
struct Camera::Shared {
  Camera* camera;  // used on the main thread alone

  std::mutex lock;         // of what follows
  base::Workers* workers;  // null once nobody looks any more
  CameraPictures::Picture newest;
  bool told = false, gone = false;

  // False when nobody looks any more.
  static bool Tell(const std::shared_ptr<Shared>& shared, CameraPictures::Got got,
                   CameraPictures::Picture& picture) {
    const std::lock_guard hold(shared->lock);
    if (!shared->workers) return false;
    if (got == CameraPictures::Got::Nothing) return true;
    if (got == CameraPictures::Got::Picture) std::swap(shared->newest, picture);
    shared->gone = got == CameraPictures::Got::Gone;
    if (!std::exchange(shared->told, true)) {
      shared->workers->Post([shared] { Hear(*shared); });
    }
    return !shared->gone;
  }
  static void Hear(Shared& shared) {
    if (!shared.camera) return;
    CameraPictures::Picture picture;
    bool gone;
    {
      const std::lock_guard hold(shared.lock);
      shared.told = false;
      gone = shared.gone;
      std::swap(picture, shared.newest);
    }
    gone ? shared.camera->Lose() : shared.camera->Take(std::move(picture));
  }
};

Camera::Camera(base::Time& time, std::shared_ptr<const Cameras> cameras, std::string name,
               base::Callback<> changed, base::Callback<> lost)
    : time_(time),
      changed_(std::move(changed)),
      lost_(std::move(lost)),
      shared_(std::make_shared<Shared>()) {
  shared_->camera = this;
  shared_->workers = &time.workers;
  Wait();
  std::thread(Read, shared_, std::move(cameras), std::move(name)).detach();
}

void Camera::OnReleased() {
  shared_->camera = nullptr;
  const std::lock_guard hold(shared_->lock);
  shared_->workers = nullptr;
}

void Camera::Read(std::shared_ptr<Shared> shared, std::shared_ptr<const Cameras> cameras,
                  std::string name) {
  constexpr int kTries = 5;  // who looked through it last may still be closing it
  constexpr std::chrono::milliseconds kBetween(100);
  std::unique_ptr<CameraPictures> pictures = cameras->Open(name);
  for (int i = 1; i < kTries && !pictures; ++i) {
    std::this_thread::sleep_for(kBetween);
    pictures = cameras->Open(name);
  }
  CameraPictures::Picture picture;
  auto got = CameraPictures::Got::Gone;
  do {
    if (pictures) got = pictures->Read(picture);
  } while (Shared::Tell(shared, got, picture));
}

void Camera::Take(CameraPictures::Picture picture) {
  Wait();
  picture_ = base::MakeRef<draw2d::Bitmap>(picture.width, picture.height, std::move(picture.rgba));
  base::Guarded("camera", changed_);
}

void Camera::Wait() {
  waiting_.Cancel();
  waiting_ = scope_.Own(time_.timers.After(kPatienceMs, {this, &Camera::Lose}));
}

void Camera::Lose() {
  waiting_.Cancel();
  shared_->camera = nullptr;
  base::Guarded("camera", std::exchange(lost_, {}));
}

}  // namespace platform::media
