#include "base/value/value.h"

#include <cmath>
#include <limits>

#include "base/codec/json.h"
#include "base/numbers/random.h"
#include "base/numbers/rounding.h"
#include "base/text/bytes.h"

namespace base {
namespace {

const double kNaN = std::numeric_limits<double>::quiet_NaN();
const double kInfinity = std::numeric_limits<double>::infinity();

// NaN equals NaN, and 0 differs from -0.
void ExpectNumber(double expected, double actual, std::string_view what) {
  if (std::isnan(expected)) {
    EXPECT_TRUE(std::isnan(actual)) << what << " gives " << actual;
  } else {
    EXPECT_EQ(expected, actual) << what;
    EXPECT_EQ(std::signbit(expected), std::signbit(actual)) << what;
  }
}

Value Json(std::string_view text) { return ParseJson(text); }

TEST(Value, ReadsWhatIsMissingAsNone) {
  const Value v = Json(R"({"roles":{"role0":{"level":7,"items":[1,{"id":"a"}]}}})");
  EXPECT_EQ(v["roles"]["role0"]["level"].toInt(), 7);
  EXPECT_EQ(v["roles"]["role1"]["level"].toInt(), 0);
  EXPECT_EQ(v["roles"]["role0"]["items"][1]["id"].text(), "a");
  EXPECT_TRUE(v["roles"]["role0"]["items"]["01"].isNone());
  EXPECT_EQ(v["roles"]["role0"]["items"]["0"].toInt(), 1);
  EXPECT_EQ(v["roles"].keys(), std::vector<std::string>{"role0"});
}

TEST(Value, RecordsKeepTheOrderInWhichKeysWereFirstSet) {
  Value v = Value::Record();
  for (int i = 30; i > 0; --i) v.Set(i, i);
  v.Set("7", "again");
  v.Remove("30");
  v.Set("30", 1);
  v.Remove("20");
  std::vector<std::string> expected;
  for (int i = 29; i > 0; --i) {
    if (i != 20) expected.push_back(std::to_string(i));
  }
  expected.push_back("30");
  EXPECT_EQ(v.keys(), expected);
  for (const auto& [key, value] : v.entries()) EXPECT_TRUE(v[key].same(value));
  EXPECT_EQ(v[7].text(), "again");
}

// It grows and shrinks past the number of keys from which it looks them up.
TEST(Value, ARecordDoesAsAPlainListThroughAnyChanges) {
  using Members = std::vector<std::pair<std::string, int>>;
  Random random(1);
  Value record = Value::Record(), copied;
  Members plain;
  for (int step = 0; step < 50'000; ++step) {
    const std::string key = "p" + std::to_string(random.below(18));
    const auto known = std::ranges::find(plain, key, &Members::value_type::first);
    const bool grows = step / 40 % 2 == 0;
    if (random.below(10) < (grows ? 8 : 2)) {
      record.Set(key, step);
      known == plain.end() ? void(plain.emplace_back(key, step)) : void(known->second = step);
    } else {
      ASSERT_EQ(record.Remove(key), known != plain.end()) << "step " << step;
      if (known != plain.end()) plain.erase(known);
    }
    if (random.below(20) == 0) copied = std::exchange(record, record.Clone());  // keys are shared
    Members found;
    for (const auto& [name, value] : record.entries())
      found.emplace_back(name, record[name].toInt());
    ASSERT_EQ(found, plain) << "step " << step;
  }
}

TEST(Value, RowsThatShareTheirKeysChangeAlone) {
  Value rows = Json(R"([{"id":1,"n":2},{"id":3,"n":4},{"id":5,"n":6,"more":7},{"id":8,"id":9}])");
  rows[1].Clone();
  Value row = rows[1];
  row.Set("new", 1);
  row.Remove("id");
  EXPECT_EQ(WriteJson(rows),
            R"([{"id":1,"n":2},{"n":4,"new":1},{"id":5,"n":6,"more":7},{"id":9}])");
}

TEST(Value, ListsGrowWithinBoundsAndCloseGaps) {
  Value list = Value::List({1, 2});
  EXPECT_TRUE(list.Set(4, 5));
  EXPECT_FALSE(list.Set(1'000'000, 5));
  EXPECT_FALSE(list.Set(-1, 5));
  EXPECT_FALSE(list.Set("x", 5));
  EXPECT_TRUE(list[3].isNone());
  list.Remove("0");
  EXPECT_EQ(WriteJson(list), "[2,null,null,5]");
  EXPECT_FALSE(Value(5).Set("a", 1));
}

TEST(Value, EveryHolderSeesAChangeACloneDoesNot) {
  Value shared = Value::Record({{"n", 1}, {"text", "longer than fourteen bytes"}});
  Value tree = Value::List({shared, shared, MakeRef<Bytes>(std::string_view("ab"))});
  const Value copy = tree.Clone();
  shared.Set("n", 2);
  EXPECT_EQ(tree[0]["n"].toInt(), 2);
  EXPECT_EQ(copy[0]["n"].toInt(), 1);
  EXPECT_TRUE(copy[0].same(copy[1]));
  EXPECT_FALSE(copy[2].same(tree[2]));
  EXPECT_EQ(copy[2].toText(), "ab");
}

TEST(Value, DeepTreesAreFreedAndCopiedWithoutStack) {
  Value deep = Value::List();
  for (int i = 0; i < 300'000; ++i)
    deep = i % 2 ? Value::List({deep}) : Value::Record({{"a", deep}});
  Value copy = deep.Clone();
  deep = Value();
  EXPECT_EQ(copy.size(), 1u);
  EXPECT_FALSE(WriteJson(copy));
}

TEST(Value, ConvertsToBoolNumberAndText) {
  Value loop = Value::List({1});
  loop.Push(loop);
  const struct {
    Value value;
    bool truth;
    double number;
    std::string text;
  } cases[] = {
      {Value(), false, kNaN, "undefined"},
      {nullptr, false, 0, "null"},
      {false, false, 0, "false"},
      {true, true, 1, "true"},
      {-0.0, false, -0.0, "0"},
      {kNaN, false, kNaN, "NaN"},
      {-12.50, true, -12.5, "-12.5"},
      {"", false, 0, ""},
      {"0", true, 0, "0"},
      {"a text of more than 14 bytes", true, kNaN, "a text of more than 14 bytes"},
      {Value::List(), true, 0, ""},
      {Value::List({5}), true, 5, "5"},
      {Value::List({1, nullptr, Value::List({2, "a"}), Value()}), true, kNaN, "1,,2,a,"},
      {loop, true, kNaN, "1,"},
      {Value::Record(), true, kNaN, "[object Object]"},
      {MakeRef<Bytes>(std::string_view("12")), true, 12, "12"},
      {Value::FunctionOf({}), true, kNaN, "[function]"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(c.value.toBool(), c.truth) << c.text;
    ExpectNumber(c.number, c.value.toNumber(), c.text);
    EXPECT_EQ(c.value.toText(), c.text);
  }
  loop.Clear();
  EXPECT_EQ(Value().textOr("x") + Value(nullptr).textOr("y") + Value("").textOr("z"), "xy");
  EXPECT_EQ(Value("12px").intOr(3), 0);
}

TEST(Value, ReadsNumbersFromText) {
  const struct {
    std::string_view text;
    double number;
  } cases[] = {
      {"12", 12},
      {" 12 ", 12},
      {"012", 12},
      {"+12", 12},
      {"3.70", 3.7},
      {"3.", 3},
      {".5", 0.5},
      {"1e3", 1000},
      {"1E-2", 0.01},
      {"", 0},
      {"  ", 0},
      {"-0", -0.0},
      {"0x1F", 31},
      {"0X1f", 31},
      {"-0x10", kNaN},
      {"0x", kNaN},
      {"12px", kNaN},
      {"1,5", kNaN},
      {"1 2", kNaN},
      {"1.2.3", kNaN},
      {"#ff0000", kNaN},
      {"true", kNaN},
      {"null", kNaN},
      {"0b1", kNaN},
      {"1_0", kNaN},
      {"inf", kNaN},
      {"nan", kNaN},
      {".", kNaN},
      {"1e", kNaN},
      {"-", kNaN},
      {"Infinity", kInfinity},
      {"-Infinity", -kInfinity},
      {"1e999", kInfinity},
      {"-1e-999", -0.0},
  };
  for (const auto& c : cases) ExpectNumber(c.number, TextToNumber(c.text), c.text);

  ExpectNumber(12, ParseInt("12px"), "12px");
  ExpectNumber(-31, ParseInt(" -0x1Fg"), "-0x1Fg");
  ExpectNumber(8, ParseInt("08"), "08");
  ExpectNumber(5, ParseInt("101", 2), "101");
  ExpectNumber(kNaN, ParseInt("abc"), "abc");
  ExpectNumber(3.7, ParseReal("3.7.1"), "3.7.1");
  ExpectNumber(1, ParseReal("1e"), "1e");
  ExpectNumber(kNaN, ParseReal(""), "");
}

TEST(Value, WritesNumbersAsText) {
  const struct {
    double number;
    std::string_view text;
  } cases[] = {
      {5.0, "5"},
      {33.30, "33.3"},
      {0.1 + 0.2, "0.30000000000000004"},
      {-0.0, "0"},
      {-12.50, "-12.5"},
      {1e20, "100000000000000000000"},
      {1e21, "1e+21"},
      {0.000001, "0.000001"},
      {1.5e-7, "1.5e-7"},
      {-1e-7, "-1e-7"},
      {-kInfinity, "-Infinity"},
      {123456789012345680.0, "123456789012345680"},
      {1234567890123456.5, "1234567890123456.5"},
      {5e-324, "5e-324"},
  };
  for (const auto& c : cases) EXPECT_EQ(NumberToText(c.number), c.text);

  const struct {
    double number;
    int decimals;
    std::string_view text;
  } fixed[] = {
      {12.5, 2, "12.50"},
      {5, 2, "5.00"},
      {33.3333, 1, "33.3"},
      {0.125, 2, "0.13"},
      {0.5, 0, "1"},
      {-2.5, 0, "-3"},
      {1.005, 2, "1.00"},
      {1.45, 1, "1.4"},
      {-0.001, 2, "0.00"},
      {2.4999999999999996, 0, "2"},
      {3.4999999999999996, 0, "3"},
      {1e21, 1, "1000000000000000000000.0"},
      {kNaN, 2, "NaN"},
  };
  for (const auto& c : fixed) EXPECT_EQ(FixedText(c.number, c.decimals), c.text) << c.number;
}

TEST(Value, CutsAndRoundsToWholeNumbers) {
  const struct {
    Value value;
    std::int32_t whole;
  } cases[] = {
      {3.9, 3},
      {"3.9", 3},
      {-3.9, -3},
      {true, 1},
      {Value(), 0},
      {"0x1F", 31},
      {" 7 ", 7},
      {2147483648.0, -2147483647 - 1},
      {-2147483649.0, 2147483647},
      {4294967297.0, 1},
      {1e20, 1661992960},
      {4294967295.0, -1},
      {kInfinity, 0},
      {"abc", 0},
  };
  for (const auto& c : cases) EXPECT_EQ(c.value.toInt(), c.whole) << c.value.toText();
  EXPECT_EQ(Value(-1).toUInt32(), 0xFFFFFFFFu);
  EXPECT_EQ(Value(1e30).toInt64(), std::numeric_limits<std::int64_t>::max());
  EXPECT_EQ(Value(1700000000000.5).toInt64(), 1700000000000);

  const struct {
    double x;
    int cut, floor, ceil, round, half;
  } rounded[] = {{2.5, 2, 2, 3, 3, 1},
                 {-2.5, -2, -3, -2, -2, -1},
                 {7.9, 7, 7, 8, 8, 3},
                 {-7.9, -7, -8, -7, -8, -4},
                 {-7, -7, -7, -7, -7, -4},
                 {kNaN, 0, 0, 0, 0, 0},
                 {0.49999999999999994, 0, 0, 1, 0, 0}};
  for (const auto& c : rounded) {
    const int actual[] = {Cut(c.x), FloorInt(c.x), CeilInt(c.x), RoundInt(c.x), Half(c.x)};
    const int expected[] = {c.cut, c.floor, c.ceil, c.round, c.half};
    EXPECT_TRUE(std::equal(actual, actual + 5, expected)) << c.x;
  }
  EXPECT_EQ(RoundTo(33.35, 1), 33.4);
  EXPECT_EQ(RoundTo(100.0 / 3, 1), 33.3);
}

TEST(Value, ComparesAndAddsAcrossKinds) {
  const Value list = Value::List({1});
  const struct {
    Value a, b;
    bool equal;
  } equal[] = {
      {"0", 0, true},           {"9000", 9000, true},
      {true, 1, true},          {true, "1", true},
      {nullptr, 0, false},      {"", 0, true},
      {"a", "A", false},        {kNaN, kNaN, false},
      {Value(), nullptr, true}, {list, Value::List({1}), false},
      {list, list, true},       {list, 1, true},
      {list, "1", true},        {Value::Record(), "[object Object]", true},
  };
  for (const auto& c : equal) {
    EXPECT_EQ(LooseEqual(c.a, c.b), c.equal) << c.a.toText() << " and " << c.b.toText();
    EXPECT_EQ(LooseEqual(c.b, c.a), c.equal) << c.b.toText() << " and " << c.a.toText();
  }
  EXPECT_TRUE(Less("role10", "role2"));
  EXPECT_FALSE(Less("10", 9));
  EXPECT_TRUE(Less("😀", "\uFF01"));  // a pair of units comes before U+FF01
  EXPECT_TRUE(LessEqual("a", "a"));
  EXPECT_FALSE(LessEqual(Value(), 1));
  EXPECT_EQ(Add("5", 1).text(), "51");
  EXPECT_EQ(Add(5, true).toNumber(), 6);
  EXPECT_EQ(Add(nullptr, 1).toNumber(), 1);
  ExpectNumber(kNaN, Add(Value(), 1).toNumber(), "none + 1");
  EXPECT_EQ(ShiftRight(-5, 1), -3);
  EXPECT_EQ(ShiftLeft(1, 33), 2);
}

}  // namespace
}  // namespace base
