// oru_notification.h
// Local notifications of the device, one by one. Does nothing where there is no such extension.
#pragma once

#include <cstdint>

#include "platform/app/device.h"
#include "platform/native/extension.h"

namespace device {

class OruNotification {
 public:
  OruNotification(const platform::app::DeviceFacts& facts,
                  const platform::native::Extensions& extensions);

  bool isSupported() const { return extension_ != nullptr; }
  // `fireDate` in seconds from now. False when it was not planned.
  bool showNotification(std::string_view message, double fireDate, std::string_view infoName,
                        std::string_view infoKey, std::uint32_t badge,
                        std::string_view lounchButtonLabel = "Launch",
                        const base::Value& soundURL = nullptr);
  void cancelLocalNotification(std::string_view key);
  void cancelAllLocalNotifications();
  std::uint32_t getBadge();
  void setBadge(std::uint32_t badge);

 private:
  base::Ref<platform::native::Extension> extension_;
};

}  // namespace device
