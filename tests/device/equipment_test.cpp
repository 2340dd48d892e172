// How the screen is laid out, what the device can do and which one it is.
#include <gtest/gtest.h>

#include "device/screen/performance_tier.h"
#include "device/screen/screen_metrics.h"
#include "device/system/device_id.h"

namespace device {
namespace {

// Checks the rules by which a screen is laid out, a device is put into a tier and an installation
// gets its id. The first two are plain functions tested with tables of cases. The id depends on
// what is stored, so the steps of its test build on each other and cannot be reordered.
TEST(ScreenMetrics, UseAScreenAsItIsOnlyInsideTheDesignedRange) {
  const Size build{1136, 640}, max{1280, 800};
  struct Case {
    Size real, game;
    double scale;
  };
  // Outside the range the smaller of the two ratios counts. For 1920 by 1080 that is 1080 / 640 =
  // 1.6875, and 1920 / 1.6875 = 1137.8 is cut to 1137.
  for (const auto& [real, game, scale] :
       {Case{{1136, 640}, {1136, 640}, 1}, Case{{1280, 800}, {1280, 800}, 1},
        Case{{2048, 1536}, {1136, 852}, 2048.0 / 1136},
        Case{{1920, 1080}, {1137, 640}, 1080.0 / 640},
        Case{{800, 480}, {1136, 681}, 800.0 / 1136}}) {
    const ScreenMetrics metrics = ScreenMetrics::Of(real, build, max);
    EXPECT_EQ(metrics.gameSize, game);
    EXPECT_DOUBLE_EQ(metrics.minScale, scale);
    // Because the game size is cut to whole numbers, each axis has a scale of its own that makes
    // up for it, here 1920 / 1137. Together they fill the screen exactly.
    EXPECT_NEAR(metrics.gameScale.width * game.width, real.width, 1e-9);
    EXPECT_NEAR(metrics.gameScale.height * game.height, real.height, 1e-9);
    EXPECT_EQ(metrics.stelvoSize.width, std::max(real.width, game.width));
  }
}

TEST(PerformanceTier, RisesWithMemoryAndModel) {
  for (const auto& [memory, tier] : {std::pair{768, -1}, {1000, 0}, {2000, 1}, {2560, 2}}) {
    EXPECT_EQ(TierOfAndroid(memory), tier) << memory;
  }
  // A model without a number, or none at all, gets the middle tier instead of being refused.
  for (const auto& [model, tier] : {std::pair{"iPhone3,1", -1},
                                    {"iPhone5,2", 2},
                                    {"iPad1,1", -1},
                                    {"iPad4,1", 1},
                                    {"iPad5,3", 2},
                                    {"iPod5,1", 1},
                                    {"iPhone", 1},
                                    {"x iPhone iPod4", -1},
                                    {"", 1}}) {
    EXPECT_EQ(TierOfIos(model), tier) << model;
  }
}

TEST(PerformanceTier, IsHighOnDesktopsThatCanDrawAFight) {
  // With false, 2 is enough for the highest tier; with true, 4 is not but 8 is.
  EXPECT_EQ(TierOfDesktop(false, 2), DEVICE_HIGH);
  EXPECT_EQ(TierOfDesktop(true, 8), DEVICE_HIGH);
  EXPECT_EQ(TierOfDesktop(true, 4), DEVICE_NOMAL);
  EXPECT_EQ(MostPixelsOfPlay(DEVICE_HIGH), 1136 * 640) << "the usual window stays as it is";
  EXPECT_EQ(MostPixelsOfPlay(DEVICE_LOW), 852 * 480);
}

TEST(DeviceId, IsMadeOnceAndKept) {
  platform::storage::Folder folder(std::getenv("SAFEHOUSE_STORAGE"));
  platform::storage::SecretStore secrets(folder);
  // Makes a new DeviceId for each question, so an id that stays the same must come from the store.
  const auto get = [&](const std::string& address) { return DeviceId(secrets).Get(address); };
  EXPECT_EQ(get("a0b1"), "a0b1");
  const std::string made = get("020000000000");
  EXPECT_TRUE(made.starts_with("ios7:")) << made;
  // Five characters are the prefix, which leaves 11 or 12 for the rest.
  EXPECT_GE(made.size(), 16u);
  EXPECT_LE(made.size(), 17u);
  EXPECT_EQ(get(""), made);
  // This stored id is not accepted; a new one takes its place.
  secrets.Set("com.oru.tvqe", "ios7:7cbb06693a42");
  EXPECT_NE(get("").find("ios7:"), std::string::npos);
  EXPECT_NE(get(""), "ios7:7cbb06693a42");

  // No room: no id, and the next call tries again.
  secrets.Remove("com.oru.tvqe");
  folder.Remove("secrets");
  // A plain file where the store keeps its data makes writing fail.
  folder.Write("secrets", "in the way");
  EXPECT_EQ(get(""), "");
  folder.Remove("secrets");
  const std::string other = get("");
  EXPECT_NE(other, made);
  EXPECT_EQ(get(""), other);
}

}  // namespace
}  // namespace device
