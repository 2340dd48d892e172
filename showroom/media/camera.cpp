// The device's camera with its buttons, and the photo that it takes. Without a camera, or behind
// the word "pretend", pictures stand in for it.
#include "core/ground.h"
#include "core/ground_options.h"
#include "device/device.h"
#include "device/media/media.h"
#include "device/screen/device_manager.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/touch.h"
#include "showroom/page.h"
#include "tests/support/media/pretended_media.h"

namespace {

using platform::draw2d::Image, platform::draw2d::TextField, platform::draw2d::Texture;

// Any word behind the page's name picks the pretended cameras, and the device is then not asked
// for its names. Without a word, an empty list of names does the same.
std::shared_ptr<const platform::media::Cameras> Choose(const platform::app::Application& app) {
  auto own = platform::media::CamerasOfDevice();
  const bool pretend = !app.device.facts.arguments.empty() || own->names().empty();
  return pretend ? std::make_shared<PretendedCameras>() : own;
}

class Camera : public base::Counted {
 public:
  explicit Camera(platform::app::Application& app) : ground_(app, {.cameras = Choose(app)}) {
    // page_ goes onto the layer once and stays there. Open adds the camera's view to the same
    // layer later, so the view comes after it.
    ground_.device.layers.ctn->Add(page_);
    Open();
  }

 private:
  void Open() {
    // Runs at each opening, not just the first, because OnPhoto disposes of the camera before it
    // shows the result.
    ground_.media->camera.setup({this, &Camera::OnPhoto});
    const auto size = ground_.app.surface.size();
    ground_.media->camera.showCamera(
        size.width, size.height,
        {this, [this](const auto& view) { ground_.device.layers.ctn->Add(view); }});
  }

  // A tap leads back to the camera.
  void OnPhoto(const device::CameraNative::Photo& photo) {
    ground_.media->camera.dispose();
    // The page is emptied first, or the last photo and its text would still lie under the new
    // ones.
    page_->DisposeAll();
    if (photo) {
      const auto picture = base::MakeRef<Image>(Texture::Make(photo));
      // The photo is scaled to a height of 600, and its width follows: 1600 x 1200 gets the factor
      // 0.5 and appears as 800 x 600. The text below still gives the photo's own size.
      picture->SetScale(600.0 / photo->height());
      picture->SetPosition(20, 20);
      page_->Add(picture);
    }
    const std::string text =
        photo ? std::to_string(photo->width()) + " x " + std::to_string(photo->height())
              : "No photo";
    page_->Add(base::MakeRef<TextField>(1100, 60, text, "", 32, 0xFFFFFF));
    // The listener sits on page_, which outlives every photo. It is cancelled before Open, or a
    // further tap would open the camera a second time. It is set without a photo too, so "No
    // photo" also leads back.
    again_ = page_->Listen(platform::draw2d::event::kClick, {this, [this](base::Event&) {
                                                               again_.Cancel();
                                                               Open();
                                                             }});
  }

  core::Ground ground_;
  const base::Ref<platform::draw2d::Container> page_ = base::MakeRef<platform::draw2d::Container>();
  base::Handle<> again_;
};

const showroom::Page page("camera", "The camera with its buttons, and the photo it takes",
                          [](platform::app::Application& app) {
                            return base::MakeRef<Camera>(app);
                          });

}  // namespace
