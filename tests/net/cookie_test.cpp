/*
 * Checks how players, their passwords and the last login are remembered in a record store and a
 * secret store, both in a temporary folder. Each login moves its player to the front of the list,
 * which the tests read as one line of ids. Further cases forget passwords, delete players and work
 * on a store that cannot be opened.
 */
#include "net/files/cookie.h"

#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "tests/support/errors.h"
#include "tests/support/hand_time.h"
#include "tests/support/temporary.h"

namespace net {
namespace {

using base::Value;

struct CookieTest : testing::Test {
  Temporary temporary;
  HandTime time;
  platform::storage::Folder folder{temporary.path("home")};
  platform::storage::RecordStore store{time, folder, "oru"};
  platform::storage::SecretStore secrets{folder};
  Cookie cookie{store, secrets};

  std::string Players() const {
    std::string ids;
    // Held in a variable so that the list outlives the loop over its items.
    const Value players = cookie.usrsArr();
    for (const Value& player : players.items()) ids += player["uid"].toText() + " ";
    return ids;
  }
};

TEST_F(CookieTest, EachPlayerHasARecordTheLatestFirst) {
  EXPECT_TRUE(cookie.userCookie().isNone());
  EXPECT_TRUE(cookie.getLastLoginInfo().isNone());
  EXPECT_EQ(cookie.setCurUsr("A", "100", "a@b.c", "secret"), 0);
  Value(cookie.userCookie()).Set("bagNewProp", 1);
  EXPECT_EQ(cookie.setCurUsr("B", "200"), 0);
  EXPECT_TRUE(cookie.userCookie()["bagNewProp"].isNone());
  EXPECT_EQ(cookie.setCurUsr("C", "100"), 0);
  EXPECT_EQ(cookie.getUsrPwd("A"), "secret");
  // Without a name and password, the stored account and password go, while the rest of the record,
  // such as bagNewProp, stays.
  EXPECT_EQ(cookie.setCurUsr("A", "300"), 0);  // as a guest this time
  EXPECT_EQ(Players(), "A C B ");
  EXPECT_EQ(cookie.userCookie()["bagNewProp"].toInt(), 1);
  EXPECT_FALSE(cookie.userCookie().has("account"));
  EXPECT_EQ(*base::WriteJson(cookie.getLastLoginInfo()), R"({"uid":"A","serverid":"300"})");
  EXPECT_FALSE(cookie.getUsrPwd("A"));
  EXPECT_EQ(cookie.setCurUsr("", "100"), 1);
  EXPECT_EQ(cookie.setCurUsr("A", ""), 1);
}

TEST_F(CookieTest, PasswordsAreInNoRecordAndCanBeForgotten) {
  for (const char* uid : {"A", "B", "C"}) cookie.setCurUsr(uid, "100", "name", "swordfish");
  EXPECT_EQ(base::WriteJson(store.root())->find("swordfish"), std::string::npos);
  EXPECT_EQ(cookie.dltUsrPwd("C"), 0);
  // The logins left C B A; forgetting the password also moves C to the end.
  EXPECT_EQ(Players(), "B A C ");
  EXPECT_FALSE(cookie.getUsrPwd("C"));
  EXPECT_EQ(cookie.dltUsr("B"), 0);
  // Deleting somebody who is no longer there counts as done.
  EXPECT_EQ(cookie.dltUsr("B"), 0);
  EXPECT_EQ(Players(), "A C ");
  EXPECT_EQ(cookie.dltUsr(""), 1);
  // C's password is gone, yet it was still the last to log in.
  EXPECT_EQ(cookie.getLastLoginInfo()["uid"].text(), "C");
  cookie.dltUsr("C");
  EXPECT_EQ(cookie.getLastLoginInfo()["uid"].text(), "A") << "who is deleted was not the last one";
  cookie.ClearCookies();
  EXPECT_EQ(Players(), "");
  EXPECT_FALSE(cookie.getUsrPwd("A"));
}

TEST_F(CookieTest, WithoutStorageEverybodyUsesDefaults) {
  const ReportedErrors errors;
  folder.Write("file", "in the way");
  // A folder beneath a plain file cannot be created, so this store has nowhere to write.
  platform::storage::RecordStore none(time, platform::storage::Folder(folder.place() + "/file"),
                                      "oru");
  Cookie closed(none, secrets);
  EXPECT_EQ(closed.baseCookie()["gameCfg"]["gameBtn"].numberOr(0.75), 0.75);
  EXPECT_EQ(closed.setCurUsr("A", "100"), 1);
  EXPECT_EQ(closed.dltUsr("A"), 1);
  // Nothing to compare: both calls merely have to come through without a store.
  closed.FlushCookie();
  closed.ClearCookies();
}

}  // namespace
}  // namespace net
