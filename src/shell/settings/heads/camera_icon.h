// camera_icon.h
// A photo becomes a head picture: the player moves it below a square window.
#pragma once

#include "platform/draw2d/texture/bitmap.h"
#include "platform/draw2d/tree/image.h"
#include "shell/dialog.h"

namespace shell {

class CameraIcon : public Dialog {
 public:
  using Photo = base::Ref<platform::draw2d::Bitmap>;
  static constexpr int headWidth = 400;  // pixels of the photo, and units of the window

  explicit CameraIcon(ui::SLUIMaker& maker);

  void show(const Photo& photo);
  base::Callback<const Photo&> callback;  // the square that the player has chosen
  void release();

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void OnTouch(base::Event& event);
  void MoveTo(platform::draw2d::Point corner);

  Photo photo_;
  base::Ref<platform::draw2d::Image> picture_;
  platform::draw2d::Point corner_;        // of the window, in the photo
  int finger_ = 0;                        // that drags it
  platform::draw2d::Point began_, from_;  // that finger, and the corner as it came
};

}  // namespace shell
