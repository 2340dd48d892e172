#include "shell/settings/heads/camera_icon.h"

#include <algorithm>

#include "core/game_manager.h"
#include "core/mvc/facade.h"
#include "platform/draw2d/tree/touch.h"

namespace shell {

using platform::draw2d::Bitmap;
using platform::draw2d::Point;
using platform::draw2d::TouchEvent, platform::draw2d::TouchPhase;

namespace {

constexpr char kOverlay[] = "camera";

}  // namespace

CameraIcon::CameraIcon(ui::SLUIMaker& maker) : Dialog(maker, "res/cfg/IconEdit.cfg") {
  cancelItem = "cancle";
}

void CameraIcon::show(const Photo& photo) {
  release();
  photo_ = photo;
  maker_.game.facade.SetBaseUiState(kOverlay, true);
  Open();
}

void CameraIcon::release() {
  if (!photo_) return;
  Close();
  photo_ = {};
  picture_ = {};
  maker_.game.facade.SetBaseUiState(kOverlay, false);
}

void CameraIcon::OnBuilt() {
  const auto window = base::MakeRef<ui::Container>();
  window->name = "photo";
  window->SetClip(ui::Rect{0, 0, headWidth, headWidth});
  picture_ = base::MakeRef<platform::draw2d::Image>(platform::draw2d::Texture::Make(photo_));
  window->Add(picture_);
  window->Listen(platform::draw2d::event::kTouch, {this, &CameraIcon::OnTouch});
  maker_.AddItemToModule(moduleName(), window,
                         base::Value::Record({{"key", "photo"}, {"x", 0}, {"y", 0}}));
  MoveTo({(photo_->width() - headWidth) / 2.0, (photo_->height() - headWidth) / 2.0});
}

// The window never leaves the photo; a smaller one stands at its corner.
void CameraIcon::MoveTo(Point corner) {
  corner_ = {std::max(0.0, std::min(corner.x, double(photo_->width() - headWidth))),
             std::max(0.0, std::min(corner.y, double(photo_->height() - headWidth)))};
  picture_->SetPosition(-corner_.x, -corner_.y);
}

void CameraIcon::OnTouch(base::Event& event) {
  const auto& touch = TouchEvent::Of(event).touches.front();
  const Point at = picture_->parent()->ToLocal(touch.position);
  if (touch.phase == TouchPhase::Began || touch.id != finger_) {
    finger_ = touch.id;
    began_ = at;
    from_ = corner_;
  } else if (touch.phase == TouchPhase::Moved) {
    MoveTo({from_.x + began_.x - at.x, from_.y + began_.y - at.y});
  }
}

void CameraIcon::OnClick(std::string_view key) {
  if (key == "cancle") return release();
  if (key != "save") return;
  const auto square =
      base::MakeRef<Bitmap>(headWidth, headWidth, 0xFFFFFFFF, Bitmap::Alpha::Opaque);
  square->Copy(*photo_, {corner_.x, corner_.y, headWidth, headWidth}, {0, 0});
  release();
  callback(square);
}

}  // namespace shell
