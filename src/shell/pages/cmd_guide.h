// cmd_guide.h
// Plays a film that is told with figures, outside of a fight: {guideId, callBackFun}. The loading
// screen covers it until the film itself takes it away.
#pragma once

#include "core/patterns/base_command.h"
#include "shell/slots.h"

namespace shell {

class CmdGuide : public core::BaseCommand {
 public:
  CmdGuide(core::GameManager& game, const Slots& slots) : BaseCommand(game), slots_(slots) {}
  void execute(core::NoticeEvent& event) override;

 private:
  void Play();
  void HideProgress(base::Callback<> hidden);

  const Slots& slots_;
  int guideId_ = 0;
  base::Value callBackFun_;  // none: no film is shown
};

}  // namespace shell
