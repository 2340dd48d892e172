// guide_step.h
// A step of the tutorial that points at the hub: {list: {key: {…}}}. It is told where the buttons
// stand once they stand still, and what the player did with them.
#pragma once

#include "hub/button_router.h"
#include "ui/widgets/base/guide_step.h"

namespace hub {

class GuideStep : public base::Counted, private core::GameCalls {
 public:
  GuideStep(core::GameManager& game, base::Ref<Overlay> overlay, base::Ref<HeroShow> heroes,
            base::Ref<ButtonRouter> router)
      : GameCalls(game),
        overlay_(std::move(overlay)),
        heroes_(std::move(heroes)),
        router_(std::move(router)) {}

  // Nothing when no step waits.
  void HandleNewPlayer();
  void OnMoveOver();         // a hero has arrived
  void cardScrollMoveEnd();  // a card is in front

 private:
  void OnClick(const std::string& key);
  void Ready();

  const base::Ref<Overlay> overlay_;
  const base::Ref<HeroShow> heroes_;
  const base::Ref<ButtonRouter> router_;
  bool waitsForHero_ = false;
};

}  // namespace hub
