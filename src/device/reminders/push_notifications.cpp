/*
 * Plans reminders with the device and keeps a list of those it accepted. iOS goes through
 * `notifications_` and knows a reminder by its key; Android goes through `services_` and knows it
 * by its number, `badge`. Other systems get the list alone. Clearing empties the list and starts
 * the numbers at 0 again.
 */
#include "device/reminders/push_notifications.h"

#include <algorithm>
#include <limits>

namespace device {
namespace {

constexpr const char* kSound = "res/sound/notifi.wav";
// Alarms are known only by their numbers, which begin at 0 in each run.
constexpr int kMostReminders = 64;

}  // namespace

PushNotifications::PushNotifications(const platform::app::DeviceFacts& facts,
                                     const base::Clock& clock, base::Random& random,
                                     OruNotification& notifications, orupubfun& services)
    : facts_(facts),
      clock_(clock),
      random_(random),
      notifications_(notifications),
      services_(services) {
  CancelEarlierRuns();
}

void PushNotifications::CancelEarlierRuns() {
  if (facts_.ios()) notifications_.cancelAllLocalNotifications();
  if (!facts_.android()) return;
  // The list of an earlier run is gone, so its alarms are cancelled by trying the numbers 0 to 63.
  for (int id = 0; id < kMostReminders; ++id) services_.ClearlarmNotify(id);
}

std::optional<std::string> PushNotifications::AddPushMessage(int time, std::string_view info,
                                                             std::string_view title) {
  PushMessageItem item;
  // At 5000 ms with a random 42 the name is "500042", and for a time of 60 the key is "60500042".
  // The random part keeps apart reminders of the same millisecond.
  item.name = std::to_string(clock_.epochMs()) + std::to_string(random_.below(100'000));
  item.key = std::to_string(time) + item.name;
  item.time = time;
  item.info = info;
  item.title = title;
  item.badge = badge_;
  if (!Plan(item)) return std::nullopt;
  // Counted after success alone, so a refused reminder leaves its number to the next one.
  ++badge_;
  // Behind those of the same time, so equal ones stay in the order of planning.
  const auto place = std::ranges::upper_bound(items_, time, {}, &PushMessageItem::time);
  return items_.insert(place, std::move(item))->key;
}

bool PushNotifications::Plan(const PushMessageItem& item) {
  if (facts_.ios()) {
    notifications_.cancelLocalNotification(item.key);
    return notifications_.showNotification(item.info, item.time, item.name, item.key,
                                           static_cast<std::uint32_t>(item.badge), "Launch",
                                           kSound);
  }
  if (!facts_.android()) return true;
  // Alarms reach 24 days; the extension answers nothing when all is well.
  const int ms = std::min(item.time, std::numeric_limits<int>::max() / 1000) * 1000;
  // An empty answer means success. The seconds were capped at 2'147'483, so that a thousand times
  // as much still fits an int.
  return services_.alarmNotify(ms, item.title, item.title, item.info, item.badge, "").empty();
}

void PushNotifications::DltPushMessage() {
  badge_ = 0;
  if (items_.empty()) return;
  if (facts_.ios()) notifications_.cancelAllLocalNotifications();
  while (!items_.empty()) {
    if (facts_.android()) services_.ClearlarmNotify(items_.back().badge);
    items_.pop_back();
  }
}

const PushMessageItem* PushNotifications::GetPushMessage(std::string_view key) const {
  const auto found = std::ranges::find(items_, key, &PushMessageItem::key);
  // Points into the list: the next reminder added or a clearing may make it invalid.
  return found == items_.end() ? nullptr : &*found;
}

}  // namespace device
