#include "base/properties/properties.h"

#include "base/properties/properties_builder.h"
#include "base/properties/registry.h"

namespace base {
namespace {

struct Box : Host {
  static const PropertyTable& Properties() {
    static const PropertyTable table = PropertyTable::Of<Box>("box")
                                           .Number<&Box::width>("width")
                                           .Degrees<&Box::turn>("turn")
                                           .Whole<&Box::count>("count")
                                           .Bool<&Box::shown>("shown")
                                           .Text<&Box::label>("label")
                                           .Colour<&Box::colour>("colour")
                                           .Value<&Box::data>("data")
                                           .Number<&Box::area>("area")
                                           .Number<nullptr, &Box::SetArea>("square")
                                           .Number<&Box::secret>("secret", kNobody)
                                           .Method<&Box::Join>("join", kScript)
                                           .Method<&Box::SetLabel>("setLabel");
    return table;
  }
  const PropertyTable& properties() const override { return Properties(); }
  double area() const { return width * width; }
  void SetArea(double area) { width = static_cast<float>(std::sqrt(area)); }
  void SetLabel(std::string_view text) { label = text; }
  std::string Join(const std::string& first, int second, std::span<const Value> rest) {
    return first + std::to_string(second) + "+" + std::to_string(rest.size());
  }

  float width = 2;
  double turn = 0, secret = 1;
  int count = 0;
  bool shown = false;
  std::string label;
  std::uint32_t colour = 0;
  Value data = Value::Record({{"life", 5}});
};

struct Crate : Box {
  static const PropertyTable& Properties() {
    static const PropertyTable table = PropertyTable::Of<Crate>("crate", &Box::Properties())
                                           .Number<&Crate::width2, &Crate::SetWidth2>("width");
    return table;
  }
  const PropertyTable& properties() const override { return Properties(); }
  double width2() const { return width * 2.0; }
  void SetWidth2(double w) { width = static_cast<float>(w / 2); }
};

TEST(Properties, WritingFollowsTheKindOfTheProperty) {
  const struct {
    const char* name;
    Value written;
    bool fits;
    Value read;
  } kCases[] = {
      {"width", "3.5", true, 3.5},
      {"width", "wide", false, 2},
      {"width", {}, false, 2},
      {"width", nullptr, true, 0},
      {"turn", 90, true, 90},
      {"count", 3.9, true, 3},
      {"shown", "false", true, true},
      {"label", nullptr, true, ""},
      {"label", 5, true, "5"},
      {"colour", "#FF8000", true, 0xFF8000},
      {"colour", "0xff8000", true, 0xFF8000},
      {"colour", "red", true, 0},
      {"area", 9, false, 4},
      {"square", 9, true, {}},
      {"secret", 9, false, {}},
      {"unheard", 9, false, {}},
      {"join", 9, false, {}},
      {"data.life", 7, true, 7},
      {"data.life.deep", 7, false, {}},
      {"data.new", 7, true, 7},
  };
  for (const auto& [name, written, fits, read] : kCases) {
    Box box;
    EXPECT_EQ(box.SetProperty(name, written), fits) << name;
    const Value now = box.GetProperty(name);
    EXPECT_TRUE(now.same(read) || (now.isNone() && read.isNone())) << name << now.toText();
  }
  Box box;
  box.SetProperty("turn", 180);
  EXPECT_NEAR(box.turn, 3.14159265, 1e-8);
  EXPECT_TRUE(box.HasProperty("square"));
  box.SetProperty("square", 9);
  EXPECT_EQ(box.width, 3);
}

TEST(Properties, ADottedNameGoesOnIntoOtherObjects) {
  Box box;
  const auto inner = MakeRef<Box>();
  box.data.Set("inner", inner);
  EXPECT_TRUE(box.SetProperty("data.inner.width", 7));
  EXPECT_EQ(inner->width, 7);
  EXPECT_EQ(box.GetProperty("data.inner.data.life").toInt(), 5);
  EXPECT_FALSE(box.SetProperty("data.inner.secret", 7));  // its own table decides
  EXPECT_FALSE(box.HasProperty("data.inner.secret"));
  EXPECT_FALSE(box.HasProperty("data.inner.data.none"));
}

TEST(Properties, OnlyWhatIsFlaggedCanBeReached) {
  Box box;
  EXPECT_TRUE(box.CallMethod("join", {}).isNone());
  const Value arguments[] = {"a", 2.7, true, true};
  EXPECT_EQ(box.CallMethod("join", arguments, kScript).toText(), "a2+2");
  EXPECT_EQ(box.CallMethod("join", {}, kScript).toText(), "0+0");
  const std::string words = "a text that is too long to stand in a string itself";
  box.CallMethod("setLabel", std::array<Value, 1>{words});
  EXPECT_EQ(box.label, words);
  EXPECT_FALSE(box.HasProperty("join"));
  EXPECT_FALSE(box.HasProperty("data.missing"));
  EXPECT_TRUE(box.HasProperty("data.life"));
}

TEST(Properties, AMethodIsACallbackWhileItsObjectLives) {
  auto box = MakeRef<Box>();
  EXPECT_TRUE(box->GetMethod("join").isNone());
  EXPECT_TRUE(box->GetMethod("width", kScript).isNone());
  const Value join = box->GetMethod("join", kScript);
  EXPECT_EQ(join({"a", 2}).toText(), "a2+0");
  box.reset();
  EXPECT_TRUE(join({"a", 2}).isNone());
}

TEST(Properties, ADerivedClassMayNameAPropertyAnew) {
  Crate crate;
  EXPECT_TRUE(crate.SetProperty("width", 10));
  EXPECT_EQ(crate.width, 5);
  EXPECT_TRUE(crate.SetProperty("count", 3));
  EXPECT_EQ(crate.properties().className(), "crate");
}

TEST(Registry, MakesByNameWithinReach) {
  Registry<Ref<Box>, int> boxes;
  const auto make = [](int width) {
    const auto box = MakeRef<Box>();
    box->width = static_cast<float>(width);
    return box;
  };
  boxes.Add<Box>("box", make);
  boxes.Add("scripted", make, kAll);
  EXPECT_EQ(boxes.Make("box", 7)->width, 7);
  EXPECT_FALSE(boxes.Make("unheard", 7));
  EXPECT_FALSE(boxes.MakeFor(kScript, "box", 7));
  EXPECT_TRUE(boxes.MakeFor(kScript, "scripted", 7));
  EXPECT_EQ(boxes.className(*boxes.Make("scripted", 1)), "box");
  EXPECT_THROW(boxes.Add("box", make), std::logic_error);
}

}  // namespace
}  // namespace base
