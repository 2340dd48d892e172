// device_information.h
// What the device tells of itself through its information extension, with vibration and the silent
// switch. Without the extension, and when a call fails, the answers are null, 0 or nothing.
//
// A new network type is dispatched once as "NetworkInfoChangeEvent", its data the type's text.
#pragma once

#include "platform/app/device.h"
#include "platform/native/extension.h"

namespace device {

class DeviceInformation : public base::Dispatcher {
 public:
  // Keys of the information record.
  static constexpr const char *OS = "os", *version = "version", *NAME = "name",
                              *MACAdress = "MACAdress", *platformName = "platformName",
                              *localizedModel = "localizedModel", *model = "model",
                              *countryCode = "countryCode", *languageCode = "languageCode",
                              *resolutionCode = "resolutionCode";
  enum Orientation {
    UIDeviceOrientationUnknown,
    UIDeviceOrientationPortrait,
    UIDeviceOrientationPortraitUpsideDown,
    UIDeviceOrientationLandscapeLeft,
    UIDeviceOrientationLandscapeRight,
    UIDeviceOrientationFaceUp,
    UIDeviceOrientationFaceDown,
  };

  DeviceInformation(const platform::app::DeviceFacts& facts,
                    const platform::native::Extensions& extensions);

  bool isSupported() const { return facts_.phone(); }

  // Sets up the silent switch, which devices notice only while something plays.
  void apply();

  base::Value getDeviceInformation();
  int getIntDeviceOrientation();
  base::Value getNetWorkInfo();  // a text or null
  void showFiveStar(std::string_view id);
  void showMessage(std::string_view text);
  void vibrate(double duration = 0);  // ms

  // The last network type announced; empty at the start.
  const std::string& currentNetwork() const { return currentNetwork_; }

 private:
  base::Value Call(const char* function, std::initializer_list<base::Value> arguments = {});
  void OnStatus(base::Event& event);

  const platform::app::DeviceFacts& facts_;
  base::Ref<platform::native::Extension> extension_;
  std::string currentNetwork_;
};

}  // namespace device
