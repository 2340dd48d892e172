// cproxy.h
// Speaks for a module with the server and the tables.
#pragma once

#include "base/properties/properties.h"

namespace core {

class CProxy : public base::Host {
 public:
  virtual void onRegister() {}  // it can be found now; the module's commands and screen follow
  virtual void onRemove() {}
};

}  // namespace core
