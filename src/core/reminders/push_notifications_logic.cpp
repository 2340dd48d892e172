/*
 * Turns the player's leaving into a list of reminders and hands them to the device, and calls
 * DltPushMessage when he comes back. OnLife hears the application's life events and lets Leave run
 * once for each absence. Leave gathers the tables, the player's data and the server's time for
 * Plan, which touches no device and so depends on its arguments and the device's time zone alone.
 * Start has to be called first, since it registers OnLife.
 */
#include "core/reminders/push_notifications_logic.h"

#include <algorithm>
#include <array>

#include "base/numbers/rounding.h"
#include "base/text/text.h"
#include "base/time/dates.h"
#include "core/ground.h"
#include "core/player/player.h"
#include "core/player/server_clock.h"
#include "device/device.h"
#include "device/reminders/push_notifications.h"
#include "device/system/native_application_manager.h"

namespace core {

using base::Value;

namespace {

constexpr int kHour = 3600, kDay = 24 * kHour, kWeek = 7;
constexpr int kSoonest = kHour;             // after which stamina is spoken of
constexpr int kLater[] = {7, 19, 33};       // hours, and again
constexpr int kBusyDay = 30, kNewDays = 7;  // who plays much, and who is new

// "a:h:m:s": the first field, and the other three as seconds.
struct DelayTime {
  explicit DelayTime(const Value& text) {
    const std::string fields = text.toText();
    std::array<int, 4> numbers{};
    const auto parts = base::Split(fields, ":");
    // Fields that are absent stay 0 and those after the fourth are ignored. "1:20:30:0" gives
    // first = 1 and seconds = 20 * 3600 + 30 * 60 = 73800.
    for (std::size_t i = 0; i < std::min(parts.size(), numbers.size()); ++i) {
      numbers[i] = Value(parts[i]).toInt();
    }
    first = numbers[0];
    seconds = numbers[1] * kHour + numbers[2] * 60 + numbers[3];
  }
  int first, seconds;
};

// When it is, by the device's calendar.
struct Now {
  explicit Now(double ms) : ms(ms) {
    const base::DateFields date = base::LocalFields(ms);
    midnight = date.hour * kHour + date.minute * 60 + date.second;
    weekday = date.weekday;
  }
  double ms;     // since 1970
  int midnight;  // seconds since then
  int weekday;   // 0 = Sunday
};

// Seconds until stamina is full.
double FullAfter(const Value& rules, const Value& player, double now) {
  // With 10 points missing, an intavalTime of 300 and the last point added 120 seconds ago, this
  // gives 10 * 300 - 120 = 2880. It can be negative when stamina is full.
  const double missing = player["maxTl"].toInt() - player["tl"].toInt();
  const double since = (now - base::ParseServerTime(player["lastaddTime"].textOr(""))) / 1000;
  return missing * rules["intavalTime"].toInt() - since;
}

}  // namespace

std::vector<PushNotificationsLogic::Reminder> PushNotificationsLogic::Plan(
    const Value& texts, const Value& rules, const Value& player, std::int64_t ms,
    base::Random& random) {
  std::vector<Reminder> plan;
  const auto add = [&plan](double seconds, const Value& text) {
    // A negative delay means that the moment has passed, so the reminder is dropped; the entries
    // below rely on this instead of testing for it themselves.
    if (seconds >= 0 && !text.isNothing()) plan.push_back({base::Cut(seconds), text.toText()});
  };
  const auto each = [&texts](const char* group, auto entry) {
    const Value& times = texts[group]["delayTime"];
    for (std::size_t i = 0; i < times.size(); ++i) {
      entry(DelayTime(times[i]), texts[group]["delayMsg"][i]);
    }
  };
  const Now now{double(ms)};
  const int days = player["analytics"]["days"].toInt();
  const Value& full = texts["tiliFull"];
  // The size test also keeps random.below from being called with 0.
  if (full.size() > 0 && player["analytics"]["todayGetCityTimeTimes"].toInt() < kBusyDay) {
    const double after = FullAfter(rules, player, now.ms);
    // Never sooner than an hour: 2880 seconds become 3600. Each reminder draws its own text, so
    // one may come up twice.
    add(after > kSoonest ? after : kSoonest, full[random.below(int(full.size()))]);
    for (const int hours : kLater) add(hours * kHour, full[random.below(int(full.size()))]);
  }
  each("leaveMsg", [&](DelayTime time, const Value& text) {
    add(double(time.first) * kDay + time.seconds, text);
  });
  each("newGames", [&](DelayTime time, const Value& text) {
    // On day 3 an entry for 4 gives 4 + 1 - 3 = 2, the day after tomorrow. Taking off the seconds
    // since midnight turns a time of day into a delay from now.
    const int day = time.first + 1 - days;
    if (days <= kNewDays && day >= 0) add(day * kDay + time.seconds - now.midnight, text);
  });
  each("clockMsg", [&](DelayTime time, const Value& text) {
    // The remainder makes 7 a Sunday, which is 0 here. On a Wednesday (3) that gives (0 - 3 + 7) %
    // 7 = 4 days.
    int day = time.first == 0 ? 0 : (time.first % kWeek - now.weekday + kWeek) % kWeek;
    // An entry for "today" is not moved on: once its time has passed, its delay is negative and
    // `add` drops it.
    if (time.first != 0 && day == 0 && time.seconds < now.midnight) day = kWeek;  // next week's
    add(day * kDay + time.seconds - now.midnight, text);
  });
  return plan;
}

void PushNotificationsLogic::Start() {
  isPush_ = false;
  game_.ground.device.life.AddFun({this, &PushNotificationsLogic::OnLife});
  game_.ground.device.reminders.DltPushMessage();
}

void PushNotificationsLogic::OnLife(base::Event& event) {
  if (event.type == "activate") {
    isPush_ = false;
    game_.ground.device.reminders.DltPushMessage();
  } else if (event.type == "deactivate" || event.type == "exiting") {
    // Leaving may bring both "deactivate" and "exiting"; the exchange lets only the first of them
    // plan, until "activate" clears the flag.
    if (!std::exchange(isPush_, true)) Leave();
  }
}

void PushNotificationsLogic::Leave() {
  const Value& texts = game_.tables["localPubinfo"]["push"]["msgObj"];
  const Value& player = game_.player.account.data();
  if (!game_.session.isLogin || !texts.isRecord() || !player.isRecord()) return;
  for (const Reminder& each :
       Plan(texts, game_.tables.pubinfo(), player, game_.clock.GetTime(), game_.ground.random)) {
    game_.ground.device.reminders.AddPushMessage(each.seconds, each.text);
  }
}

}  // namespace core
