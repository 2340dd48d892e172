// top_players.h
// Who leads each chapter: the rankings, and name and head of the first. They are asked for once and
// kept until a fight begins or another player signs in.
#pragma once

#include <map>
#include <string>

#include "base/life/scope.h"
#include "map/map_data.h"
#include "platform/draw2d/texture/texture.h"

namespace map {

class TopPlayers : public base::Counted {
 public:
  struct First {
    std::string uid, score, nickName;
    int vipLevel = 0;
    base::Ref<platform::draw2d::Texture> texture;  // his head
    bool known = false;
  };

  // `known` hears of a chapter whose first player can be shown.
  TopPlayers(MapData& data, base::Callback<int> known) : data_(data), known_(std::move(known)) {}

  // Answers with `known`, now or later; never when nobody leads.
  void Ask(int chapter);
  const First* Find(int chapter) const;  // null while he is not known
  const Value& getRankList(int chapter) const;
  void releaseList();

 private:
  void OnRanking(int chapter, const Value& reply);
  void LookUp(int chapter);
  void OnPlayer(int chapter, int code, const Value& players);

  MapData& data_;
  const base::Callback<int> known_;
  std::map<int, Value> rankListArr_;
  std::map<int, First> firstPlayerArr_;
  std::string uid_;    // who was signed in
  base::Scope lists_;  // until they are released: answers from before are void
};

}  // namespace map
