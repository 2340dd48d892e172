/*
 * Shows a live camera picture with buttons over it and ends in callBackBmd, with a photo or with
 * null. show() builds the view and opens the first camera; each picture then comes through
 * OnPicture into one texture, and a camera that fails goes through OnLost, which tries another or
 * gives up. Pressing a button leaves the view standing: taking it down is left to dispose().
 */
#include "device/media/camera_native.h"

#include <cmath>
#include <cstring>
#include <numbers>

#include "base/numbers/rounding.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/touch.h"

namespace device {

using base::Cut;
using platform::draw2d::Bitmap, platform::draw2d::Image, platform::draw2d::Quad;
using platform::draw2d::Point, platform::draw2d::Rect, platform::draw2d::Texture;
namespace event = platform::draw2d::event;

namespace {

// The middle of a picture in the form of another one.
Rect MiddleOf(const Bitmap& picture, platform::app::Size form) {
  // The largest part in the given form that fits: from 1920 by 1080 in the form 4 to 3 it takes
  // 1440 by 1080, starting 240 from the left.
  const double width =
      std::min<double>(picture.width(), picture.height() * form.width / form.height);
  const double height =
      std::min<double>(picture.height(), picture.width() * form.height / form.width);
  const double across = std::round(width), down = std::round(height);
  return {std::floor((picture.width() - across) / 2), std::floor((picture.height() - down) / 2),
          across, down};
}

// A quarter turn clockwise.
base::Ref<Bitmap> Turned(const Bitmap& picture) {
  constexpr std::size_t kPixel = 4;
  const auto turned = base::MakeRef<Bitmap>(picture.height(), picture.width());
  const auto width = std::size_t(picture.width()), height = std::size_t(picture.height());
  const std::uint8_t* from = picture.pixels();
  std::uint8_t* into = turned->WritePixels();
  for (std::size_t y = 0; y < height; ++y) {
    for (std::size_t x = 0; x < width; ++x) {
      // A row of the new picture is as long as the old one was high. Of a picture 4 wide and 3
      // high, the first pixel lands at the right end of the first row, at index 2.
      std::memcpy(into + kPixel * (x * height + height - 1 - y), from + kPixel * (y * width + x),
                  kPixel);
    }
  }
  return turned;
}

}  // namespace

void CameraNative::show(double width, double height,
                        base::Callback<const base::Ref<Container>&> complete) {
  // An earlier view goes first, even when no camera is found and nothing takes its place.
  dispose();
  names_ = cameras_->names();
  if (names_.empty()) return;
  view_ = {width, height};
  // The larger unit makes a 4 to 3 video cover the view: 1280 by 720 gives max(320, 240), so the
  // video is 1280 by 960 and runs over the lower edge.
  const double unit = std::max(width / 4, height / 3);
  video_ = {4 * unit, 3 * unit};

  main_ = base::MakeRef<Container>();
  main_->Add(base::MakeRef<Quad>(width, height, 0));
  picture_ = base::MakeRef<Image>();
  main_->Add(picture_);
  AddButtons();
  // Nothing below it feels a finger.
  main_->Listen(event::kPress, {this, [](base::Event& press) { press.Stop(); }});
  constexpr int kFirst = 100;
  // The Back key counts as giving up, just like the close button.
  scope_.Own(app_.lifecycle.Listen("Keyboard_Back",
                                   {this,
                                    [this](base::Event& key) {
                                      key.Stop();
                                      GiveUp();
                                    }},
                                   kFirst));
  Open(0);
  complete(main_);
}

void CameraNative::Open(std::size_t camera) {
  used_ = camera;
  // An empty texture_ tells OnLost that this camera has shown nothing yet, and makes OnPicture lay
  // out its first picture afresh.
  texture_ = {};
  picture_->SetTexture({});
  camera_ = base::MakeRef<platform::media::Camera>(app_.time, cameras_, names_[camera],
                                                   base::Callback<>(this, &CameraNative::OnPicture),
                                                   base::Callback<>(this, &CameraNative::OnLost));
}

void CameraNative::OnPicture() {
  const auto& picture = camera_->picture();
  // While the size stays the same, only the pixels change; part, turn and position remain valid.
  if (texture_ && texture_->width() == picture->width() &&
      texture_->height() == picture->height()) {
    return texture_->Update(picture);
  }
  texture_ = Texture::Make(picture);
  part_ = MiddleOf(*picture, video_);
  picture_->SetTexture(texture_->Sub(part_));
  picture_->SetWidth(video_.width);
  picture_->SetHeight(video_.height);
  // On a phone, cameras after the first are shown turned by half. The turn is about the upper left
  // corner, so the picture is moved to the opposite one to cover the same place again.
  const bool onItsHead = turned() && used_ > 0;
  picture_->SetRotation(onItsHead ? std::numbers::pi : 0);
  picture_->SetPosition(onItsHead ? video_.width : 0, onItsHead ? video_.height : 0);
  picture_->Snap();
}

// In the frame that stands upright for whoever takes the photo.
void CameraNative::AddButtons() {
  constexpr double kEdge = 30, kBelow = 50;
  // On a phone the sides change places: a view of 1280 by 720 has its buttons laid out in 720 by
  // 1280.
  const platform::app::Size frame =
      turned() ? platform::app::Size{view_.height, view_.width} : view_;
  overlay_ = base::MakeRef<Container>();
  const auto place = [](const base::Ref<Container>& button, double x, double y) {
    button->SetPosition(Cut(x), Cut(y));
  };
  const auto quit = AddButton("CameraQuit", {this, &CameraNative::GiveUp});
  place(quit, kEdge, kEdge);
  const auto change = AddButton("CameraChange", {this, &CameraNative::Switch});
  place(change, frame.width - change->at(0)->width() - kEdge, kEdge);

  const auto shutter = AddButton("CameraRedBack", {this, &CameraNative::Shoot});
  const auto face = shutter->at(0);
  place(shutter, (frame.width - face->width()) / 2, frame.height - face->height() - kBelow);
  if (const auto icon = makeSymbol_("CameraImage")) {
    icon->SetPosition(Cut((face->width() - icon->width()) / 2),
                      Cut((face->height() - icon->height()) / 2));
    shutter->Add(icon);
  }
  if (const auto centre = makeSymbol_("CameraCenter")) {
    centre->SetPosition(Cut((frame.width - centre->width()) / 2),
                        Cut((frame.height - centre->height()) / 2));
    centre->touchable = false;
    overlay_->Add(centre);
  }
  // A quarter turn back and a shift by the height put the frame over the view: a button at (30,
  // 30) in it comes to (30, 690) in a view 720 high, the lower left corner.
  if (turned()) {
    overlay_->SetY(view_.height);
    overlay_->SetRotation(-std::numbers::pi / 2);
  }
  main_->Add(overlay_);
}

// Small ones are hit beside their picture too.
base::Ref<Container> CameraNative::AddButton(const char* picture, base::Callback<> pressed) {
  constexpr double kSide = 100, kBefore = 20;
  const auto button = base::MakeRef<Container>();
  button->name = picture;
  const auto symbol = makeSymbol_(picture);
  // Without a picture an empty container stands in, because AddButtons measures the first child.
  button->Add(symbol ? symbol : base::MakeRef<Container>());
  // An invisible square from -20 to 80 both ways widens what can be hit. It is added after the
  // picture, which must stay the first child.
  const auto area = base::MakeRef<Quad>(kSide, kSide);
  area->SetAlpha(0);
  area->SetPosition(-kBefore, -kBefore);
  button->Add(area);
  button->Listen(event::kClick, {this, [pressed](base::Event&) { pressed(); }});
  overlay_->Add(button);
  return button;
}

void CameraNative::Switch() {
  // Both the trimmed list and the cameras present now must offer a second one. The switch goes
  // between the first two names only.
  if (names_.size() > 1 && cameras_->names().size() > 1) Open(used_ == 0 ? 1 : 0);
}

// Many a webcam is listed twice, and only one of the two ever shows anything.
void CameraNative::OnLost() {
  // A camera that had shown a picture and then fails ends it all, as does the last name left. One
  // that showed nothing is struck off and the first remaining name is tried, so the attempts come
  // to an end.
  if (texture_ || names_.size() < 2) return GiveUp();
  names_.erase(names_.begin() + std::ptrdiff_t(used_));
  Open(0);
}

CameraNative::Photo CameraNative::takePhoto() {
  if (!camera_ || !camera_->picture()) return nullptr;
  if (overlay_) std::exchange(overlay_, nullptr)->Dispose();
  const Bitmap& picture = *camera_->picture();
  // The visible part is cut out at the camera's own resolution and then scaled to the video's
  // size: 1280 by 960, or 960 by 1280 after the turn on a phone.
  const auto part = base::MakeRef<Bitmap>(int(part_.width), int(part_.height));
  part->Copy(picture, part_, {0, 0});
  const auto photo = part->Scaled(Cut(video_.width), Cut(video_.height));
  return turned() ? Turned(*photo) : photo;
}

void CameraNative::Shoot() {
  // Before the first picture the shutter does nothing, since passing on the null would mean that
  // the player gave up.
  if (const Photo photo = takePhoto()) callBackBmd(photo);
}

void CameraNative::GiveUp() { callBackBmd(nullptr); }

void CameraNative::hide() {
  // They stay in the tree, whereas takePhoto removes them for good.
  if (overlay_) overlay_->SetAlpha(0);
}

void CameraNative::dispose() {
  // Runs before each show and at destruction, so it must bear being called twice. It reports
  // nothing to callBackBmd.
  scope_.Clear();
  camera_ = {};
  texture_ = {};
  picture_ = {};
  overlay_ = {};
  if (main_) std::exchange(main_, nullptr)->Dispose();
}

}  // namespace device
