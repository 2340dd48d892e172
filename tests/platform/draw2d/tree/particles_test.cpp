// Small effects of the user interface: described, born, flown and gone.
#include <gtest/gtest.h>

#include "base/events/error.h"
#include "platform/draw2d/particles/particle_system.h"
#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

// At most 30 that live 2 seconds make 30 / 2 = 15 births a second, the number the counts below are
// built on. The duration of -1 goes on until Stop().
constexpr char kLeaves[] = R"(<particles most="30" duration="-1" blend="add">
  <life value="2"/> <throw angle="90" speed="60" x="30"/> <size value="20" end="10"/>
  <colour value="0xFFFFFFFF" end="0x00FFFFFF"/> </particles>)";

struct Particles : testing::Test {
  const Ref<Stage2D> stage = MakeRef<Stage2D>(app::Size{400, 300});
  const base::Random random{7};
  int ends = 0;

  // When seconds are given, they replace the duration of the description. The system stands on the
  // stage before it starts, as it is driven by the stage's frames.
  Ref<ParticleSystem> Play(std::string_view xml, std::optional<double> seconds = {}) {
    const auto texture = Texture::Make(MakeRef<Bitmap>(20, 10, kWhite));
    const auto system = MakeRef<ParticleSystem>(ParticleRules::Read(xml), texture, random);
    system->emitter = {100, 50};
    system->Listen(event::kEnd, [this](base::Event&) { ++ends; });
    stage->root->Add(system);
    system->Start(seconds);
    return system;
  }
  void Pass(double seconds) {
    // Counts whole frames; taking off half a frame keeps rounding from adding or losing one. For
    // 0.3 seconds the limit is 9 - 0.5 = 8.5, which makes nine frames.
    for (int frame = 0; frame < seconds * 30 - 0.5; ++frame) {
      stage->BeginFrame();
      stage->Advance(1.0 / 30);
    }
  }
};

TEST_F(Particles, AreAsManyAsToldAndGoOn) {
  const auto leaves = Play(kLeaves);
  EXPECT_EQ(leaves->blend(), Blend::Add);
  Pass(1);
  EXPECT_NEAR(leaves->count(), 15, 1);
  Pass(9);
  EXPECT_NEAR(leaves->count(), 30, 1);
  leaves->Stop();
  // One second after the births end, those born in the last second before it are left, about 15.
  // Another 1.1 seconds pass the life of 2, and the end is told once.
  Pass(1);
  EXPECT_NEAR(leaves->count(), 15, 1) << "those that fly stay on their way";
  EXPECT_EQ(ends, 0);
  Pass(1.1);
  EXPECT_EQ(leaves->count(), 0);
  EXPECT_EQ(ends, 1);
}

TEST_F(Particles, EndWhenTheLastIsGone) {
  const auto leaves = Play(kLeaves, 0.5);
  // Births for 0.5 seconds and a life of 2 put the end near 2.5 seconds: not yet at 2.4, but
  // reached at 2.7.
  Pass(2.4);
  EXPECT_EQ(ends, 0);
  Pass(0.3);
  EXPECT_EQ(ends, 1);
  leaves->Start();
  Pass(1);
  // Stop(true) drops the flying particles at once. Neither this nor Dispose() tells of an end, so
  // the count stays at 1.
  leaves->Stop(true);
  EXPECT_EQ(leaves->count(), 0);
  leaves->Dispose();  // also while it plays
  Pass(1);
  EXPECT_EQ(ends, 1);
}

TEST_F(Particles, FlyAsTheyAreThrownOrLed) {
  const auto thrown = Play(kLeaves, 0.1);  // one
  Pass(1);
  ASSERT_EQ(thrown->count(), 1);
  // After a second the throw has carried it 60 down, and the steady pull of 30 has moved it 30 * 1
  // / 2 = 15 aside. The tolerances allow for its birth a little after the start.
  const Point at = thrown->Bounds().center();
  EXPECT_NEAR(at.x, 100 + 30 * 0.5, 3);
  EXPECT_NEAR(at.y, 50 + 60, 5);
  const auto led = Play(R"(<particles most="30"><life value="2"/>
      <ring radius="40" end="40" turn="180"/> <size value="2"/></particles>)",
                        0.1);
  // Four times 0.3 seconds stay within the life of 2, so there is a particle to measure in each
  // round. It circles the emitter at an unchanging radius of 40.
  for (int i = 0; i < 4; ++i) {
    Pass(0.3);
    const Point way = led->Bounds().center() - Point{100, 50};
    EXPECT_NEAR(std::hypot(way.x, way.y), 40, 0.01);
  }
}

TEST_F(Particles, BrokenDescriptionsAreRefused) {
  for (const char* xml : {"", "<leaves/>", "<particles"}) {
    EXPECT_THROW(ParticleRules::Read(xml), base::DataError) << xml;
  }
  // Readable but senseless numbers are brought into range instead of being refused.
  const auto wild = ParticleRules::Read(R"(<particles most="1e9"><life value="-3"/></particles>)");
  EXPECT_EQ(wild.most, ParticleRules::kMost);
  EXPECT_GT(wild.life, 0);
}

}  // namespace
}  // namespace platform::draw2d
