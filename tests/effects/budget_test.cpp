// What the effects of the game paint, in pixels of a screen of 640 lines on which a unit is one.
#include <gtest/gtest.h>

#include <map>

#include "effects/effect_manager.h"
#include "platform/draw3d/render/pieces/particle_rows.h"
#include "tests/support/errors.h"
#include "tests/support/fight/world.h"

namespace {

using base::Value;

// Plays effects in a world of their own and adds up the area their particles cover as the camera
// sees them.
struct Content {
  Content() {
    FailOnErrors();
    world.view->camera()->SetPosition({0, 60, -640});
    // At a distance of 640 the slope shows 320 units above and 320 below the middle, so 640 lines
    // show 640 units.
    world.view->camera()->lens = {.fieldOfView = 53.1301f, .near = 1, .far = 5000};  // slope 1/2
  }
  // Of the fullest picture in the first two seconds, while so many play at once.
  double Pixels(const std::string& name, int count = 1) {
    std::vector<base::Ref<world::ParticleEffect>> all;
    const Value record = Value::Record({{"className", name}, {"isShowAll", 1}});
    for (int i = 0; i < count; ++i) all.push_back(effects.Start({.record = record, .life = 60}));
    double most = 0;
    for (int frame = 0; frame < 60; ++frame) {
      world.view->BeginFrame();
      time.Advance(base::Frames::kFrameMs);
      world.view->EndFrame();
      world.view->Show(sight, 1);
      list.Build(sight);
      // The rows are emptied for each frame, so the area is that of one picture and not a sum over
      // time.
      rows.Clear();
      rows.Join(list.topmost, sight);
      // The area is a share of the square picture. Particles that overlap count each time, so it
      // may exceed 1.
      most = std::max(most, double(rows.area()) * 640 * 640);
    }
    // Otherwise these effects would still play when the next name is measured.
    for (const auto& each : all) each->Release();
    return most;
  }

  HandTime time;
  Temporary folder;
  platform::storage::Files files{
      time, {platform::storage::Files::UsualPlaces().application, folder.path("storage")}};
  script::Script scripts;
  // A fixed seed gives the same particles on each run, so a budget isn't missed by chance.
  base::Random random{1};
  world::World world{{.time = time,
                      .files = files,
                      .view = base::MakeRef<platform::draw3d::View>(),
                      .scripts = scripts,
                      .random = random}};
  effects::EffectManager effects{{.world = world, .random = random}};
  platform::draw3d::Sight sight;
  platform::draw3d::DrawList list;
  platform::draw3d::ParticleRows rows;
};

TEST(Content, EffectsKeepToTheirPixels) {
  Content content;
  const std::map<std::string, double> budgets = {{"hit", 150'000}};
  // A little less than one whole picture, which has 640 x 640 = 409,600 pixels.
  constexpr double kUsual = 400'000;
  std::vector<std::string> names;
  const auto list = content.files.Read("res/world/Particle/particle.txt");
  if (!list) GTEST_SKIP() << "the content is not built";
  const Value entries = base::ParseJson(list->view());
  for (const Value& entry : entries.items()) {
    names.push_back(entry["name"].toText());
  }
  bool isReady = false;
  // All packages are read first, so the 60 frames measured show effects and not the wait for them.
  content.effects.Preload(names, [&] { isReady = true; });
  ASSERT_TRUE(content.time.Until([&] { return isReady; }));
  for (const std::string& name : names) {
    const auto own = budgets.find(name);
    const double pixels = content.Pixels(name);
    // An effect that paints nothing would meet every budget, so there is a lower bound too.
    EXPECT_GT(pixels, 100) << name;
    EXPECT_LT(pixels, own == budgets.end() ? kUsual : own->second) << name;
    RecordProperty(name, int(pixels));
  }
  EXPECT_LT(content.Pixels("hitHeavy", 5), 2'000'000) << "the heaviest blow on five";
}

}  // namespace
