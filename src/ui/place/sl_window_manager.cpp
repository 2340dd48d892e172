/*
 * Keeps the windows by name in a map and shows them in layers. AddToView and RemoveView change the
 * map and the layers together and only then send their event, because a listener may call back in
 * and must find both up to date. Names that are not in the map are passed over without a word.
 */
#include "ui/place/sl_window_manager.h"

#include <utility>

namespace ui {

SLWindowManager::SLWindowManager()
    : normal_(base::MakeRef<Container>()),
      middle_(base::MakeRef<Container>()),
      top_(base::MakeRef<Container>()) {
  for (const auto& layer : {normal_, middle_, top_}) Add(layer);
}

void SLWindowManager::AddToView(Text name, const Ref<SLWindowContain>& window, bool top) {
  if (!window) return;
  Window& known = windows_[std::string(name)];
  if (known.contain && known.contain != window) {
    known.contain->HideBack();
    known.contain->RemoveFromParent();
  }
  known = {window, top};
  const Ref<Container>& layer = top ? top_ : normal_;
  layer->Add(window);
  Dispatch(SLWindowEventType::WINDOW_OPEN, name);
}

void SLWindowManager::RemoveView(Text name) {
  const auto found = windows_.find(name);
  if (found == windows_.end()) return;
  // The node taken out keeps the name and the window alive through the event, when the map no
  // longer knows them.
  const auto closed = windows_.extract(found);
  closed.mapped().contain->RemoveFromParent();
  Dispatch(SLWindowEventType::WINDOW_CLOSE, closed.key());
}

void SLWindowManager::ActiveView(Text name) {
  if (!windows_.contains(name)) return;
  const auto windows = windows_;  // listeners may change them
  for (const auto& [each, window] : windows) {
    // Adding it again lifts it to the front, and sends WINDOW_OPEN once more before WINDOW_ACTIVE.
    if (each == name) AddToView(each, window.contain, window.top);
    Dispatch(each == name ? SLWindowEventType::WINDOW_ACTIVE : SLWindowEventType::WINDOW_DEACTIVE,
             each);
  }
}

void SLWindowManager::ShowView(Text name, double seconds) {
  const auto found = windows_.find(name);
  if (found != windows_.end()) found->second.contain->ShowBack(seconds);
}

void SLWindowManager::HideView(Text name, double seconds) {
  const auto found = windows_.find(name);
  if (found != windows_.end()) found->second.contain->HideBack(seconds);
}

void SLWindowManager::Dispose() {
  while (!windows_.empty()) RemoveView(std::string(windows_.begin()->first));
  // Emptied first, so that disposing of the layers does not reach the nodes that screens put
  // there.
  middle_->RemoveAll();
  Container::Dispose();
}

}  // namespace ui
