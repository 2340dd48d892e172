// sl_window_manager.h
// The windows of all modules, from back to front: ordinary ones, loose things of the screens, and
// those that stand above everything.
#pragma once

#include <map>
#include <string>

#include "ui/place/sl_window_contain.h"

namespace ui {

class SLWindowManager : public platform::draw2d::Container {
 public:
  SLWindowManager();

  // On top of its layer.
  void AddToView(std::string_view name, const base::Ref<SLWindowContain>& window, bool top);
  void RemoveView(std::string_view name);
  // The shade of a window, at once or within some seconds.
  void ShowView(std::string_view name, double seconds = -1);
  void HideView(std::string_view name, double seconds = -1);

  void AddMiddleView(const base::Ref<platform::draw2d::Node>& node) { middle_->Add(node); }
  void RemoveMiddleView(const base::Ref<platform::draw2d::Node>& node) { middle_->Remove(node); }

 private:
  const base::Ref<Container> normal_, middle_, top_;
  std::map<std::string, base::Ref<SLWindowContain>, std::less<>> windows_;
};

}  // namespace ui
