// tester.h
// For developers: a button that leads away from every screen and empties the sheets of pictures, so
// that what is left in memory can be seen; from the empty screen it opens the bag.
#pragma once

#include "core/patterns/base_command.h"
#include "core/patterns/base_ui.h"
#include "ui/sl_ui_maker.h"

namespace shell {

class Tester : public core::BaseUi {
 public:
  using BaseUi::BaseUi;
  void init() override;
  void release() override { DisposeAll(); }
};

class CmdTester : public core::BaseCommand {
 public:
  CmdTester(core::GameManager& game, ui::SLUIMaker& maker) : BaseCommand(game), maker_(maker) {}
  void execute(core::NoticeEvent& event) override;

 private:
  ui::SLUIMaker& maker_;
};

}  // namespace shell
