// back_key.h
// What the back key does: it closes what lies on top, and that alone; then it leads to the hub, and
// at last out of the program. Messages and the panels of the server lie above all others, which
// listen while they stand:
//
//   back_ = game.backKey.Over({this, [this](base::Event& key) {
//                                key.Stop();
//                                Close();
//                              }});
#pragma once

#include "base/events/event.h"
#include "core/mvc/facade.h"
#include "core/overlay/loading_tip.h"
#include "core/server/session.h"
#include "core/slots.h"

namespace core {

class BackKey {
 public:
  BackKey(Facade& facade, const LoadingTip& loadingTip, const Session& session, const Slots& slots)
      : facade_(facade), loadingTip_(loadingTip), session_(session), slots_(slots) {}

  // Who came last hears the key first. Stopping it says that something was closed, or that the key
  // must do nothing.
  base::Handle<> Over(base::Dispatcher::Listener listener);

  // `hard`: it may lead out of the program, and stop a fight; pinching must not.
  void Exit(bool hard = false);

 private:
  bool isSpokenTo();  // a message waits for an answer
  bool CloseWhatIsOnTop(bool hard);

  Facade& facade_;
  const LoadingTip& loadingTip_;
  const Session& session_;
  const Slots& slots_;
  base::Dispatcher over_;
  int count_ = 0;
};

}  // namespace core
