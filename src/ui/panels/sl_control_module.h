// sl_control_module.h
// Panels that data opens: from a file, an address, or the game server.
#pragma once

#include <string_view>

#include "base/properties/properties.h"

namespace ui {

class SLUIMaker;

class SLControlModule : public base::Host {
 public:
  explicit SLControlModule(SLUIMaker& maker) : maker_(maker) {}

  // The maker has let go of a module, or could not build it: it runs no more.
  void RemoveRunModule(std::string_view /*module*/) {}
  void dispose() {}

 private:
  SLUIMaker& maker_;
};

}  // namespace ui
