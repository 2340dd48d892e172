// push_notifications.h
// Reminders that the device shows while the game is closed or in the background. The desktop keeps
// the list and shows nothing.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/numbers/random.h"
#include "base/time/clock.h"
#include "device/reminders/oru_notification.h"
#include "device/system/orupubfun.h"

namespace device {

struct PushMessageItem {
  std::string key;  // what the caller knows it by
  int time = 0;     // seconds from the moment of planning
  std::string info, title, name;
  int badge = 0;  // its number since the last clearing
};

class PushNotifications {
 public:
  // Cancels what earlier runs planned: nobody else would.
  PushNotifications(const platform::app::DeviceFacts& facts, const base::Clock& clock,
                    base::Random& random, OruNotification& notifications, orupubfun& services);

  // The reminder's key; nothing when the device refused it.
  std::optional<std::string> AddPushMessage(int time, std::string_view info,
                                            std::string_view title = "青铃兄弟");
  // Clears every reminder.
  void DltPushMessage();
  // Null when there is none.
  const PushMessageItem* GetPushMessage(std::string_view key) const;

 private:
  void CancelEarlierRuns();
  // Hands it to the device.
  bool Plan(const PushMessageItem& item);

  const platform::app::DeviceFacts& facts_;
  const base::Clock& clock_;
  base::Random& random_;
  OruNotification& notifications_;
  orupubfun& services_;
  std::vector<PushMessageItem> items_;  // by time
  int badge_ = 0;
};

}  // namespace device
