#include "map/chapters/top_players.h"

#include "core/player/player_lookup.h"
#include "map/proxy_map.h"

namespace map {

using platform::draw2d::Bitmap, platform::draw2d::Texture;

void TopPlayers::Ask(int chapter) {
  if (std::exchange(uid_, data_.game.session.uid) != uid_) releaseList();
  if (Find(chapter)) return known_(chapter);
  if (rankListArr_.contains(chapter)) return LookUp(chapter);
  data_.server().GetUserList(
      std::to_string(chapter),
      lists_.Guard([this, chapter](const core::Reply& reply) { OnRanking(chapter, reply.data); }));
}

void TopPlayers::OnRanking(int chapter, const Value& reply) {
  const Value& list = reply["rank_list_" + reply["groupid"].textOr("")];
  if (list.size() == 0) return;
  constexpr int kScore = 1, kUid = 2;
  rankListArr_.try_emplace(chapter, list);
  firstPlayerArr_[chapter] = {.uid = list[0][kUid].toText(), .score = list[0][kScore].toText()};
  LookUp(chapter);
}

void TopPlayers::LookUp(int chapter) {
  const auto answer = [this, chapter](int code, const Value& players) {
    OnPlayer(chapter, code, players);
  };
  data_.game.players.GetUsrHeadOrNickName({firstPlayerArr_[chapter].uid}, lists_.Guard(answer), 2);
}

void TopPlayers::OnPlayer(int chapter, int code, const Value& players) {
  First& first = firstPlayerArr_[chapter];
  const Value& player = players[first.uid];
  if (code != core::PlayerLookup::CODE_SUCCESS || !player.isRecord()) return;
  const Value& name = player["nickName"];
  first.nickName = name.toBool() ? name.toText() : data_.text("tempNickName");
  first.vipLevel = player["vipLevel"].toInt();
  if (const auto head = player["headBmd"].hostAs<Bitmap>()) first.texture = Texture::Make(head);
  first.known = true;
  known_(chapter);
}

const TopPlayers::First* TopPlayers::Find(int chapter) const {
  const auto found = firstPlayerArr_.find(chapter);
  return found != firstPlayerArr_.end() && found->second.known ? &found->second : nullptr;
}

const Value& TopPlayers::getRankList(int chapter) const {
  const auto found = rankListArr_.find(chapter);
  return found == rankListArr_.end() ? Value::None() : found->second;
}

void TopPlayers::releaseList() {
  lists_.Clear();
  rankListArr_.clear();
  firstPlayerArr_.clear();
}

}  // namespace map
