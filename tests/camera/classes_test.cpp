// Each class over a hero on the move, with the numbers that make it what it is.
#include <gtest/gtest.h>

#include "camera/camera_fight.h"
#include "tests/support/errors.h"
#include "tests/support/fight/world.h"

namespace {

using camera::Vector;

struct Street {
  Street() {
    FailOnErrors();
    camera::AddCameras(test.world);
    hero = test.Add<world::Master>("hero", "master", {200, 0, 300});
    hero->input()->Start();
    test.world.master = hero;
  }
  ~Street() { test.world.Empty(); }
  base::Ref<camera::Camera> Choose(const std::string& name, std::string_view config = "{}") {
    test.world.scene.SetCamera(name, base::ParseJson(config));
    const auto camera = test.world.scene.camera().as<camera::Camera>();
    camera->SetTarget(hero.get());
    return camera;
  }

  TestWorld test;
  base::Ref<world::Master> hero;
};

TEST(Cameras, EachShowsTheHeroWithoutAnyConfiguration) {
  for (const char* name : {"Camera", "CameraFight", "CameraHeng", "CameraParkour", "CameraPoint",
                           "CameraShoot", "CameraWatch"}) {
    Street street;
    const ReportedErrors errors;
    const auto camera = street.Choose(name);
    street.hero->MoveTo({600, 0, 300});
    street.test.Tick(100);
    EXPECT_LE(errors.texts.size(), 1u) << name;
    EXPECT_TRUE(camera->isInFrustumVec(street.hero->place() + Vector{0, 50, 0})) << name;
    EXPECT_EQ(street.hero->place().z, name == std::string("CameraShoot") ? 1352.5 : 300) << name;
  }
}

TEST(Cameras, TheShootersScrollsAndTakesTheHeroAlong) {
  Street street;
  const auto camera = street.Choose("CameraShoot");
  EXPECT_EQ(street.hero->place().z, 300) << "choosing it throws nobody about";
  const double begin = camera->position().z;
  const Vector way = camera->lookAt() - camera->position();
  street.test.Tick(30);
  EXPECT_EQ(camera->lookAt() - camera->position(), way) << "a shake would tilt it";
  EXPECT_EQ(camera->position().z, begin + 375);
  EXPECT_EQ(street.hero->place().z, camera->position().z + 540);
  street.hero->SetPosition({0, 0, 3000});
  camera->CallMethod("ShootStop", {});
  street.test.Tick(2);
  EXPECT_EQ(camera->position().z, begin + 375);
  EXPECT_EQ(street.hero->place().z, camera->position().z + 1150);

  const base::Value change = base::ParseJson(
      R"({"minDistance":10,"look":{"x":5,"y":6,"z":2000},"postion":{"x":1,"y":800,"z":900}})");
  camera->CallMethod("ChangeShootCamera", std::span(&change, 1));
  street.test.Tick(21);
  EXPECT_EQ(camera->position(), (Vector{1, 800, 900}));
  EXPECT_EQ(camera->lookAt(), (Vector{5, 6, 2000}));
}

TEST(Cameras, TheWatchKeepsAllFightersInThePicture) {
  const struct {
    Vector other;
    double back;
  } kCases[] = {{{200 + 827.2719, 0, 500}, 1000}, {{300, 0, 1100}, 700}, {{200, 0, 1500}, 500}};
  for (const auto& [other, back] : kCases) {
    Street street;
    street.test.Add<world::Monster>("grunt", "monster", other);
    const auto camera = street.Choose("CameraWatch");
    street.test.Tick();
    const Vector middle = (other + street.hero->place()) * 0.5;
    EXPECT_NEAR(camera->position().z, middle.z - back, 0.01);
    EXPECT_EQ(camera->lookAt(), (Vector{middle.x, 50, middle.z}));
  }
}

TEST(Cameras, TheRailsSlidesBesideTheHeroAndLooksAhead) {
  Street street;
  const auto camera = street.Choose("CameraHeng", R"({"pointArr":[{"x":-500,"y":90,"z":200},
      {"x":-500,"y":90,"z":200},{"x":3000,"y":90,"z":200},{"x":3000,"y":90,"z":900}]})");
  street.hero->MoveTo({2000, 0, 300});
  Vector last = camera->position();
  for (int tick = 0; tick < 250; ++tick) {
    street.test.Tick();
    const Vector now = camera->position();
    EXPECT_LE(std::abs(now.x - last.x), 25) << tick;
    EXPECT_LE(std::abs(now.z - last.z), 25) << tick;
    last = now;
  }
  EXPECT_EQ(street.hero->place().x, 2000);
  EXPECT_NEAR(last.x, 1560, 50) << "behind him, as far as the level wants";
  EXPECT_EQ(last.y, 210);
  EXPECT_TRUE(camera->isInFrustumVec(street.hero->place()));
  EXPECT_EQ(camera->lookAt(), (Vector{2600, 110, 300}));
}

TEST(Cameras, GoOnWithoutAScriptThatFails) {
  for (const char* text :
       {"class A { function Init() { } function Update() { nothing.call(); } }",
        "class A { function Init() { } function Update() { while (true) { } } }", "class {"}) {
    Street street;
    const ReportedErrors errors;
    const base::Value config = base::Value::Record({{"script", text}, {"scriptID", "a"}});
    street.test.world.scene.SetCamera("CameraParkour", config);
    const auto camera = street.test.world.scene.camera().as<camera::Camera>();
    camera->SetTarget(street.hero.get());
    street.test.Tick(50);
    EXPECT_TRUE(camera->isInFrustumVec(street.hero->place())) << text;
    EXPECT_EQ(
        std::ranges::count_if(errors.texts,
                              [](const std::string& error) { return error.starts_with("script"); }),
        1);
  }
}

TEST(Cameras, MayBeReplacedByTheirOwnScripts) {
  for (const char* text :
       {"import next; class A { function Init() { next(); } }",
        "import next; class A { function Init() {} function Update() { next(); } }"}) {
    Street street;
    world::SceneManager& scene = street.test.world.scene;
    street.test.scripts.Allow("next", base::Value::FunctionOf([&](auto) {
                                scene.SetCamera("CameraFight", base::Value::Record());
                                return base::Value();
                              }));
    const ReportedErrors errors;
    scene.SetCamera("Camera", base::Value::Record({{"script", text}}));
    scene.camera()->SetTarget(street.hero.get());
    street.test.Tick(3);
    EXPECT_TRUE(scene.camera().as<camera::CameraFight>()) << text;
    EXPECT_TRUE(errors.texts.empty()) << errors.texts[0];
  }
}

// A script and a level say everything by name.
TEST(Cameras, AreLedByName) {
  Street street;
  const auto grunt = street.test.Add<world::Monster>("grunt", "monster", {500, 0, 300});
  const auto camera = street.Choose("CameraFight").as<camera::CameraFight>();
  const auto call = [&](const char* method, std::vector<base::Value> arguments) {
    return camera->CallMethod(method, arguments, base::kScript);
  };
  call("SetFightMode", {base::Ref<base::Host>(grunt)});
  EXPECT_EQ(camera->mode(), camera::CameraFight::MODE_VERTICAL);
  call("SetFightMode", {});
  EXPECT_EQ(camera->mode(), camera::CameraFight::MODE_NORMAL);
  call("SetOnlineMode", {base::Ref<base::Host>(grunt)});
  street.test.Tick(5);
  EXPECT_EQ(camera->mode(), camera::CameraFight::MODE_ONLINE);
  EXPECT_FALSE(std::isnan(camera->position().x));

  camera->SetProperty("target", base::Ref<base::Host>(grunt), base::kScript);
  EXPECT_EQ(camera->target(), grunt.get());
  camera->SetProperty("target", {}, base::kScript);
  call("SetPosition", {base::ParseJson(R"({"x": 100, "y": 200, "z": -400})"), true});
  call("SetLookAt", {base::ParseJson(R"({"x": 100, "y": 100, "z": 300})"), true});
  EXPECT_EQ(camera->GetProperty("position", base::kScript)["z"].toInt(), -400);
  EXPECT_EQ(camera->GetProperty("lookAt", base::kScript)["y"].toInt(), 100);
  EXPECT_TRUE(call("isInFrustumVec", {100, 100, 300}).toBool());
  EXPECT_FALSE(call("isInFrustumVec", {100, 100, -900}).toBool());
}

TEST(Cameras, KeepLookingWhereAnEnemyWas) {
  Street street;
  const auto grunt = street.test.Add<world::Monster>("grunt", "monster", {500, 0, 300});
  const auto camera = street.Choose("CameraFight").as<camera::CameraFight>();
  camera->SetOnlineMode(grunt.get());
  street.test.Tick(60);
  const Vector before = camera->position();
  street.test.world.scene.RemoveObject("grunt");
  street.test.Tick(5);
  EXPECT_EQ(camera->position(), before);
}

TEST(Cameras, TheRunnersLooksAhead) {
  Street street;
  const auto camera = street.Choose("CameraParkour", R"({"minY":300,"maxY":300,"minZ":-600,
      "maxZ":-600,"minPlayerZ":0,"maxPlayerZ":1,"lookHeight":80})");
  EXPECT_EQ(camera->position(), (Vector{600, 300, -600}));
  EXPECT_EQ(camera->lookAt(), (Vector{600, 50, 300}));
}

}  // namespace
