#include "shell/pages/cmd_guide.h"

namespace shell {

void CmdGuide::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  if (!body["callBackFun"].function()) return;
  guideId_ = body["guideId"].toInt();
  callBackFun_ = body["callBackFun"];
  const auto shown = [this](const std::string& state) {
    if (state == "showok") Play();
  };
  ShowPct({.percent = 90,
           .seconds = 2,
           .picture = -1,
           .callBack = {.onState = {this, shown}},
           .tween = 0});
}

// The loading screen says "showok" again when somebody else shows it meanwhile.
void CmdGuide::Play() {
  if (callBackFun_.isNone()) return;
  const base::Value done = std::exchange(callBackFun_, {});
  if (!slots_.PlayGuideMovie.filled()) return HideProgress({this, [done] { done(); }});
  slots_.PlayGuideMovie("res/guide/" + std::to_string(guideId_) + "/",
                        {this, &CmdGuide::HideProgress}, {this, [done] { done(); }});
}

void CmdGuide::HideProgress(base::Callback<> hidden) {
  HidePct(1, {.onHidden = std::move(hidden)}, 0);
}

}  // namespace shell
