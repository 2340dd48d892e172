#include "base/value/value_path.h"

#include "base/codec/json.h"

namespace base {
namespace {

std::string Json(const Value& value) { return WriteJson(value).value_or("?"); }

TEST(ValuePath, WalksUntilSomethingIsMissing) {
  const struct {
    std::string_view tree, path, found;
  } cases[] = {
      {R"({"a":{"b":0}})", "a.b", "0"},    {R"({"a":0})", "a.b", "0"},
      {R"({"a":{"b":0}})", "a.c", "null"}, {R"({"a":{"b":0}})", "a..b", "null"},
      {R"({"a":[7]})", "a.0", "7"},        {"null", "a", "null"},
      {R"({"a":1})", "", R"({"a":1})"},    {R"({"a":""})", "a.b.c", "\"\""},
      {R"({"a":5})", "a.", "null"},
  };
  for (const auto& c : cases)
    EXPECT_EQ(Json(path::Get(ParseJson(c.tree), c.path)), c.found) << c.path;
}

TEST(ValuePath, MergesInPlaceAndReportsWhatChanged) {
  const struct {
    std::string_view tree, value, path, changed, after;
  } cases[] = {
      {"{}", "5", "0.gameMoney", R"(["0.gameMoney"])", R"({"0":{"gameMoney":5}})"},
      {R"({"4":{"x":1,"y":{"z":1},"w":9}})", R"({"x":1,"y":{"z":2}})", "4", R"(["4.y.z"])",
       R"({"4":{"x":1,"y":{"z":2},"w":9}})"},
      {R"({"n":5})", R"({"n":"5"})", "", R"(["n"])", R"({"n":"5"})"},
      {R"({"n":2.5})", R"({"n":2.5})", "", "[]", R"({"n":2.5})"},
      {R"({"l":[1]})", R"({"l":[1]})", "", R"(["l"])", R"({"l":[1]})"},
      {"{}", R"({"k":null})", "", R"(["k"])", R"({"k":null})"},
      {R"({"a":[1]})", "3", "a.b", R"(["a.b"])", R"({"a":{"b":3}})"},
      {"{}", "[1]", "", R"([""])", R"({"":[1]})"},
      {R"({"l":[1,2]})", R"({"1":3,"x":4})", "l", R"(["l.1"])", R"({"l":[1,3]})"},
      {R"({"l":[]})", R"({"x":4})", "l", R"(["l"])", R"({"l":{"x":4}})"},
      {"0", "1", "a", "null", "0"},
  };
  for (const auto& c : cases) {
    const Value tree = ParseJson(c.tree);
    EXPECT_EQ(Json(path::Merge(tree, ParseJson(c.value), c.path)), c.changed) << c.value;
    EXPECT_EQ(Json(tree), c.after);
  }
  const Value tree = ParseJson(R"({"2":{"a":1}})");
  EXPECT_EQ(Json(path::Merge(tree, ParseJson(R"({"a":2})"), "2", "p")), R"(["2.p.a"])");
  path::Merge(tree, tree["2"], "");
  EXPECT_EQ(Json(tree), R"({"2":{"a":2},"a":2})");
}

TEST(ValuePath, DeletesAndReplacesForEveryHolder) {
  const Value tree = ParseJson(R"({"2":{"props":{"p1":{"n":1},"p2":{"n":2}}}})");
  const Value props = tree["2"]["props"], first = props["p1"], second = props["p2"];
  EXPECT_FALSE(path::Delete(tree, "2.none.p1"));
  EXPECT_TRUE(path::Delete(tree, "2.props.p1."));
  EXPECT_EQ(Json(first) + Json(props), R"({}{"p2":{"n":2}})");
  EXPECT_FALSE(path::Replace(tree, 0, "2.props"));
  EXPECT_TRUE(path::Replace(tree, second, "2.props"));
  EXPECT_EQ(Json(tree) + Json(props), R"({"2":{"props":{"n":2}}}{})");

  const Value bag = ParseJson(R"({"items":[{"n":1},{"n":2}],"old":{"n":3},"more":1})");
  EXPECT_TRUE(path::Delete(bag, "items.0"));
  EXPECT_FALSE(path::Delete(bag, "items.0"));
  EXPECT_EQ(path::Get(bag, "items.1.n").toInt(), 2);
  EXPECT_TRUE(path::Replace(bag, Value::Record({{"kept", bag["old"]}}), "old"));
  EXPECT_EQ(Json(bag), R"({"items":[null,{"n":2}],"old":{"kept":{"n":3}},"more":1})");
  Value loop = Value::List();
  loop.Push(loop);
  path::Empty(loop);
  EXPECT_EQ(loop.size(), 0u);
}

TEST(ValuePath, WhatIsWrittenMayStandInTheTreeItself) {
  std::string many = R"({"x":{"x":{"m0":0)";
  for (int i = 1; i < 20; ++i) many += ",\"m" + std::to_string(i) + "\":0";
  const Value tree = ParseJson(many + R"(},"last":1}})");
  path::Merge(tree, tree["x"]);
  EXPECT_EQ(tree["last"].toInt(), 1);
  EXPECT_EQ(tree["x"].size(), 22u);
  const Value list = ParseJson("[[1,2]]");
  path::Overlay(list, list[0]);
  EXPECT_EQ(Json(list), "[1,2]");
}

TEST(ValuePath, WireForm) {
  for (const auto& [local, wire] : {std::pair("2.props.7", "2|props.7"), std::pair("2", "2|")}) {
    EXPECT_EQ(path::ToWire(local), wire);
    EXPECT_EQ(path::ToLocal(wire), local);
  }
  EXPECT_EQ(path::ToLocal("a.b"), "a.b");
}

TEST(ValuePath, OverlayReplacesListsAndReachesTheirElements) {
  const Value target = ParseJson(R"({"a":{"x":1},"l":[1,2,3],"m":[[1,{"k":1}]],"n":5})");
  const Value list = target["l"];
  path::Overlay(
      target, ParseJson(R"({"a":{"y":2},"l":[9],"m[0][ 1 ]":{"j":2},"new[1]":7,"n[x]":1,"n":{}})"));
  EXPECT_EQ(Json(target),
            R"({"a":{"x":1,"y":2},"l":[9],"m":[[1,{"k":1,"j":2}]],"n":{},"new":[null,7]})");
  EXPECT_TRUE(list.same(target["l"]));
  const std::string before = Json(target);
  for (const Value& odd : {Value("abc"), Value(3), Value()}) path::Overlay(target, odd);
  EXPECT_EQ(Json(target), before);
}

}  // namespace
}  // namespace base
