/*
 * Checks which stage follows the furthest one won, and which stages are closed to the player.
 * Every case goes through getNextLevel and checkLock with the same chapter table, whose stage
 * counts and locks are deliberately uneven.
 */
#include "common/rules/story_rules.h"

#include <gtest/gtest.h>

#include "base/codec/json.h"

namespace common {
namespace {

TEST(StoryRulesTest, TheFurthestStageOpensTheNextOne) {
  const auto chapters = base::ParseJson(
      R"({"num":3,"group0":{"num":3,"instance":{"instance0":{},"instance1":{},"instance2":{}}},
          "group1":{"num":2,"instance":{"instance0":{},"instance1":{"lock":"1"}}},
          "group2":{"num":20000000,"instance":{"instance0":{}}}})");
  // The record names the last stage won: after stage 1 of chapter 0 comes stage 2, and after stage
  // 2, the last of three, chapter 1 begins. Numbers may come as text, and no record or a stage of
  // -1 means the very beginning.
  const struct {
    const char* war;
    StagePlace next;
    std::vector<StagePlace> open, closed;
  } cases[] = {
      {"null", {0, 0}, {{0, 0}}, {{0, 1}, {1, 0}}},
      {R"({"now_g":"0","now_i":"-1"})", {0, 0}, {{0, 0}}, {{0, 1}, {1, 0}}},
      {R"({"now_g":"0","now_i":"1"})", {0, 2}, {{0, 2}}, {{1, 0}}},
      {R"({"now_g":"0","now_i":"2"})", {1, 0}, {{0, 1}, {1, 0}}, {{1, 1}, {2, 0}}},
      {R"({"now_g":1,"now_i":0})", {1, 1}, {{1, 0}}, {{1, 1}}},  // closed by the table
      {R"({"now_g":2,"now_i":0})", {2, 0}, {{2, 0}}, {}},        // the last one stays the next
      {R"({"now_g":9,"now_i":4})", {2, 0}, {{2, 0}}, {}},        // his server knows more chapters
  };
  for (const auto& [text, next, open, closed] : cases) {
    const auto war = base::ParseJson(text);
    EXPECT_EQ(getNextLevel(chapters, war), next) << text;
    for (const StagePlace stage : open) EXPECT_FALSE(checkLock(chapters, war, stage)) << text;
    // Being next is not enough: stage 1 of chapter 1 stays closed because of its own lock in the
    // table.
    for (const StagePlace stage : closed) EXPECT_TRUE(checkLock(chapters, war, stage)) << text;
  }
  EXPECT_EQ(StageCount(chapters, 2), 1) << "a count is believed as far as there are stages";
}

}  // namespace
}  // namespace common
