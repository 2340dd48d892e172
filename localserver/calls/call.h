// call.h
// One game call. To add one, write a function and enter it in the table of call.cpp.
//
//   void Heartbeat(Call& call) { call.returndata().Set("msgNumber", 0); }
#pragma once

#include <string>
#include <vector>

#include "base/value/value.h"
#include "localserver/calls/refusal.h"
#include "localserver/world.h"
#include "protocol/request.h"

namespace localserver {

class Call {
 public:
  Call(World& world, Player& player, base::Value payload)
      : world(world), player(player), payload(std::move(payload)) {}

  World& world;
  Player& player;  // the caller, whoever the payload speaks of
  const base::Value payload;

  // The result of the request; the reply has one as soon as it is asked for.
  base::Value returndata();
  // A command to the client, such as "msg|text".
  void Act(std::string act) { acts_.push_back(std::move(act)); }
  // News that needs no answer.
  void Tell(const std::string& text);
  // Further keys of the reply, such as "timestamp".
  void Set(std::string_view key, base::Value value) { reply_.Set(key, std::move(value)); }

  base::Value Finish(const Player::Changes& changes);
  static base::Value Error(const std::string& text, const std::string& act = "");

 private:
  base::Value reply_ = base::Value::Record({{"msg", "ok"}});
  std::vector<std::string> acts_;
};

using CallFunction = void (*)(Call&);
// Null when nobody answers that number.
CallFunction FindCall(int request);

// Runs the call for a player who is signed in and has a record, and gives the reply. All that it has
// changed is on the disk then, or nothing has changed.
base::Value Answer(World& world, const std::string& uid, int request, base::Value payload);

// Start-up
void Versions(Call& call);
void OneTable(Call& call);
void Heartbeat(Call& call);
void Record(Call& call);
void Store(Call& call);
void Count(Call& call);
// The hub
void LookUpPlayers(Call& call);
void RefillStamina(Call& call);
void OfflineReward(Call& call);
// The profile
void ChangeNickname(Call& call);
void RandomNickname(Call& call);
void ChangeHeadSystem(Call& call);
void ChangeHeadCustom(Call& call);
void BindAccount(Call& call);
// Before that call begins, and without the lock.
void HashPasswords(Accounts& accounts, base::Value payload);
void InformationText(Call& call);
// Panels
void HelpPanel(Call& call);
void ActivityPanel(Call& call);
// A hero's clothes and skills
void BuyClothing(Call& call);
void WearClothing(Call& call);
void ForgeClothing(Call& call);
void FixProperty(Call& call);
void RaiseSkill(Call& call);
void LearnToJump(Call& call);
// Who sleeps
void AwakenHero(Call& call);
void UnlockHero(Call& call);
// Bag and shop
void OpenBagCell(Call& call);
void ThrowItem(Call& call);
void SellItem(Call& call);
void UseItem(Call& call);
void GoodsList(Call& call);
void NoGoods(Call& call);
void BuyItem(Call& call);
// The numbers of what the shop sells today.
base::Value GoodsOnSale(const World& world);
// Daily missions
void ClaimMission(Call& call);
// Guilds
void GuildList(Call& call);
void GuildInfo(Call& call);
void CreateGuild(Call& call);
void ApplyToGuild(Call& call);
void AnswerApplication(Call& call);
void AppointMember(Call& call);
void ExpelMember(Call& call);
void LeaveGuild(Call& call);
void DissolveGuild(Call& call);
void EditGuild(Call& call);
void SeizeGuild(Call& call);
void GuildWelfare(Call& call);
void GuildNews(Call& call);
void GuildAction(Call& call);
void GuildGift(Call& call);
// A fight
void FightTicket(Call& call);
void FightResult(Call& call);
void FightAsk(Call& call);
void StageComments(Call& call);
void SendComment(Call& call);
// Other players
void FollowPlayer(Call& call);
void BlockPlayer(Call& call);
void VoiceFee(Call& call);
void LetterList(Call& call);
void LetterGifts(Call& call);
void TalkList(Call& call);
void OneTalk(Call& call);
void SendLetter(Call& call);
// The map
void PracticeFight(Call& call);
void Sweep(Call& call);
void BuyPlays(Call& call);
void ShareReward(Call& call);
void ChapterPassReward(Call& call);
void ChapterBestReward(Call& call);
void ActivityReward(Call& call);
void ChapterRanking(Call& call);
void ActivityRanking(Call& call);

struct Fight;
// Tells the client who fights, with which numbers and with which secret the report is signed.
void WriteFighter(Call& call, const Fight& fight);

// Has the player all stamina points?
bool isRested(const Player& player);
// What the invented neighbours do for their guilds, and for that of the caller: a change of its own.
void LetNeighboursAct(World& world, const Player& caller);
// Gives the points that have come back since the last call; true when none was missing. Their time
// is counted from the moment at which the first one is spent.
bool RecoverStamina(World& world, Player& player);

}  // namespace localserver
