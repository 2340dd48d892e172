#include "core/player/player_lookup.h"

#include <fmt/format.h>

#include "base/events/guarded.h"
#include "base/text/safe_path.h"
#include "common/encoding.h"
#include "core/player/player.h"
#include "protocol/request.h"

namespace core {

using base::Value;

namespace {

constexpr int kHeadDataOnly = 3;
constexpr std::size_t kShortestHeadData = 10;
constexpr char kHeadIcons[] = "res/nomalRes/headIcon/", kCustomHeads[] = "res/customHead/";

std::string SystemPath(int number) { return fmt::format("{}{}.png", kHeadIcons, number); }

bool WantsHeads(int type) { return type != 0 && type != 4; }

// Empty when the player's id and the time make no file name.
std::string CustomPath(const std::string& uid, const Value& entry) {
  const auto name = base::SafeName(uid + base::NumberToText(entry["headTime"].toNumber()));
  return name ? fmt::format("{}{}.jpg", kCustomHeads, *name) : "";
}

}  // namespace

// It ends with the sign-in.
struct PlayerLookup::UsrInfoAskItem : base::Task {
  std::vector<std::string> uidArr;
  CallBack callBack;
  int type;
  bool isUrl;
  Value players = nullptr;
  std::size_t loading = 0;  // heads that are under way
};

struct PlayerLookup::UsrHeadLoader : base::Counted {
  Ask ask;
  std::string uid;
  Value entry;
};

PlayerLookup::PlayerLookup(GameServer& server, net::CNet& net, platform::storage::Files& files,
                           const Session& session, base::Scope& signedIn, const Player& player)
    : server_(server),
      net_(net),
      files_(files),
      session_(session),
      signedIn_(signedIn),
      player_(player) {}

PlayerLookup::~PlayerLookup() = default;

int PlayerLookup::GetUsrHeadOrNickName(std::vector<std::string> uids, CallBack callBack, int type,
                                       bool isUrl) {
  if (uids.empty() || !callBack) return 1;
  const auto ask = base::MakeRef<UsrInfoAskItem>();
  ask->uidArr = std::move(uids);
  ask->callBack = std::move(callBack);
  ask->type = type;
  ask->isUrl = isUrl;
  signedIn_.Own<UsrInfoAskItem>(ask);
  waiting_.push_back(ask);
  Next();
  return 0;
}

void PlayerLookup::Next() {
  std::erase_if(waiting_, [](const Ask& ask) { return !ask->active(); });
  if (running_.active() || waiting_.empty()) return;
  const Ask ask = waiting_.back();
  waiting_.pop_back();
  running_ = ask;
  const Value uids = Value::ListOf({ask->uidArr.begin(), ask->uidArr.end()});
  server_.Call(
      Request::PLAYER_LOOKUP, Value::Record({{"uidArr", uids}, {"type", ask->type}}),
      {this, [this, ask](const Value& reply) { OnReply(ask, reply["returndata"]["reArr"]); }});
}

void PlayerLookup::OnReply(const Ask& ask, const Value& players) {
  if (!players.isContainer()) return End(ask, CODE_GETINFOERR);
  ask->players = players;
  if (!WantsHeads(ask->type) || players.size() == 0) return End(ask, CODE_SUCCESS);
  ask->loading = players.size();
  for (const std::string& uid : players.keys()) {
    const auto head = base::MakeRef<UsrHeadLoader>();
    head->ask = ask;
    head->uid = uid;
    head->entry = players[uid];
    LoadHead(head);
  }
}

void PlayerLookup::End(const Ask& ask, int code) {
  if (!ask->active()) return;
  for (Value player : ask->players.items()) {
    const std::string name = player["nickName"].textOr("");
    player.Set("nickName", name.empty() ? Value(false) : Value(common::Base64Decode(name)));
  }
  base::Guarded("player look-up", [&] { ask->callBack(code, ask->players); });
  ask->Cancel();
  Next();
}

void PlayerLookup::LoadHead(const Head& head) {
  if (head->entry["headType"].toInt() != 0) return LoadCustomHead(head);
  LoadPicture(head, SystemPath(head->entry["headPic"].toInt()));
}

void PlayerLookup::LoadCustomHead(const Head& head) {
  const std::string path = CustomPath(head->uid, head->entry);
  if (path.empty()) return EndHead(head);
  if (files_.storage().Exists(path)) return LoadPicture(head, path);
  if (head->uid == session_.uid) {
    return player_.Fetch({std::string(protocol::record::kHead) + ".headData"},
                         {this, [this, head, path](const std::vector<Value>& parts) {
                            SaveHead(head, path, parts[0]);
                          }});
  }
  server_.Call(Request::PLAYER_LOOKUP,
               Value::Record({{"uidArr", Value::List({head->uid})}, {"type", kHeadDataOnly}}),
               {this, [this, head, path](const Value& reply) {
                  SaveHead(head, path, reply["returndata"]["reArr"][head->uid]["headData"]);
                }});
}

void PlayerLookup::SaveHead(const Head& head, const std::string& path, const Value& data) {
  if (data.size() < kShortestHeadData) return EndHead(head);
  const auto picture = common::StrToByteArr(data.text());
  if (!picture) return EndHead(head);
  files_.WriteAsync(path, picture, {this, [this, head, path](bool written) {
                                      written ? LoadPicture(head, path) : EndHead(head);
                                    }});
}

void PlayerLookup::LoadPicture(const Head& head, const std::string& path) {
  head->entry.Set("url", path);
  if (head->ask->isUrl) return EndHead(head);
  net_.LoadPhoto(path,
                 {this,
                  [this, head](const Value& bitmap, const net::Request&) {
                    head->entry.Set("headBmd", bitmap);
                    EndHead(head);
                  }},
                 {this, [this, head](const std::string&, const net::Request&) {
                    if (head->entry["headPic"].toInt() == 0) return EndHead(head);
                    head->entry.Set("headPic", 0);
                    LoadPicture(head, SystemPath(0));
                  }});
}

void PlayerLookup::EndHead(const Head& head) {
  if (--head->ask->loading == 0) End(head->ask, CODE_SUCCESS);
}

}  // namespace core
