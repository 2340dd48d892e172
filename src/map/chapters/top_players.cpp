#include "map/chapters/top_players.h"

#include "core/names.h"
#include "core/player/player_lookup.h"

namespace map {

using platform::draw2d::Bitmap, platform::draw2d::Texture;

void TopPlayers::Ask(int chapter) {
  if (std::exchange(uid_, data_.game.session.uid) != uid_) releaseList();
  if (Find(chapter)) return known_(chapter);
  if (rankListArr_.contains(chapter)) return LookUp(chapter);
  const Value callBack = Value::FunctionOf(
      [self = base::Weak<TopPlayers>(this), chapter, lists = lists_](auto arguments) {
        const auto keep = self.Lock();
        if (keep && keep->lists_ == lists) keep->OnRanking(chapter, arguments[0]);
        return Value();
      });
  data_.game.facade.DispatchEvent(
      core::ModuleConfige::map, core::ConstMap::cmdMap,
      Value::Record({{"type", core::ConstMap::sendGetUserList},
                     {"groupid", std::to_string(chapter)},
                     {"mapType", int(MapData::STORY)},
                     {"callBack", callBack}}));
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
  const auto answer = [this, chapter, lists = lists_](int code, const Value& players) {
    if (lists == lists_) OnPlayer(chapter, code, players);
  };
  data_.game.players.GetUsrHeadOrNickName({firstPlayerArr_[chapter].uid}, {this, answer}, 2);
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
  ++lists_;
  rankListArr_.clear();
  firstPlayerArr_.clear();
}

}  // namespace map
