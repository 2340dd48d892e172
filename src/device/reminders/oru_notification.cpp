#include "device/reminders/oru_notification.h"

#include "base/events/guarded.h"

namespace device {

OruNotification::OruNotification(const platform::app::DeviceFacts& facts,
                                 const platform::native::Extensions& extensions) {
  if (facts.platform != "pc") extension_ = extensions.Find("com.oru.ane.oruNotification");
}

bool OruNotification::Call(const char* function, std::initializer_list<base::Value> arguments,
                           base::Value* answer) {
  if (!extension_) return false;
  return base::Guarded("notification", [&] {
    const base::Value result = extension_->Call(function, arguments);
    if (answer) *answer = result;
  });
}

bool OruNotification::showNotification(std::string_view message, double fireDate,
                                       std::string_view infoName, std::string_view infoKey,
                                       std::uint32_t badge, std::string_view lounchButtonLabel,
                                       const base::Value& soundURL) {
  return Call("showNotification",
              {message, lounchButtonLabel, fireDate, infoName, infoKey, badge, soundURL});
}

bool OruNotification::cancelLocalNotification(std::string_view key) {
  return Call("cancelLocalNotification", {key});
}

bool OruNotification::cancelAllLocalNotifications() {
  return Call("cancelAllLocalNotifications", {});
}

std::uint32_t OruNotification::getBadge() {
  base::Value badge;
  Call("getBadge", {}, &badge);
  return badge.toUInt32();
}

bool OruNotification::setBadge(std::uint32_t badge) { return Call("setBadge", {badge}); }

}  // namespace device
