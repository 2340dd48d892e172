// ccommand.h
// Carries out what is told to a module: one object, which gets every notice of its name.
#pragma once

#include "core/mvc/notice.h"

namespace core {

class CCommand : public base::Counted {
 public:
  virtual void execute(NoticeEvent& /*event*/) {}
};

}  // namespace core
