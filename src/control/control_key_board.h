// control_key_board.h
// The keys of a desktop, and the game pads at it.
#pragma once

#include <map>

#include "control/control_source.h"
#include "platform/app/application.h"

namespace control {

class ControlKeyBoard : public ControlSource {
 public:
  ControlKeyBoard(platform::app::Application& app, Change change);

  void Start() override;
  void Stop() override;

 private:
  void OnKey(platform::app::KeyEvent& event);
  void OnPad(base::Event& event);
  void Tell(std::string_view label, double value);

  platform::app::Application& app_;
  std::map<std::string_view, bool> held_;
  base::Handle<> keys_, pads_;
};

}  // namespace control
