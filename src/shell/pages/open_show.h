// open_show.h
// The opening video, over the whole screen. Whoever shows it fills the record of the state; his
// callback is called once, however the video ends, and leads on.
#pragma once

#include "core/patterns/base_ui.h"
#include "shell/slots.h"

namespace shell {

class OpenShow : public core::BaseUi {
 public:
  OpenShow(core::GameManager& game, const Slots& slots) : BaseUi(game), slots_(slots) {}
  void init() override;
  void release() override;

 private:
  void Finish();

  const Slots& slots_;
  base::Ref<VideoPlayer> videoPlayer_;
  base::Scope scope_;  // while it is shown
};

}  // namespace shell
