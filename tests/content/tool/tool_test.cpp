// The content tool on small folders of its own.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "base/codec/xml.h"
#include "content/tool/build.h"
#include "content/tool/check.h"
#include "content/tool/expand.h"
#include "content/tool/plate.h"
#include "content/tool/sheet.h"
#include "platform/draw2d/texture/picture.h"
#include "platform/storage/folder.h"
#include "tests/support/temporary.h"

namespace {

using base::ParseJson;
using base::WriteJson;
using platform::draw2d::Bitmap;
using platform::storage::Folder;

std::string ErrorOf(const std::function<void()>& work) {
  try {
    work();
  } catch (const std::exception& error) {
    return error.what();
  }
  return "";
}

TEST(Sheet, PicturesLieApartAndWhole) {
  std::vector<content::Drawn> pictures;
  for (int i = 0; i < 40; ++i) {
    const std::uint32_t colour = 0xFF000000u | (0x050301u * (i + 1));
    pictures.push_back(
        {std::to_string(i), base::MakeRef<Bitmap>(10 + i * 7 % 90, 8 + i * 13 % 70, colour)});
  }
  const content::Packed sheet = content::Pack(pictures);
  const auto xml = base::ParseXml(sheet.xml);
  ASSERT_TRUE(xml);
  ASSERT_EQ(xml->children.size(), pictures.size());
  for (const base::XmlNode& entry : xml->children) {
    const auto number = [&](const char* name) { return entry.attribute(name).toInt(); };
    const Bitmap& picture = *pictures[number("name")].bitmap;
    EXPECT_EQ(number("width"), picture.width());
    const int right = number("x") + picture.width(), bottom = number("y") + picture.height();
    EXPECT_EQ(sheet.bitmap->Get(number("x"), number("y")), picture.Get(0, 0));
    EXPECT_EQ(sheet.bitmap->Get(right - 1, bottom - 1), picture.Get(0, 0));
    EXPECT_EQ(sheet.bitmap->Get(right, number("y")), 0u);
    EXPECT_EQ(sheet.bitmap->Get(number("x"), bottom), 0u);
  }

  EXPECT_EQ(ErrorOf([&] { content::Pack({pictures[0], pictures[0]}); }), "0 stands twice");
  EXPECT_NE(ErrorOf([&] {
              content::Pack({{"wide", base::MakeRef<Bitmap>(2048, 2000)},
                             {"more", base::MakeRef<Bitmap>(2000, 100)}});
            }),
            "");
}

TEST(Expand, FramesAndIds) {
  const auto expanded = [](const char* text) {
    return WriteJson(content::Expand(ParseJson(text))).value();
  };
  EXPECT_EQ(expanded(R"({"show":[{"frames":3,"a":{"b":1}},{"c":2}],"frames":5})"),
            R"({"show":[{"a":{"b":1}},{"a":{"b":1}},{"a":{"b":1}},{"c":2}],"frames":5})");
  EXPECT_EQ(ErrorOf([&] { expanded(R"({"monster":[{"id":"m1"},{"id":"m1"}]})"); }),
            "id m1 stands twice");
  EXPECT_EQ(ErrorOf([&] { expanded(R"({"a":[{"id":"m1"}],"b":[{"id":"m1"}]})"); }), "");
  EXPECT_NE(ErrorOf([&] { expanded(R"([{"frames":0}])"); }), "");
}

TEST(Plate, SizeByName) {
  const std::pair<const char*, int> cases[] = {
      {"btn_120", 120}, {"back_all", 48}, {"HG4", 64}, {"arrow", 64}, {"point_16", 16}};
  for (const auto& [name, size] : cases) {
    EXPECT_EQ(content::SizeByName(name).width, size) << name;
    EXPECT_EQ(content::SizeByName(name).height, size) << name;
  }
}

class Build : public testing::Test {
 protected:
  Build() {
    Picture("pictures/built/one/red.png", 20, 10);
    sources.Write("plan.json", R"({
      "resourceVersion": 1,
      "files": {"res/copy.txt": "text.txt"},
      "sheets": [{"to": "res/one.atf", "from": ["one/"], "constant": "oneXml", "start": true}],
      "packs": {"shipped": {"res/copy.txt": "text.txt"}},
      "lists": {"shell_res": ["res/copy.txt"]}})");
    Needs(R"({"milestone": "S", "sheet": "res/one", "pictures": ["red"]})");
    sources.Write("text.txt", "text");
    sources.Write("tables/language.json", R"({"base": {"btn_ok": "好"}})");
    sources.Write("world/role/a/data.json", R"({"show": [{"frames": 2}]})");
  }
  void Picture(const std::string& file, int width, int height) {
    const auto bitmap = base::MakeRef<Bitmap>(width, height, 0xFFFF0000);
    sources.Write(file, platform::draw2d::EncodePng(*bitmap)->span());
  }
  void Needs(const std::string& rows) {
    sources.Write("needs.json", R"({"on": ["S"], "needs": [)" + rows + "]}");
  }
  int Make() { return content::Build(sources.place(), target.place()); }
  std::string Text(const std::string& file) { return std::string(target.Read(file)->view()); }

  Temporary folder;
  Folder sources{folder.path("sources")}, target{folder.path("target")};
};

TEST_F(Build, MakesOnlyWhatChanged) {
  EXPECT_GT(Make(), 6);
  EXPECT_EQ(Make(), 0);
  EXPECT_EQ(Text("res/world/role/a/data"), R"({"show":[{},{}]})");
  EXPECT_EQ(ParseJson(Text("tables/shell_res_1.json"))["res/copy.txt"]["all_size"].toInt(), 4);

  sources.Write("text.txt", "longer");
  EXPECT_EQ(Make(), 5);  // the file, its pack, and three lists that know their sizes
  EXPECT_EQ(ParseJson(Text("tables/resAll_1.json"))["res/copy.txt"]["all_size"].toInt(), 6);

  sources.Remove("world/role/a/data.json");
  target.Write("mine.txt", "of somebody else");
  EXPECT_EQ(Make(), 0);
  EXPECT_FALSE(target.Exists("res/world/role/a/data"));
  EXPECT_TRUE(target.Exists("mine.txt"));
}

TEST_F(Build, PlatesStandInAndCountAsMissing) {
  Needs(R"({"milestone": "S", "sheet": "res/one", "size": [30, 12], "pictures": ["red", "blue"]},
           {"milestone": "H", "files": ["res/later.txt"]},
           {"milestone": "S", "table": "language", "keys": ["base.btn_ok", "base.btn_cancle"]})");
  Make();
  EXPECT_NE(Text("res/one.xml").find(R"(name="blue")"), std::string::npos);
  const std::vector<std::string> missing = {"missing picture: res/one blue",
                                            "missing entry: language base.btn_cancle"};
  EXPECT_EQ(content::Check(sources.place(), target.place()), missing);

  Picture("pictures/built/one/blue.png", 30, 12);
  sources.Write("tables/language.json", R"({"base": {"btn_ok": "好", "btn_cancle": "不"}})");
  sources.Write("tables/models.json", R"({"m": [{"a": "res/copy.txt", "b": "res/none.txt"}]})");
  Make();
  EXPECT_EQ(content::Check(sources.place(), target.place()),
            std::vector<std::string>{"missing file: res/none.txt of models.json"});
}

TEST_F(Build, SaysWhatIsWrong) {
  sources.Write("tables/broken.json", "{\n  \"a\": 1,,\n}");
  EXPECT_EQ(ErrorOf([&] { Make(); }).substr(0, 21), "tables/broken.json:2:");
}

}  // namespace
