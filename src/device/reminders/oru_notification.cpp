/*
 * Forwards each call by name to a native extension, which the constructor looks up once and on
 * phones alone. Elsewhere `extension_` stays null, and `isSupported` tells so.
 */
#include "device/reminders/oru_notification.h"

namespace device {

using platform::native::TryCall;

OruNotification::OruNotification(const platform::app::DeviceFacts& facts,
                                 const platform::native::Extensions& extensions) {
  if (facts.phone()) extension_ = extensions.Find("com.oru.ane.oruNotification");
}

bool OruNotification::showNotification(std::string_view message, double fireDate,
                                       std::string_view infoName, std::string_view infoKey,
                                       std::uint32_t badge, std::string_view lounchButtonLabel,
                                       const base::Value& soundURL) {
  // The extension takes the button's label second, unlike this method. Having an answer at all
  // counts as success; its content is not looked at.
  return TryCall(extension_, "showNotification",
                 {message, lounchButtonLabel, fireDate, infoName, infoKey, badge, soundURL})
      .has_value();
}

void OruNotification::cancelLocalNotification(std::string_view key) {
  TryCall(extension_, "cancelLocalNotification", {key});
}

void OruNotification::cancelAllLocalNotifications() {
  TryCall(extension_, "cancelAllLocalNotifications");
}

std::uint32_t OruNotification::getBadge() {
  // Without an answer the badge counts as 0.
  return TryCall(extension_, "getBadge").value_or(0).toUInt32();
}

void OruNotification::setBadge(std::uint32_t badge) { TryCall(extension_, "setBadge", {badge}); }

}  // namespace device
