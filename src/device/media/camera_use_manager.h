// camera_use_manager.h
// Lets the player take one photo.
//
//   camera.setup({this, &Heads::OnPhoto});
//   camera.showCamera(1136, 640, [this](const auto& view) { contain->Add(view); });
#pragma once

#include "device/media/camera_native.h"

namespace device {

class CameraUseManager {
 public:
  CameraUseManager(platform::app::Application& app,
                   std::shared_ptr<const platform::media::Cameras> cameras,
                   CameraNative::MakeSymbol makeSymbol)
      : app_(app), cameras_(std::move(cameras)), makeSymbol_(std::move(makeSymbol)) {}

  bool isSupported() const { return !cameras_->names().empty(); }

  // Comes before each `showCamera`. The callback gets the photo, or none when the player gave up or
  // the camera has gone; the view stays until `dispose`.
  void setup(base::Callback<const CameraNative::Photo&> photo) {
    view_ = base::MakeRef<CameraNative>(app_, cameras_, makeSymbol_);
    view_->callBackBmd = std::move(photo);
  }
  void showCamera(double width, double height,
                  base::Callback<const base::Ref<Container>&> complete) {
    if (view_) view_->show(width, height, std::move(complete));
  }
  // As the shutter does it, but nobody is called.
  CameraNative::Photo takePhote() { return view_ ? view_->takePhoto() : nullptr; }
  void dispose() {
    if (view_) std::exchange(view_, nullptr)->dispose();
  }

 private:
  platform::app::Application& app_;
  const std::shared_ptr<const platform::media::Cameras> cameras_;
  const CameraNative::MakeSymbol makeSymbol_;
  base::Ref<CameraNative> view_;
};

}  // namespace device
