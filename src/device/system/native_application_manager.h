// native_application_manager.h
// The application's life as one row of functions that hear everything: the event's type is
// "exiting", "deactivate", "activate" or "Keyboard_Back". The display stays awake meanwhile.
#pragma once

#include "platform/app/device.h"
#include "platform/app/lifecycle.h"

namespace device {

class NativeApplicationManager {
 public:
  using Function = base::Dispatcher::Listener;

  NativeApplicationManager(platform::app::Lifecycle& lifecycle, platform::app::Device& device)
      : lifecycle_(lifecycle) {
    device.KeepAwake(true);
  }

  // The same function counts once.
  void AddFun(const Function& function) {
    for (const char* text : kTexts) lifecycle_.Listen(text, function);
  }
  void DltFun(const Function& function) {
    for (const char* text : kTexts) lifecycle_.Unlisten(text, function);
  }
  void Exit() { lifecycle_.Exit(); }

 private:
  static constexpr const char* kTexts[] = {"exiting", "deactivate", "activate", "Keyboard_Back"};
  platform::app::Lifecycle& lifecycle_;
};

}  // namespace device
