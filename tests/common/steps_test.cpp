/*
 * Checks a runner of named steps that wait for one another. Each noted step writes its name when
 * it begins and a dot when it is finished, so the text shows the order of both.
 */
#include "common/steps.h"

#include <gtest/gtest.h>

namespace {

using common::Steps;

struct Road : testing::Test {
  Steps steps{"test"};
  std::string told;
  std::function<void()> answer;

  Steps::Step Note(const char* name, std::vector<std::string_view> after) {
    return {name, std::move(after), [this, name] { told += name; }, [this] { told += "."; }};
  }
};

TEST_F(Road, EachStepBeginsWhenAllThatItWaitsForAreDone) {
  EXPECT_FALSE(steps.isDone("a"));
  // Both a and b begin at once, in the order of the list, while c needs both. Finishing a twice
  // adds one dot only, and d begins after c although "unknown" is no step.
  steps.Begin({Note("c", {"a", "b"}), Note("a", {}), Note("b", {}), Note("d", {"c", "unknown"})});
  EXPECT_EQ(told, "ab");
  steps.Finish("b");
  steps.Finish("unknown");
  EXPECT_EQ(told, "ab.");
  EXPECT_FALSE(steps.isDone("c"));
  steps.Finish("a");
  steps.Finish("a");
  EXPECT_EQ(told, "ab..c");
  steps.Finish("c");
  EXPECT_EQ(told, "ab..c.d");
}

TEST_F(Road, WhoeverLeavesOrBeginsAnewHearsNoOldAnswer) {
  const Steps::Step waits{"wait", {}, [this] { answer = steps.Ending("wait"); }};
  steps.Begin({waits, Note("next", {"wait"})});
  // An ending belongs to the round in which it was made, so this one has no effect after the next
  // Begin.
  const auto old = answer;
  steps.Begin({waits, Note("next", {"wait"})});
  old();
  EXPECT_EQ(told, "");
  answer();
  EXPECT_EQ(told, "next");

  // A step may begin all anew.
  steps.Begin({{"again", {}, [this] { steps.Begin({Note("other", {})}); }}, Note("gone", {})});
  EXPECT_EQ(told, "nextother");
  steps.Begin({waits, Note("next", {"wait"})});
  steps.Leave();
  answer();
  steps.Finish("wait");
  EXPECT_EQ(told, "nextother");
}

}  // namespace
