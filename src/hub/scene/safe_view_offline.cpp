/*
 * Keeps the chest from its loading to its removal, with state_ telling whether it is there, and
 * passes on the claim when it goes, be it by the timer or because the scene closes.
 */
#include "hub/scene/safe_view_offline.h"

namespace hub {
namespace {

// Its foot, too, stands where the hero is touched.
constexpr HouseProp::Look kLook = {.id = "baoxiang",
                                   .model = "res/platformRes/PMK/baoxiang.ad3",
                                   .picture = "res/platformRes/PMK/baoxiang.atf",
                                   .scale = 0.8f,
                                   .turn = 70,
                                   .place = {23, -108, 0},
                                   .stands = "daiji",
                                   .shadow = {18, -109, 0},
                                   .shadowScale = 0.8f};
constexpr double kLeavesAfterMs = 1000;

}  // namespace

safeViewOffline::safeViewOffline(const Site& place, HubSet& set) : HouseProp(place, set, kLook) {}

void safeViewOffline::addToView() {
  if (std::exchange(state_, 1) == 0) Load();
}

void safeViewOffline::GetOfflineAward(base::Callback<> claim) {
  // A second call while it is leaving must not replace the claim or start the wait anew.
  if (state_ != 1 || leaving_.active()) return;
  claim_ = std::move(claim);
  place_.maker.game.PlaySound("res/sound/openbaoxiang.mp3");
  if (isLoaded()) Play("lichang", false);
  leaving_ = place_.After(kLeavesAfterMs, {this, &safeViewOffline::disposeAll});
}

void safeViewOffline::hideBaoxiang(bool visible) {
  // Kept for OnLoaded, as the model may still be on its way; true shows the chest.
  visible_ = visible;
  if (state_ == 1) SetVisible(visible);
}

// Who leaves the hub meanwhile gets it all the same.
void safeViewOffline::disposeAll() {
  leaving_.Cancel();
  const auto claim = std::exchange(claim_, {});
  // state_ is 0 before the claim runs: restartPMK is called from it and does nothing while
  // hasChest is true. A second disposeAll claims nothing.
  if (std::exchange(state_, 0) == 1) claim();
  Remove();
}

}  // namespace hub
