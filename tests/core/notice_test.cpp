// Who hears what on the message bus, and in which order.
#include "core/mvc/notice.h"

#include <gtest/gtest.h>

#include "tests/support/errors.h"

namespace core {
namespace {

// Checks order and repeated entries on the message bus, and what happens when listeners change it
// while a notice is under way. Write() makes listeners that add their mark and the body's text to
// one string, so a single comparison shows who heard what and when.
struct NoticeTest : testing::Test {
  Notice notice;
  std::string heard;

  Notice::Listener Write(std::string mark) {
    return [this, mark](NoticeEvent& event) { heard += mark + event.body.textOr("") + " "; };
  }
};

TEST_F(NoticeTest, ListenersKeepTheirPlace) {
  const auto a = Write("a"), b = Write("b"), c = Write("c");
  EXPECT_EQ(notice.dispatchEvent("key"), 0);
  // Copies of a Listener count as the same one: b is added twice, yet one removal leaves none.
  for (const auto& listener : {a, b, c, b}) EXPECT_EQ(notice.addEventListener("key", listener), 1);
  notice.removeEventListener("key", b);
  EXPECT_EQ(notice.hasEventListener("key", b), 0);
  EXPECT_EQ(notice.dispatchEvent("key", "1"), 1);
  // b returns to its old place between a and c, not to the end.
  notice.addEventListener("key", b);
  notice.dispatchEvent("key", "2");
  EXPECT_EQ(heard, "a1 c1 a2 b2 c2 ");
  EXPECT_EQ(notice.addEventListener("", a), 0);
  EXPECT_EQ(notice.addEventListener("key", {}), 0);
  EXPECT_EQ(notice.removeEventListener("other", a), 0);
}

TEST_F(NoticeTest, ChangesDuringADispatch) {
  const ReportedErrors errors;
  const auto late = Write("late"), removed = Write("removed");
  notice.addEventListener("key", [&](NoticeEvent& event) {
    // Ends the recursion: the inner notice reaches this listener too and would otherwise dispatch
    // again without end.
    if (event.body.text() != "outer") return;
    notice.addEventListener("key", late);
    notice.removeEventListener("key", removed);
    notice.dispatchEvent("key", "inner");
    // The exception is reported under the notice's key, and "last" still hears the outer notice.
    throw std::runtime_error("oh");
  });
  notice.addEventListener("key", removed);
  notice.addEventListener("key", Write("last"));
  notice.dispatchEvent("key", "outer");
  // The inner notice is over first, and what it brought is what later listeners find.
  EXPECT_EQ(heard, "lastinner lateinner lastinner ");
  EXPECT_EQ(errors.texts, std::vector<std::string>{"key: oh"});
}

}  // namespace
}  // namespace core
