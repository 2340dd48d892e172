#include "common/rules/account_rules.h"

#include <gtest/gtest.h>

namespace common {
namespace {

TEST(AccountRules, AcceptAddressesAndRefuseAtOnce) {
  for (const char* good : {"a@b.cc", "Anna.Berg-x_1@my-home.com.cn", "7@8.de", "_anna@b.cc"}) {
    EXPECT_TRUE(isAccount(good)) << good;
  }
  for (const char* bad : {"", "anna", "@b.cc", "a..b@c.dd", "a.@c.dd", "a@b-.cc", "a@b", "a@b.c",
                          "a@b.c.dd", "a b@c.dd", "a@b@c.dd", "a@.dd", "a@b.c1"}) {
    EXPECT_FALSE(isAccount(bad)) << bad;
  }
  EXPECT_FALSE(isAccount(std::string(100'000, 'a')));
  EXPECT_TRUE(isPassword("ab12"));
  for (const char* bad : {"abc", "abcdefghijklmnopqrstu", "ab_12", "ab 12"}) {
    EXPECT_FALSE(isPassword(bad)) << bad;
  }
}

}  // namespace
}  // namespace common
