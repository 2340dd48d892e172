/*
 * Shows the book, which is loaded once until disposeAll, and reports the area it covers through
 * onSeen when it is shown or hidden.
 */
#include "hub/scene/safe_view_xsc.h"

namespace hub {
namespace {

constexpr HouseProp::Look kLook = {.id = "book",
                                   .model = "res/platformRes/PMK/book.ad3",
                                   .picture = "res/platformRes/PMK/book.atf",
                                   .scale = 0.82f,
                                   .turn = 40,
                                   .place = {42, -120, -20},
                                   .stands = "stand",
                                   .shadow = {44, -121, -20},
                                   .shadowScale = 0.35f};

}  // namespace

safeViewXSC::safeViewXSC(const Site& place, HubSet& set) : HouseProp(place, set, kLook) {}

void safeViewXSC::addToView() {
  if (!std::exchange(isInit_, true)) Load();
}

void safeViewXSC::show(bool visible) {
  visible_ = visible;
  if (!isLoaded()) return;
  SetVisible(visible);
  // A hidden book reports an empty area.
  onSeen(visible ? OnSurface() : Rect());
}

void safeViewXSC::openBook() {
  // The order counts: before the book is loaded state_ stays as it is, so a later call can still
  // open it. Once open, it does not play this again until goStand has reset state_.
  if (!isLoaded() || std::exchange(state_, 1) == 1) return;
  Play("open", false);
}

void safeViewXSC::goStand() {
  if (!isLoaded()) return;
  state_ = 0;
  Play("stand", true);
}

void safeViewXSC::disposeAll() {
  isInit_ = false;
  state_ = 0;
  Remove();
}

}  // namespace hub
