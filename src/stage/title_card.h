// title_card.h
// What is seen while a level loads: its name in white on black, what it costs, and a tip.
#pragma once

#include <functional>

#include "core/game_manager.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/image.h"

namespace stage {

class TitleCard {
 public:
  using Picture = std::function<base::Ref<platform::draw2d::Texture>(std::string_view name)>;
  ~TitleCard() { Remove(); }

  // `life`: the stamina that the fight takes; 0: nothing is said of it.
  void Show(core::GameManager& game, const Picture& picture, const std::string& text, int life);
  // Over eleven frames, once what stands below the name has been read.
  void FadeOut(std::function<void()> done);
  void Remove();

 private:
  void AddCost(const Picture& picture, int life);

  core::GameManager* game_ = nullptr;
  base::Ref<platform::draw2d::Container> card_;
  base::Handle<> frames_;
  double readAt_ = 0;  // ms, by the clock
};

}  // namespace stage
