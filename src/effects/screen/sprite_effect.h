// sprite_effect.h
// A symbol of the library, placed over everything in game units until the stage ends.
#pragma once

#include "base/life/scope.h"
#include "effects/surroundings.h"

namespace effects {

class SpriteEffect final : public base::Task {
 public:
  SpriteEffect(const Surroundings& around, const std::string& className, double x, double y) {
    if (around.MakeSymbol && around.screen) symbol_ = around.MakeSymbol(className);
    if (!symbol_) return;
    symbol_->SetPosition(x, y);
    around.screen().front->Add(symbol_);
  }

 private:
  void OnCancel() override {
    if (symbol_) symbol_->Dispose();
  }
  base::Ref<platform::draw2d::Node> symbol_;
};

}  // namespace effects
