// What figures, cameras, bars and sounds do in a film, and that they leave the world as it was.
#include <gtest/gtest.h>

#include "device/sound/sound_manager.h"
#include "tests/cutscene/studio.h"
#include "tests/support/errors.h"

namespace {

using world::SceneObject;

// A film played over a bare world, without a fight. The tests step it by frames, 30 to a second,
// and compare the steps that are complete with the figures, layers and cameras they act on.
struct Figures : testing::Test, Studio {
  SceneObject* figure(const char* id) { return world.scene.GetObject<SceneObject>(id); }
  // Somebody of the stage.
  base::Ref<SceneObject> Fighter(const char* id) {
    // Id, speed and place are set before he joins the scene, and the three frames let his figure
    // arrive. The returned reference keeps him alive for the test whatever a film does to him.
    const auto fighter = base::MakeRef<SceneObject>(world);
    fighter->id = id;
    fighter->speed = 6;
    fighter->SetPosition({100, 0, 0});
    fighter->SetURL("res/world/role/grunt");
    world.scene.AddObject(fighter);
    Step(3);
    return fighter;
  }
};

TEST_F(Figures, ComeWalkActAndGo) {
  // "actionInsert" makes a branch: at frame 5 of the action the steps that wait for 70 begin. No
  // step has that id, so step 5 can start in no other way.
  ASSERT_TRUE(Play(R"([
      {"id": 1, "action": "addRoleAbsolute", "roleID": "x", "sourceName": "grunt", "pos": "0,0,100",
       "roate": 180},
      {"id": 2, "idPrevType": 1, "action": "roleMoveRelativeRole", "roleID": "x",
       "relativeRoleID": "x", "pos": "300,0,0"},
      {"id": 3, "idPrevType": 2, "action": "geDouRoleAction", "roleID": "x", "roleAction": "attack0"},
      {"id": 4, "idPrevType": 3, "action": "geDouRoleAction", "roleID": "x", "roleAction": "readySide",
       "actionInsert": "5,70"},
      {"id": 5, "idPrevType": 70, "action": "blackQuad", "backName": "q"},
      {"id": 6, "idPrevType": 4, "action": "roleMoveRelativeRole", "roleID": "x",
       "relativeRoleID": "x", "pos": "-150,0,0", "playReady": true},
      {"id": 7, "idPrevType": 6, "action": "geDouRoleRemove", "roleID": "x"},
      {"id": 8, "idPrevType": 7, "action": "timeDelay", "time": 1},
      {"id": 9, "idPrevType": 8, "action": "completeFun"}])"));
  Step(5);
  ASSERT_TRUE(figure("x"));
  // A film's own figure neither hits nor can be hit.
  EXPECT_EQ(figure("x")->isBeAttacked + figure("x")->isAttack, 0);
  // Runs until the given step is complete and returns the frames it took. It gives up after 200,
  // or when the film is over.
  const auto until = [&](int id) {
    int frames = 0;
    for (; frames < 200 && films.playing() && !node(id).isComplete; ++frames) Step();
    return frames;
  };
  // 300 units in at most 20 frames means he covers 15 or more per frame.
  EXPECT_LE(until(2), 300 / 15);
  EXPECT_EQ(figure("x")->x(), 300);
  EXPECT_NEAR(until(3), 26, 3) << "its last frame leads into another action";
  until(4);
  ASSERT_TRUE(films.playing()) << order;
  EXPECT_TRUE(node(5).isComplete) << "a branch in the middle of it";
  // Holds him beyond step 7, which takes him out of the scene.
  const base::Ref<SceneObject> walker(figure("x"));
  until(6);
  // From 300 he walks back 150 and ends near 150.
  EXPECT_LT(walker->x(), 200) << "who held the end of an action walks again";
  EXPECT_EQ(walker->action(), "readySide");
  until(7);
  EXPECT_FALSE(figure("x"));
  // The last delay of one second is 30 frames; two more let the end come through.
  Step(32);
  EXPECT_EQ(ends, 1);
}

TEST_F(Figures, WhoIsToldAnewHasDoneWhatHeWasToldBefore) {
  // Step 2 would hold its action for 50 seconds, and the end waits for it. After half a second
  // step 4 gives "x" a new order, which completes step 2, so the film ends long before.
  ASSERT_TRUE(Play(R"([
      {"id": 1, "action": "addRoleAbsolute", "roleID": "x", "sourceName": "grunt", "pos": "0,0,100"},
      {"id": 2, "idPrevType": 1, "action": "geDouRoleAction", "roleID": "x", "roleAction": "readySide",
       "time": 50},
      {"id": 3, "idPrevType": 1, "action": "timeDelay", "time": 0.5},
      {"id": 4, "idPrevType": 3, "action": "addRoleAbsolute", "roleID": "x", "pos": "90,0,100"},
      {"id": 5, "idPrevType": 2, "action": "completeFun"}])"));
  Step(15);
  EXPECT_EQ(ends, 0);
  Step(15);
  EXPECT_EQ(ends, 1);
}

TEST_F(Figures, OfTheStageStayAndAreAsTheyWere) {
  const auto fighter = Fighter("b");
  // At speed 10 the 900 units would take 90 frames, but the film ends after about 30. So the walk
  // is cut off, and the fighter must not be left half led.
  ASSERT_TRUE(Play(R"([
      {"id": 1, "action": "addRoleAbsolute", "roleID": "b", "pos": "200,0,50"},
      {"id": 2, "idPrevType": 1, "action": "roleMoveRelativeRole", "roleID": "b",
       "relativeRoleID": "b", "pos": "900,0,0", "speed": 10},
      {"id": 3, "idPrevType": 1, "action": "addRoleAbsolute", "roleID": "ours", "sourceName": "nipper"},
      {"id": 4, "idPrevType": 1, "action": "timeDelay", "time": 1},
      {"id": 5, "idPrevType": 4, "action": "completeFun"}])"));
  Step(20);
  EXPECT_EQ(fighter->speed, 10);
  EXPECT_TRUE(figure("ours"));
  Step(20);
  ASSERT_EQ(ends, 1);
  EXPECT_EQ(figure("b"), fighter.get());
  // The film brought this figure and takes it away; the stage's fighter stays, as the same object.
  EXPECT_FALSE(figure("ours"));
  EXPECT_EQ(fighter->speed, 6);
  // NaN means that he has no goal left to walk to.
  EXPECT_TRUE(std::isnan(fighter->playerMove));
  EXPECT_FALSE(fighter->ignoreMapHeight);
  EXPECT_EQ(fighter->action(), "readySide");
  // He stays where the end of the film caught him: past 300, as he started from 200, and neither
  // back at his first place nor on the way to 1100.
  const double x = fighter->x();
  EXPECT_GT(x, 300);
  Step(5);
  EXPECT_EQ(fighter->x(), x);
}

TEST_F(Figures, AreSeenByACameraOfTheFilmsOwn) {
  const auto fighter = Fighter("b");
  const auto before = world.view->camera();
  // A copy of the values, since the reference above would show any change as its own.
  const platform::draw3d::Placement place = *before;
  // Step 1 has no times and places the camera at once. Step 2 then begins a way of two seconds,
  // and step 4 takes the camera over after one.
  ASSERT_TRUE(Play(R"([
      {"id": 1, "action": "cameraRelativeRole", "roleID": "b", "panAngle": 180, "tiltAngle": 0,
       "distance": 400, "lookAtPosition": "0,100,0", "isOrbitControl": false},
      {"id": 2, "idPrevType": 1, "action": "cameraRelativeRole", "roleID": "b", "panAngle": 90,
       "distance": 200, "lookAtPosition": "0,100,0", "beginTime": 2, "endTime": 0},
      {"id": 3, "idPrevType": 1, "action": "timeDelay", "time": 1},
      {"id": 4, "idPrevType": 3, "action": "cameraRelativeRole", "roleID": "b", "panAngle": 90,
       "distance": 300, "lookAtPosition": "0,100,0", "beginTime": 0, "endTime": 1},
      {"id": 5, "idPrevType": 4, "action": "shakeCamera", "times": 2},
      {"id": 6, "idPrevType": 5, "action": "completeFun"}])"));
  Step(2);
  const auto own = world.view->camera();
  EXPECT_NE(own, before);
  EXPECT_LT(own->z, -350) << "there at once, and on its way";
  Step(62);
  // An overtaken way of the camera is not complete, so a step waiting for it would not begin.
  EXPECT_FALSE(node(2).isComplete) << "another way has overtaken it";
  EXPECT_TRUE(node(4).isComplete);
  // The fighter stands at 100, and a pan of 90 degrees at distance 300 puts the camera at x = 400.
  EXPECT_NEAR(own->x, 400, 0.1);
  Step(10);
  EXPECT_NE(own->y, 100) << "it shakes";
  for (int i = 0; i < 20 && ends == 0; ++i) Step();
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(world.view->camera(), before);
  // The world's camera was only set aside: its values are those from before, shaking included.
  EXPECT_TRUE(static_cast<platform::draw3d::Placement&>(*before) == place);
}

TEST_F(Figures, BarsThatAreLedElsewhereHaveArrived) {
  // Step 4 takes over the bar while step 2 still has most of its five seconds to go. The bar is
  // then removed, and its name is used again for a new one.
  ASSERT_TRUE(Play(R"([
      {"id": 1, "action": "blackQuad", "backName": "q", "posY": 0.9, "useHeight": 0.1},
      {"id": 2, "idPrevType": 1, "action": "blackQuadTween", "quadName": "q", "moveY": 0, "beginTime": 0, "endTime": 5},
      {"id": 3, "idPrevType": 1, "action": "timeDelay", "time": 0.5},
      {"id": 4, "idPrevType": 3, "action": "blackQuadTween", "quadName": "q", "moveY": 0.5, "beginTime": 1, "endTime": 0},
      {"id": 5, "idPrevType": 4, "action": "removeBlackQuadTween", "backName": "q"},
      {"id": 6, "idPrevType": 5, "action": "blackQuad", "backName": "q"},
      {"id": 7, "idPrevType": 6, "action": "timeDelay", "time": 1},
      {"id": 8, "idPrevType": 7, "action": "completeFun"}])"));
  const auto& layer = *ground.device.layers.stelvoContain;
  // The film's bar goes on top of what the layer already holds, so this count is also its index.
  const int before = layer.count();
  Step(2);
  EXPECT_EQ(layer.count(), before + 1);
  // Positions and heights are shares of a screen 640 high: 0.9 gives 576 and 0.1 gives 64.
  EXPECT_GT(layer.at(before)->y(), 540);
  EXPECT_NEAR(layer.at(before)->height(), 64, 0.1);
  Step(18);
  // Unlike the camera's way, the overtaken one of a bar counts as complete, so steps waiting for
  // it go on.
  EXPECT_TRUE(node(2).isComplete);
  EXPECT_FALSE(node(4).isComplete);
  Step(30);
  EXPECT_EQ(layer.count(), before + 1);
  // Without "useHeight" the bar covers the full 640.
  EXPECT_NEAR(layer.at(before)->height(), 640, 0.1) << "a new one under a name that was free";
  Step(30);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(layer.count(), before);
}

TEST_F(Figures, SoundsTakeTheirTimeAlsoWhenNobodyHearsThem) {
  // Silence must not shorten the film: with volume 0 the step takes as long as with 1.
  for (const double volume : {1.0, 0.0}) {
    ground.device.sounds.SetSoundVolume(device::SoundManager::Type_Sound, volume);
    ASSERT_TRUE(Play(R"([
        {"id": 1, "action": "soundPlay", "soundID": "s", "beginTime": 0.5, "endTime": 1.5},
        {"id": 2, "idPrevType": 1, "action": "completeFun"}])", true,
        R"(,{"name": "s", "url": "res/sound/title.mp3", "type": "sound"})"));
    Step(25);
    // From 0.5 to 1.5 the sound takes one second, 30 frames, which lies between the two checks at
    // 25 and 37.
    EXPECT_EQ(ends, 0) << volume;
    Step(12);
    EXPECT_EQ(ends, 1) << volume;
  }
}

// Two columns, one after the other, and then all of it goes.
TEST_F(Figures, TextsAreWrittenBitByBit) {
  // "direction" -1 uncovers the picture from its far end: step 2 goes from 1 to 0.5, step 3 from
  // 0.5 to 0.
  ASSERT_TRUE(Play(R"([
      {"id": 1, "action": "addRollShowTxt", "txtName": "t", "sourceId": "t"},
      {"id": 2, "idPrevType": 1, "action": "showRollShowTxt", "sourceId": "t", "type": "w_h", "direction": -1, "beginPos": 1, "endPos": 0.5, "beginTime": 0, "endTime": 1},
      {"id": 3, "idPrevType": 2, "action": "showRollShowTxt", "sourceId": "t", "type": "w_h", "direction": -1, "beginPos": 0.5, "endPos": 0, "beginTime": 0, "endTime": 1},
      {"id": 4, "idPrevType": 3, "action": "removeRollShowTxt", "sourceId": "t"},
      {"id": 5, "idPrevType": 4, "action": "timeDelay", "time": 1},
      {"id": 6, "idPrevType": 5, "action": "completeFun"}])", true,
      R"(,{"name": "t", "url": "res/map/gamelevelicon/gamelevelicon1.atf", "type": "texture"})"));
  const auto& layer = *ground.device.layers.stelvoContain;
  const int before = layer.count();
  Step(2);
  const auto view = layer.at(before).as<platform::draw2d::Container>();
  ASSERT_TRUE(view);
  EXPECT_LT(view->Bounds().height, 40) << "hardly anything shows yet";
  Step(26);
  // One column is half of the 512 wide picture, and the first second has just about passed.
  EXPECT_NEAR(view->Bounds().width, 256, 1);
  Step(28);
  EXPECT_NEAR(view->Bounds().width, 512, 1);
  EXPECT_EQ(view->count(), 3);
  Step(12);
  // The film still has its last second to wait, so it is step 4 that has removed the text and not
  // the end of the film.
  EXPECT_EQ(layer.count(), before);
}

}  // namespace
