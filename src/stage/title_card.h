// title_card.h
// What is seen while a level loads: its name in white on black, what it costs, and a tip.
#pragma once

#include <functional>

#include "core/game_manager.h"
#include "platform/draw2d/tree/container.h"

namespace stage {

class TitleCard {
 public:
  ~TitleCard() { Remove(); }

  void Show(core::GameManager& game, const std::string& text, int life);
  void FadeOut(std::function<void()> done);  // over eleven frames
  void Remove();

 private:
  core::GameManager* game_ = nullptr;
  base::Ref<platform::draw2d::Container> card_;
  base::Handle<> frames_;
};

}  // namespace stage
