// player_list_ui.h
// The best players of a chapter or of an activity, with the player among them or below them. An
// activity gives a gift to those who are listed.
#pragma once

#include <vector>

#include "base/life/scope.h"
#include "map/map_data.h"
#include "map/parts/image_icon.h"

namespace map {

class playerListUI : public baseMap {
 public:
  static constexpr const char *CLOSE = "close", *GETPRESENT = "present";  // what it tells

  playerListUI(ui::SLUIMaker& maker, MapData& data);

  // Of a chapter, whose ranking may be known already, or of an activity: "fb" and its number.
  void Open(const Selection& ranking, const Value& list = {});
  void refreshGift();
  void release() override;

 private:
  void uiCallBack() override { refreshUI(); }
  void onTouch(const ui::ItemTouch& touch) override;

  bool isActivity() const { return ranking_.group == MapData::kActivity; }
  void refreshUI();
  void Ask();
  void getUseListCallBack(const Value& ranking);
  void LookUpNames();
  void getNickOk(const Value& players);

  void AddRow(int place, const Value& row, const Value& players);
  void AddOwn(int rows);
  // Below the list: a gap, unless it follows at once, and the player's own row.
  void AddOwnRow(int rows, const std::string& rank, const std::string& score);
  void ShowOwn(const std::string& rank, const std::string& score);
  void AddText(imageIcon::Kind kind, double y, const std::string& text, int vipLevel);
  void ReleaseRows();

  MapData& data_;
  Selection ranking_;
  Value list_, selfIndex_;
  base::Scope asked_;  // for this ranking
  Ref<Container> rows_;
  Ref<Node> pinkRec_;    // behind the player's own row
  bool listed_ = false;  // he is one of the rows
};

// The rank of somebody below the last of `n` rows: the gap between the first and the last score is
// spread over the ranks, and he begins ten below.
int EstimateRank(int n, double first, double last, double own);

}  // namespace map
