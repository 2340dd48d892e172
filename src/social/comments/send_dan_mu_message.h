// send_dan_mu_message.h
// The panel in which the player writes a comment on the stage, which is paused. A plain one costs
// gold, a big one a diamond. It only tells what he has written; its owner shows and sends it.
#pragma once

#include "shell/dialog.h"

namespace world {
class World;
struct FightOrder;
}

namespace social {

class sendDanMuMessage : public shell::Dialog {
 public:
  sendDanMuMessage(ui::SLUIMaker& maker, const world::World& world, const world::FightOrder& order);

  // Told once: the comment, or nothing when he has thought better of it.
  std::function<void(const base::Value& comment)> clickCallback;

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void Send();
  void SwitchSize();
  void OpenColours(bool open);
  void ChooseColour(std::size_t chosen);
  void Tell(const std::string& text);

  const world::World& world_;
  const std::string gameId_, nickname_;
  bool isDisplay_ = false;  // a big one
  bool isDoChangeColor_ = false;
  std::string color_;  // "": none chosen
};

}  // namespace social
