#include "stage/title_card.h"

#include <algorithm>

#include "base/text/text.h"
#include "core/ground.h"
#include "core/server/configuration.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "device/system/equipment.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/quad.h"
#include "ui/widgets/pictures/grid_image.h"

namespace stage {

using base::MakeRef;
using namespace platform::draw2d;

namespace {

constexpr double kDesignHeight = 640;  // in which the places are given

// The first line is the name, which the player has just tapped. A long story holds nobody up.
double ReadingMs(std::string_view text) {
  constexpr double kPerLetter = 80, kMost = 5000;
  const auto name = text.find('\n');
  if (name == text.npos) return 0;
  return std::min(kPerLetter * double(base::Utf16Length(text.substr(name + 1))), kMost);
}

}  // namespace

void TitleCard::Show(core::GameManager& game, const Picture& picture, const std::string& text,
                     int life) {
  Remove();
  game_ = &game;
  const auto& equipment = game.ground.device.equipment;
  const auto size = equipment.realSize();
  const double scale = equipment.minScale();
  card_ = MakeRef<Container>();
  card_->Add(MakeRef<Quad>(size.width, size.height, 0x000000));
  const auto line = [&](const std::string& words, double letters, double y) {
    constexpr double kWidth = 800, kHeight = 300;
    const auto field =
        MakeRef<TextField>(kWidth * scale, kHeight * scale, words, "", letters * scale, 0xFFFFFF);
    field->SetAlign(VAlign::Top);
    field->SetPosition((size.width - kWidth * scale) / 2, y * size.height / kDesignHeight);
    card_->Add(field);
  };
  const auto breaks = std::count(text.begin(), text.end(), '\n');
  line(text, 30, 80 + 25 * double(breaks));
  if (life > 0 && picture) AddCost(picture, life);
  const base::Value& tips = game.configuration.lanCon()["fightEnterTip"];
  if (tips.size() > 0) {
    const int chosen = game.ground.random.below(static_cast<int>(tips.size()));
    line(tips[chosen].toText(), 22, 590);
  }
  card_->touchable = true;
  readAt_ = game.ground.app.time.clock.now() + ReadingMs(text);
  game.ground.device.layers.stelvoStage->Add(card_);
}

// A badge: "costs", how much, and the heart that stands for stamina.
void TitleCard::AddCost(const Picture& picture, int life) {
  constexpr double kWidth = 160, kHeight = 35, kHeart = 44;
  const auto& equipment = game_->ground.device.equipment;
  const auto size = equipment.realSize();
  const double scale = equipment.minScale();
  const auto badge = MakeRef<Container>();
  badge->SetScale(scale);
  badge->SetPosition((size.width - kWidth * scale) / 2, 310 * size.height / kDesignHeight);
  card_->Add(badge);
  const auto add = [&](const base::Ref<Node>& node, double x, double y) {
    node->SetPosition(x, y);
    badge->Add(node);
  };
  if (const auto back = picture("back_light_all")) {
    const double middle = back->width() / 2, height = back->height() / 2;
    const auto plate = MakeRef<ui::GridImage>(back, Rect{middle - 1, height - 1, 2, 2});
    plate->Resize(kWidth, kHeight);
    add(plate, 0, 0);
  }
  if (const auto costs = picture("consume")) add(MakeRef<Image>(costs), 8, 3);
  add(MakeRef<TextField>(50, 30, std::to_string(life), "青铃兄弟普通", 28, 0x613E08), 62, 2);
  if (const auto heart = picture("xin2")) {
    const auto image = MakeRef<Image>(heart);
    image->SetScale(kHeart / heart->height());
    add(image, 110, -5);
  }
}

void TitleCard::FadeOut(std::function<void()> done) {
  if (!card_) return done();
  base::Time& time = game_->ground.app.time;
  frames_ = time.frames.EveryFrame([this, &time, done = std::move(done)] {
    if (time.clock.now() < readAt_) return;
    card_->SetAlpha(card_->alpha() - 0.1);
    if (card_->alpha() > 0.001) return;
    const auto call = done;
    Remove();
    call();
  });
}

void TitleCard::Remove() {
  frames_.Cancel();
  if (card_) card_->Dispose();
  card_ = {};
}

}  // namespace stage
