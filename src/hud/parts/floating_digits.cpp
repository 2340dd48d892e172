#include "hud/parts/floating_digits.h"

namespace hud {

namespace {

constexpr struct {
  const char* font;
  double size;
  bool showSymbol;
} kLooks[] = {{"青铃兄弟T红白", 30, false},
              {"青铃兄弟T红", 45, false},
              {"青铃兄弟D黄", 60, true},
              {"青铃兄弟T绿", 40, true}};
constexpr double kRise = 5, kFade = 0.03;  // in a tick

}  // namespace

FloatingDigits::FloatingDigits(const Ref<Container>& contain) : layer_(MakeRef<Container>()) {
  layer_->touchable = false;
  contain->Add(layer_);
}

void FloatingDigits::Create(Kind kind, double value, platform::draw2d::Point middle) {
  auto& [flying, resting] = kinds_[kind];
  if (resting.empty()) {
    const auto& [font, size, showSymbol] = kLooks[kind];
    resting.push_back(
        MakeRef<DigitTxt>(font, size, 0xFFFFFF, control::DigitTxtStyle{.showSymbol = showSymbol}));
    layer_->Add(resting.back());
  }
  DigitTxt& number = *flying.emplace_back(std::move(resting.back()));
  resting.pop_back();
  number.SetDigit(value);
  number.SetVisible(true);
  number.SetAlpha(1);
  number.SetPosition(middle.x - number.width() / 2, middle.y);
  number.Snap();
}

void FloatingDigits::Tick() {
  for (auto& [flying, resting] : kinds_) {
    for (const auto& number : flying) {
      number->SetAlpha(number->alpha() - kFade);
      number->SetY(number->y() - kRise);
    }
    auto over = flying.begin();
    for (; over != flying.end() && (*over)->alpha() == 0; ++over) {
      (*over)->SetVisible(false);
      resting.push_back(*over);
    }
    flying.erase(flying.begin(), over);
  }
}

}  // namespace hud
