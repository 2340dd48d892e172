/*
 * Runs functions every frame and keeps their handles beside them, so that each can be stopped by
 * its function.
 */
#include "common/loading/frame_event.h"

#include <algorithm>

namespace common::loading {

void FrameEvent::RegistFrameFun(Function callBack, base::Value param) {
  const auto same = [&](const Entry& entry) { return entry.callBack == callBack; };
  // A function already listed keeps its first `param`; the new one is dropped.
  if (!callBack || std::any_of(frameFunList_.begin(), frameFunList_.end(), same)) return;
  const auto handle =
      scope_.Own(frames_.EveryFrame([callBack, param = std::move(param)] { callBack(param); }));
  frameFunList_.push_back({std::move(callBack), handle});
}

void FrameEvent::DeleteFrameFun(const Function& callBack) {
  std::erase_if(frameFunList_, [&](Entry& entry) {
    if (!(entry.callBack == callBack)) return false;
    // Cancelled first, since the handle goes with the entry.
    entry.handle.Cancel();
    return true;
  });
}

}  // namespace common::loading
