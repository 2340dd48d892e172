// arcade_input.h
// Drivers without a hand: the fight AI presses their buttons, and each plays a blow.
#pragma once

#include <span>
#include <utility>

#include "control/handle_input_base.h"

namespace control {

class AiInput : public HandleInputBase {
 protected:
  using Blows = std::span<const std::pair<std::string_view, std::string_view>>;  // button, action
  explicit AiInput(Blows blows);
  void OnKey(std::string_view id) override;

 private:
  void Attack(std::string_view action);

  const Blows blows_;
};

// Of monsters. A button that it does not know goes to the level as it is.
class ArcadeInput : public AiInput {
 public:
  ArcadeInput();
  void ActiveOneAiCtrl(const KeyBoardCtrl& record) override;
};

// Of whoever fights with the hero's blows.
class GameUserAiInput : public AiInput {
 public:
  GameUserAiInput();
};

}  // namespace control
