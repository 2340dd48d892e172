// Particle effects: read from their packages, played and ended.
#include <gtest/gtest.h>

#include "base/codec/object_codec.h"
#include "base/codec/zip.h"
#include "effects/effect_manager.h"
#include "effects/particles/particle_package.h"
#include "platform/draw2d/texture/picture.h"
#include "tests/platform/draw3d/figure.h"
#include "tests/platform/draw3d/foreign_files.h"
#include "tests/support/errors.h"
#include "tests/support/fight/world.h"

namespace {

using base::MakeRef;
using base::ParseJson;
using base::Value;

// One layer of 40 particles. Each starts within the first 0.3 seconds and lives for 0.7, so the
// last is gone after one second at most, which is 30 ticks. The %s is a gap for more parameters,
// and whatever goes there has to begin with a comma.
constexpr char kSpark[] = R"({"customParameters":{"sourceData":{"atf":["spark.atf"]}%s},
  "animationDatas":[{"embed":true,"data":{"bounds":200,
   "material":{"id":"texture","data":{"url":"spark.png","blendMode":"add","alphaBlending":true}},
   "nodes":[{"id":"time","data":{"usesDuration":true,"usesLooping":false,
      "startTime":{"id":"scalarRandom","data":{"min":0,"max":0.3}},
      "duration":{"id":"scalarConst","data":{"value":0.7}}}},
    {"id":"velocity","data":{"velocity":{"id":"sphereShell","data":{"innerRadius":80,
      "outerRadius":120,"centerX":0,"centerY":0,"centerZ":0}}}},
    {"id":"billboard"}],
   "geometry":{"embed":true,"data":{"assembler":{"id":"single","data":{"num":40,
      "shape":{"id":"plane","data":{"width":16,"height":16}}}}}}}}]})";

struct Sparks {
  Sparks() { FailOnErrors(); }

  // A package with one picture. The tables of all effects are empty.
  void Write(const std::string& name, std::string description) {
    const auto bytes = [](std::string_view text) {
      const auto all = MakeRef<base::Bytes>();
      all->Write(text);
      return all;
    };
    // The picture is PNG data although its entry is named as an atf. The name has to match the one
    // in sourceData, or the package is refused.
    const base::ZipEntry entries[] = {
        {"spark.atf", EncodePng(platform::draw2d::Bitmap(4, 4, 0xFFFFFFFF))},
        {"particle.awp", bytes(description)}};
    const std::string folder = "res/world/Particle/";
    test.files.storage().Write(folder + name + "/particle.zip", base::WriteZip(entries)->view());
    test.files.storage().Write(folder + "totalParticleXml.xml", "<TextureAll/>");
    test.files.storage().Write(folder + "particleAwp.awp", base::WriteObject(Value::Record())->view());
  }
  static std::string Spark(const std::string& more = "") {
    std::string text = kSpark;
    return text.replace(text.find("%s"), 2, more);
  }
  // Lets time run until Preload has answered. An answer is no proof of success, since broken and
  // missing packages are answered as well.
  bool Load(const std::vector<std::string>& names) {
    bool isReady = false;
    effects.Preload(names, [&] { isReady = true; });
    return test.time.Until([&] { return isReady; });
  }
  std::size_t shown() const { return test.world.view->scene->children().size(); }
  // Frames until nothing plays any more.
  int Last(int most = 200) {
    // Stops at `most`, so an effect that never ends gives a wrong number and doesn't hang the
    // test.
    int frames = 0;
    for (; effects.particles.playing() > 0 && frames < most; ++frames) test.Tick();
    return frames;
  }

  TestWorld test;
  effects::EffectManager effects{{.world = test.world, .random = test.random}};
};

TEST(Particles, PlayOnceAndAreGone) {
  Sparks sparks;
  sparks.Write("spark", Sparks::Spark());
  ASSERT_TRUE(sparks.Load({"spark"}));
  int answers = 0;
  // Once the package is there, Preload answers before it returns, and once for the whole list even
  // if a name comes twice.
  sparks.effects.Preload({"spark", "spark"}, [&] { ++answers; });
  EXPECT_EQ(answers, 1) << "inside the call";
  const std::size_t before = sparks.shown();
  sparks.effects.Play(ParseJson(R"([{"id":"particle","className":"spark","angle":0}])"),
                      {.effectPos = world::Vector{5, 6, 7}}, nullptr);
  EXPECT_EQ(sparks.shown(), before + 1);
  // The longest delay of 0.3 seconds and the life of 0.7 make 30 frames.
  EXPECT_NEAR(sparks.Last(), 30, 1);
  EXPECT_EQ(sparks.shown(), before);
}

TEST(Particles, MayHaveShapesFromOtherPrograms) {
  using namespace platform::draw3d;
  const base::ZipEntry entries[] = {
      {"leaf/leaf.awd", MakeRef<base::Bytes>(WriteAwd(MakeFigure()))}};
  effects::ParticlePackage package{.name = "leaf"};
  package.Unpack(base::WriteZip(entries));
  // The model is found under its bare file name, without the folder it has in the package.
  ASSERT_EQ(package.models["leaf.awd"].parts.size(), 1u);
  EXPECT_EQ(package.models["leaf.awd"].parts[0].geometry->shape().vertices.size(), 120u);
}

TEST(Particles, LastAsLongAsTheyAreTold) {
  Sparks sparks;
  sparks.Write("spark", Sparks::Spark(R"(,"dynamicData":{"playTime":0.5})"));
  ASSERT_TRUE(sparks.Load({"spark"}));
  const auto play = [&](const char* records) {
    sparks.effects.Play(ParseJson(records), {.effectPos = world::Vector()}, nullptr);
    return sparks.Last();
  };
  // The playTime of 0.5 seconds is 15 ticks. A duration in the record takes its place, be it
  // longer or shorter.
  EXPECT_NEAR(play(R"([{"id":"particle","className":"spark"}])"), 15, 1);
  EXPECT_NEAR(play(R"([{"id":"particle","className":"spark","duration":40}])"), 40, 1);
  EXPECT_NEAR(play(R"([{"id":"particle","className":"spark","duration":6}])"), 6, 1);
  // The record with 20 ticks outlasts the other with 15, and Last waits for both.
  EXPECT_NEAR(play(R"([{"id":"particle","className":"spark","duration":20},
                       {"id":"particle","className":"spark"}])"), 20, 1);
  sparks.effects.timeSlow.Play(15, 100);
  EXPECT_NEAR(play(R"([{"id":"particle","className":"spark"}])"), 30, 1) << "at half the pace";
  sparks.effects.timeSlow.Release();
  sparks.effects.timeStop.Play(10);
  // A duration counts the ticks of the world, so the 10 that stand still are added to the 20.
  EXPECT_NEAR(play(R"([{"id":"particle","className":"spark","duration":20}])"), 30, 1)
      << "a length is one of ticks";
  sparks.effects.timeStop.Play(100);
  // Without a duration the effect runs on its own time, which a standing world doesn't hold up. It
  // is slowed by timeSlow, though.
  EXPECT_NEAR(play(R"([{"id":"particle","className":"spark"}])"), 15, 1) << "while the world stands";
}

TEST(Particles, AreOverWhenTheLastHasGoneAtWhateverPace) {
  Sparks sparks;
  sparks.Write("slow", Sparks::Spark(R"(,"dynamicData":{"playSpeed":0.5})"));
  sparks.Write("quick", Sparks::Spark(R"(,"dynamicData":{"playSpeed":2})"));
  ASSERT_TRUE(sparks.Load({"slow", "quick"}));
  // The 30 frames are divided by the speed: 30 / 0.5 = 60 and 30 / 2 = 15.
  for (const auto& [name, frames] : {std::pair("slow", 60), std::pair("quick", 15)}) {
    sparks.effects.Play(Value::ListOf({Value::Record({{"id", "particle"}, {"className", name}})}),
                        {.effectPos = world::Vector()}, nullptr);
    EXPECT_NEAR(sparks.Last(), frames, 1) << name;
  }
}

TEST(Particles, StandWhereTheBlowPoints) {
  struct Case {
    const char* record;
    double angle, scale;
    platform::draw3d::Vec3 at;
  };
  // The offset of the record is turned about the upright axis by the angle and then stretched by
  // the scale. At 90 degrees 100 along x becomes -100 along z, while the height of 5 stays.
  const Case cases[] = {{R"({"x":100})", 0, 1, {100, 0, 0}},
                        {R"({"x":100})", 0, 2, {200, 0, 0}},
                        {R"({"x":100,"y":5})", 90, 1, {0, 5, -100}},
                        {R"({"z":100})", 180, 1, {0, 0, -100}}};
  for (const Case& each : cases) {
    const auto settings =
        effects::SuperParticle::Of(ParseJson(each.record), {}, each.angle, each.scale);
    // Sines and cosines don't come out exact, hence the tolerance.
    EXPECT_LT(glm::length(settings.place.position() - each.at), 0.01f) << each.record;
  }
  const auto round = effects::SuperParticle::Of(ParseJson(R"({"rotationZ":30})"), {}, 180);
  // The rotation has one degree less than the angle, and the roll of the record changes its sign.
  // The place uses the whole angle: 89 degrees above would leave nearly 2 units along x.
  EXPECT_EQ(round.place.rotation(), platform::draw3d::Vec3(0, 179, -30));
}

TEST(Particles, MayWaitForTheirPackage) {
  Sparks sparks;
  sparks.Write("spark", Sparks::Spark());
  const Value record = ParseJson(R"({"className":"spark"})");
  // Start gives a valid handle before the package is read, and the effect shows itself once it is.
  const auto held = sparks.effects.Start({.record = record});
  const auto gone = sparks.effects.Start({.record = record});
  ASSERT_TRUE(held && held->valid());
  // One released while it waits must not appear later, so only one is shown below.
  gone->Release();
  EXPECT_TRUE(sparks.Load({"spark"}));
  sparks.test.Tick(2);
  EXPECT_EQ(sparks.shown(), 1u);
  held->SetAlpha(0);
  held->SetAlpha(0.5);
  EXPECT_EQ(held->alpha(), 0.5);
  // More than three times the life of the effect. One from Start repeats until its handle or the
  // whole manager is released, unlike one from Play.
  sparks.test.Tick(100);
  EXPECT_TRUE(held->valid()) << "it begins anew until it is released";
  sparks.effects.Release();
  EXPECT_FALSE(held->valid());
  EXPECT_EQ(sparks.shown(), 0u);
}

TEST(Particles, BrokenOnesSayWhyAndHoldUpNobody) {
  const std::string good = Sparks::Spark();
  // Changes only the first place where the text occurs. If it isn't found, replace throws, so a
  // case can't pass unchanged by mistake.
  const auto changed = [&](const std::string& from, const std::string& to) {
    std::string text = good;
    return text.replace(text.find(from), from.size(), to);
  };
  // Each description differs from the good one in one place, except for the last, which is empty.
  // The messages are compared letter by letter, so they have to be spelled as the loader spells
  // them.
  const std::pair<std::string, std::string> cases[] = {
      {changed("\"billboard\"", "\"sideways\""), "Unknown node parser"},
      {changed("sphereShell", "scalarConst"), "Unknown value"},
      {changed("\"texture\"", "\"wool\""), "Unknown matierla parser"},
      {changed("\"single\"", "\"double\""), "Unknown geometry assembler"},
      {changed("\"atf\"", "\"mp3\""), "不合法的资源类型"},
      {changed("spark.atf", "other.atf"), "other.atf素材不存在~！"},
      {changed("\"num\":40", "\"num\":5000"), "a layer has 1 to 4096 particles"},
      {changed("\"time\"", "\"velocity\""), "the first node is no time"},
      {"{}", "no description"},
  };
  for (const auto& [description, fault] : cases) {
    Sparks sparks;
    sparks.Write("broken", description);
    sparks.Write("spark", good);
    // The faults are expected here, so they are collected to be compared.
    const ReportedErrors errors;
    // The good package stands between a broken and a missing one: neither may keep it from loading
    // or hold back the answer.
    EXPECT_TRUE(sparks.Load({"broken", "spark", "missing"}));
    ASSERT_FALSE(errors.texts.empty()) << fault;
    // The missing package may report as well, so the fault is looked for in both the first and the
    // last text.
    const std::string all = errors.texts[0] + errors.texts.back();
    EXPECT_NE(all.find(fault), all.npos) << all;
    EXPECT_TRUE(sparks.effects.particles.Find("spark"));
    // An effect that waits for a package which can't be read has to become invalid, or its owner
    // would hold it for nothing.
    const auto waits = sparks.effects.Start({.record = ParseJson(R"({"className":"broken"})")});
    EXPECT_TRUE(sparks.Load({"broken"}));
    sparks.test.Tick(2);
    EXPECT_FALSE(waits->valid());
  }
}

}  // namespace
