// fb_map.h
// The activities: a tab for every day and one for the weekend, each a row of cards. What cannot be
// entered now stands there dimmed. Those of the second tab have a ranking.
#pragma once

#include <vector>

#include "map/lists/activity_card.h"
#include "map/map_data.h"

namespace map {

class fbMap : public baseMap {
 public:
  // What it tells; see map_event.h. An activity is written "fb-2".
  static constexpr const char *CLOSE = "close", *SHOW_LEVELINF = "level", *SHOW_FBLIST = "fblist",
                              *SHOW_HELP = "showHelp";

  fbMap(ui::SLUIMaker& maker, MapData& data);

  // Shows the activity "instance2", or the first tab.
  void Open(const std::string& key);
  void gotoFb(const std::string& key);  // the same while it is open
  Rect getFbArea(int instance) const;  // of its card, in game units; empty when it is not listed
  void release() override;

  const base::PropertyTable& properties() const override { return Properties(); }
  static const base::PropertyTable& Properties();

 private:
  void uiCallBack() override { gotoFb(start_); }
  void choseFB(const std::string& bar, const std::string& tab);

  void refreshFB(int type);
  void ShowPlays();
  std::vector<int> Listed() const;
  void AddCard(int instance);
  void ScrollTo(int instance);
  void releasefbRec();

  void onTouch(const ui::ItemTouch& touch) override;
  void Choose(Point at);

  MapData& data_;
  std::string start_;
  int fbType_ = -1;
  Ref<Container> row_;
  std::vector<Ref<fbContainer>> fbRecArr_;  // in the order shown
};

}  // namespace map
