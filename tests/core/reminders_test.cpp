// What brings the player back, and the lines for developers.
#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <poll.h>
#include <unistd.h>

#include "base/codec/json.h"
#include "core/debug/trace_debug.h"
#include "core/reminders/push_notifications_logic.h"
#include "tests/support/hand_time.h"

namespace core {
namespace {

using base::Value;

TEST(Reminders, ComeWhenThereIsAReason) {
  // The expected hours hold for UTC, so the zone is fixed before anything is planned.
  setenv("TZ", "UTC", 1);
  tzset();
  constexpr std::int64_t kThursdayNoon = 1'767'268'800'000;  // 2026-01-01
  const Value texts = base::ParseJson(R"json({
      "tiliFull": ["full"],
      "leaveMsg": {"delayTime": ["3:0:0:0"], "delayMsg": ["leave"]},
      "newGames": {"delayTime": ["0:20:0:0", "0:9:0:0", "2:9::"], "delayMsg": ["new", "past", "third"]},
      "clockMsg": {"delayTime": ["0:11:0:0", "0:18:30:0", "4:13:0:0", "4:11:0:0", "7:12:0:0"],
                   "delayMsg": ["past", "daily", "today", "nextWeek", "sunday"]}})json");
  struct Case {
    const char *player, *planned;
  };
  // Daily 18:30 is 6.5 hours after noon, and Thursday 13:00 is one. Thursday 11:00 has passed and
  // moves on a week, 168 - 1 = 167; day 7 is Sunday, 72 hours away. The daily 11:00 that has
  // passed is left out.
  const std::string clock = "6.5daily 1today 167nextWeek 72sunday ";
  const std::string always = "72leave " + clock;
  // The 50 points missing at 360 seconds each make 18,000 seconds, hence "5full"; a player who is
  // full already is told after one hour.
  const Case cases[] = {
      {R"({"tl": 10, "maxTl": 60, "lastaddTime": "2026-01-01 12:00:00", "analytics": {"days": 8}})",
       "5full 7full 19full 33full "},
      {R"({"tl": 60, "maxTl": 60, "lastaddTime": "2026-01-01 12:00:00", "analytics": {"days": 8}})",
       "1full 7full 19full 33full "},
      {R"({"analytics": {"days": 8, "todayGetCityTimeTimes": 30}})", ""},
  };
  base::Random random(1);
  const auto plan = [&](const char* player) {
    std::string planned;
    for (const auto& each :
         PushNotificationsLogic::Plan(texts, base::ParseJson(R"({"intavalTime": 360})"),
                                      base::ParseJson(player), kThursdayNoon, random)) {
      planned += base::NumberToText(each.seconds / 3600.0) + each.text + " ";
    }
    return planned;
  };
  for (const Case& each : cases) EXPECT_EQ(plan(each.player), each.planned + always) << each.player;
  // On day 1 the newGames texts join in: 20:00 is 8 hours ahead, 9:00 is past and left out, and
  // 9:00 two days on is 48 - 3 = 45. The plan keeps the order of its groups and is not sorted by
  // time.
  EXPECT_EQ(plan(R"({"analytics": {"days": 1, "todayGetCityTimeTimes": 30}})"),
            "72leave 8new 45third " + clock);
}

TEST(Trace, LinesArriveInOrderAlsoThoseFromBeforeTheConnection) {
  HandTime time;
  const int listener = socket(AF_INET, SOCK_STREAM, 0);
  // The port stays zero, so the system picks a free one, and getsockname tells which.
  sockaddr_in at{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof at;
  ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&at), size), 0);
  ASSERT_EQ(listen(listener, 1), 0);
  getsockname(listener, reinterpret_cast<sockaddr*>(&at), &size);

  const auto trace = base::MakeRef<TraceDebug>(time, "127.0.0.1", ntohs(at.sin_port));
  trace->Print("[Map] 42");
  trace->Print("");
  const std::string now = std::to_string(time.epochMs());
  const std::string expected = now + " [Map] 42 \n" + now + " \n";
  const int host = accept(listener, nullptr, nullptr);
  std::string heard;
  char bytes[256];
  constexpr int kPatience = 20;  // real ms, then the sender has its next turn
  pollfd arrives{.fd = host, .events = POLLIN};
  // TCP may deliver the lines in pieces, so this reads until the expected length is there; 500
  // turns of 20 ms bound the wait at about ten seconds.
  for (int turn = 0; heard.size() < expected.size() && turn < 500; ++turn) {
    time.RunDue();
    if (poll(&arrives, 1, kPatience) <= 0) continue;
    // A failed recv gives -1, which would be a huge length as a size_t, so it counts as 0.
    heard.append(bytes, std::size_t(std::max<ssize_t>(recv(host, bytes, sizeof bytes, 0), 0)));
  }
  EXPECT_EQ(heard, expected);
  close(host);
  close(listener);
}

}  // namespace
}  // namespace core
