// equipment.h
// What the game knows of the device it runs on: how the screen is laid out, what the device can do,
// which one it is. Shows the start logo while the screen is measured.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "base/numbers/random.h"
#include "device/screen/device_manager.h"
#include "device/screen/performance_tier.h"
#include "device/screen/screen_metrics.h"
#include "device/screen/start_logo.h"
#include "device/system/device_id.h"
#include "device/system/device_information.h"
#include "device/system/orupubfun.h"
#include "net/files/cookie.h"

namespace device {

class Equipment : public base::Counted {
 public:
  Equipment(platform::app::Application& app, DeviceManager& layers,
            const platform::native::Extensions& extensions, orupubfun& services,
            DeviceInformation& information, DeviceId& id, net::Cookie& cookie,
            base::Random& random);

  // For the start logo: makes a picture of the library, plays one of its sounds.
  std::function<base::Ref<platform::draw2d::Node>(std::string_view)> makeSymbol;
  std::function<void(std::string_view)> playSound;

  // Measures the screen a second after its last change of size and then calls back, once. From then
  // on the layout never changes.
  void Init(base::Callback<> callback, Size sizeBuild, Size sizeMax);

  // The layout; without values until it is measured.
  const std::optional<ScreenMetrics>& metrics() const { return metrics_; }
  Size realSize() const { return metrics_.value().realSize; }
  double minScale() const { return metrics_.value().minScale; }
  Size gameSize() const { return metrics_.value().gameSize; }
  Size gameScale() const { return metrics_.value().gameScale; }
  Size stelvoSize() const { return metrics_.value().stelvoSize; }
  // The profile that the tier asks of the graphics card.
  std::string stelvoMode() const;

  // "ios", "android" or "pc".
  const std::string& platForm() const { return facts_.platform; }
  bool supportTouch() const { return facts_.touch; }
  double dpi();  // of the screen, in surface units
  // 5 mm: a finger that moves less is taken as still.
  int toleranceDots();
  // The server knows the device by it.
  const std::string& maccode();

  // The tier that the player chose, else the measured one.
  int performance() const { return performance_; }
  void SetPerformance();
  void SetPerformance(int tier);  // the player's choice, kept
  int GetDevicePerformance();
  // How 2D textures are stored: "bgra", or with less colours on weaker devices.
  std::string GetPngFormat() const;

  // `models`: those that are refused.
  bool IsSupport(const std::vector<std::string>& models = {});
  bool IsMemoryOk();
  int GetAvailMemory();           // MB; 0 where it is not known
  base::Value GetSystemMemory();  // "totalMemory" and "availMemory" in MB, or null
  base::Value GetPhoneStatus();   // with "MODEL", or null

  bool hasLogo() const { return logo_ && logo_->shown(); }
  // Fades it out; calls back at once when there is none.
  void ReleaseLogo(base::Callback<> callback = {}, double ms = 1000);

 private:
  void MeasureSoon();
  // For the size that the surface has now.
  ScreenMetrics LayOut();
  void ShowLogo(const ScreenMetrics& metrics);
  void Measure();

  platform::app::Application& app_;
  const platform::app::DeviceFacts& facts_;
  DeviceManager& layers_;
  const platform::native::Extensions& extensions_;
  orupubfun& services_;
  DeviceInformation& information_;
  DeviceId& id_;
  net::Cookie& cookie_;
  base::Random& random_;

  Size sizeBuild_, sizeMax_;
  std::optional<ScreenMetrics> metrics_;
  int performance_ = DEVICE_HIGH;
  double metricsDpi_ = 0;  // as the device's own extension has it
  std::string maccode_;
  base::Ref<StartLogo> logo_;
  base::Callback<> measured_;
  base::TimerHandle measuring_;
  base::Handle<> resizes_;
};

}  // namespace device
