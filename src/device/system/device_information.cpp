/*
 * Wraps the device's information extension: questions go out through Call, and status events come
 * back to OnStatus, which announces a changed network.
 */
#include "device/system/device_information.h"

namespace device {

// Off phones the extension is not even looked for, so extension_ stays null and no status is
// heard.
DeviceInformation::DeviceInformation(const platform::app::DeviceFacts& facts,
                                     const platform::native::Extensions& extensions)
    : facts_(facts) {
  if (isSupported()) extension_ = extensions.Find("com.oru.deviceInformation");
  if (!extension_) return;
  extension_->Listen("status", {this, &DeviceInformation::OnStatus});
  showMessage(" contextInit ");
}

// Turns a failed call into null, so callers need no check of their own.
base::Value DeviceInformation::Call(const char* function,
                                    std::initializer_list<base::Value> arguments) {
  return platform::native::TryCall(extension_, function, arguments).value_or(nullptr);
}

void DeviceInformation::apply() { Call("initSilentSwitch"); }

base::Value DeviceInformation::getDeviceInformation() {
  return Call("getDeviceInformation_device");
}

// A failed call gives 0, which is also UIDeviceOrientationUnknown.
int DeviceInformation::getIntDeviceOrientation() {
  return Call("getIntDeviceOrientation_device").toInt();
}

base::Value DeviceInformation::getNetWorkInfo() { return Call("getNetWorkInfo_device"); }

void DeviceInformation::showFiveStar(std::string_view id) { Call("device_showFiveStar", {id}); }

void DeviceInformation::showMessage(std::string_view text) { Call("showMessage_device", {text}); }

void DeviceInformation::vibrate(double duration) { Call("VibrateDevice", {duration}); }

// The level says what kind of status it is, and the code carries the network type.
void DeviceInformation::OnStatus(base::Event& event) {
  const auto& status = static_cast<platform::native::StatusEvent&>(event);
  showMessage(" handleStatusEvent " + status.level);
  if (status.level != "netWorkInfoChange" || status.code == currentNetwork_) return;
  // Stored before the dispatch, so listeners that ask currentNetwork() get the new type, and a
  // repeat of it is ignored.
  currentNetwork_ = status.code;
  showMessage("handleStatusEvent netWorkInfoChange >> " + currentNetwork_);
  Dispatch("NetworkInfoChangeEvent", currentNetwork_);
}

}  // namespace device
