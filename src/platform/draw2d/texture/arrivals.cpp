#include "platform/draw2d/texture/arrivals.h"

#include "platform/draw2d/texture/texture_store.h"

namespace platform::draw2d {

Arrivals& Arrivals::all() {
  static auto* arrivals = new Arrivals;
  return *arrivals;
}

void Arrivals::Add(TextureStore& store) {
  const base::Weak<TextureStore> one(&store);
  if (std::ranges::find(waiting_, one) == waiting_.end()) waiting_.push_back(one);
}

void Arrivals::BringOne() {
  std::erase_if(waiting_, [](const auto& store) { return !store || !store->waits(); });
  if (waiting_.empty() || gpu::context() == 0) return;
  // Room is made for all of them at once. Each of these steps is work enough for one picture.
  for (const auto& store : waiting_) store->TakePlace();
  Pages& pages = Pages::all();
  if (!pages.MakeRoom() && !pages.Rehearse()) waiting_.front()->OnCard();
}

}  // namespace platform::draw2d
