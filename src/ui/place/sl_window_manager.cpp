#include "ui/place/sl_window_manager.h"

namespace ui {

SLWindowManager::SLWindowManager()
    : normal_(base::MakeRef<Container>()),
      middle_(base::MakeRef<Container>()),
      top_(base::MakeRef<Container>()) {
  for (const auto& layer : {normal_, middle_, top_}) Add(layer);
}

void SLWindowManager::AddToView(std::string_view name, const base::Ref<SLWindowContain>& window,
                                bool top) {
  windows_.insert_or_assign(std::string(name), window);
  (top ? top_ : normal_)->Add(window);
}

void SLWindowManager::RemoveView(std::string_view name) {
  const auto found = windows_.find(name);
  if (found == windows_.end()) return;
  found->second->RemoveFromParent();
  windows_.erase(found);
}

void SLWindowManager::ShowView(std::string_view name, double seconds) {
  const auto found = windows_.find(name);
  if (found != windows_.end()) found->second->ShowBack(seconds);
}

void SLWindowManager::HideView(std::string_view name, double seconds) {
  const auto found = windows_.find(name);
  if (found != windows_.end()) found->second->HideBack(seconds);
}

}  // namespace ui
