#include "base/time/dates.h"

#include <fmt/format.h>

#include "base/numbers/random.h"

namespace base {
namespace {

std::string Utc(double moment) {
  if (std::isnan(moment)) return "NaN";
  const DateFields f = UtcFields(moment);
  return fmt::format("{}-{}-{} {}:{}:{}.{} {}", f.year, f.month, f.day, f.hour, f.minute, f.second,
                     f.ms, f.weekday);
}

TEST(Dates, ServerTimesAreReadAtFixedPlaces) {
  const std::pair<const char*, const char*> kCases[] = {
      {"2014-05-06 12:30:45", "2014-5-6 12:30:45.0 2"},
      {"2014/05/06T12.30.45 and more", "2014-5-6 12:30:45.0 2"},
      {"2014-05-06", "2014-5-6 0:0:0.0 2"},
      {"2014-13-00", "2014-12-31 0:0:0.0 3"},
      {"2000-02-29 23:59:60", "2000-3-1 0:0:0.0 3"},
      {"2014-5-6", "NaN"},
      {"soon", "NaN"},
  };
  for (const auto& [text, fields] : kCases) EXPECT_EQ(Utc(ParseServerTime(text)), fields) << text;
}

TEST(Dates, FieldsBeforeTheEpochAndBack) {
  EXPECT_EQ(Utc(-0.5), "1969-12-31 23:59:59.999 3");
  EXPECT_EQ(UtcFields(ParseServerTime("soon")).year, 1970);
  EXPECT_GT(LocalFields(std::numeric_limits<double>::infinity()).year, 9999);
  for (const std::int64_t moment : {std::int64_t(-1), std::int64_t(1'767'225'600'123)}) {
    EXPECT_EQ(UtcMoment(UtcFields(moment)), moment);
  }
}

TEST(Random, TheSameSeedGivesTheSameRun) {
  Random random(0);
  EXPECT_EQ(random.next(), 0.8833108082136426);
  EXPECT_EQ(random.next(), 0.43152799704850997);
  EXPECT_EQ(random.next(), 0.026433771592597743);
  EXPECT_EQ(random.below(0), 0);
  EXPECT_EQ(random.below(-3), 0);
  EXPECT_EQ(random.Branch("world").next(), Random(0).Branch("world").next());
  EXPECT_NE(random.Branch("world").next(), random.Branch("hub").next());
}

}  // namespace
}  // namespace base
