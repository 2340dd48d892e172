/*
 * Looks up the function for a request number and runs it for one player as a single change to the
 * world that is either kept or undone. Answer is the way in: it brings guild and stamina up to
 * date, lets the function fill a Call, counts and offers missions, keeps the world and only then
 * builds the reply. A Refusal thrown on the way undoes the change and becomes an error reply;
 * other exceptions undo it too and go on to the caller. Updates and acts gathered by the player
 * join either kind of reply, unless the client would not read them there.
 */
#include "localserver/calls/call.h"

#include <algorithm>
#include <map>

#include "base/codec/json.h"
#include "localserver/players/missions.h"
#include "localserver/players/orders.h"

namespace localserver {
namespace {

using protocol::Request;

const std::map<Request, CallFunction>& Calls() {
  // Built on the first look-up and only read afterwards. Keys must differ, since a map keeps just
  // one entry for a number and drops the other without a word.
  static const std::map<Request, CallFunction> calls = {
      {Request::GETINFO_CFG, OneTable},
      {Request::GETINFO_USER, Record},
      {Request::GET_ALLCFGVER, Versions},
      {Request::HEARTBEAT, Heartbeat},
      {Request::SAVE_RECORD_VALUE, Store},
      {Request::STATISTIC, Count},

      {Request::PLAYER_LOOKUP, LookUpPlayers},
      {Request::FILL_STAMINA, RefillStamina},
      {Request::OFFLINE_AWARD, OfflineReward},
      {Request::CHANGE_NICKNAME, ChangeNickname},
      {Request::RANDOM_NICKNAME, RandomNickname},
      {Request::CHANGE_HEAD_SYSTEM, ChangeHeadSystem},
      {Request::CHANGE_HEAD_CUSTOM, ChangeHeadCustom},
      {Request::BIND_ACCOUNT, BindAccount},
      {Request::INFORMATION_TEXT, InformationText},
      {Request::HELP_PANEL, HelpPanel},
      {Request::ACTIVITY_PANEL, ActivityPanel},

      {Request::GUILD_LIST, GuildList},
      {Request::GUILD_INFO, GuildInfo},
      {Request::GUILD_CREATE, CreateGuild},
      {Request::GUILD_APPOINT, AppointMember},
      {Request::GUILD_APPLY, ApplyToGuild},
      {Request::GUILD_ANSWER_APPLICATION, AnswerApplication},
      {Request::GUILD_LEAVE, LeaveGuild},
      {Request::GUILD_LOG, GuildNews},
      {Request::GUILD_DISSOLVE, DissolveGuild},
      {Request::GUILD_EXPEL, ExpelMember},
      {Request::GUILD_EDIT, EditGuild},
      {Request::GUILD_SEIZE, SeizeGuild},
      {Request::GUILD_WELFARE, GuildWelfare},
      {Request::GUILD_ACTION, GuildAction},

      {Request::CLOTH_BUY, BuyClothing},
      {Request::CLOTH_EQUIP, WearClothing},
      {Request::CLOTH_FORGE, ForgeClothing},
      {Request::CLOTH_GETFIXPROPERTY, FixProperty},
      {Request::SKILL_LEVEL, RaiseSkill},
      {Request::OPEN_JUMP_SKILL, LearnToJump},
      {Request::ROLE_GROW, AwakenHero},
      {Request::ROLE_UNLOCK, UnlockHero},
      {Request::OEPN_BAG_CELL, OpenBagCell},
      {Request::THROW_PROP, ThrowItem},
      {Request::SELL_NORMAL_PROP, SellItem},
      {Request::USE_PROP, UseItem},
      {Request::GET_NORMAL_PROP_FOR_SELL, GoodsList},
      {Request::GET_JIFEN_PROP_FOR_SELL, NoGoods},
      {Request::GET_CHONGZHI_PROP_FOR_SELL, NoGoods},
      {Request::BUY_NORMAL_PROP, BuyItem},
      {Request::DAILY_MISSION, ClaimMission},

      {Request::FIGHT_TICKET, FightTicket},
      {Request::FIGHT_RESULT, FightResult},
      {Request::FIGHT_ASK, FightAsk},
      {Request::GET_BULLET_COMMENTS, StageComments},
      {Request::SEND_BULLET_COMMENT, SendComment},

      {Request::USER_ATTENTION, FollowPlayer},
      {Request::USER_BLACKLIST, BlockPlayer},
      {Request::VOICE_FEE, VoiceFee},
      {Request::MAIL_GETMSG, LetterList},
      {Request::MAIL_GETMSGPROP, LetterGifts},
      {Request::MAIL_CHATMSG, TalkList},
      {Request::MAIL_CHATWITHOTHERMSG, OneTalk},
      {Request::MAIL_SENDCHATMSG, SendLetter},

      {Request::PRACTICE_FIGHT, PracticeFight},
      {Request::SWEEP, Sweep},
      {Request::BUY_PLAYS, BuyPlays},
      {Request::SHARE_REWARD, ShareReward},
      {Request::CHAPTER_PASS_REWARD, ChapterPassReward},
      {Request::CHAPTER_BEST_REWARD, ChapterBestReward},
      {Request::ACTIVITY_REWARD, ActivityReward},
      {Request::CHAPTER_RANKING, ChapterRanking},
      {Request::ACTIVITY_RANKING, ActivityRanking},
  };
  return calls;
}

// Not every client reads the error of these: a refusal speaks to the player by itself as well.
bool SpeaksByAct(int request) {
  // For a request not listed here the text of a refusal goes out as `error` alone, except that a
  // lack of diamonds still brings its offer.
  constexpr Request kRequests[] = {Request::OEPN_BAG_CELL, Request::THROW_PROP,
                                   Request::SELL_NORMAL_PROP, Request::USE_PROP,
                                   Request::BUY_NORMAL_PROP, Request::CLOTH_BUY,
                                   Request::CLOTH_EQUIP,     Request::CLOTH_FORGE,
                                   Request::SKILL_LEVEL,     Request::DAILY_MISSION,
                                   Request::ROLE_GROW,       Request::ROLE_UNLOCK,
                                   Request::OPEN_JUMP_SKILL,
                                   Request::VOICE_FEE,       Request::USER_ATTENTION,
                                   Request::USER_BLACKLIST,  Request::MAIL_GETMSG,
                                   Request::MAIL_SENDCHATMSG, Request::MAIL_GETMSGPROP,
                                   Request::ACTIVITY_PANEL,
                                   Request::GUILD_APPOINT,   Request::GUILD_APPLY,
                                   Request::GUILD_LEAVE,     Request::GUILD_ANSWER_APPLICATION,
                                   Request::GUILD_DISSOLVE,  Request::GUILD_EXPEL,
                                   Request::GUILD_EDIT,      Request::GUILD_SEIZE,
                                   Request::GUILD_WELFARE,   Request::GUILD_ACTION};
  return std::ranges::find(kRequests, static_cast<Request>(request)) != std::end(kRequests);
}

// Who waits for these adds a hint to the act, and reads it only when there is no error.
bool SpeaksByActAlone(int request) {
  // Both must stay in the list above as well: Refuse takes their `error` away, so the act is all
  // that carries the text.
  return request == int(Request::ROLE_GROW) || request == int(Request::ROLE_UNLOCK);
}

// Of a look-up's answer clients read `returndata` alone, and nothing at all when they count a step
// or leave a copy of their settings: then news waits for the next answer.
Player::Changes NewsFor(Player& player, int request, const base::Value& payload) {
  // Goes by the order of the numbers: a request numbered up to PLAYER_LOOKUP counts as a look-up,
  // so a new one placed there gets no news in its reply.
  const bool isLookUp = request <= int(Request::PLAYER_LOOKUP);
  const bool isCopy = request == int(Request::SAVE_RECORD_VALUE) && payload["vi"].toInt() != 0;
  const bool isUnread = isLookUp || isCopy || request == int(Request::STATISTIC);
  // Changes are taken only when they will be read. The empty ones make Finish and Refuse leave out
  // `update` and `act` of the player.
  return isUnread ? Player::Changes() : player.TakeChanges();
}

base::Value ListOf(const std::vector<std::string>& texts) {
  base::Value list = base::Value::List();
  for (const std::string& text : texts) list.Push(text);
  return list;
}

// Puts the refusal's own act before the player's other acts, and at most one: the offer of
// diamonds or the plain message. For example, ROLE_GROW without enough diamonds skips the offer,
// gets "msg|" with the text, and loses `error`, while `msg` stays "err".
base::Value Refuse(int request, const Refusal& refusal, const Player::Changes& changes) {
  const std::string text = refusal.what();
  std::vector<std::string> acts = changes.acts;
  if (dynamic_cast<const LackOfDiamonds*>(&refusal) && !SpeaksByActAlone(request)) {
    acts.insert(acts.begin(), OfferDiamonds(text));
  } else if (SpeaksByAct(request)) {
    acts.insert(acts.begin(), "msg|" + text);
  }
  base::Value reply = Call::Error(text);
  if (SpeaksByActAlone(request)) reply.Remove("error");
  if (!changes.updates.empty()) reply.Set("update", ListOf(changes.updates));
  if (!acts.empty()) reply.Set("act", ListOf(acts));
  return reply;
}

}  // namespace

// Goes through Act, so it is lost when the call is refused later: the reply to a refusal is built
// without the Call.
void Call::Tell(const std::string& text) {
  Act("msgex|" + base::WriteJson(base::Value::Record({{"info", text}})).value());
}

CallFunction FindCall(int request) {
  const auto found = Calls().find(static_cast<Request>(request));
  return found == Calls().end() ? nullptr : found->second;
}

// Callers write straight into what this gives, and the reply carries it. A call that never asks
// sends no `returndata` key.
base::Value Call::returndata() {
  if (!reply_.has("returndata")) reply_.Set("returndata", base::Value::Record());
  return reply_["returndata"];
}

// The call's own acts come before those of the player's changes. Empty lists add no key.
base::Value Call::Finish(const Player::Changes& changes) {
  std::vector<std::string> acts = acts_;
  acts.insert(acts.end(), changes.acts.begin(), changes.acts.end());
  if (!changes.updates.empty()) reply_.Set("update", ListOf(changes.updates));
  if (!acts.empty()) reply_.Set("act", ListOf(acts));
  return reply_;
}

// Needs no Call, so Answer can use it for an unknown number before anything has begun.
base::Value Call::Error(const std::string& text, const std::string& act) {
  base::Value reply = base::Value::Record({{"msg", "err"}, {"error", text}});
  if (!act.empty()) reply.Set("act", base::Value::List({act}));
  return reply;
}

base::Value Answer(World& world, const std::string& uid, int request, base::Value payload) {
  const CallFunction function = FindCall(request);
  if (!function) return Call::Error("Request " + std::to_string(request) + " is not available.");
  const bool isHeartbeat = request == int(Request::HEARTBEAT);
  // Done before the caller's change is opened, because the neighbours' deeds are a change of their
  // own. The uid must belong to a known player, here and in the next line.
  if (isHeartbeat && world.lively()) LetNeighboursAct(world, *world.Find(uid));
  Player& player = *world.Change(uid);
  try {
    // The call must see the guild as it stands now; the second time, below, follows what the call
    // itself has done to it.
    AlignGuild(world, player);
    const bool rested = RecoverStamina(world, player);
    player.MaySaveLater();
    // The payload is not moved away, since NewsFor reads it after the call and also after a
    // refusal.
    Call call(world, player, payload);
    function(call);
    // Stands behind the function, so a refused call counts for no mission, and before Keep, so the
    // count is stored together with the call's changes.
    CountMission(world, player, request);
    OfferMissions(world, player);
    AlignGuild(world, player);
    // Stamina was full before the call and is not now, so this call spent the first point and the
    // clock starts here. If points were missing already, the older time stays and the wait so far
    // is not lost.
    if (rested && !isRested(player)) player.Set("0.lastaddTime", world.nowText());
    // Comes before the news is taken: should keeping fail with a Refusal, the handler below still
    // finds the player's changes untaken.
    world.Keep();
    return call.Finish(NewsFor(player, request, payload));
  } catch (const Refusal& refusal) {
    // Takes back the guild and mission steps along with the call, which is why both are run again
    // before the reply is built.
    world.Undo();
    // Guilds go on without the player: what others have done to him he learns all the same.
    AlignGuild(world, player);
    OfferMissions(world, player);
    return Refuse(request, refusal, NewsFor(player, request, payload));
  } catch (...) {
    // Not a refusal, so there is no reply to give: the half-done change goes and the caller gets
    // the exception.
    world.Undo();
    throw;
  }
}

}  // namespace localserver
