// starter.h
// Stands for the module "shell" until that room is there: shows the start logo while the screen is
// measured, builds the layers, and fades over to a picture that says what is still to come.
#pragma once

#include "core/patterns/base_command.h"
#include "ui/sl_ui_maker.h"

class Starter : public core::BaseCommand {
 public:
  Starter(core::GameManager& game, ui::SLUIMaker& maker) : BaseCommand(game), maker_(maker) {}
  void execute(core::NoticeEvent& event) override;

 private:
  void OnMeasured();
  void OnLayers();
  void ShowPicture();

  ui::SLUIMaker& maker_;
};
