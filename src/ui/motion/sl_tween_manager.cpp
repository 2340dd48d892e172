#include "ui/motion/sl_tween_manager.h"

namespace ui {

std::string SLTweenManager::AddTweenItem(const base::Ref<platform::draw2d::Node>&,
                                         const base::Value&, const base::Callback<>& done) {
  done();
  return "";
}

void SLTweenManager::RemoveTween(std::string_view) {}

}  // namespace ui
