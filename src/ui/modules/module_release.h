// module_release.h
// The end of modules. What they made goes with them, and widgets wait in the pool for their next
// life; what a screen added under a key is only taken out.
#pragma once

#include "ui/module_record.h"

namespace ui {

class ModuleRelease {
 public:
  explicit ModuleRelease(SLUIMaker& maker) : maker_(maker) {}

  // `all` off: the module is to be built anew, with the same container, sender and callback.
  void ReleaseSLModuleUI(Text module, bool all);
  void ReleaseDisplayContainer(const Ref<Container>& container);
  void ReleaseOneItem(const Ref<Node>& node);
  void ReleaseAllModule();

 private:
  void ReleaseItems(ModuleRecord& module);
  void ReleaseContainers(ModuleRecord& module);

  SLUIMaker& maker_;
};

}  // namespace ui
