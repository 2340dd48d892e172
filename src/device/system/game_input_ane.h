// game_input_ane.h
// The game pad of iOS: whether one is connected and what its eight controls say. Dispatches
// "status" as a `StatusEvent` of level "connectStatus"; code "yes" means connected.
#pragma once

#include "platform/native/extension.h"

namespace device {

class GameInputAne : public base::Dispatcher {
 public:
  enum Control {
    HANDCONTROLUPINT = 1,
    HANDCONTROLDOWNINT,
    HANDCONTROLLEFTINT,
    HANDCONTROLRIGHTINT,
    HANDCONTROLAINT,
    HANDCONTROLBINT,
    HANDCONTROLXINT,
    HANDCONTROLYINT,
  };
  static constexpr const char *HANDCONTROLUP = "handControlUp",
                              *HANDCONTROLDOWN = "handControlDown",
                              *HANDCONTROLLEFT = "handControlLeft",
                              *HANDCONTROLRIGHT = "handControlRight",
                              *HANDCONTROLA = "handControlA", *HANDCONTROLB = "handControlB",
                              *HANDCONTROLX = "handControlX", *HANDCONTROLY = "handControlY";
  static constexpr const char* CONNECTSTATUS = "connectStatus";

  explicit GameInputAne(const platform::native::Extensions& extensions) : extensions_(extensions) {}

  void Init();
  bool IsSupport() const { return supported_; }
  // Above 0 while pressed; 0 without a pad.
  double getValueByKey(int key);
  void Release();

 private:
  void OnStatus(base::Event& event);

  const platform::native::Extensions& extensions_;
  base::Ref<platform::native::Extension> extension_;
  base::Handle<> listener_;
  bool supported_ = false;
};

}  // namespace device
