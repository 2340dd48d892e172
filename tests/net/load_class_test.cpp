/*
 * Exercises single loads, lists loaded one by one and batches loaded side by side, with the
 * replies given by hand. Listeners note who was told what, and progress is collected as rates up
 * to 1. Equal loads share a transfer, and kept bytes are answered without a new one, which the
 * tests see from the number of requests made. Pictures are decoded by the workers and need Settle
 * before they arrive.
 */
#include "net/loads/load_class.h"

#include "platform/draw2d/texture/picture.h"
#include "tests/net/net_test.h"

namespace net {
namespace {

using base::Value;
using platform::draw2d::Bitmap;
using Texts = std::vector<std::string>;

struct LoadClassTest : NetTest {
  LoadClass loads{time, http};
  Texts told;
  std::vector<double> rates;

  LoadClass::OnComplete Take(const std::string& who) {
    return [this, who](const Value& data) {
      told.push_back(who + "=" + std::string(data.bytes()->view()));
    };
  }
  LoadClass::OnError Fail(const std::string& who) {
    return [this, who](const std::string& text) { told.push_back(who + "!" + text); };
  }
  LoadClass::OnList TakeList() {
    // A list is handed over as a whole at its end, so each entry carries its own result: the
    // error's text or the bytes.
    return [this](std::vector<LoadEntry>& entries) {
      for (const LoadEntry& entry : entries) {
        told.push_back(entry.error ? "!" + entry.errorInfo
                                   : std::string(entry.data.bytes()->view()));
      }
    };
  }
  LoadClass::OnProgress Rates() {
    return [this](double rate) { rates.push_back(rate); };
  }
};

TEST_F(LoadClassTest, EqualLoadsShareOneTransfer) {
  loads.Load(LoadClass::createUrlLoader("a"), Take("1"), Fail("1"));
  loads.Load(
      LoadClass::createUrlLoader("a"),
      [this](const Value&) { loads.Load(LoadClass::createUrlLoader("a"), Take("3"), {}); },
      Fail("2"));
  loads.Load(LoadClass::createUrlLoader("a", "other name"), Take("4"), Fail("4"));
  // The first two share one transfer; the load with another name gets its own, though the address
  // is the same.
  EXPECT_EQ(http.running(), (Texts{"a", "a"}));
  http.asked[0]->Reply("x");
  // The third load is made while the reply is being handed out. It is answered from that reply, so
  // the number of requests stays at two.
  EXPECT_EQ(told, (Texts{"1=x", "3=x"})) << "also who asks while others are told";
  EXPECT_EQ(http.asked.size(), 2u);

  // After an error, the next load is a new try.
  loads.Load(LoadClass::createUrlLoader("b"), Take("5"), [this](const std::string&) {
    // Asks again from inside the error's listener. It must not be joined to the failed transfer,
    // or it would never be answered.
    loads.Load(LoadClass::createUrlLoader("b"), Take("6"), Fail("6"));
  });
  http.last().Fail("down");
  http.last().Reply("y");
  EXPECT_EQ(told.back(), "6=y");
}

TEST_F(LoadClassTest, KeptBytesComeInsideTheCall) {
  const auto picture = platform::draw2d::EncodePng(Bitmap(3, 4));
  // The third argument has the bytes kept under "dot" for later loads.
  loads.Load(LoadClass::createUrlLoader("dot", "", true), Take("1"), {});
  http.last().Reply(picture);
  loads.Load(LoadClass::createUrlLoader("dot"), Take("2"), {});
  EXPECT_EQ(told.size(), 2u);
  int height = 0;
  const auto measure = [&](const Value& data) { height = data.hostAs<Bitmap>()->height(); };
  // Wanted as a picture this time: the kept bytes are decoded, and no second request is made.
  loads.Load(LoadClass::createLoader("dot"), measure, {});
  time.workers.Settle();
  EXPECT_EQ(height, 4);
  EXPECT_EQ(http.asked.size(), 1u);
  loads.clearBuffer("dot");
  loads.Load(LoadClass::createLoader("dot"), measure, Fail("3"), Rates());
  http.last().Receive(50, 100);
  http.last().Reply("no picture");
  time.workers.Settle();
  // Half of the bytes, 50 of 100, is told as 0.45 for a picture, and the failed decoding adds no
  // rate after it.
  EXPECT_EQ(rates, std::vector<double>{0.45});
  EXPECT_TRUE(told.back().starts_with("3!"));
}

TEST_F(LoadClassTest, AListIsLoadedOneByOne) {
  loads.LoadResourceList({LoadClass::createUrlLoader("a"), LoadClass::createUrlLoader("b"),
                          LoadClass::createUrlLoader("a")},
                         TakeList(), Rates());
  EXPECT_EQ(http.running(), Texts{"a"});
  http.last().Receive(1, 2);
  http.last().Reply("x");
  EXPECT_EQ(http.running(), Texts{"b"});
  http.last().Fail("down");
  // The second "a" needs no reply of its own; it has the "x" of the first. The failure in between
  // does not end the list.
  EXPECT_EQ(told, (Texts{"x", "!down", "x"}));
  ASSERT_EQ(rates.size(), 3u);
  // Each finished entry counts a third, the failed one too. The half-received "a" is not told.
  EXPECT_DOUBLE_EQ(rates[0], 1.0 / 3);
  EXPECT_DOUBLE_EQ(rates[1], 2.0 / 3);
  EXPECT_EQ(rates[2], 1);
}

TEST_F(LoadClassTest, AnErrorInItsProgressStopsNoList) {
  const ReportedErrors errors;
  loads.LoadBatchList({LoadClass::createUrlLoader("a"), LoadClass::createUrlLoader("a")},
                      TakeList(), [](double) { throw std::runtime_error("a bug"); });
  http.last().Reply("x");
  EXPECT_EQ(told, (Texts{"x", "x"}));
  EXPECT_EQ(errors.texts, Texts{"progress of a list: a bug"}) << "nothing after the end";
}

TEST_F(LoadClassTest, ABatchRunsThirtySideBySide) {
  std::vector<LoadEntry> entries;
  for (int i = 0; i < 40; ++i) entries.push_back(LoadClass::createUrlLoader(std::to_string(i)));
  loads.LoadBatchList(entries, TakeList());
  EXPECT_EQ(http.asked.size(), 30u);
  // Answers all but the first request. The next ten wait for the whole group of thirty, not for a
  // free place.
  for (int i = 1; i < 30; ++i) http.asked[i]->Reply("x");
  EXPECT_EQ(http.asked.size(), 30u) << "the first one is missing yet";
  http.asked[0]->Reply("x");
  EXPECT_EQ(http.asked.size(), 40u);
  for (int i = 30; i < 40; ++i) http.asked[i]->Reply("x");
  EXPECT_EQ(told, Texts(40, "x"));
  // An empty list is answered inside the call, with no entries.
  loads.LoadBatchList({}, [this](auto& list) { told = {std::to_string(list.size())}; });
  EXPECT_EQ(told, Texts{"0"});
}

}  // namespace
}  // namespace net
