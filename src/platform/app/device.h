// device.h
// What the program knows of the device it runs on, and small services of the system.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/time/workers.h"

namespace platform::app {

// Unknown facts are 0 or empty. A test may write its own.
struct DeviceFacts {
  std::string platform = "pc";  // or "android", "ios"; nobody else asks which system this is
  bool android() const { return platform == "android"; }
  bool ios() const { return platform == "ios"; }
  bool phone() const { return android() || ios(); }

  std::string system;  // "Desktop Linux 6.1": the third word is the version
  double dpi = 96;     // in surface units
  int memoryMb = 0;
  std::string language;  // "en", "zh-CN"
  std::string timeZone;
  std::string hardwareAddress;
  bool touch = false;
  std::vector<std::string> arguments;
};

class Device {
 public:
  // As the system tells them.
  explicit Device(base::Workers& workers, std::vector<std::string> arguments = {});

  DeviceFacts facts;

  // The display neither dims nor locks.
  void KeepAwake(bool on);
  // False for anything but http and https, and where nothing opens pages.
  bool OpenInBrowser(std::string_view address);
  std::string clipboard() const;
  void SetClipboard(const std::string& text);
  // The player picks a file; nothing when there is none or no such service. For debug keys only.
  void ChooseFile(std::function<void(std::optional<std::string>)> answer);

 private:
  base::Workers& workers_;
  std::string clipboard_;  // the program's own while there is no window
};

}  // namespace platform::app
