// sl_window_manager.h
// The windows of all modules, from back to front: ordinary ones, loose things of the screens, and
// those that stand above everything. It tells of each window that comes or goes; the data of the
// event is its name.
#pragma once

#include <map>
#include <string>

#include "ui/place/sl_window_contain.h"

namespace ui {

struct SLWindowEventType {
  static inline const base::Name WINDOW_OPEN = "windowOpen", WINDOW_CLOSE = "windowClose",
                                 WINDOW_ACTIVE = "windowActive", WINDOW_DEACTIVE = "windowDeactive";
};

class SLWindowManager : public Container {
 public:
  SLWindowManager();

  // On top of its layer. A name stands for one window: another one of the same name leaves.
  void AddToView(Text name, const Ref<SLWindowContain>& window, bool top);
  void RemoveView(Text name);
  // To the front of its layer.
  void ActiveView(Text name);
  // The shade of a window, at once or within some seconds.
  void ShowView(Text name, double seconds = -1);
  void HideView(Text name, double seconds = -1);

  void AddMiddleView(const Ref<Node>& node) { middle_->Add(node); }
  void RemoveMiddleView(const Ref<Node>& node) { middle_->Remove(node); }

  // What screens put here stays theirs.
  void Dispose() override;

 private:
  struct Window {
    Ref<SLWindowContain> contain;
    bool top = false;
  };
  const Ref<Container> normal_, middle_, top_;
  std::map<std::string, Window, std::less<>> windows_;
};

}  // namespace ui
