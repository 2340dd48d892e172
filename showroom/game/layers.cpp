// Something moves on each layer of the picture.
#include "device/screen/device_manager.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"
#include "platform/draw3d/shape/primitives.h"
#include "showroom/page.h"

namespace {

using namespace platform::draw2d;
namespace draw3d = platform::draw3d;

// Init's callback fills the layers from the house up to the classic one, and each "frame" event
// then moves what has been put there. The cards keep their place number, which sets both their
// position and their phase.
class Layers : public base::Counted {
 public:
  // Layouts are made for a height of 640: on a surface 1280 high the scale is 2.
  explicit Layers(platform::app::Application& app)
      : layers_(app), scale_(app.surface.size().height / 640) {
    layers_.Init({this,
                  [this] {
                    Put(layers_.houseStelvoContain, 0, "house stage", 0x2E4057);
                    Put(layers_.baseStelvoContain, 1, "base stage", 0x66A182);
                    // The box takes the place between the cards, which is why their numbers skip
                    // 2.
                    PutBox();
                    Put(layers_.stelvoContain, 3, "main stage", 0xEDAE49);
                    Put(layers_.ctn, 4, "classic layer", 0xD1495B);
                  }},
                 {1, 1});
    layers_.Listen("frame", {this, [this](base::Event&) { Move(); }});
  }

 private:
  // Cards that swing against each other, each partly behind the next.
  void Put(const Ref<Container>& layer, int place, const char* text, std::uint32_t colour) {
    const auto card = MakeRef<Container>();
    card->Add(MakeRef<Quad>(420, 180, colour));
    const auto label = MakeRef<TextField>(400, 60, text, "", 32, 0xFFFFFF);
    label->SetPosition(10, 0);
    card->Add(label);
    // The layer is scaled and not the card, so Move can set positions in units of the 640 high
    // layout.
    layer->SetScale(scale_);
    layer->Add(card);
    cards_.emplace_back(place, card);
  }
  void PutBox() {
    const auto sun = MakeRef<draw3d::Light>(draw3d::Light::Kind::Direct);
    sun->direction = {0.6f, -1, 0.4f};
    sun->ambient = 0.4f;
    const auto paint = MakeRef<draw3d::Material>(0x8E6BBF);
    // The material gets its light through the picker; the same light also goes into the scene
    // below.
    paint->lightPicker = MakeRef<draw3d::LightPicker>(std::vector{sun});
    box_ = MakeRef<draw3d::Mesh>(MakeRef<draw3d::Geometry>(draw3d::Box(1800, 900, 900)), paint);
    layers_.view->scene->Add(sun);
    box_->SetPosition({400, 350, 0});
    layers_.view->scene->Add(box_);
  }
  void Move() {
    ++frame_;
    for (const auto& [place, card] : cards_) {
      // The place shifts the phase by one radian each, so the cards don't swing in step. A full
      // swing takes about 126 frames, 2π / 0.05.
      const double swing = std::sin(frame_ * 0.05 + place);
      // Place 3 swings around x = 140 + 330 = 470, 50 to either side, at y = 50 + 270 = 320. Steps
      // of 110 and 90 are smaller than a card of 420 by 180, hence the overlap.
      card->SetPosition(140 + 110.0 * place + 50 * swing, 50 + 90.0 * place);
    }
    // Null until PutBox has run, so a frame before that is harmless.
    if (box_) box_->SetRotation({20, frame_ * 2.0f, 0});
  }

  device::DeviceManager layers_;
  double scale_;
  std::vector<std::pair<int, Ref<Container>>> cards_;
  Ref<draw3d::Mesh> box_;
  int frame_ = 0;
};

const showroom::Page page("layers",
                          "Something moving on each layer, from the house to the classic one",
                          [](platform::app::Application& app) { return MakeRef<Layers>(app); });

}  // namespace
