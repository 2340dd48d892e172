#include "control/control_device_ios.h"

#include "protocol/fight_names.h"

namespace control {

using device::GameInputAne;
using namespace protocol;

namespace {

constexpr std::pair<GameInputAne::Control, std::string_view> kControls[] = {
    {GameInputAne::HANDCONTROLUPINT, kPadUp},     {GameInputAne::HANDCONTROLDOWNINT, kPadDown},
    {GameInputAne::HANDCONTROLLEFTINT, kPadLeft}, {GameInputAne::HANDCONTROLRIGHTINT, kPadRight},
    {GameInputAne::HANDCONTROLAINT, kPadA},       {GameInputAne::HANDCONTROLBINT, kPadB},
    {GameInputAne::HANDCONTROLXINT, kPadX},       {GameInputAne::HANDCONTROLYINT, kPadY}};

}  // namespace

ControlDeviceIos::ControlDeviceIos(platform::app::Application& app,
                                   const platform::native::Extensions& extensions, Change change)
    : ControlSource(std::move(change)), app_(app), pad_(extensions) {
  pad_.Listen("status", {this, &ControlDeviceIos::OnStatus});
  pad_.Init();
}

void ControlDeviceIos::OnStatus(base::Event& event) {
  connected_ = static_cast<platform::native::StatusEvent&>(event).code == "yes";
  if (started_) Start();
}

void ControlDeviceIos::Start() {
  started_ = true;
  frames_.Cancel();
  if (connected_) frames_ = app_.time.frames.EveryFrame({this, &ControlDeviceIos::Ask});
}

void ControlDeviceIos::Stop() {
  started_ = false;
  frames_.Cancel();
  held_ = {};
}

void ControlDeviceIos::Ask() {
  for (std::size_t i = 0; i < held_.size(); ++i) {
    const auto& [control, label] = kControls[i];
    const double value = pad_.getValueByKey(control);
    const bool changes = held_[i] ? value == 0 : value > 0;
    if (!changes) continue;
    held_[i] = !held_[i];
    change_(label, held_[i] ? 1 : 0);
  }
}

}  // namespace control
