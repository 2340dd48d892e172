// The letter box: its rules, and as a player uses it.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "base/time/dates.h"
#include "core/player/menu_badges.h"
#include "social/mail/letter_box.h"
#include "social/mail/letters.h"
#include "tests/social/social_game.h"

namespace {

using base::Value;
using social::Letters;

// Packs a letter in two layers: content is JSON text within an envelope, which is itself written
// as text into msg. So a content like {broken spoils the inner layer alone, and the envelope can
// still be read.
Value LetterOf(int id, const char* time, const char* content) {
  const Value envelope = Value::Record({{"pushTime", time}, {"msgStr", content}});
  return Value::Record({{"id", id}, {"msg", *base::WriteJson(envelope)}});
}

TEST(Letters, TheyAreSortedIntoTabsAndThoseThatEndSoonStandFirst) {
  // The moment is fixed so that the end at 11:00 on the next day is 23 hours off, which is shown
  // as 今天过期哦~.
  const double now = base::ParseServerTime("2026-03-05 12:00:00");
  const Value items =
      base::ParseJson(R"({"a":{"name":"面","picID":1},"b":{"name":"茶","picID":2}})");
  const char* soon = R"({"msgType":0,"title":"x","endT":"2026-03-06 11:00:00"})";
  // Gifts decide before the type: letter 2 has msgType 1 like the guild's letter 1 but goes to the
  // gifts. Letters 6 and 7 have no readable record inside and turn up in none of the three tabs
  // checked below.
  const Value list = Value::List({
      LetterOf(1, "2026-03-05 09:00:00", R"({"msgType":1,"title":"guild"})"),
      LetterOf(
          2, "2026-03-05 10:00:00",
          R"({"msgType":1,"props":[{"type":"prop","id":"a","num":2},{"type":"prop","id":"b","num":1},{"type":"prop","id":"?","num":1}]})"),
      LetterOf(3, "2026-03-05 11:00:00", R"({"msgType":2,"userName":"GM","nd":1})"),
      LetterOf(4, "2026-03-05 08:00:00", soon),
      LetterOf(5, "2026-03-05 07:00:00", soon),
      LetterOf(6, "2026-03-05 06:00:00", "{broken"),
      LetterOf(7, "", "7"),
  });
  Letters letters;
  // Opened with 2, the box counts the two newest letters as new: letter 3 from 11:00 and letter 2
  // from 10:00. Letter 1 from 09:00 is older, so the guild tab stays without a mark.
  letters.Open(2, true);
  letters.TakeLetters(list, items, now);
  EXPECT_EQ(letters.rows(Letters::kGuild).size(), 1u);
  ASSERT_EQ(letters.rows(Letters::kGifts).size(), 1u);
  EXPECT_EQ(letters.rows(Letters::kGifts)[0].gifts, "(面X2茶X1)");
  EXPECT_EQ(letters.rows(Letters::kGifts)[0].headPic, "res/nomalRes/props/2.png");
  std::string house;
  for (const auto& row : letters.rows(Letters::kHouse)) house += row.id;
  // Letters 5 and 4 end soon and pass letter 3, though it is the newest; between the two, the one
  // sent earlier, at 07:00, comes first.
  EXPECT_EQ(house, "543");
  EXPECT_FALSE(letters.rows(Letters::kHouse)[2].canDelete);
  EXPECT_EQ(letters.rows(Letters::kHouse)[0].time, "今天过期哦~");

  // The two newest are new, and a later list makes no other one new.
  EXPECT_TRUE(letters.hasNew(Letters::kHouse) && letters.hasNew(Letters::kGifts));
  EXPECT_FALSE(letters.hasNew(Letters::kGuild));
  // Read takes the mark from one letter, See from a whole tab. Both have to outlast the same list
  // coming in again.
  letters.Read(Letters::kGifts, letters.rows(Letters::kGifts)[0]);
  letters.See(Letters::kHouse);
  letters.TakeLetters(list, items, now);
  EXPECT_FALSE(letters.isNew(Letters::kGifts, letters.rows(Letters::kGifts)[0]));
  EXPECT_FALSE(letters.isNew(Letters::kHouse, letters.rows(Letters::kHouse)[0]));
  EXPECT_FALSE(letters.hasNew(Letters::kHouse)) << "a mark that was seen stays away";

  // What a friend has written is counted apart; he may have the number of a letter.
  letters.TakeConversations(base::ParseJson(R"({"3":{"ptime":"2026-03-05 12:00:00"}})"));
  EXPECT_TRUE(letters.hasNew(Letters::kFriends));
  // Number 3 is also a letter in the house tab, which has been seen; the mark of the friend must
  // not be lost to it.
  EXPECT_TRUE(letters.isNew(Letters::kFriends, letters.rows(Letters::kFriends)[0]));

  // Plays the server's answer for letter 2: msgStr holds what is left of the letter, and del tells
  // whether it goes.
  const auto take = [&](const char* rest, int del = 0) {
    const Value left = Value::Record({{"msgStr", rest}});
    letters.TakeGiftAnswer(Value::Record({{"id", 2}, {"msgObj", left}, {"del", del}}), items);
  };
  take(R"({"props":[{"type":"prop","id":"a","num":2}]})");  // the bag had no room for more
  EXPECT_EQ(letters.rows(Letters::kGifts)[0].gifts, "(面X2)");
  // No props are left, so the gifts go but the row stays; it is del in the next call that removes
  // it.
  take(R"({"title":"t"})");
  EXPECT_FALSE(letters.rows(Letters::kGifts)[0].hasGifts());
  take("{}", 1);
  EXPECT_TRUE(letters.rows(Letters::kGifts).empty());
}

// The game and its operators write in colours; what players write shows as it is.
TEST(Mail, WhoWroteALetterDecidesOnItsMarkup) {
  SocialGame test;
  ASSERT_TRUE(test.ComeHome());
  // The same words under three types. The unknown gift in the third puts it in the gift tab; the
  // first has a font tag left open, which has to pass as well.
  const Value list =
      Value::List({LetterOf(1, "", R"({"msgType":0,"msg":"<b>a</b><font size='40'>b"})"),
                   LetterOf(2, "", R"({"msgType":1,"msg":"<b>a</b>"})"),
                   LetterOf(3, "", R"({"msgType":2,"msg":"<b>a</b>","props":[{"type":"?"}]})")});
  Letters letters;
  letters.TakeLetters(list, {}, 0);
  const std::pair<int, const char*> kCases[] = {
      {Letters::kHouse, "ab"}, {Letters::kGuild, "<b>a</b>"}, {Letters::kGifts, "a"}};
  for (const auto& [tab, shown] : kCases) {
    ASSERT_EQ(letters.rows(tab).size(), 1u) << tab;
    social::MailRow row = letters.rows(tab)[0];
    EXPECT_TRUE(row.given.isNumber()) << "its id goes back as it came";
    const auto box = base::MakeRef<social::LetterBox>(test.maker, row,
                                                      base::Callback<social::LetterBox::Answer>());
    box->Open();
    EXPECT_TRUE(test.Until([&] { return test.Shows(shown); }, 0.1)) << shown;
    box->Close();
    test.Step(10);
  }
}

// Gifts, and until when they can be taken, stand below the text.
TEST(Mail, ALongLetterIsReadToItsEnd) {
  SocialGame test;
  ASSERT_TRUE(test.ComeHome());
  for (const char* picture : {"", "res/nomalRes/props/1.png"}) {
    social::MailRow row{.title = "今晚修水管，明天修屋顶，后天修路灯",
                        .text = "街坊们：\n昨晚雨太大，修理铺门口的水管裂了。",
                        .endTime = "03/12 09:00:00",
                        .headPic = picture,
                        .props = base::ParseJson(R"([{"type":"prop","id":"prop4","num":1},
                            {"type":"prop","id":"prop1","num":2},{"type":"prop","id":"prop2","num":3}])")};
    for (int line = 0; line < 8; ++line) row.text += "\n夜市也照样开。";
    const auto box = base::MakeRef<social::LetterBox>(test.maker, row,
                                                      base::Callback<social::LetterBox::Answer>());
    box->Open();
    // Either name tells that more text waits below; after the drag to the end both have to be
    // gone.
    ASSERT_TRUE(test.Until([&] { return test.Shows("fade") || test.Shows("fadeAlone"); }, 0.1));
    test.Step(20);
    test.Save("letter_long" + std::string(picture).substr(0, 3));
    // A function, because the line moves with the text and has to be measured anew; the button
    // take is measured once, as the mark to compare with.
    const auto end = [&] { return test.driver.Find("有效期至:03/12 09:00:00").at(0).area; };
    const auto take = test.driver.Find("take").at(0).area;
    EXPECT_GT(end().y, take.y);
    const auto middle = test.driver.Find("track").at(0).area;
    // The drag starts beside the track, 100 to the left of its edge and level with its lower end,
    // and goes 500 up.
    const HubGame::Place from{middle.x - 100, middle.y + middle.height};
    test.driver.Press(from);
    test.Step(3);
    test.driver.Move({from.x, from.y - 500});
    // The finger rests before it lets go, and the 60 steps after it leave time for the text to
    // spring back if it had been pulled beyond its end.
    test.Step(20);
    test.driver.Release({from.x, from.y - 500});
    test.Step(60);
    test.Save("letter_long_end" + std::string(picture).substr(0, 3));
    EXPECT_LT(end().y + end().height, take.y) << "it stays";
    EXPECT_FALSE(test.Shows("fade") || test.Shows("fadeAlone"));
    box->Close();
    test.Step(10);
  }
}

TEST(Mail, TheWelcomeBringsGifts) {
  SocialGame test;
  ASSERT_TRUE(test.ComeHome());
  test.Heartbeat();
  EXPECT_EQ(test.game.badges.GetMenuTipNum(core::ConstShell::menuTypeMail), 2);
  ASSERT_TRUE(test.OpenFromMenu("EMAIL_BTN"));
  ASSERT_TRUE(test.Until([&] { return test.Shows("mail_0"); }, 0.3));
  test.Step(10);
  EXPECT_TRUE(test.Shows("给新邻居的信") || test.Shows("欢迎住进来"));
  ASSERT_TRUE(test.Tap("tab_off_礼物"));
  test.Step(5);
  test.Save("mail");
  const int before = test.Own("2.props.p1.num").toInt();
  ASSERT_TRUE(test.Press("欢迎住进来"));
  // Deleting a letter with gifts asks first and names them. btn_r declines, so the letter is still
  // there to be pressed below.
  ASSERT_TRUE(test.Press("delete"));
  EXPECT_NE(test.message().find("X2"), std::string::npos) << "its gifts would be lost";
  test.Save("mail_delete");
  ASSERT_TRUE(test.Press("btn_r"));
  ASSERT_TRUE(test.Press("欢迎住进来"));
  test.Save("mail_letter");
  ASSERT_TRUE(test.Press("take"));
  EXPECT_EQ(test.Own("2.props.p1.num").toInt(), before + 2);
  EXPECT_TRUE(test.Read().starts_with("收进背包了："));
  ASSERT_TRUE(test.Press("欢迎住进来"));
  test.Save("mail_taken");
  // With the gifts taken there is no question any more: the letter goes at once and leaves its tab
  // empty.
  ASSERT_TRUE(test.Press("delete"));
  EXPECT_TRUE(test.Shows("暂无邮件"));
  ASSERT_TRUE(test.Press("mail_0"));
  EXPECT_FALSE(test.Shows("take"));
  ASSERT_TRUE(test.Press("close"));
  EXPECT_EQ(test.game.facade.curState(), int(core::STATE_HOUSE));
}

// The button of the mail is in the menu then.
TEST(Mail, AGiftThatWasSeenAndNotTakenIsMarked) {
  SocialGame test;
  ASSERT_TRUE(test.ComeHome());
  test.Heartbeat();
  EXPECT_FALSE(test.Shows("gift"));
  // Gives the numbers of the tabs whose mark shows, so 2 stands for the tab with that index alone.
  // An empty text means that the marks are there but hidden, while none yet means that at least
  // one cannot be found.
  const auto marks = [&] {
    std::string tabs;
    for (int tab = 0; tab < Letters::kTabs; ++tab) {
      const auto mark = test.maker.GetItemByKey("mail", "newTag" + std::to_string(tab));
      if (!mark) return std::string("none yet");
      if (mark->visible()) tabs += std::to_string(tab);
    }
    return tabs;
  };
  // The first round just looks and leaves, so the sign gift shows in the house; the second takes
  // the gifts and it goes.
  for (const bool takes : {false, true}) {
    ASSERT_TRUE(test.OpenFromMenu("EMAIL_BTN"));
    EXPECT_TRUE(test.Until([&] { return marks() == ""; }, 0.1)) << "before the letters are there";
    ASSERT_TRUE(test.Until([&] { return test.Shows("mail_0"); }, 0.3));
    test.Step(10);
    EXPECT_EQ(marks(), "2");
    if (takes) {
      ASSERT_TRUE(test.TapItem("MainSelectTab", Letters::kGifts));
      test.Step(5);
      ASSERT_TRUE(test.Press("欢迎住进来") && test.Press("take"));
      test.Read();
    }
    test.game.backKey.Exit(true);
    test.Step(30);
    EXPECT_EQ(test.Shows("gift"), !takes);
    test.Save(takes ? "gift_taken" : "gift_mark");
  }
}

TEST(Mail, OpensWhereverItIsSent) {
  SocialGame test;
  ASSERT_TRUE(test.ComeHome());
  // The index is set to 7 beforehand and the menu is passed by; the list has to show its first
  // letter all the same.
  test.game.facade.GetStateItem<core::MailState>().nowMsgIndex = 7;
  test.game.SetState(core::STATE_MAIL);
  EXPECT_TRUE(test.Until([&] { return test.Shows("mail_0"); }, 0.3));
}

// The mark goes with the tap, and is back when he has seen nothing.
TEST(Mail, WhatDidNotComeIsStillNew) {
  SocialGame test;
  ASSERT_TRUE(test.ComeHome());
  test.Heartbeat();
  const auto count = [&] { return test.game.badges.GetMenuTipNum(core::ConstShell::menuTypeMail); };
  ASSERT_EQ(count(), 2);
  // The request gets no answer at all, so the game has to give up by itself before its message can
  // appear.
  test.server.FailNext("1203", localserver::LocalServer::Failure::Silent);
  ASSERT_TRUE(test.OpenFromMenu("EMAIL_BTN"));
  ASSERT_TRUE(test.Until([&] { return !test.message().empty(); }));
  test.Read();
  test.game.SetState(core::STATE_HOUSE);
  test.Step(20);
  EXPECT_EQ(count(), 2);
  ASSERT_TRUE(test.OpenFromMenu("EMAIL_BTN"));
  EXPECT_TRUE(test.Until([&] { return test.Shows("mail_0") && test.Shows("newTag2"); }, 0.3));
  // Zero in the menu while the mark on the tab still shows: opening the screen clears the count,
  // not the marks of the letters.
  EXPECT_EQ(count(), 0);
}

TEST(Mail, AConversationIsReadAndAnswered) {
  // The game reads its clock from this variable through the reference, so adding to it moves the
  // time; it is declared first because it must outlive the game.
  std::int64_t now = 1'772'700'000'000;
  SocialGame test({.epochMs = [&] { return now; }});
  ASSERT_TRUE(test.ComeHome());
  const auto write = [&](const char* text) {
    test.game.facade.DispatchEvent(core::ModuleConfige::mail, core::ConstMail::cmdMail,
                                   Value::Record({{"type", core::ConstMail::proxySendMsg},
                                                  {"uid", "103"},
                                                  {"msg", text},
                                                  {"title", ""}}));
    test.Step(3);
    EXPECT_EQ(test.Read(), "信寄出去了。");
  };
  write("周五踢馆你来不来？\n就差你一个了。");
  write("<b>行</b>，打完我请夜宵。");
  // Over a minute later the neighbour has written back, which makes 3 of the 2 that the welcome
  // brings.
  now += 61'000;
  test.Heartbeat();
  EXPECT_EQ(test.game.badges.GetMenuTipNum(core::ConstShell::menuTypeMail), 3);  // one has answered
  ASSERT_TRUE(test.OpenFromMenu("EMAIL_BTN"));
  ASSERT_TRUE(test.Until([&] { return test.Shows("mail_0"); }, 0.3));
  ASSERT_TRUE(test.Tap("tab_off_朋友"));
  test.Step(5);
  ASSERT_TRUE(test.Press("mail_0"));
  EXPECT_TRUE(test.Shows("<b>行</b>，打完我请夜宵。"));
  test.Save("conversation");
  ASSERT_TRUE(test.Press("sendButton"));
  ASSERT_TRUE(test.Tap("text"));
  test.driver.Type("那我带两双筷子。");
  test.Save("write_letter_typing");
  test.driver.Key(platform::app::key::kEnter);
  test.Step(2);
  test.Save("write_letter");
  // The refusal hits the first send alone. What he typed is kept and shown again after the
  // message, so the second send works without typing.
  test.server.FailNext("1206", localserver::LocalServer::Failure::Refuse);
  ASSERT_TRUE(test.Press("send"));
  EXPECT_FALSE(test.Shows("send")) << "he reads first why it comes back";
  EXPECT_NE(test.Read(), "");
  test.Save("letter_back");
  ASSERT_TRUE(test.Press("send"));
  EXPECT_EQ(test.Read(), test.game.configuration.text("base", "perhapsDone")) << "and it has";
  ASSERT_TRUE(test.Press("cancel"));
  ASSERT_TRUE(test.Press("mail_0"));
  EXPECT_TRUE(test.Shows("那我带两双筷子。"));
  ASSERT_TRUE(test.Press("sendButton"));
  // Each back key takes one layer away: first the writing, then the box with the conversation,
  // then the screen.
  test.game.backKey.Exit(true);  // what he writes
  test.Step(20);
  EXPECT_FALSE(test.Shows("send"));
  EXPECT_EQ(test.game.facade.curState(), int(core::STATE_MAIL));
  ASSERT_TRUE(test.Press("mail_0"));
  test.game.backKey.Exit(true);  // the box
  test.Step(20);
  EXPECT_FALSE(test.Shows("sendButton"));
  EXPECT_EQ(test.game.facade.curState(), int(core::STATE_MAIL));
  test.game.backKey.Exit(true);  // the screen
  EXPECT_EQ(test.game.facade.curState(), int(core::STATE_HOUSE));
  ASSERT_TRUE(test.OpenFromMenu("EMAIL_BTN"));
}

// Whatever is open, and however the player leaves it.
TEST(Mail, CanBeLeftAtEachMoment) {
  SocialGame test;
  ASSERT_TRUE(test.ComeHome());
  test.game.facade.DispatchEvent(core::ModuleConfige::mail, core::ConstMail::cmdMail,
                                 Value::Record({{"type", core::ConstMail::proxySendMsg},
                                                {"uid", "103"},
                                                {"msg", "在吗"},
                                                {"title", ""}}));
  test.Step(3);
  test.Read();
  // The tab may already be chosen from an earlier opening, and then it goes by the other name.
  const auto choose = [&](const std::string& tab) {
    return test.Tap("tab_off_" + tab) || test.Tap("tab_on_" + tab);
  };
  const auto openTalk = [&] { return choose("朋友") && test.Press("mail_0"); };
  struct Moment {
    const char* shown;
    std::function<bool()> open;
    const char* button;
  } const moments[] = {
      {"take", [&] { return choose("礼物") && test.Press("欢迎住进来"); }, "close"},
      {"sendButton", openTalk, "closeBtn"},
      {"cancel", [&] { return openTalk() && test.Press("sendButton"); }, "cancel"},
  };
  // Each moment is opened three times and left by a tap beside it, by its own button and by the
  // back key.
  for (const Moment& moment : moments) {
    SCOPED_TRACE(moment.shown);
    ASSERT_TRUE(test.OpenFromMenu("EMAIL_BTN"));
    ASSERT_TRUE(test.Until([&] { return test.Shows("mail_0"); }, 0.3));
    test.Step(10);
    ASSERT_TRUE(moment.open());
    EXPECT_TRUE(test.Shows(moment.shown));
    test.TapBeside();
    test.Step(20);
    EXPECT_FALSE(test.Shows(moment.shown));
    ASSERT_TRUE(moment.open());
    ASSERT_TRUE(test.TapThere(test.where.Front(moment.button)));
    test.Step(20);
    EXPECT_FALSE(test.Shows(moment.shown));
    ASSERT_TRUE(moment.open());
    test.game.backKey.Exit(true);
    test.Step(20);
    EXPECT_FALSE(test.Shows(moment.shown));
    // The loop does not count on how many layers are left; it goes back until the mail screen is
    // gone.
    while (test.game.facade.curState() == core::STATE_MAIL) {
      test.game.backKey.Exit(true);
      test.Step(20);
    }
    EXPECT_EQ(test.game.facade.curState(), int(core::STATE_HOUSE));
  }
}

TEST(Mail, TroubleIsTold) {
  SocialGame test;
  ASSERT_TRUE(test.ComeHome());
  using Failure = localserver::LocalServer::Failure;
  // Just the next request for the list is cut off, so the tap on a tab can ask again and succeed.
  test.server.FailNext("1203", Failure::CutOff);
  ASSERT_TRUE(test.OpenFromMenu("EMAIL_BTN"));
  test.Step(40);
  EXPECT_EQ(test.Read(), "网络连接不给力，稍后再试吧~");
  ASSERT_TRUE(test.TapItem("MainSelectTab", Letters::kGifts)) << "and is there by the next tap";
  EXPECT_TRUE(test.Until([&] { return test.Shows("欢迎住进来"); }, 0.1));
  test.game.facade.DispatchEvent(core::ModuleConfige::mail, core::ConstMail::cmdMail,
                                 Value::Record({{"type", core::ConstMail::proxySendMsg},
                                                {"uid", "nobody"},
                                                {"msg", "a"},
                                                {"title", ""}}));
  test.Step(5);
  EXPECT_EQ(test.Read(), "没有这位玩家。");
}

}  // namespace
