// What a guild makes of replies that our own server does not give.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "core/mvc/notice.h"
#include "guild/data/gang_list_data.h"
#include "guild/data/my_gang_data.h"
#include "guild/proxy_gang.h"
#include "tests/support/game.h"

namespace {

using base::Value;

// Feeds hand-written server replies to the guild data and checks what comes out at its callbacks
// and listeners. A test first puts a question through own, all or proxy, then Answer hands over
// the reply, and a string or counter filled by the callback is compared. Lookups of player names
// run through calls() instead, and a test fails them by hand. The uid is set in the constructor
// body, so own and proxy are made from the game before it has one.
struct GuildReplies : testing::Test, TestGame {
  GuildReplies() { game.session.uid = "1"; }

  base::Ref<guild::MyGangData> own = base::MakeRef<guild::MyGangData>(game);
  base::Ref<guild::ProxyGang> proxy = base::MakeRef<guild::ProxyGang>(game);
};

// Who was answered, or has left, leaves an empty value behind; nothing new is no list at all.
TEST_F(GuildReplies, MayHaveGapsEverywhere) {
  // Of the four members u2 and u4 are gaps, so the list holds "1" and "3", the keys without their
  // "u". Of the three applicants only u7 has a record, hence the count of 1.
  own->getMyGangData("4", {});
  Answer(R"({"msg":"ok","returndata":{"list_man":{
             "man":{"u1":{"job":"100"},"u2":"","u3":{"job":"0"},"u4":null},
             "apply":{"u5":"","u6":null,"u7":{"at":"2026-01-01 10:00:00"}}}}})");
  EXPECT_EQ(own->getNowGangApplyNum(), 1);
  EXPECT_EQ(own->getCanGiveWelfareNum(), 1);
  std::string members;
  own->getGangMemberData([&](const std::vector<guild::Member>& list) {
    for (const guild::Member& member : list) members += member.uid;
  });
  // The list is handed over although the names can't be had.
  calls().at(0)->Fail("no names");
  EXPECT_EQ(members, "13");

  // The applicant known from the first answer has to outlast these replies. A callback that told
  // of him twice would give "77".
  for (const char* reply : {R"({"msg":"ok"})", R"({"msg":"ok","returndata":[]})",
                            R"({"msg":"ok","returndata":{"gang_log_arr":[]}})"}) {
    std::string applicants;
    own->getInfoData([&](const std::vector<guild::News>& list) {
      for (const guild::News& news : list) applicants += news.applicant;
    });
    calls().at(0)->Fail("no names");
    Answer(reply);
    EXPECT_EQ(applicants, "7") << reply;
  }
}

// A refused tab is an empty one, and a new server has nothing to say of any.
TEST_F(GuildReplies, LeaveTheGuildOpen) {
  const auto all = base::MakeRef<guild::GangListData>(game);
  int left = 0;
  // Both share one counter, so a single call of missed from either, in whichever round, breaks the
  // check at the end.
  own->missed = all->missed = [&] { ++left; };
  // The number says how many activities come out: in the last reply "0" and "2" hold records and
  // "5" an empty string, which leaves 2.
  const std::pair<const char*, int> kReplies[] = {
      {R"({"msg":"err"})", 0},
      {"{}", 0},
      {R"({"msg":"ok","returndata":[]})", 0},
      {R"({"msg":"ok","returndata":{"groupActive":{"active":
           {"0":{"activeName":"a"},"2":{"activeName":"b"},"5":""}}}})",
       2}};
  // One reply answers three questions in turn. "list news 2" comes about only if the three
  // callbacks run once and in this order, so a refusal may not swallow a callback.
  for (const auto& [reply, activities] : kReplies) {
    std::string shown;
    all->getAllGangData([&] { shown += "list "; });
    Answer(reply);
    own->getInfoData([&](const std::vector<guild::News>&) { shown += "news "; });
    Answer(reply);
    own->getGangActiveData([&](const Value& list) { shown += std::to_string(list.size()); });
    Answer(reply);
    EXPECT_EQ(shown, "list news " + std::to_string(activities)) << reply;
    own->releseData();
  }
  EXPECT_EQ(left, 0);
}

// Fights that a panel asks for, and what becomes of them.
TEST_F(GuildReplies, OfReckonedFightsAreTold) {
  std::string heard;
  for (const core::Text notice : {core::ConstGang::gangPWZData, core::ConstGang::gangTGData}) {
    game.notice.addEventListener(notice, {own.get(), [&](core::NoticeEvent& event) {
                                            heard += event.type + *base::WriteJson(event.body);
                                          }});
  }
  // An empty sent skips the look at the payload, and an empty told means that no listener is
  // called. A refused gangPWZ is silent, while gangTG passes on its returndata in spite of "err"
  // and tells type 0 when the reply can't be parsed.
  const struct {
    core::Text order;
    const char *info, *sent, *reply, *told;
  } kCases[] = {
      {core::ConstGang::gangPWZ, R"({"a_uid":"4","a_index":2,"s_uid":"5","s_index":3})",
       R"({"ht":3,"a_uid":"4","a_index":2,"s_uid":"5","s_index":3})",
       R"({"msg":"ok","returndata":{"win":1}})", R"(gangPWZData{"type":1,"returnData":{"win":1}})"},
      {core::ConstGang::gangPWZ, "{}", "", R"({"msg":"err","error":"tired"})", ""},
      {core::ConstGang::gangTG, R"({"gangId":"4","roleId":"role0"})",
       R"({"check":1,"gameType":3,"a_gang_id":"4","roleid":"role0"})",
       R"({"msg":"err","returndata":7})", R"(gangTGData{"type":1,"returnData":7})"},
      {core::ConstGang::gangTG, "{}", "", "[", R"(gangTGData{"type":0})"},
  };
  for (const auto& each : kCases) {
    heard.clear();
    proxy->Ask(each.order, base::ParseJson(each.info));
    if (*each.sent) {
      EXPECT_EQ(*base::WriteJson(payload()), each.sent);
    }
    Answer(each.reply);
    EXPECT_EQ(heard, each.told) << each.reply;
  }
}

TEST(GuildNews, AreCutBetweenCharacters) {
  // In UTF-8 the first character takes three bytes and the others four, so a cut after 5 bytes
  // would split the second one. U+FFFD is the sign that stands for such a broken character.
  for (int width = 0; width < 200; ++width) {
    const std::string shown = guild::CutText("灯🎉🎉🎉🎉🎉🎉🎉🎉🎉", width);
    EXPECT_EQ(shown.find("\uFFFD"), shown.npos) << width << shown;
  }
}

}  // namespace
