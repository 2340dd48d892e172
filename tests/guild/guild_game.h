// guild_game.h
// The hub, the guilds and the map, as a player has them after signing in. The invented neighbours act
// only where a test wants it.
//
//   GuildGame test;
//   ASSERT_TRUE(test.ComeHome() && test.OpenGuild());
//   test.Tap("备用钥匙");
#pragma once

#include <atomic>

#include "base/codec/json.h"
#include "guild/guild_room.h"
#include "map/map_room.h"
#include "platform/storage/folder.h"
#include "tests/hub/hub_game.h"

struct GuildGame : HubGame {
  // Somebody with a name, who knows his way.
  static constexpr const char* kNamed =
      R"({"0":{"guideRemember":{"first":1},"userMoney":500},"4":{"nickName":"5aSc"}})";
  static constexpr Place kCard{775, 145}, kFrontCard{695, 350};

  explicit GuildGame(bool lively = false, std::string home = "")
      : HubGame({.epochMs = [] { return kStart + later; }, .newcomer = kNamed, .lively = lively},
                std::move(home)) {}

  // The server's clock stands until a test lets its time pass.
  static constexpr std::int64_t kStart = 1'767'261'600'000, kMinute = 60'000;
  static inline std::atomic<std::int64_t> later = 0;

  map::MapRoom map{shell};
  guild::GuildRoom guilds{shell};

  // Through its door in the hub, until this shows.
  bool OpenGuild(std::string_view shown = "三碗面") {
    TapAt(kCard);  // it comes to the front
    Step(40);
    TapAt(kFrontCard);
    return Await(shown);
  }
  bool Await(std::string_view nameOrText) {
    if (!Until([&] { return Shows(nameOrText); }, 0.5)) return false;
    Step(20);
    return true;
  }
  // The message, which is closed by its first button.
  std::string Agree() {
    Until([this] { return !message().empty(); }, 0.2);
    const std::string text = message();
    Step(30);
    Tap("btn_y");
    Step(30);
    return text;
  }
  std::string Hear() {
    Until([this] { return !message().empty(); }, 0.2);
    return Read();
  }
  // In the editor, in place of what stands there.
  void Type(const std::string& text) {
    constexpr int kSelectAll = 'A';
    Step(5);
    driver.Key(kSelectAll, true);
    driver.Type(text);
    Step(2);
    Tap("sure");
    Step(5);
  }
  // Of equal items the one that stands so many rows below the first.
  bool TapNth(std::string_view name, std::size_t row) {
    auto found = driver.Find(name);
    std::erase_if(found, [](const auto& each) { return !each.visible; });
    std::ranges::sort(found, {}, [](const auto& each) { return each.area.y; });
    if (row >= found.size()) return false;
    const auto& area = found[row].area;
    driver.Tap({area.x + area.width / 2, area.y + area.height / 2});
    Step(5);
    return true;
  }
  // Who asks to be let into the player's guild, as the server has it.
  std::size_t guests() {
    const auto file = platform::storage::Folder(home + "-server").Read("guilds.json");
    const Value book = file ? base::ParseJson(file->view()) : Value();
    return book["all"][Own("0.gang.id").textOr("")]["apply"].size();
  }
  bool isHome() { return game.facade.curState() == core::STATE_HOUSE; }
  std::string text(std::string_view key) { return game.configuration.text("gang", key); }

  // From a guild's card: asks with the words that stand there.
  bool Apply(std::string_view name) {
    if (!Tap(name) || !Await("joinBtn") || !Tap("joinBtn")) return false;
    Step(5);
    return Tap("sure");
  }
  // Opens one, from the list.
  std::string Found(const std::string& name) {
    if (!Tap("createGang") || !Await("btn_y")) return "no box";
    Step(20);
    Tap("inputText");
    Step(5);
    driver.Type(name);
    Tap("sure");
    Step(5);
    Tap("btn_y");
    Step(30);
    return Hear();
  }
};
