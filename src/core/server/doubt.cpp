#include "core/server/doubt.h"

#include <algorithm>

#include "core/mvc/facade.h"
#include "core/names.h"
#include "core/player/player.h"
#include "protocol/record.h"
#include "protocol/request.h"

namespace core {

using base::Value;
using protocol::Request;

namespace {

using Call = Doubt::Call;

// All others change the record, also those that only other servers know.
constexpr struct {
  Request type;
  Call::Trace trace;
  std::string_view field = "";  // it is so for this value of the payload alone
  int value = 0;
} kTraces[] = {
    // They only ask.
    {Request::GETINFO_CFG, Call::Nowhere},
    {Request::GETINFO_USER, Call::Nowhere},
    {Request::GET_ALLCFGVER, Call::Nowhere},
    {Request::PLAYER_LOOKUP, Call::Nowhere},
    {Request::HEARTBEAT, Call::Nowhere},
    {Request::RANDOM_NICKNAME, Call::Nowhere},
    {Request::INFORMATION_TEXT, Call::Nowhere},
    {Request::GUILD_LIST, Call::Nowhere},
    {Request::GUILD_INFO, Call::Nowhere},
    {Request::GUILD_LOG, Call::Nowhere},
    {Request::GUILD_ACTION, Call::Nowhere, "ht", 6},  // its activities
    {Request::STATISTIC, Call::Nowhere},
    {Request::GET_BULLET_COMMENTS, Call::Nowhere},
    {Request::MAIL_GETMSG, Call::Nowhere, "delID", -1},  // deletes none
    {Request::MAIL_CHATMSG, Call::Nowhere},
    {Request::MAIL_CHATWITHOTHERMSG, Call::Nowhere},
    {Request::GET_NORMAL_PROP_FOR_SELL, Call::Nowhere},
    {Request::GET_JIFEN_PROP_FOR_SELL, Call::Nowhere},
    {Request::GET_CHONGZHI_PROP_FOR_SELL, Call::Nowhere},
    {Request::HELP_PANEL, Call::Nowhere},
    {Request::CHAPTER_RANKING, Call::Nowhere},
    {Request::ACTIVITY_RANKING, Call::Nowhere},
    // Nothing goes on without their answer, and the server gives it once more.
    {Request::SAVE_RECORD_VALUE, Call::Nowhere},
    {Request::PRACTICE_FIGHT, Call::Nowhere},
    {Request::FIGHT_TICKET, Call::Nowhere},
    {Request::FIGHT_RESULT, Call::Nowhere},
    {Request::FIGHT_ASK, Call::Nowhere},  // who falls twice pays twice
    {Request::BIND_ACCOUNT, Call::Nowhere},
    // What others have, too.
    {Request::GUILD_APPOINT, Call::Elsewhere},
    {Request::GUILD_ANSWER_APPLICATION, Call::Elsewhere},
    {Request::GUILD_EXPEL, Call::Elsewhere},
    {Request::GUILD_EDIT, Call::Elsewhere},
    {Request::GUILD_SEIZE, Call::Elsewhere},
    {Request::GUILD_ACTION, Call::Elsewhere},
    {Request::MAIL_GETMSG, Call::Elsewhere},
    {Request::MAIL_SENDCHATMSG, Call::Elsewhere},
};

Call::Trace TraceOf(Request type, const Value& payload) {
  const auto row = std::ranges::find_if(kTraces, [&](const auto& each) {
    return each.type == type && (each.field.empty() || payload[each.field].toInt() == each.value);
  });
  return row == std::end(kTraces) ? Call::InRecord : row->trace;
}

// While nobody does anything, stamina comes back, and a new day has its missions for other heroes.
bool ChangesByItself(std::string_view key) {
  return key == "tl" || key == "lastaddTime" || key == "who";
}

bool AreAlike(const Value& one, const Value& other) {
  if (!one.isContainer() && !other.isContainer()) {
    return base::LooseEqual(one, other) || (!one.toBool() && !other.toBool());
  }
  std::vector<std::string> keys = one.keys();
  for (std::string& key : other.keys()) {
    if (!one.has(key)) keys.push_back(std::move(key));
  }
  return std::ranges::all_of(keys, [&](const std::string& key) {
    return ChangesByItself(key) || AreAlike(one[key], other[key]);
  });
}

// In what a player pays with, or is given.
bool HasChanged(const Value& before, const Value& now) {
  using namespace protocol::record;
  constexpr std::string_view kParts[] = {kAccount, kHeroes, kItems, kProfile, kPeople, kProgress};
  return !std::ranges::all_of(
      kParts, [&](std::string_view part) { return AreAlike(before[part], now[part]); });
}

}  // namespace

Call::Call(Request type, const Value& payload, std::string_view signature)
    : type(type), signature(signature), trace(TraceOf(type, payload)) {}

void Doubt::Miss(const Call& call) {
  const bool isOfTables = call.type == Request::GETINFO_CFG || call.type == Request::GET_ALLCFGVER;
  const Value& record = player_.record();
  if (isOfTables || !record.isRecord()) return;  // nobody plays yet
  if (!signIn_.active()) {
    signIn_ = signedIn_.Begin();
    missed_.clear();
    waiting_.clear();
  }
  if (!doubt_.active()) {
    doubt_ = signedIn_.Begin();
    known_ = record.Clone();
    isMixed_ = hasFailed_ = false;
  }
  if (call.trace != Call::Nowhere) missed_.push_back({call});
}

void Doubt::Hear(const Call& call) {
  if (!doubt_.active()) return;
  isMixed_ |= call.trace != Call::Nowhere && !IsMissed(call);
  if (!hasFailed_ || call.type == Request::HEARTBEAT) Renew();
}

bool Doubt::Settle(const Call& call, base::Callback<Fate> answer) {
  if (!signIn_.active() || call.trace == Call::Nowhere || !renewRecord) return false;
  if (!IsMissed(call)) {
    if (!doubt_.active() && !renewal_.active()) missed_.clear();
    return false;
  }
  waiting_.push_back({call, std::move(answer)});
  Renew();
  return true;
}

bool Doubt::IsMissed(const Call& call) const {
  return std::ranges::find(missed_, call, &Missed::call) != missed_.end();
}

// Game calls go in order: what is asked for now knows of all that was lost before.
void Doubt::Renew() {
  if (renewal_.active() || !renewRecord) return;
  renewal_ = signedIn_.Begin();
  renewRecord({this, signedIn_.Guard([this](bool come) { OnRecord(come); })});
}

void Doubt::OnRecord(bool come) {
  renewal_.Cancel();
  hasFailed_ = !come;
  const bool hasDone = come && doubt_.active() && Judge();
  for (const Waiting& each : std::exchange(waiting_, {})) each.answer(TakeFate(each.call));
  if (hasDone) facade_.DispatchEvent(ModuleConfige::shell, kCaughtUp);
}

// False when nothing was done. Of several calls nobody knows which one has changed the record.
bool Doubt::Judge() {
  doubt_.Cancel();
  const bool hasChanged = HasChanged(std::exchange(known_, {}), player_.record());
  std::erase_if(missed_, [&](const Missed& each) {
    return each.fate == Fate::Unknown && each.call.trace == Call::InRecord && !hasChanged;
  });
  const auto isNew = [](const Missed& each) { return each.fate == Fate::Unknown; };
  const auto count = std::ranges::count_if(missed_, isNew);
  for (auto& [call, fate] : missed_) {
    if (fate != Fate::Unknown) continue;
    const bool isSure = count == 1 && !isMixed_ && call.trace == Call::InRecord;
    fate = isSure ? Fate::Done : Fate::PerhapsDone;
  }
  return count > 0;
}

// He is told once.
Doubt::Fate Doubt::TakeFate(const Call& call) {
  const auto missed = std::ranges::find(missed_, call, &Missed::call);
  if (missed == missed_.end()) return Fate::Undone;
  const Fate fate = missed->fate;
  if (fate != Fate::Unknown) missed_.erase(missed);
  return fate;
}

}  // namespace core
