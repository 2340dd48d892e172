/*
 * Gives other screens one lasting object to talk to, while the house behind it comes with init and
 * goes with release. Questions and orders pass through to the house, its heroes or its scene, and
 * come to nothing when one of these is not there. Calls that need a finished hub wait in a list
 * until the house reports that it is built. The start of a practice fight is kept here and not in
 * the house, so it outlasts release and is reported by the next init.
 */
#include "hub/safe_house.h"

#include "core/ground.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "hub/calls/proxy_safe_house.h"
#include "hub/house.h"

namespace hub {

// The parts are kept by reference, so they must outlive this screen.
SafeHouse::SafeHouse(core::GameManager& game, const Parts& parts) : BaseUi(game), parts_(parts) {}
SafeHouse::~SafeHouse() = default;

base::Ref<SafeHouse> SafeHouse::Of(core::GameManager& game) {
  const core::ViewItem* item = game.facade.retrieveUi(core::ModuleConfige::safehouse);
  return item && item->ui ? item->ui.as<SafeHouse>() : nullptr;
}

StageSize SafeHouse::stage() const { return StageSize::Of(game.ground.device.equipment); }

void SafeHouse::init() {
  ReportFight();
  house_ = base::MakeRef<House>(game, parts_, stage());
  // Set before Open, so that the house has somebody to tell however soon it is built.
  house_->built = {this, [this] {
                     // The list is taken out before the calls run: one of them may come back to
                     // WhenBuilt or release without changing the list being walked.
                     for (const auto& call : std::exchange(awaiting_, {})) call();
                   }};
  house_->Open();
}

void SafeHouse::refresh() {
  if (house_) house_->refresh();
}

void SafeHouse::release() {
  if (house_) house_->Close();
  house_.reset();
  // Calls still waiting are dropped unmade; they do not carry over to the next house.
  awaiting_.clear();
  parts_.practice->Release();
  GetStateItem<core::StateSafeHouse>().clearStyle();
}

// ---- The hero

void SafeHouse::WhenBuilt(base::Callback<> call) {
  house_ && house_->isBuilt() ? call() : awaiting_.push_back(std::move(call));
}

Value SafeHouse::RoleStateObject(std::string_view key) const {
  const HeroShow* heroes = house_ ? house_->heroes() : nullptr;
  return heroes ? heroes->RoleStateObject(key) : Value(nullptr);
}

void SafeHouse::ShowAwakeHero() {
  if (house_ && house_->heroes()) house_->heroes()->ShowAwake();
}

void SafeHouse::ShowHero(const std::string& key) {
  if (house_ && house_->heroes()) house_->heroes()->PutThere(key);
}

void SafeHouse::changeDress(const std::string& clothing) {
  if (house_ && house_->heroes()) house_->heroes()->changeDress(clothing, Side::None, Side::None);
}

void SafeHouse::setPMKProperty(const Scene::Pose& pose) {
  if (house_ && house_->scene()) house_->scene()->setPMKProperty(pose);
}

void SafeHouse::Borrow(bool on) {
  if (house_) house_->Borrow(on);
}

std::optional<Point> SafeHouse::get3DPositionTo2D() const {
  return house_ && house_->scene() ? house_->scene()->get3DPositionTo2D() : std::nullopt;
}

std::optional<Rect> SafeHouse::PlaceOf(std::string_view key) const {
  return house_ ? house_->PlaceOf(key) : std::nullopt;
}

// ---- How long a practice fight took

void SafeHouse::setReportWarT() { fightBegan_ = GetTime(); }

void SafeHouse::ReportFight() {
  // Taking the time out clears it, so one fight is reported once, however often the hub opens
  // afterwards.
  const auto began = std::exchange(fightBegan_, std::nullopt);
  if (!began) return;
  // Whole seconds, cut off: 61900 ms gives 61, while 900 ms gives 0 and is not sent.
  const int seconds = static_cast<int>((GetTime() - *began) / 1000);
  if (seconds > 0) GetProxy<ProxySafeHouse>()->ReportWartime(seconds);
}

}  // namespace hub
