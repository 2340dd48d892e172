// What the server is asked around a fight, on good days and bad ones.
#include <gtest/gtest.h>

#include "core/module_parts.h"
#include "core/mvc/facade.h"
#include "protocol/request.h"
#include "stage/game/proxy_game.h"
#include "tests/support/game.h"

namespace {

using base::Value;

struct Ticket : testing::Test, TestGame {
  void SetUp() override {
    Start();
    game.Module(core::ModuleConfige::game).Proxy<stage::ProxyGame>(core::ConstGame::proxyGame);
    game.SetCurUsr("1", "first");
  }
  stage::ProxyGame& fights() {
    const auto& [module, name] = stage::ProxyGame::kName;
    return *game.facade.retrieveProxy(module, name).as<stage::ProxyGame>();
  }
  void Ask(int stage) { fights().Start({.upload = Value::Record({{"in_id", stage}})}); }
  // Which stage the server is asked for at this moment; -1: none.
  int asked() { return calls().empty() ? -1 : payload()["in_id"].intOr(-1); }
  bool fighting() const { return game.facade.curState() == core::STATE_GAME; }
};

TEST_F(Ticket, OneFightIsAskedForAtATime) {
  Ask(1);
  Ask(2);
  EXPECT_EQ(asked(), 1);
  Answer(R"({"msg":"ok","returndata":{"combineObject":{"night":1}}})");
  EXPECT_TRUE(fighting());
  EXPECT_EQ(asked(), -1);
  EXPECT_EQ(fights().order().brief.changes["night"].toInt(), 1);
}

TEST_F(Ticket, WhatItBringsMayHaveNoFiles) {
  Ask(1);
  Answer(R"({"msg":"ok","returndata":{"combineObject":{"monsters":{"m":{"url":"guest"}}}}})");
  EXPECT_TRUE(fighting());
}

TEST_F(Ticket, WhoIsRefusedMayAskAgain) {
  Ask(1);
  Answer(R"({"msg":"err","error":"no"})");
  EXPECT_FALSE(fighting());
  Ask(2);
  EXPECT_EQ(asked(), 2);
}

// The answer to somebody who has signed out begins nothing, and holds up nobody.
TEST_F(Ticket, TheNextPlayerFightsHisOwnFight) {
  Ask(1);
  game.SetCurUsr("2", "second");
  Ask(2);
  Answer(R"({"msg":"ok"})");
  EXPECT_FALSE(fighting());
  EXPECT_EQ(asked(), 2);
  Answer(R"({"msg":"ok"})");
  EXPECT_TRUE(fighting());
}

}  // namespace
