// The settings page and the player's card, as players use them, against the real server.
#include <gtest/gtest.h>

#include "base/codec/codec.h"
#include "core/actions/back_key.h"
#include "core/player/local_settings.h"
#include "core/server/configuration.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "device/system/equipment.h"
#include "tests/support/errors.h"
#include "tests/support/whole_game.h"
#include "ui/descriptions/sl_ui_maker_const_info.h"

namespace {

using base::Value;
using platform::app::SurfacePoint;

struct Settings : testing::Test {
  // Type 0 leads to the settings page and 1 to the player's card. The type is set before the state
  // is entered, and the steps at the end let the page come to rest, so that a place read
  // afterwards still holds when it is pressed. A failed ASSERT leaves this helper but not the test
  // that called it.
  static void Open(WholeGame& test, int type = 0) {
    auto& state = test.game.facade.GetStateItem<core::StateSet>();
    state.clearStyle();
    state.type = type;
    test.game.SetState(core::STATE_GAMESET);
    ASSERT_TRUE(test.Until([&] { return test.Shows("close"); }));
    test.Step(15);
  }
  // Gives the middle of the first visible item of that name, passing over hidden ones. If there is
  // none, it marks the test as failed and returns the corner at 0, so the caller goes on.
  static SurfacePoint At(WholeGame& test, std::string_view item) {
    for (const auto& each : test.driver.Find(item)) {
      if (!each.visible) continue;
      return {each.area.x + each.area.width / 2, each.area.y + each.area.height / 2};
    }
    ADD_FAILURE() << "no " << item;
    return {};
  }
  // Moves by way in eight parts with a step after each, so that the page sees a finger travelling
  // and not a jump; -90 becomes eight moves of 11.25 to the left. The three steps before the first
  // move let the press be noticed on its own.
  static void Drag(WholeGame& test, std::string_view row, double way) {
    SurfacePoint at = At(test, row);
    test.driver.Press(at);
    test.Step(3);
    for (int i = 0; i < 8; ++i) {
      at.x += way / 8;
      test.driver.Move(at);
      test.Step();
    }
    test.driver.Release(at);
    test.Step(2);
  }
  static void Press(WholeGame& test, const char* item) {
    // The tap is part of the condition: it is tried again at each step until one succeeds, and
    // then no second one follows.
    ASSERT_TRUE(test.Until([&] { return test.Shows(item) && test.Tap(item); }, 1)) << item;
    test.Step(20);  // until what it opens or closes has come to rest
  }
  static void Fill(WholeGame& test, const char* item, const char* text) {
    ASSERT_TRUE(test.Tap(item)) << item;
    // This key comes before the text so that the new text replaces the old. The password test
    // needs it, where the field still holds a wrong entry when the right one is filled in.
    test.driver.Key('A', true);
    test.driver.Type(text);
    test.driver.Key(platform::app::key::kEnter);
    test.Step(2);
  }
  static std::string Part(WholeGame& test, const char* path) {
    std::string part;
    // The callback writes into a local variable, so this relies on the answer coming before
    // GetUsrData returns.
    test.game.GetUsrData({path},
                         [&part](const Value&, const Value& parts) { part = parts[0].toText(); });
    return part;
  }
};

TEST_F(Settings, AreChangedByAFingerAndKept) {
  // Stands outside the block, so that it outlives the first game. The second game starts from the
  // same home and knows only what the first one left there.
  Temporary folder;
  {
    WholeGame test({}, folder.path("home"));
    ASSERT_TRUE(test.SignIn());
    Open(test);
    test.Save("settings");
    Press(test, "Btn_yaogan");
    ASSERT_TRUE(test.Until([&] { return test.Shows("info"); }, 1));
    test.Step(20);
    test.Save("settings_help");
    // This drag must not get through to the row: the volume is still 1 when it is read below.
    Drag(test, "kuang_music", -90);  // the help lies over it
    // The page beneath has a close of its own. If this tap reached it, the state would no longer
    // be the settings.
    test.Tap("close");
    test.Step(20);
    EXPECT_EQ(test.game.facade.curState(), core::STATE_GAMESET);
    // The back key takes the topmost thing first: the help goes and the page stays.
    test.game.backKey.Exit(true);
    test.Step(20);
    EXPECT_FALSE(test.Shows("info"));
    EXPECT_TRUE(test.Shows("kuang_music"));
    const auto music = [&] { return test.ground.device.sounds.GetSoundVolume("bgm"); };
    EXPECT_EQ(music(), 1);
    // The volume moves in quarters, and 90 to the left is worth two of them: 1 becomes 0.5. A drag
    // must not open the picker as well, which the missing line shows.
    Drag(test, "kuang_music", -90);
    EXPECT_EQ(music(), 0.5);
    EXPECT_FALSE(test.Shows("line"));

    // A short tap opens it, and each tap on it chooses.
    Press(test, "kuang_music");
    test.Save("settings_picker");
    // The number in the name counts quarters: 3 gives 0.75 and 0 gives silence. The picker stays
    // open after a choice, or the second press would find nothing.
    Press(test, "stepText3");
    EXPECT_EQ(music(), 0.75);
    Press(test, "stepText0");
    EXPECT_EQ(music(), 0);
    Press(test, "kuang_btnAlpha");
    Press(test, "stepText1");
    EXPECT_EQ(test.game.settings.ReadGameCfg("gameBtn"), 0.25);
    test.Save("settings_alpha");
    // A tap beside the picker closes it, and further down the back key does the same. In neither
    // case may the page close along with it.
    test.TapBeside();
    EXPECT_FALSE(test.Shows("line"));
    Press(test, "kuang_music");
    EXPECT_TRUE(test.Shows("line"));
    test.game.backKey.Exit(true);
    test.Step(2);
    EXPECT_FALSE(test.Shows("line"));
    EXPECT_EQ(test.game.facade.curState(), core::STATE_GAMESET);

    Drag(test, "kuang_yaogan", 80);
    EXPECT_EQ(test.game.settings.ReadGameCfg("gameCtl"), 1) << "it was on already";
    // A switch knows two values, so 30 to the left is enough to turn it off, while the 80 to the
    // right before it changed nothing.
    Drag(test, "kuang_yaogan", -30);
    EXPECT_EQ(test.game.settings.ReadGameCfg("gameCtl"), 0);
    Drag(test, "kuang_quality", -80);
    EXPECT_EQ(test.ground.device.equipment.performance(), device::DEVICE_LOW);
    // The low tier also turns the tweens off, which is why the test of the back key goes through
    // both tiers.
    EXPECT_FALSE(test.maker.constInfo.switch_tween());
    Press(test, "close");
    EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE);
  }
  WholeGame test({}, folder.path("home"));
  ASSERT_TRUE(test.SignIn());
  EXPECT_EQ(test.ground.device.equipment.performance(), device::DEVICE_LOW);
  // Not the 0.5 of the drag but the last choice in the picker, stepText0, has been kept.
  EXPECT_EQ(test.ground.device.sounds.GetSoundVolume("bgm"), 0);
}

TEST_F(Settings, LeadBackToWhereTheyWereOpened) {
  WholeGame test;
  ASSERT_TRUE(test.SignIn());
  for (const int from : {int(core::STATE_CHARROOM), -1}) {
    Open(test, 1);
    // Set after Open, which clears the style of this same state item. With -1 no place is named,
    // and closing leads to the house.
    test.game.facade.GetStateItem<core::StateSet>().closeToOpenModule = from;
    Press(test, "close");
    EXPECT_EQ(test.game.facade.curState(), from == -1 ? int(core::STATE_HOUSE) : from);
  }
}

TEST_F(Settings, TheCardShowsAndChangesThePlayer) {
  WholeGame test;
  ASSERT_TRUE(test.SignIn());
  Open(test, 1);
  EXPECT_TRUE(test.Shows("请输入昵称"));
  test.Save("user");
  Press(test, "copy_ID");
  EXPECT_EQ(test.driver.app.device.clipboard(), test.game.session.uid);
  // Copying brings up a message, which has to go before the card can be pressed again.
  Press(test, "btn_y");

  Press(test, "name_change");
  test.driver.Type("阿七");
  Press(test, "sure");
  ASSERT_TRUE(test.Until([&] { return test.Shows("阿七"); }, 1));
  // The server's data holds the name in Base64, while the card shows it in plain characters.
  EXPECT_EQ(base::DecodeBase64(Part(test, "4.nickName")), "阿七");

  Press(test, "kuang_head");
  test.Save("head_change");
  Press(test, "okChange");
  EXPECT_EQ(Part(test, "4.headPic"), "0") << "nothing was chosen";
  Press(test, "kuang_head");
  Press(test, "kuang_select");
  // Choosing takes three answers: the icon, okSystem for the list and okChange for the dialog.
  // Icon 3 is chosen on the first tab, and the same place on the second tab is head 11, which is
  // what arrives.
  Press(test, "headIcon_3");
  test.Save("heads");
  Press(test, "1");  // the second tab keeps the place
  Press(test, "okSystem");
  Press(test, "okChange");
  EXPECT_EQ(Part(test, "4.headPic"), "11");

  Press(test, "kuang_head");
  // No TakePhoto stands in the slots here, so the card can but say that the device has no camera
  // to offer.
  Press(test, "kuang_shoot");
  EXPECT_EQ(test.message(), test.game.configuration.text("gameSet", "nonsupport"));
}

TEST_F(Settings, APhotoBecomesTheHead) {
  WholeGame test;
  ASSERT_TRUE(test.SignIn());
  test.shell.slots.TakePhoto = [](auto answer) {
    // Two halves of different colour meet at 400, the middle of an 800 wide photo. That seam is
    // what the test later looks for to learn where the photo lies.
    const auto photo = base::MakeRef<platform::draw2d::Bitmap>(800, 600, 0xFF2BC4B6);
    photo->Fill({0, 0, 400, 600}, 0xFF1B2A49);
    answer(photo);
    return true;
  };
  Open(test, 1);
  Press(test, "kuang_head");
  Press(test, "kuang_shoot");
  test.Save("photo");
  const auto photo = At(test, "photo");
  // The middle of a surface that is 1136 wide, and so the place where the seam starts out.
  EXPECT_EQ(photo.x, 568);
  // Two fingers on it: whoever stays goes on from where the photo is.
  const auto seam = [&] {
    // Reads one row of pixels from 60 left of the middle and goes right until the red value
    // changes. The bound ends the search when no seam is there, and the result is then 60 right of
    // the middle, which fails the comparison.
    const auto picture = test.driver.Picture();
    const auto red = [&](int x) { return picture.rgba[4 * (int(photo.y) * picture.width + x)]; };
    int x = int(photo.x) - 60;
    while (x < photo.x + 60 && red(x) == red(int(photo.x) - 60)) ++x;
    return x;
  };
  test.driver.Press({photo.x - 40, photo.y}, 0);
  test.driver.Press({photo.x + 40, photo.y}, 1);
  // The first finger leaves and the other one moves to where it already is. If the photo still
  // reckoned from the first finger or from the middle of both, it would jump here; the seam has to
  // stay at 568.
  test.driver.Release({photo.x - 40, photo.y}, 0);
  test.driver.Move({photo.x + 40, photo.y}, 1);
  test.Step(2);
  EXPECT_EQ(seam(), 568);
  // From there on the remaining finger leads alone: 20 to the left takes the seam from 568 to 548.
  test.driver.Move({photo.x + 20, photo.y}, 1);
  test.driver.Release({photo.x + 20, photo.y}, 1);
  test.Step(2);
  EXPECT_EQ(seam(), 548);
  Press(test, "save");
  // Waits for the server's own data and not for the screen, as the photo has to arrive first. The
  // message is printed in case it was refused.
  ASSERT_TRUE(test.Until([&] { return Part(test, "4.headType") == "1"; }, 1)) << test.message();
  // A photo sent again would get a new time. As save has sent it already, okChange may only close
  // the dialog, and the time stays.
  const std::string time = Part(test, "4.headTime");
  Press(test, "okChange");
  EXPECT_EQ(Part(test, "4.headTime"), time) << "it has been sent already";
  EXPECT_FALSE(test.game.facade.hasBase());
}

TEST_F(Settings, AGuestBindsAnAddressAndChangesThePassword) {
  WholeGame test;
  ASSERT_TRUE(test.SignIn());
  const std::string uid = test.game.session.uid;
  Open(test, 1);
  // A guest has no password yet, so he is offered the binding; once he is bound, the two buttons
  // change places.
  EXPECT_FALSE(test.Shows("Btn_changePassword"));
  Press(test, "Btn_email");
  test.Save("bind_typing");
  // Leaves the typing but not the dialog: queding can still be pressed, and with nothing filled in
  // it tells that something is missing.
  test.driver.Key(platform::app::key::kEscape);
  test.Step(2);
  test.Save("bind");
  Press(test, "queding");
  EXPECT_EQ(test.message(), test.game.configuration.text("gameSet", "emptyErr"));
  Press(test, "btn_y");
  Fill(test, "combobox", "xiaoju@home.cn");
  Fill(test, "password", "juzi2026");
  Press(test, "queding");
  ASSERT_TRUE(test.Until([&] { return test.Shows("Btn_changePassword"); }, 1)) << test.message();
  EXPECT_FALSE(test.Shows("Btn_email"));
  // The device must learn the password at once, or the next quick start could not sign him in.
  EXPECT_EQ(test.ground.cookie.getUsrPwd(uid), "juzi2026");

  // By keys alone: the cursor stands in the first field, and Tab leads to the next.
  Press(test, "Btn_changePassword");
  test.Save("password");
  // The old password is wrong and the new one is fine, so the refusal can come from the old one
  // alone.
  test.driver.Type("wrong");
  test.driver.Key(platform::app::key::kTab);
  test.driver.Type("juzi2027");
  test.driver.Key(platform::app::key::kEnter);
  test.Step(2);
  Press(test, "queding");
  EXPECT_NE(test.message(), "");
  Press(test, "btn_y");
  // What the device remembers may change only after the server has agreed. Had it been overwritten
  // before, he would be locked out by a refused attempt.
  EXPECT_EQ(test.ground.cookie.getUsrPwd(uid), "juzi2026");
  // Just the old password is filled in anew. The new one still stands in the second field from
  // before, as the kept juzi2027 shows.
  Fill(test, "combobox", "juzi2026");
  Press(test, "queding");
  EXPECT_EQ(test.message(), "密码换好了。");
  Press(test, "btn_y");
  EXPECT_EQ(test.ground.cookie.getUsrPwd(uid), "juzi2027");

  Press(test, "logout_user");
  // Nothing is typed here: the changed password, taken from the device, has to be good enough for
  // the server.
  Press(test, WholeGame::kQuickStart);
  ASSERT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }));
  EXPECT_EQ(test.game.session.uid, uid);
}

TEST_F(Settings, AnotherServerMeansAnotherSignIn) {
  WholeGame test({.listed = 4});
  ASSERT_TRUE(test.SignIn());
  Open(test, 1);
  // First he declines and then agrees. After the refusal the card must still be there, since the
  // next round presses server_change again.
  for (const char* answer : {"quxiao", "queding"}) {
    Press(test, "server_change");
    Press(test, "serverIcon_2");
    Press(test, answer);
  }
  ASSERT_TRUE(test.Until([&] { return test.Shows(WholeGame::kQuickStart); }));
  // The ids count from 100, so serverIcon_2 stands for 102.
  EXPECT_EQ(test.ground.servers.sltServer()->id(), "102");
  Press(test, WholeGame::kQuickStart);
  EXPECT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }));
}

// The server signs him out while he types.
TEST_F(Settings, WhatIsTypedDoesNotLieOverTheTitle) {
  WholeGame test;
  ASSERT_TRUE(test.SignIn());
  Open(test, 1);
  Press(test, "name_change");
  EXPECT_TRUE(test.Shows("inputOverlay"));
  // The restart takes the page away under an open input, which nobody has closed. The overlay has
  // to go with it, or it would lie over the quick start button.
  test.game.RestartGame();
  ASSERT_TRUE(test.Until([&] { return test.Shows(WholeGame::kQuickStart); }));
  EXPECT_FALSE(test.Shows("inputOverlay"));
  Press(test, WholeGame::kQuickStart);
  EXPECT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }));
}

// Also where nothing moves.
TEST_F(Settings, TheBackKeyClosesWhateverIsOpen) {
  WholeGame test;
  ASSERT_TRUE(test.SignIn());
  for (const int tier : {device::DEVICE_HIGH, device::DEVICE_LOW}) {
    // The low tier works without tweens, so closing must not depend on the end of a movement.
    test.ground.device.equipment.SetPerformance(tier);
    for (const char* dialog : {"Btn_email", "kuang_head", "server_change"}) {
      Open(test, 1);
      Press(test, dialog);
      // The first press closes the dialog and leaves the page, the second closes the page. Twice
      // the same key must never take both at once.
      test.game.backKey.Exit(true);
      test.Step(30);
      EXPECT_EQ(test.game.facade.curState(), core::STATE_GAMESET) << dialog;
      EXPECT_FALSE(test.Shows("queding")) << dialog;
      test.game.backKey.Exit(true);
      test.Step(30);
      EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE) << dialog;
      // The house alone is no proof: parts of the dialog or of the card could still be lying over
      // it.
      for (const char* item : {"queding", "okChange", "userName"}) {
        EXPECT_FALSE(test.Shows(item)) << dialog << " " << item;
      }
    }
    Open(test, 1);
    Press(test, "Btn_email");
    for (int i = 0; i < 2; ++i) {  // first what he types in, then the dialog
      test.TapBeside();
      test.Step(20);
    }
    EXPECT_TRUE(test.Shows("userName")) << tier;
    EXPECT_FALSE(test.Shows("queding")) << tier;
  }
}

}  // namespace
