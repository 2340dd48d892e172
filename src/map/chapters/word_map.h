// word_map.h
// The chapters, page by page: stages to tap, pages to turn by arrows or by a finger, the way back to
// the stage that is next, the chapter's gift and its best player.
#pragma once

#include <array>

#include "map/chapters/chapter_page.h"
#include "map/chapters/chapter_pictures.h"
#include "map/chapters/top_players.h"

namespace map {

class wordMap : public baseMap {
 public:
  // What it tells; see map_event.h. A stage is written "0-2".
  static constexpr const char *CLOSE = "close", *SHOW_LEVELINF = "level",
                              *SHOW_PLAYERLIST = "playList", *SHOW_AWARD = "showAward",
                              *SHOW_MSG = "showmsg";

  wordMap(ui::SLUIMaker& maker, MapData& data);

  // Draws this stage's chapter as soon as the pages stand, and tells `MAP_PREPARE_OK`.
  void Open(common::StagePlace start);
  void release() override;

  // Whether the player may touch it. Off from the start.
  bool touch = false;

  // Page by page to another chapter; tells `TWEEN_COMPLETE` there. One that cannot be reached ends
  // where the way ends, and gives the touches back.
  void gotoLevel(common::StagePlace stage);
  // Where the player is, or will be.
  common::StagePlace getCur() const { return target_.value_or(cur_); }
  Rect getArea(common::StagePlace stage) const;  // of a stage on the present page, in game units

  const Value& getRankList(int chapter) const { return players_->getRankList(chapter); }
  Ref<Texture> getLevelNameTexture(int chapter) const;
  void refreshGift();
  void releaseList() { players_->releaseList(); }

 private:
  void uiCallBack() override;
  void OnShown() override {}  // a page tells when it has arrived
  void OnPages();
  void onTouch(const ui::ItemTouch& touch) override;
  void OnClick(Text key, double x, double y);
  void TapStage(double x, double y);
  void TellHere(const char* verb);

  // Pages.
  bool isBuilt() const { return other_.isBuilt(); }
  ChapterPage& page() const { return *pages_[now_]; }
  ChapterPage& otherPage() const { return *pages_[1 - now_]; }
  int levelLen() const { return common::ChapterCount(data_.mapCfg); }
  bool isClosed(int chapter) const { return data_.isLocked({chapter, 0}); }
  void refreshLevel(ChapterPage& page, int chapter);
  void ShowWays(ChapterPage& page);
  void ShowPictures(ChapterPage& page, bool fadeIn);
  void ShowGift(ChapterPage& page);
  void OnPictures(int chapter);
  void OnFirstPlayer(int chapter);
  std::vector<ChapterPage::Stage> StagesOf(int chapter) const;
  platform::draw2d::Point PlaceOf(common::StagePlace stage) const;  // on its map

  // Ways of a page: home, and beside the screen on either side.
  double home() const { return (maker_.stagew() - ChapterPage::kWide) / 2; }
  double beside(int way) const;
  bool Turn(int way);
  void TweenCom();
  void BeginDrag(double x);
  void Drag(const ui::ItemTouch& touch);
  void EndDrag();

  MapData& data_;
  const Ref<ChapterPictures> pictures_;
  base::Handle<> signedIn_;  // the sign-in that they belong to
  const Ref<TopPlayers> players_;
  ui::Panel other_;  // the second page, of the same file
  const std::array<Ref<ChapterPage>, 2> pages_;
  Ref<Node> veil_;
  int now_ = 0;  // the page that counts
  Value tweenConfig_, posArr_;

  common::StagePlace cur_;
  std::optional<common::StagePlace> target_;
  bool tweenFlag_ = false;
  std::optional<double> pressed_;  // where a drag may begin
  bool moveFlag_ = false;
};

}  // namespace map
