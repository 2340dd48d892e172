// Something moves on each layer of the picture.
#include "device/device_manager.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/quad.h"
#include "showroom/page.h"

namespace {

using namespace platform::draw2d;

// Four cards, one to a layer, share a single frame count. A card's index in cards_ sets its
// resting place and its phase, so the order of the Put calls is the order on the screen.
class Layers : public base::Counted {
 public:
  explicit Layers(platform::app::Application& app) : layers_(app) {
    // The cards are made inside the first callback. Until it has run, cards_ is empty and Move
    // does nothing but count.
    layers_.Init({this,
                  [this] {
                    Put(layers_.houseStelvoContain, "house stage", 0x2E4057);
                    Put(layers_.baseStelvoContain, "base stage", 0x66A182);
                    Put(layers_.stelvoContain, "main stage", 0xEDAE49);
                    Put(layers_.ctn, "classic layer", 0xD1495B);
                  }},
                 {1, 1});
    layers_.Listen("frame", {this, [this](base::Event&) { Move(); }});
  }

 private:
  // Cards that swing against each other, each partly behind the next.
  void Put(const Ref<Container>& layer, const char* text, std::uint32_t colour) {
    const auto card = MakeRef<Container>();
    card->Add(MakeRef<Quad>(420, 200, colour));
    const auto label = MakeRef<TextField>(400, 60, text, "", 32, 0xFFFFFF);
    label->SetPosition(10, 0);
    card->Add(label);
    layer->Add(card);
    cards_.push_back(card);
  }
  void Move() {
    ++frame_;
    for (std::size_t i = 0; i < cards_.size(); ++i) {
      // The phase grows by 0.05 a frame, so a full swing takes about 126 frames. The index adds
      // one radian, which keeps neighbours out of step.
      const double swing = std::sin(frame_ * 0.05 + static_cast<double>(i));
      // Card 1 rests at x 290 and swings between 230 and 350. Steps of 130 and 100 are smaller
      // than a card of 420 x 200, so neighbours overlap throughout.
      cards_[i]->SetPosition(160 + 130.0 * i + 60 * swing, 60 + 100.0 * i);
    }
  }

  device::DeviceManager layers_;
  std::vector<Ref<Container>> cards_;
  int frame_ = 0;
};

const showroom::Page page("layers",
                          "Something moving on each layer, from the house to the classic one",
                          [](platform::app::Application& app) { return MakeRef<Layers>(app); });

}  // namespace
