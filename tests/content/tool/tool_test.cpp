// The content tool on small folders of its own.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "base/codec/xml.h"
#include "base/codec/zip.h"
#include "content/tool/build.h"
#include "content/tool/check/check.h"
#include "content/tool/figures/read/figure_reader.h"
#include "content/tool/figures/read/scenery_reader.h"
#include "content/tool/plate.h"
#include "content/tool/scramble.h"
#include "content/tool/sheet.h"
#include "content/tool/sources/expand.h"
#include "content/tool/sources/places.h"
#include "platform/draw2d/texture/picture.h"
#include "platform/draw3d/model/ad3.h"
#include "platform/storage/folder.h"
#include "tests/platform/draw3d/figure.h"
#include "tests/platform/draw3d/foreign_files.h"
#include "tests/support/temporary.h"

namespace {

using base::ParseJson;
using base::Value;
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

std::string Expanded(const char* text, const char* pieces = "{}") {
  const auto frames = [](const std::string& action) { return action == "hit" ? 4 : 0; };
  return WriteJson(content::Expand(ParseJson(text), ParseJson(pieces), frames)).value();
}

TEST(Expand, WritesOut) {
  const struct {
    const char *source, *pieces, *whole;
  } cases[] = {
      {R"({"list":[{"frames":3,"a":{"b":1}},{"c":2}],"frames":5})", "{}",
       R"({"list":[{"a":{"b":1}},{"a":{"b":1}},{"a":{"b":1}},{"c":2}],"frames":5})"},
      {R"({"list":[{"id":"coin","x":10,"places":[[7,2],[-8,3]]}]})", "{}",
       R"({"list":[{"id":"coin_0","x":17,"y":2},{"id":"coin_1","x":2,"y":3}]})"},
      {R"({"ctrl#":[{"a":1},2]})", "{}", R"({"ctrlNum":2,"ctrl0":{"a":1},"ctrl1":2})"},
      {R"({"x":{"like":"box","b":{"d":3},"e":null}})", R"({"box":{"b":{"c":1,"d":2},"e":5}})",
       R"({"x":{"b":{"c":1,"d":3}}})"},
      {R"({"x":[{"like":"two"},7]})", R"({"two":[{"like":"one"},{"b":2}],"one":{"a":1}})",
       R"({"x":[{"a":1},{"b":2},7]})"},
      // A shared piece finds what its user brings along.
      {R"({"like":"role","pieces":{"body":{"w":9}}})", R"({"role":{"bound":{"like":"body"}}})",
       R"({"bound":{"w":9}})"},
      {R"({"hit":{"show":{"all":{"a":1},"1-2":{"b":2},"2-":{"a":5},"last":{"extras":{"c":3}}}}})",
       "{}",
       R"({"hit":{"show":[{"fight":{"a":1}},{"fight":{"a":1,"b":2}},{"fight":{"a":5,"b":2}},)"
       R"({"fight":{"a":5},"extras":{"c":3}}]}})"}};
  for (const auto& [source, pieces, whole] : cases) EXPECT_EQ(Expanded(source, pieces), whole);
}

TEST(Expand, SaysWhatCannotBe) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"attack_trigger":[{"id":"sound"},{"id":"sound"}]})", ""},
      {R"([{"frames":0}])", "frames must be 1 to 10000"},
      {R"({"a":{"like":"nobody"}})", "there is no piece nobody"},
      {R"({"a":{"like":"snake"}})", "the piece snake is like itself"},
      {R"({"kick":{"show":{}}})", "there is no clip kick"},
      {R"({"hit":{"show":{"3-4":{}}}})", "frames 3-4 of a clip with 4 frames"},
      {R"({"hit":{"show":{"first":{}}}})", "\"first\" names no frames"}};
  for (const auto& [source, error] : cases) {
    EXPECT_EQ(ErrorOf([&] { Expanded(source, R"({"snake":{"like":"snake"}})"); }), error);
  }
}

// Whoever lays a record over another one brings his places along.
TEST(Places, StandBesideTheKeys) {
  const std::string marked = content::WithPlaces(R"({"a": {"b": [1, {"c": "x\"}"}, "t"]},
    "d": {}, "l": ["p",
    "q"]})",
                                                 "f");
  EXPECT_EQ(
      marked,
      R"({"a": {"b": [1, {"c": "x\"}","@":{"":"f:1","c":"f:1"}}, "t"],"@":{"":"f:1","b":"f:1","b.2":"f:1"}},
    "d": {"@":{"":"f:2"}}, "l": ["p",
    "q"],"@":{"":"f:1","a":"f:1","d":"f:2","l":"f:2","l.0":"f:2","l.1":"f:3"}})");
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
    sources.Write("world/config/a.json", R"({"list": [{"frames": 2}]})");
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
  std::string Record(const std::string& file) { return *base::WriteJson(ParseJson(Text(file))); }
  // Lines name whole places, here without the folder.
  std::string Short(std::string line) const {
    const std::string place = sources.place() + "/";
    for (std::size_t at; (at = line.find(place)) != line.npos;) line.erase(at, place.size());
    return line;
  }
  std::vector<std::string> Wrong() const {
    std::vector<std::string> lines = content::Check(sources.place(), target.place());
    for (std::string& line : lines) line = Short(line);
    return lines;
  }

  Temporary folder;
  Folder sources{folder.path("sources")}, target{folder.path("target")};
};

TEST_F(Build, MakesOnlyWhatChanged) {
  EXPECT_GT(Make(), 6);
  EXPECT_EQ(Make(), 0);
  EXPECT_EQ(Record("res/world/config/a"), R"({"list":[{},{}]})");
  const auto rights = std::filesystem::status(target.place() + "/res/copy.txt").permissions();
  EXPECT_NE(rights & std::filesystem::perms::others_read, std::filesystem::perms::none);
  EXPECT_EQ(ParseJson(Text("tables/shell_res_1.json"))["res/copy.txt"]["all_size"].toInt(), 4);

  sources.Write("text.txt", "longer");
  EXPECT_EQ(Make(), 8);  // the file, its pack, and three lists that know their sizes, each twice
  EXPECT_EQ(ParseJson(Text("tables/resAll_1.json"))["res/copy.txt"]["all_size"].toInt(), 6);

  sources.Remove("world/config/a.json");
  target.Write("mine.txt", "of somebody else");
  EXPECT_EQ(Make(), 0);
  EXPECT_FALSE(target.Exists("res/world/config"));
  EXPECT_TRUE(target.Exists("mine.txt"));
}

// Else no player who has the old one would fetch it.
TEST_F(Build, AChangedLevelIsSeldomAsLongAsBefore) {
  std::set<std::size_t> sizes;
  for (int life = 60; life < 70; ++life) {
    sources.Write("world/config/a.json", "{\"life\": " + std::to_string(life) + "}");
    Make();
    sizes.insert(Text("res/world/config/a").size());
  }
  EXPECT_GE(sizes.size(), 9u);
}

TEST_F(Build, WhatASlipHasLeftBehindGoesWithItsSource) {
  Make();
  sources.Write("world/config/b.json", R"({})");
  sources.Write("tables/slip.json", "{");
  EXPECT_NE(ErrorOf([&] { Make(); }), "");
  EXPECT_TRUE(target.Exists("res/world/config/b"));
  for (const char* file : {"world/config/a.json", "world/config/b.json", "tables/slip.json"}) {
    sources.Remove(file);
  }
  Make();
  EXPECT_FALSE(target.Exists("res/world/config"));
}

TEST_F(Build, ScriptsAreBroughtByTheirFiles) {
  sources.Write("world/config/Coward.as", "class Coward {}");
  sources.Write("world/config/a.json", R"({"char0": {"custScriptStr": "Coward.as"}})");
  Make();
  EXPECT_EQ(Record("res/world/config/a"), R"({"char0":{"custScriptStr":"class Coward {}"}})");
  sources.Write("world/config/Coward.as", "class Coward { var n; }");
  EXPECT_EQ(Make(), 1);
  sources.Remove("world/config/Coward.as");
  EXPECT_EQ(Short(ErrorOf([&] { Make(); })), "world/config/a.json:1: there is no script Coward.as");
}

TEST_F(Build, PlatesStandInAndCountAsMissing) {
  Needs(R"({"milestone": "S", "sheet": "res/one", "size": [30, 12], "pictures": ["red", "blue"]},
           {"milestone": "H", "files": ["res/later.txt"]},
           {"milestone": "S", "table": "language", "keys": ["base.btn_ok", "base.btn_cancle"]})");
  Make();
  EXPECT_NE(Text("res/one.xml").find(R"(name="blue")"), std::string::npos);
  const std::vector<std::string> missing = {
      "needs.json:1: missing picture: res/one blue",
      "needs.json:3: missing entry: language base.btn_cancle"};
  EXPECT_EQ(Wrong(), missing);

  Picture("pictures/built/one/blue.png", 30, 12);
  sources.Write("tables/language.json", R"({"base": {"btn_ok": "好", "btn_cancle": "不"}})");
  sources.Write("tables/models.json", R"({"m": [{"a": "res/copy.txt", "b": "res/none.txt"}]})");
  Make();
  EXPECT_EQ(Wrong(), std::vector<std::string>{"tables/models.json:1: missing file: res/none.txt"});
}

TEST_F(Build, MovesThatTheControlsAskForAreMissed) {
  Needs(R"({"milestone": "S", "roles": ["hero"], "actions": ["jump", "throw"]})");
  sources.Write("world/role/hero/data.json", R"({"baseAct": {"jump": {}}})");
  Make();
  EXPECT_EQ(Wrong().front(), "needs.json:1: missing action: hero throw");
}

// One picture lies in the package as it is; several become an atlas, which the common table knows.
TEST_F(Build, PacksParticles) {
  Picture("pictures/built/particles/star.png", 8, 8);
  Picture("pictures/built/particles/dot.png", 4, 4);
  sources.Write("particles/hit.json",
                R"({"time": 1, "layers": [{"picture": "star", "size": [9, 9], "life": [1, 2]}]})");
  sources.Write("particles/slam.json", R"({"shared": true, "layers": [
    {"picture": "star", "size": [9, 9], "move": [1, [2, 3], 0]}, {"picture": "dot", "size": [1, 1]}]})");
  Make();
  const auto hit = base::Zip::Open(target.Read("res/world/Particle/hit/particle.zip"));
  const Value effect = ParseJson(hit->Read("particle.awp")->view());
  EXPECT_EQ(effect["animationDatas"][0]["data"]["material"]["data"]["url"].text(), "hit.atf");
  EXPECT_EQ(effect["animationDatas"][0]["data"]["nodes"][0]["id"].text(), "time");
  EXPECT_NE(hit->Read("hit.atf"), nullptr);

  const auto slam = base::Zip::Open(target.Read("res/world/Particle/slam/particle.zip"));
  EXPECT_EQ(slam->Read("particle.awp"), nullptr);
  const Value shared = base::ReadObject(*target.Read("res/world/Particle/particleAwp.awp"));
  const Value& data = shared["slam"]["animationDatas"][1]["data"];
  EXPECT_EQ(data["material"]["data"]["url"].text(), "dot.png");
  EXPECT_NE(Text("res/world/Particle/totalParticleXml.xml")
                .find(R"(<slam imagePath="slam.png"><SubTexture)"),
            std::string::npos);
  EXPECT_EQ(Text("res/world/Particle/particle.txt"), R"([{"name":"hit"},{"name":"slam"}])");

  sources.Write("particles/hit.json",
                R"({"layers": [{"picture": "star", "size": [9, 9], "colr": 1}]})");
  EXPECT_EQ(Short(ErrorOf([&] { Make(); })),
            "particles/hit.json:1: layer 0: a layer has no \"colr\"");
}

// Without its list, no card leads to a stage.
TEST_F(Build, ListsWhatAStageNeeds) {
  sources.Write("plan.json", R"({"resourceVersion": 1, "packs": {"fights": ["res/world/"]}})");
  for (const char* file : {"role/a/data", "role/b/data", "role/c/data", "gamelevel/two/data"}) {
    sources.Write(std::string("world/") + file + ".json", "{}");
  }
  sources.Write("world/gamelevel/one/data.json",
                R"({"monsters": {"m": {"url": "res/world/role/a"}}})");
  sources.Write("world/gamelevel/one/film/taskList.cft.json", R"({"list": [{"sourceName": "b"}]})");
  Make();
  const std::vector<std::string> files = {"res/world/gamelevel/one/data",
                                          "res/world/gamelevel/one/film/taskList.cft",
                                          "res/world/role/a/data", "res/world/role/b/data"};
  EXPECT_EQ(ParseJson(Text("tables/one_res_1.json")).keys(), files);
}

// The names that roles, characters and levels know each other by.
TEST_F(Build, FightsThatDoNotFitTogether) {
  sources.Write("world/role/a/data.json",
                R"({"ver": "2.00", "mesh": "body.ad3", "baseAct": {"hit": {"show": [{"fight": {
    "frame_goto": {"action": "fly"}, "frame_trigger": [
      {"id": "playaction", "target": "enemy", "action": "fall"}, {"id": "sound", "className": "boo"}, {"id": "suond"},
      {"id": "particle", "className": {"puff": 1}}],
    "distnace": 3}}]}}})");
  sources.Write("world/config/monsterChar.json", R"({"bold": {"ver": "1.4", "char#": [{"bravry": 1,
    "actCombineGroup": {"actCombine#": [{"ctrl#": [{"c": 1}, {"dely": 2, "direct": {"type": "farEF"}}]}]}}]}})");
  sources.Write("world/gamelevel/one/data.json", R"({"monsters": {"m": {"url": "res/world/role/a"}},
    "gameLevel": {"scene": {"id": "street"}, "monster": [{"id": "m1", "className": {"idArr": ["m"]}, "character": "bold"}],
      "event": [{"type": "timer", "interval": 9, "action": [{"type": "showObject", "id": "m2"}]}]}})");
  Make();
  const std::vector<std::string> wrong = {
      "world/role/a/data.json:1: there is no res/world/role/a/body.ad3",
      "world/role/a/data.json:2: there is no action fly",
      "world/role/a/data.json:3: a has no fall to answer a blow with",
      "world/role/a/data.json:3: there is no sound boo",
      "world/role/a/data.json:3: there is no trigger suond",
      "world/role/a/data.json:4: \"className\" must be a text",
      "world/role/a/data.json:5: a frame has no \"distnace\"",
      "world/config/monsterChar.json:1: a character has no \"bravry\"",
      "world/config/monsterChar.json:2: there is no direction farEF",
      "world/config/monsterChar.json:2: a step has no \"dely\"",
      "world/gamelevel/one/data.json:2: there is no scene street",
      "world/gamelevel/one/data.json:3: there is no placement m2",
      "world/gamelevel/one/data.json:1: m has no life",
      "world/gamelevel/one/data.json:2: bold wants K1, which its fighter lacks"};
  EXPECT_EQ(Wrong(), wrong);
}

TEST_F(Build, ActionsMayBringClipsOfTheirOwn) {
  using namespace platform::draw3d;
  target.Write("res/world/role/guest/body.awd", WriteAwd(MakeFigure()));
  target.Write("res/world/role/guest/wave.awd", AwdFile(AwdClip(*MakeClip("wave", {}, true), 1)));
  sources.Write("world/role/guest/data.json",
                R"({"ver": "2.00", "mesh": "body.awd", "mesh_texture": {"body": ["skin"]},
      "baseAct": {"wave": {"url": "wave.awd", "show": [{}]},
                  "bow": {"url": "wave.awd", "show": [{}]}}})");
  Make();
  const std::vector<std::string> wrong = {
      "world/role/guest/data.json:2: wave has 1 frames, its clip has 10",
      "world/role/guest/data.json:3: bow has no clip"};
  EXPECT_EQ(Wrong(), wrong);
}

// The stage passes over these without a word.
TEST_F(Build, SlipsOfThePenInALevel) {
  target.Write("res/world/scene/yard/data", "{}");
  target.Write("res/world/thing/data", "{}");
  sources.Write("world/pieces/street.json", R"({
    "street": {"event": [
      {"type": "areaClear", "areaID": "w2", "action": [{"like": "won"}]}]},
    "won": {"type": "win"},
    "thing": {"className": {"idArr": ["thing"]}},
    "things": {"thing": {"url": "res/world/thing"}}})");
  const auto wrongIn = [&](const char* level) {
    sources.Write("world/gamelevel/slips/data.json", level);
    Make();
    std::vector<std::string> lines = Wrong();
    for (std::string& line : lines) line.erase(0, line.find(':') + 1);
    return lines;
  };
  std::vector<std::string> wrong = {"3: there is no value tiem",
                                    "4: there is no comparison =>",
                                    "4: there is no value scoer",
                                    "3: there is no areaID w2 (in world/gamelevel/slips/data.json)",
                                    "6: thief never comes: nothing calls him",
                                    "10: id heir stands twice",
                                    "2: boxer has no life"};
  EXPECT_EQ(wrongIn(R"({
      "monsters": {"like": "things", "boxer": {"url": "res/world/thing", "input": "ArcadeInput"}}, "conditions": {
        "late": {"type": "tiem", "op": ">", "value": 9},
        "hurt": {"type": "cutlife", "op": "=>", "value": {"type": "scoer"}}},
      "gameLevel": {"like": "street", "scene": {"id": "yard"}, "monster": [
        {"like": "thing", "id": "thief", "areaID": "w1"},
        {"like": "thing", "id": "guard", "areaID": "w1", "showType": "now", "event": [{"type": "die", "action": [
          {"type": "jumpTo", "id": "heir", "time": 9}, {"type": "addprop", "props": [{"id": "coin"}]}]}]},
        {"like": "thing", "id": "fence", "areaID": "w1"}, {"like": "thing", "id": "heir", "areaID": "w1"},
        {"like": "thing", "id": "heir", "areaID": "w1"},
        {"like": "thing", "id": "coin", "areaID": "w1", "className": {"idArr": ["boxer"]}}]},
      "sceneStop": {"wall": {"type": "x", "param": 9, "object": "fence"}}})"),
            wrong);

  wrong = {"2: there is no event gameStart",
           "3: timer has no \"intervall\"",
           "4: there is no action wni",
           "5: there is no action playSound",
           "6: \"road\" must be a list",
           "6: setRoad needs \"id\"",
           "7: there is no cut-scene film",
           "8: there is no event areaclear",
           "3: timer needs \"interval\"",
           "10: there is no fighter theif",
           "11: the scene yard leads back to itself at once"};
  EXPECT_EQ(wrongIn(R"({"gameLevel": {"scene": {"id": "yard"}, "event": [
          {"type": "gameStart", "action": [{"type": "win"}]},
          {"type": "timer", "intervall": 5, "action": [
              {"type": "wni"}, {"type": "showObject", "id": "uid", "x": 9},
              {"type": "setRoad", "id": "uid", "road": [{"x": 9}], "overAction": [{"type": "playSound"}]},
              {"type": "setRoad", "road": "left"},
              {"type": "script", "id": "a", "url": "film"},
              {"type": "addEvent", "event": [{"type": "areaclear"}]}]},
          {"type": "die", "action": [{"type": "objectpause", "id": "target", "pause": 1},
              {"type": "objectpause", "id": "theif", "pause": 1}]},
          {"type": "setMap", "className": "yard", "action": [{"type": "setMap", "className": "yard"}]}]}})"),
            wrong);
}

TEST_F(Build, FilmsThatStopInTheMiddle) {
  target.Write("res/world/scene/yard/data", "{}");
  sources.Write("world/gamelevel/one/data.json",
                R"({"monsters": {"m": {"url": "res/world/gamelevel/one/film"}}, "gameLevel": {
                  "scene": {"id": "yard"}, "monster": [{"id": "boss", "className": {"idArr": ["m"]}}]}})");
  sources.Write("world/gamelevel/one/film/data.json",
                R"({"list": [{"name": "taskList", "url": "taskList.cft", "type": "obj"}]})");
  sources.Write("world/gamelevel/one/film/taskList.cft.json", R"({"list": [
      {"id": 1, "action": "hideProgress", "actionId": 100},
      {"id": 2, "idPrevType": 100, "action": "cameraRelativeRole", "roleID": "boss"},
      {"id": 3, "idPrevType": 22, "action": "cameraRelativeRole", "roleID": "bos"},
      {"id": 4, "idPrevType": 3, "action": "completFun"}]})");
  Make();
  const std::string file = "world/gamelevel/one/film/taskList.cft.json";
  const std::vector<std::string> wrong = {
      file + ":4: it begins after 22, which is no step", file + ":4: there is no figure bos",
      file + ":5: there is no step completFun",
      file + ": it never ends: there is no step \"completeFun\""};
  EXPECT_EQ(Wrong(), wrong);
}

// Whom a script places is only known when it runs.
TEST_F(Build, FilmsInALevelThatIsAScript) {
  target.Write("res/world/gamelevel/duel/data", "class Duel { function GetGameInfo() {} }");
  sources.Write("world/gamelevel/duel/film/data.json", R"({"list": [{"url": "taskList.cft"}]})");
  sources.Write("world/gamelevel/duel/film/taskList.cft.json", R"({"list": [
      {"id": 1, "action": "cameraRelativeRole", "roleID": "first"},
      {"id": 2, "idPrevType": 1, "action": "completeFun"}]})");
  Make();
  EXPECT_EQ(Wrong(), std::vector<std::string>());
}

TEST_F(Build, PanelsWithHoles) {
  sources.Write("files/res/cfg/shop.cfg", R"({"childConfig": [
      {"type": "draw", "className": "red", "key": "back"},
      {"type": "draw", "className": "rde", "key": "sign"},
      {"type": "button", "upState": "grey"}, {"type": "button", "upState": "circle_green"},
      {"type": "custom", "className": "Lantern"},
      {"type": "aScript", "config": [{"type": "regist", "className": "Quiz", "url": "Quiz.as"}]},
      {"type": "text", "text": "", "key": "back"}],
    "doAction": {"sign": [{"type": "asScript", "param": [{"className": "Quiz", "type": "doFun"}]},
      {"type": "refreshUI", "param": [{"key": "back", "x": 9}, {"key": "bakc", "x": 9}]}]},
    "releaseConfig": {"after": [{"className": "Quiz", "type": "deleteClass"}]}})");
  Make();
  const std::vector<std::string> wrong = {"files/res/cfg/shop.cfg:3: there is no picture rde",
                                          "files/res/cfg/shop.cfg:6: there is no script Quiz.as",
                                          "files/res/cfg/shop.cfg:7: key back stands twice",
                                          "files/res/cfg/shop.cfg:9: there is no item bakc"};
  EXPECT_EQ(Wrong(), wrong);
}

TEST_F(Build, StagesAndRowsThatWereCopied) {
  sources.Write("files/res/nomalRes/uicfg/worldMap.cfg", R"({"posArr": {"a0": [[1, 2]]}})");
  target.Write("res/world/scene/yard/data", "{}");
  sources.Write("world/gamelevel/one/data.json", R"({"gameLevel": {"scene": {"id": "yard"}}})");
  sources.Write("tables/instance.json", R"({"group0": {"num": 2, "instance": {
    "instance0": {"id": "one"},
    "instance0": {"id": "one"},
    "instance1": {"id": "one", "achievement": [{"demand": [[
      {"path": "story.g0_i0.winTimes"}]]}]}}}})");
  sources.Write("tables/propsCon.json", R"({"prop1": {"id": "prop1"}, "prop2": {"id": "prop2"},
    "prop3": {"id": "prop2"}})");
  Make();
  const std::vector<std::string> wrong = {
      "tables/instance.json:3: key instance0 stands twice",
      "tables/instance.json:4: its lamp has no place in \"a0\" of worldMap.cfg",
      "tables/instance.json:5: this stage is \"story.g0_i1\"",
      "tables/propsCon.json:2: the id of this row is \"prop3\""};
  EXPECT_EQ(Wrong(), wrong);
}

// These are drawn by another command, and end it.
TEST(Figures, TellWhatIsWrongWithItsLine) {
  using namespace content::figures;
  const Temporary folder;
  const std::string file = folder.path("drawn.txt");
  const auto errorOf = [&](const char* text, auto read) {
    std::ofstream(file) << text;
    const std::string error = ErrorOf([&] { read(file); });
    return error.substr(std::min(error.size(), file.size()));
  };
  const auto scenery = [](const std::string& path) { SceneryReader().Read(path); };
  const std::pair<const char*, std::string> cases[] = {
      {"ink 2\ninclude kit.txt", ":2: there is no " + folder.path("kit.txt")},
      {"color red 44335G", ":1: '44335G' is no color"},
      {"object lamp\npicture glow 0 0 0 9 9", ":2: unknown patch 'glow'"}};
  for (const auto& [text, error] : cases) EXPECT_EQ(errorOf(text, scenery), error);
  EXPECT_EQ(errorOf("size 1\nuse skin", ReadFigure), ":2: unknown patch 'skin'");
}

TEST_F(Build, SaysWhatIsWrong) {
  const std::pair<const char*, const char*> cases[] = {
      {"tables/broken.json", "tables/broken.json:2:"},
      {"files/res/broken.cfg", "files/res/broken.cfg:2:"}};
  for (const auto& [file, place] : cases) {
    sources.Write(file, "{\n  \"a\": 1,,\n}");
    EXPECT_TRUE(Short(ErrorOf([&] { Make(); })).starts_with(place));
    sources.Remove(file);
  }
}

TEST(Scramble, TheGameReadsWhatOthersDoNot) {
  using namespace platform::draw3d;
  const Model figure = MakeFigure();
  const std::vector<std::uint8_t> own = WriteAd3(figure);
  for (const std::string& model : {std::string(own.begin(), own.end()), WriteAwd(figure),
                                   Write3ds(figure), WriteMd5(figure)}) {
    const base::Bytes bytes(model);
    for (int digits = 0; digits < 100; ++digits) {
      const std::vector<std::uint8_t> mixed = content::Scramble(bytes.span(), digits);
      EXPECT_EQ(std::string(mixed.begin(), mixed.end()).find(model.substr(0, 4)), model.npos);
      EXPECT_EQ(DecodeModel(mixed).parts.at(0).name, "body");
    }
    const auto small = bytes.span().first(std::min<std::size_t>(bytes.size(), 800));
    EXPECT_EQ(content::Scramble(small, 19).size(), small.size() + 8);  // one exchange, not both
  }
  EXPECT_EQ(ErrorOf([] { DecodeModel(base::Bytes("SafeMix1").span()); }), "scrambled and cut off");
  EXPECT_EQ(ErrorOf([] { content::Scramble(base::Bytes("a text that is no model").span(), 7); }),
            "the game would not know this model again");
}

}  // namespace
