// The ring of cards as the hub has it: swipe it, tap a card to bring it to the front, tap the one
// in front. Up and down are nobody's way.
//
//   showroom ring          the hub's ring
//   showroom ring bent     a row that ends, seen from the side, and that coasts
#include <fmt/format.h>

#include "base/codec/json.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/draw2d/text/text_format.h"
#include "showroom/ui/game_page.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/widgets/ring/sl_scroll_card_area.h"

namespace showroom {
namespace {

using base::Ref;
using base::Value;
using platform::draw2d::Image;
using ui::SLScrollCardArea;

// One card's size in the ring's own units. Init gets it, and so do the card's texture and the
// pictures that are stretched to the full card.
constexpr double kWidth = 278, kHeight = 450;
// The order counts. The closed ring starts with the second card lit and the bent row with the
// first, so moving an entry changes which card glows at the start.
constexpr const char* kCards[] = {"ROLE_BTN", "FIGHT_BTN", "FUBEN_BTN", "LIANMENG_BTN", "ACTIVITY"};

class Ring : public GamePage {
 public:
  // Whether there is a word at all decides it; what the word says is not looked at.
  explicit Ring(platform::app::Application& app)
      : GamePage(app), bent_(!app.device.facts.arguments.empty()) {}

 private:
  // The label comes first and the cards next, since CloseRing and BendRow both end in Glow, which
  // needs the lights that AddCard stores and writes into that label.
  void Open() override {
    maker.defaultFormatObj["quiet"] = {.size = 24, .colour = 0x8FA3C8};
    maker.MakeSLUIByConfig("ring", base::ParseJson(R"([{"type": "dytext", "key": "heard", "y": 590,
        "text": "转一转，点一点", "allUseDevFont": true, "format": "quiet", "x": 40}])"));
    ring_->Init(kWidth, kHeight, 5, true);
    ring_->cardBackColor = 0;
    ring_->careDirection = SLScrollCardArea::HORIZONTAL;
    for (const char* card : kCards) AddCard(card);
    bent_ ? BendRow() : CloseRing();
    // No card has an empty name, so this puts out all lights while the ring moves. The label keeps
    // its last text.
    ring_->startMoveCall = {this, [this] { Glow(""); }};
    ring_->moveEndCall = {this, &Ring::Glow};
    ring_->clickCardcall = {this, [this](const std::string& card) { Tell(card + "!"); }};
    ring_->noDirectionCall = {this, [this](int sign) { Tell(sign < 0 ? "↑" : "↓"); }};
    ring_->RefreshShowCards();
    ring_->SetCardPicShow();
    ground.device.layers.houseTopLayer->Add(ring_);
    const auto scale = ground.device.equipment.gameScale();
    // The smaller of the two scales serves both axes, so the cards keep their proportions.
    ring_->SetScale(std::min(scale.width, scale.height));
    const auto size = ground.app.surface.size();
    // The point of the ring, in its own units, that lands on the middle of the surface. With a
    // width of 1000 and a scale of 0.5, the closed ring goes to 500 - 150 = 350, and its front
    // place at 300 lands on 350 + 150 = 500.
    const double middle = bent_ ? 500 : 300;
    ring_->SetPosition(size.width / 2 - middle * ring_->scaleX(),
                       (size.height - 500 * ring_->scaleY()) / 2);
  }

  void AddCard(const std::string& card) {
    const std::string name = "card_" + card;
    ring_->AddCard(card,
                   {.texture = maker.atlas.GetTexture(name), .width = kWidth, .height = kHeight});
    const auto add = [&](const std::string& picture, int place, bool whole) {
      const auto image = base::MakeRef<Image>(maker.atlas.GetTexture(picture));
      if (whole) image->SetWidth(kWidth), image->SetHeight(kHeight);
      ring_->AddCardDisplay(card, image, 0, 0, place, bent_);
      return image;
    };
    add(name + "_back", 0, true);
    add(name + "_name", 0, false);
    lights_[card] = add("lightBlue", -1, true);
  }
  // Five places for the five cards, mirrored about x = 300: 130 with 470, and 220 with 380.
  // Another card in kCards would need another place here.
  void CloseRing() {
    ring_->circle = true;
    ring_->resetFirstIndex = 1;
    ring_->moveOnceOneCard = true;
    ring_->SetCardsData({{130, 200, 0.6, 0.6, 2},
                         {300, 250, 0.8, 1, 3},
                         {470, 200, 0.6, 0.6, 2},
                         {380, 130, 0.5, 0.4, 1},
                         {220, 130, 0.5, 0.4, 1}},
                        ui::CardPath::Forward{0.5, 0.5});
    Glow(kCards[1]);
  }
  void BendRow() {
    ring_->startX = 200, ring_->endX = 900;
    ring_->startY = ring_->endY = 250;
    ring_->AddCardTransform(1, "width", 200, 0, 60);
    ring_->AddCardTransform(3, "width", 200, "height", -60);
    Glow(kCards[0]);
  }

  // Lights the one card with this name and puts out the others, so two never glow together.
  void Glow(const std::string& front) {
    for (const auto& [card, light] : lights_) light->SetVisible(card == front);
    if (!front.empty()) Tell(front);
  }
  void Tell(const std::string& text) {
    maker.ResetItemShow("ring", Value::Record({{"key", "heard"}, {"text", text}}));
  }

  const bool bent_;
  const Ref<SLScrollCardArea> ring_ = base::MakeRef<SLScrollCardArea>(maker);
  // Keyed by the plain name from kCards, without "card_", because Glow compares it with what the
  // ring reports.
  std::map<std::string, Ref<Image>> lights_;
};

const Page page("ring", "The hub's ring of cards, to swipe and to tap",
                [](platform::app::Application& app) { return OpenGamePage<Ring>(app); });

}  // namespace
}  // namespace showroom
