#include "ui/sl_ui_maker.h"

#include "core/game_manager.h"
#include "core/ground.h"

namespace ui {

SLUIMaker::SLUIMaker(core::GameManager& game)
    : game(game),
      constInfo(game.ground),
      sounds(game.ground.device),
      fun(*this),
      descriptions(game.ground),
      layout(*this),
      tweens(*this),
      scripts(game.ground.script),
      control(*this) {
  contain_->name = "SLUIMaker";
  defaultFormatObj["button"] = {.size = 28, .colour = 0xFFFFFF};
}

SLUIMaker::~SLUIMaker() { contain_->RemoveFromParent(); }

void SLUIMaker::InitSlSource() {
  const platform::app::Size size = game.ground.device.equipment.gameSize();
  stagew_ = static_cast<int>(size.width);
  stageh_ = static_cast<int>(size.height);
  windows = base::MakeRef<SLWindowManager>();
  contain_->Add(windows);
  game.ground.device.layers.stelvoContain->Add(contain_);
}

ModuleRecord* SLUIMaker::Find(Text module) const {
  const auto found = modules_.find(module);
  return found == modules_.end() ? nullptr : found->second.get();
}

}  // namespace ui
