// camera_native.h
// The camera's picture over the whole screen, with its buttons: close, another camera, shutter. It
// counts in game units, on the classic layer.
//
// Phones are turned upright for a photo: there the buttons stand as they are held then, and the
// photo is turned with them.
#pragma once

#include <functional>

#include "platform/app/application.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/image.h"
#include "platform/media/camera/camera.h"

namespace device {

using platform::draw2d::Container;

class CameraNative : public base::Counted {
 public:
  using Photo = base::Ref<platform::draw2d::Bitmap>;
  using MakeSymbol = std::function<base::Ref<platform::draw2d::Node>(std::string_view)>;

  CameraNative(platform::app::Application& app,
               std::shared_ptr<const platform::media::Cameras> cameras, MakeSymbol makeSymbol)
      : app_(app), cameras_(std::move(cameras)), makeSymbol_(std::move(makeSymbol)) {}
  ~CameraNative() override { dispose(); }

  // Gets the photo; none when the player gave up or the camera has gone.
  base::Callback<const Photo&> callBackBmd;

  // Gives the finished view, so many units wide and high, to `complete`; to nobody without a
  // camera.
  void show(double width, double height, base::Callback<const base::Ref<Container>&> complete);
  // What shows now, in the size of the view; null before the first picture. The buttons go.
  Photo takePhoto();
  void hide();  // only the buttons
  void dispose();

 private:
  bool turned() const { return app_.device.facts.phone(); }
  void Open(std::size_t camera);
  void OnPicture();
  void OnLost();
  void AddButtons();
  base::Ref<Container> AddButton(const char* picture, base::Callback<> pressed);
  void Switch();
  void Shoot();
  void GiveUp();

  platform::app::Application& app_;
  const std::shared_ptr<const platform::media::Cameras> cameras_;
  const MakeSymbol makeSymbol_;  // a picture of the library, if it has one

  platform::app::Size view_, video_;  // the video covers the view
  std::vector<std::string> names_;    // without those that showed nothing
  std::size_t used_ = 0;              // of the names
  base::Ref<platform::media::Camera> camera_;
  base::Ref<platform::draw2d::Texture> texture_;
  platform::draw2d::Rect part_;  // of the camera's picture that shows
  base::Ref<platform::draw2d::Image> picture_;
  base::Ref<Container> main_, overlay_;
  base::Scope scope_;
};

}  // namespace device
