// What runs over a fight: comments of the level and of players, the panel to write one, captions.
#include "social/comments/comments.h"

#include <gtest/gtest.h>

#include <set>

#include "base/codec/json.h"
#include "core/actions/back_key.h"
#include "tests/hud/hud_game.h"

namespace {

using base::Value;

// Puts social::Comments into a whole game with a running fight and watches it from the player's
// side. SetUp catches the requests of the fight: the type of each one lands in asked, its data in
// sent. The tests then let comments run past, write one in the panel, leave the panel in different
// ways and follow captions across the screen.
struct Comments : testing::Test, HudGame {
  void SetUp() override {
    ASSERT_TRUE(SignIn());
    // The callback is dropped, so no request gets an answer here; what shows after sending shows
    // without waiting for a reply.
    fights.desk.ask = [this](int type, const Value& data, base::Callback<bool>) {
      asked.push_back(type);
      sent = data;
    };
  }

  // Comments of players, one JSON record per line. With the default there are none of them, and
  // the level's own may still come.
  static Value Stage(const std::string& lines = "") {
    return Value::Record({{"danmu", Value::Record({{"getsubtitle", lines}})}});
  }
  void StandAt(double x) {
    hero().SetPosition({x, hero().y(), hero().z()}, true);
    Step(2);
  }
  std::vector<std::string> texts() const {
    std::vector<std::string> texts;
    for (const auto& title : comments.danMu.vector()) texts.push_back(title->text());
    return texts;
  }
  // Exactly one: a comment that runs twice fails just as a missing one does.
  bool Runs(const std::string& text) const { return std::ranges::count(texts(), text) == 1; }
  // By their letters, which are as high as their size.
  bool CoverEachOther() const {
    const auto& titles = comments.danMu.vector();
    for (const auto& a : titles) {
      for (const auto& b : titles) {
        // Two rows touch when their middles are closer than half the sum of both sizes: sizes 30
        // and 40 need 35 between them. Then the horizontal ranges decide.
        const bool sameHeight =
            std::abs(a->middle() - b->middle()) < (a->fontSize() + b->fontSize()) / 2;
        if (a != b && sameHeight && a->x() < b->x() + b->width() && b->x() < a->x() + a->width()) {
          return true;
        }
      }
    }
    return false;
  }

  bool OpenPanel() {
    if (!Tap("pause")) return false;
    Step(60);
    if (!Tap("TC_face")) return false;
    Step(20);
    return Shows("queding");
  }

  social::Comments comments{maker, fights};
  Value sent;
};

TEST_F(Comments, TheyComeWhereTheHeroArrives) {
  // Of these lines the broken one must not stop those behind it. 乙 stands 50 past 甲 and is dropped
  // as too near, 丙 belongs to level2, and 丁 comes with an odd speed and a huge size.
  const std::string lines =
      R"({"level":"level1","text":"甲 : 一","masterPosX":300,"masterPosY":0,"masterPosZ":0,"color":"0xff0000"})"
      "\n{broken\n"
      R"({"level":"level1","text":"乙 : 二","masterPosX":350,"masterPosY":0,"masterPosZ":0})"
      "\n"
      R"({"level":"level2","text":"丙 : 三","masterPosX":500,"masterPosY":0,"masterPosZ":0})"
      "\n"
      R"({"level":"level1","text":"丁 : 四","masterPosX":500,"masterPosY":0,"masterPosZ":0,"speedX":-1,"fontSize":900})";
  ASSERT_TRUE(Enter("level1", Stage(lines)));
  // Past 甲 at 300 but short of 丁 at 500.
  StandAt(310);
  EXPECT_TRUE(Runs("甲 : 一"));
  EXPECT_FALSE(Runs("丁 : 四"));
  const auto first = comments.danMu.vector().front();
  EXPECT_GT(first->x() + first->width(), 0);
  EXPECT_LT(first->parent()->indexOf(first.get()), int(comments.danMu.vector().size()))
      << "behind bars, buttons and the combo";
  // The level has its own. Who finds no free row waits; nobody runs into anybody, nor over a
  // captain's signs or the heads.
  StandAt(680);  // beyond one that always comes
  Save("comments");
  std::set<std::string> seen;
  while (!texts().empty()) {  // even one with a speed of -1 leaves
    for (const auto& title : comments.danMu.vector()) {
      seen.insert(title->text());
      // 丁 asked for 900 and is cut down to 64 at most, so that its letters still fit between 145
      // and 290.
      EXPECT_LE(title->fontSize(), 64);
      EXPECT_GE(title->middle() - title->fontSize() / 2, 145);
      EXPECT_LE(title->middle() + title->fontSize() / 2, 290);
    }
    ASSERT_FALSE(CoverEachOther());
    Step();
  }
  EXPECT_TRUE(seen.contains("丁 : 四"));
  EXPECT_FALSE(seen.contains("乙 : 二"));  // too near to another one
  EXPECT_FALSE(seen.contains("丙 : 三"));
  // 甲 and 丁 are the two from the list that may run, so a third text has to be the level's own.
  EXPECT_GT(seen.size(), 2u) << "not one of the level's own";
  fights.world.Empty();
}

TEST_F(Comments, WhatThePlayerWritesRunsAtOnce) {
  ASSERT_TRUE(Enter("level1", Stage()));
  ASSERT_TRUE(OpenPanel());
  ASSERT_TRUE(Tap("queding"));
  EXPECT_EQ(message(), "请输入吐槽内容");
  Step(40);
  ASSERT_TRUE(Tap("btn_y"));
  Step(20);
  // Kept to show that the fight stands still while the panel is open and goes on after sending.
  const int tick = fights.world.scene.currentFrame;
  ASSERT_TRUE(Tap("tcMessage"));
  driver.Type("看我的!!!");
  driver.Key(platform::app::key::kEnter);
  Step(2);
  ASSERT_TRUE(Tap("tc"));
  Save("comments_write");
  ASSERT_TRUE(Tap("TC_Y"));
  ASSERT_TRUE(Tap("jizhu"));
  EXPECT_TRUE(Shows("zuanshinum"));
  EXPECT_FALSE(Shows("jinbinum"));
  Save("comments_chosen");
  EXPECT_EQ(fights.world.scene.currentFrame, tick);
  ASSERT_TRUE(Tap("queding"));
  EXPECT_TRUE(Runs("阿七 : 看我的!!!"));
  EXPECT_EQ(asked, std::vector<int>{2});
  EXPECT_EQ(sent["size"].toInt(), 1);
  // The comment travels as JSON text within the data, so it is parsed once more before its fields
  // can be checked.
  const Value comment = base::ParseJson(sent["subtitle"].text());
  EXPECT_EQ(comment["color"].text(), "0xffff00");
  EXPECT_EQ(comment["fontSize"].toInt(), 43);
  EXPECT_FALSE(comment.has("userIP"));
  Step(10);
  EXPECT_GT(fights.world.scene.currentFrame, tick);
  EXPECT_FALSE(Shows("queding"));
}

TEST_F(Comments, ThePanelIsLeftInEveryWay) {
  ASSERT_TRUE(Enter("level1", Stage()));
  const std::function<void()> ways[] = {
      [&] { Tap("quxiao"); },
      [&] { TapBeside(); },
  };
  for (const auto& leave : ways) {
    ASSERT_TRUE(OpenPanel());
    const int tick = fights.world.scene.currentFrame;
    leave();
    Step(10);
    EXPECT_FALSE(Shows("queding"));
    EXPECT_GT(fights.world.scene.currentFrame, tick);
    EXPECT_TRUE(asked.empty());
  }
  ASSERT_TRUE(OpenPanel());
  fights.world.Empty();  // the fight ends behind it
  Step(10);
  EXPECT_FALSE(Shows("queding"));

  ASSERT_TRUE(Enter("level1", Stage()));
  ASSERT_TRUE(OpenPanel());
  game.AddMsg("over the panel");
  Step(60);
  game.backKey.Exit(true);
  Step(60);
  EXPECT_TRUE(Shows("queding")) << "only what lies on top closes";
  game.backKey.Exit(true);
  Step(10);
  EXPECT_FALSE(Shows("queding"));
}

TEST_F(Comments, WhoWritesWhileHeIsOfferedToStandUpPaysForNothing) {
  ASSERT_TRUE(Enter("level1", Value::Record({{"relife", 3}})));
  hero().SetDie();
  ASSERT_TRUE(Until([this] { return Shows("sure"); }, 0.5));
  Step(70);  // it has been read
  // The place is noted before the panel covers it. The same tap then hits the panel's button to
  // send, and once the panel is gone the offer itself, which is when the first request goes out.
  const auto sure = where.Is("sure");
  ASSERT_TRUE(sure);
  fights.currentGame()->BackKeyStop();
  Step(60);
  ASSERT_TRUE(Tap("TC_face"));
  Step(20);
  Save("comments_over_offer");
  TapAt(*sure);  // its own button to send lies there
  EXPECT_EQ(message(), "请输入吐槽内容");
  EXPECT_TRUE(asked.empty());
  Step(40);
  ASSERT_TRUE(Tap("btn_y"));
  Step(20);
  ASSERT_TRUE(Tap("quxiao"));
  Step(20);
  TapAt(*sure);
  EXPECT_EQ(asked, std::vector<int>{0}) << "the offer stands";
}

TEST_F(Comments, TheNextCaptionSendsTheLastOneOut) {
  ASSERT_TRUE(Enter("level1"));
  const auto& shown = fights.currentGame()->contain->children();
  fights.desk.caption("攒满了就放");
  Step(100);
  // The last child is the newest caption. Holding it here lets the test ask for its parent after
  // it has been taken away.
  const auto first = shown.back();
  EXPECT_LE(first->y() + first->height(), 526) << "above the button for auto-fight";
  fights.desk.caption("左右滑动");
  Step(15);
  EXPECT_FALSE(first->parent());
  Step(80);
  EXPECT_EQ(shown.back()->alpha(), 1);
}

TEST_F(Comments, ACaptionRestsInTheMiddleAndLeaves) {
  ASSERT_TRUE(Enter("level1"));
  const std::string wide =
      "一句比屏幕还要宽的话，一句比屏幕还要宽的话，一句比屏幕还要宽的话，一句比屏幕还要宽的话";
  for (const std::string& text : {std::string("攒满了就放"), wide}) {
    fights.desk.caption(text);
    int rests = 0, lasts = 0;
    double last = 0;
    const auto caption = fights.currentGame()->contain->children().back();
    for (; caption->parent() && lasts < 400; ++lasts) {
      // Counts the frames in which the caption did not move: about 90 out of fewer than 300. The
      // bound of 400 ends the loop for one that would stay.
      rests += caption->x() == last;
      last = caption->x();
      Step();
      if (lasts == 100) Save("caption");
    }
    EXPECT_NEAR(rests, 90, 2);
    EXPECT_LT(lasts, 300);
  }
}

}  // namespace
