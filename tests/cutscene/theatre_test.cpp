// Films without a stage, other scenes inside one, and what all scripts of the game name.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "core/names.h"
#include "cutscene/actions.h"
#include "cutscene/inventory.h"
#include "protocol/fight_names.h"
#include "tests/cutscene/cinema.h"
#include "tests/support/errors.h"

namespace {

using base::Value;

struct Theatre : testing::Test, Cinema {
  void SetUp() override { ASSERT_TRUE(SignIn()); }
  void ShowMovie(int id) {
    films.Attach(shell.slots);
    game.facade.DispatchEvent(core::ModuleConfige::shell, core::ConstShell::cmdGuide,
                              Value::Record({{"guideId", id}, {"callBackFun", Value::FunctionOf([&](auto) {
                                                                ++ends;
                                                                return Value();
                                                              })}}));
  }
  int ends = 0;
};

TEST_F(Theatre, ShowsTheFirstMovieAndGivesTheViewBack) {
  const auto& view = *fights.world.view;
  const auto camera = view.camera();
  const bool isShown = view.enabled;
  ShowMovie(1);
  ASSERT_TRUE(Until([this] { return films.playing() != nullptr; }, 0.2));
  int frames = 0;
  for (; ends == 0 && frames < 60 * 30; ++frames) {
    if (frames % 15 == 0) Save("movie" + std::to_string(1000 + frames));
    Step();
  }
  EXPECT_EQ(ends, 1);
  EXPECT_GT(frames, 25 * 30);
  EXPECT_LT(frames, 40 * 30);
  EXPECT_EQ(view.camera(), camera);
  EXPECT_EQ(view.enabled, isShown);
  EXPECT_EQ(fights.world.scene.count(), 0u);
  EXPECT_FALSE(fights.world.scene.running());
  EXPECT_FALSE(game.facade.hasBase()) << "the loading screen";
}

TEST_F(Theatre, EndsAtOnceWhereThereIsNoMovieOrAStageRuns) {
  {
    const ReportedErrors errors;
    ShowMovie(77);
    ASSERT_TRUE(Until([this] { return ends > 0; }, 0.5));
    EXPECT_EQ(errors.texts.size(), 1u);
  }
  ASSERT_TRUE(Enter("practice"));
  ShowMovie(1);
  ASSERT_TRUE(Until([this] { return ends > 1; }, 0.5));
  EXPECT_FALSE(films.playing());
  EXPECT_TRUE(fights.world.scene.running());
}

TEST_F(Theatre, BringsTheStageBackAfterAnotherScene) {
  ASSERT_TRUE(Enter("practice"));
  auto& world = fights.world;
  const auto write = [this](const char* file, std::string_view text) {
    ground.files.storage().Write(std::string("res/film/") + file, text);
  };
  write("data", R"({"list": [{"name": "taskList", "url": "taskList.cft", "type": "obj"}]})");
  write("taskList.cft", R"({"list": [
      {"id": 1, "action": "addGedouAddScene", "sourceName": "arena2"},
      {"id": 2, "idPrevType": 1, "action": "addHeroFromGameAbsolute", "roleID": "x", "pos": "300,0,250"},
      {"id": 3, "idPrevType": 2, "action": "timeDelay", "time": 1},
      {"id": 4, "idPrevType": 3, "action": "completeFun"}]})");
  const std::string scene = world.map.url();
  const auto eye = world.scene.camera();
  const std::size_t figures = world.scene.count();
  ASSERT_TRUE(fights.currentGame()->PlayScript("res/film", "film"));
  ASSERT_TRUE(Until([&] { return world.scene.GetObject("x"); }, 0.3));
  Step(10);
  Save("elsewhere");
  EXPECT_NE(world.map.url(), scene);
  EXPECT_FALSE(hero().visible());
  ASSERT_TRUE(Until([&] { return !films.playing(); }, 0.2));
  EXPECT_EQ(world.map.url(), scene);
  EXPECT_EQ(world.scene.camera(), eye);
  EXPECT_EQ(world.view->camera().get(), &eye->camera3D());
  EXPECT_EQ(world.scene.count(), figures);
  EXPECT_TRUE(hero().visible());
  const double x = hero().x();
  hero().MoveTo({x + 100, 0, 250});
  Step(5);
  EXPECT_GT(hero().x(), x) << "there is ground below him";
}

TEST_F(Theatre, HasAllThatItsScriptsName) {
  const auto& files = ground.files;
  std::vector<std::string> folders = cutscene::ScriptFolders(files), needed, particles;
  EXPECT_FALSE(folders.empty());
  folders.push_back("res/guide/1");
  cutscene::addFgtParToArr(files, folders, needed, particles);
  for (std::string& role : needed) role += "/data";
  needed.insert(needed.end(), particles.begin(), particles.end());
  for (const std::string& file : needed) EXPECT_TRUE(files.Exists(file)) << file;
}

// The content tool reads every step with these in hand.
TEST_F(Theatre, KnowsAllActionsThatScriptsMayName) {
  for (const base::FieldTable* kind : writing::StepTable().kinds) {
    const std::string_view action = kind->title.name;
    EXPECT_TRUE(cutscene::IsAction(action)) << action;
  }
}

}  // namespace
