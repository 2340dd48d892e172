// control_key_board.h
// Keys and game pads speak one language: four directions, four buttons, a jump and two keys more,
// each pressed or let go. Every device has a source of its own; what it holds is let go with it.
#pragma once

#include <functional>
#include <map>
#include <string_view>

#include "platform/app/application.h"

namespace control {

class ControlKeyBoard : public base::Counted {
 public:
  // Told with each change; `value` 0: let go.
  using Change = std::function<void(std::string_view label, double value)>;
  ControlKeyBoard(platform::app::Application& app, Change change);

  void Start();
  void Stop();

 private:
  void OnKey(platform::app::KeyEvent& event);
  void OnPad(base::Event& event);
  void Tell(std::string_view label, double value);

  platform::app::Application& app_;
  Change change_;
  std::map<std::string_view, bool> held_;
  base::Handle<> keys_, pads_;
};

}  // namespace control
