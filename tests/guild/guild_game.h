// guild_game.h
// The hub, the guilds and the map, as a player has them after signing in. The invented neighbours
// act only where a test wants it; fights are only noted.
//
//   GuildGame test({.job = "100"});
//   ASSERT_TRUE(test.ComeHome() && test.OpenGuild("黑猫钟楼"));
//   test.Tap("Btn_memberList");
#pragma once

#include <atomic>

#include "base/codec/json.h"
#include "core/module_parts.h"
#include "guild/guild_room.h"
#include "map/map_room.h"
#include "platform/storage/folder.h"
#include "tests/hub/hub_game.h"
#include "tests/support/kept.h"
#include "world/fight_order.h"

struct GuildTestOptions {
  bool lively = false;
  const char* job = "";       // in the fourth guild; "": he has none
  const char* change = "{}";  // of that guild
  bool isFamous = false;      // it is the first of all
};

// The folder of the player and of his server, with the guilds in it.
struct GuildHome {
  static constexpr const char* kPlayer = "10001";  // the first one of a server

  explicit GuildHome(const GuildTestOptions& options) : place(temporary_.path("home")) {
    const platform::storage::Folder content(platform::storage::Files::UsualPlaces().application);
    const base::Value book = base::ParseJson(content.Read("server/guilds.json")->view());
    base::Value guild = book["all"]["4"];
    const std::string job = options.job;
    if (!job.empty()) {
      if (job == "100") {
        for (base::Value member : guild["man"].items()) member.Set("job", "0");
      }
      base::Value(guild["man"])
          .Set(std::string("u") + kPlayer, base::Value::Record({{"job", job}, {"ctbt", 340}}));
    }
    const base::Value change = base::ParseJson(options.change);
    for (const auto& [key, value] : change.entries()) guild.Set(key, value);
    if (options.isFamous) base::Value(book).Set("ranks", base::Value::List({"4"}));
    platform::storage::Folder(place + "-server").Write("guilds.json", *base::WriteJson(book));
  }

 private:
  Temporary temporary_;

 public:
  const std::string place;
};

struct GuildGame : GuildHome, HubGame {
  // Somebody with a name, who knows his way and has won a stage.
  static constexpr const char* kNamed =
      R"({"0":{"guideRemember":{"first":1},"userMoney":500},"4":{"nickName":"5aSc"}})";

  // The server's clock stands until a test lets its time pass.
  static constexpr std::int64_t kStart = 1'767'261'600'000, kMinute = 60'000;
  static inline std::atomic<std::int64_t> later = 0;

  explicit GuildGame(const GuildTestOptions& options = {})
      : GuildHome(options),
        HubGame({.epochMs = [] { return kStart + later; },
                 .newcomer = kNamed,
                 .lively = options.lively},
                place) {
    map.startFight = [this](world::FightOrder order) { requests.push_back(std::move(order)); };
  }

  std::vector<world::FightOrder> requests;
  map::MapRoom map{shell};
  guild::GuildRoom guilds{shell};

  // Through its door in the hub, until this shows.
  bool OpenGuild(std::string_view shown = "三碗面") {
    Step(40);
    return OpenCard(SfConfig::LIANMENG_BTN) && Await(shown);
  }
  bool Await(std::string_view nameOrText) {
    if (!Until([&] { return Shows(nameOrText); }, 0.5)) return false;
    Step(20);
    return true;
  }
  // The message, which is answered by its first button.
  std::string Hear() {
    Until([this] { return !message().empty(); }, 0.2);
    const std::string text = message();
    Step(30);
    Tap("btn_y");
    Step(30);
    return text;
  }
  // In the editor, in place of what stands there.
  void Type(const std::string& text) {
    Step(5);
    driver.Key('A', true);
    driver.Type(text);
    Step(2);
    Tap("sure");
    Step(5);
  }
  // In the list of members, from the top.
  void TapMember(int row) {
    const auto name = driver.Find("memberNameTxt").at(row).area;
    TapAt({name.x + name.width / 2, name.y + name.height / 2});
    Step(10);
  }
  bool isHome() { return game.facade.curState() == core::STATE_HOUSE; }
  std::string text(std::string_view key) { return game.configuration.text("gang", key); }

  // The player's guild, as the server has it.
  Value Kept() {
    const Value book = ReadKept(platform::storage::Folder(home + "-server"), "guilds.json");
    return book["all"][Own("0.gang.id").textOr("")];
  }
  // Of another guild, above the list.
  void CloseCard() {
    TapThere(where.Front("close"));
    Step(10);
  }
  // Opens one, from the list.
  std::string Found(const std::string& name) {
    if (!Tap("createGang") || !Await("btn_y")) return "no box";
    Step(20);
    Tap("inputText");
    Type(name);
    Tap("btn_y");
    Step(30);
    return Hear();
  }
};
