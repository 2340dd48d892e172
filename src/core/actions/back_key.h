// back_key.h
// What the back key does: it closes what lies on top, then leads to the hub, and at last out of the
// program.
#pragma once

#include "core/mvc/facade.h"
#include "core/overlay/loading_tip.h"
#include "core/server/session.h"
#include "core/slots.h"

namespace core {

class BackKey {
 public:
  BackKey(Facade& facade, const LoadingTip& loadingTip, const Session& session, const Slots& slots)
      : facade_(facade), loadingTip_(loadingTip), session_(session), slots_(slots) {}

  // `hard`: it may lead out of the program; pinching must not.
  void Exit(bool hard = false);

 private:
  bool CloseWhatIsOnTop();

  Facade& facade_;
  const LoadingTip& loadingTip_;
  const Session& session_;
  const Slots& slots_;
};

}  // namespace core
