// map.h
// The screen of the map. It opens the chapters, the activities or one stage that another screen has
// chosen, listens to its panels, and hands a fight that may begin to the module "game".
#pragma once

#include <optional>

#include "core/patterns/base_ui.h"
#include "core/states/state_records.h"
#include "map/chapter_gifts.h"
#include "map/chapters/word_map.h"
#include "map/cmd_map.h"
#include "map/entry/fight_request.h"
#include "map/entry/stage_files.h"
#include "map/lists/achieve_inf_ui.h"
#include "map/lists/fb_map.h"
#include "map/lists/player_list_ui.h"
#include "map/loading_ui.h"
#include "map/stage/main_map.h"
#include "shell/shell.h"

namespace map {

class Map : public core::BaseUi {
 public:
  // `fight`: of the room.
  Map(core::GameManager& game, shell::Shell& shell, const FightSlot& fight);

  void init() override;
  void refresh() override;
  void release() override;

 private:
  core::StateMap& sMap() { return GetStateItem<core::StateMap>(); }
  bool ShowsChapters() { return sMap().type == MapData::STORY && sMap().goWhere == 0; }
  bool ShowsActivities() { return sMap().type == MapData::FUBEN && activity().empty(); }
  bool hasView() const { return worldMapUI_->initFlag() || fbUI_->initFlag(); }

  // To the first view.
  void ShowStory();
  void ShowActivities();
  void worldMapCom();
  void TurnTo(common::StagePlace stage);
  common::StagePlace nextStage() const;
  common::StagePlace lastWon() const;
  std::optional<common::StagePlace> named();  // the stage that the state's record names
  std::string activity();                     // likewise, by its number; "": none
  void Clear();

  // One stage: its files, its panel, its fight.
  void OpenStage(Selection stage);
  void showMainMap();
  void CannotOpen();
  void goBattle(const Choice& choice);
  void Refuse(const Refusal& refusal, const Choice& choice);
  void GoAndEat();
  void BuyPlay(const Choice& choice);
  void StartFight(const Choice& choice, const Entry& entry);

  // What the panels tell.
  void OnChapters(base::Event& event);
  void OnActivities(base::Event& event);
  void OnStage(base::Event& event);
  void OnDownload(base::Event& event);
  void OnRanking(base::Event& event);
  void ShowRanking(const Selection& ranking);
  void ShowAchievements(const Selection& stage);
  void OnProgress();

  // Closing: of a panel over the map, of the whole screen.
  void ClosePanel(baseMap& panel);
  void OnBack(base::Event& key);
  void Close(bool whereFrom = false);
  void ComeBackToStage();
  void ShowWhereHeCameFrom();

  // The tutorial.
  void GuideInFront();
  void GuideChapters();
  void GuideActivities();
  void GuideStage() { PointAt({"go_battle"}, mainMapUI_->getBtnArea("Btn_war")); }
  void GuideDownload() {
    PointAt({"map_load", "map_loadComplete"}, loadUI_->getBtnArea("btn_Down"));
  }
  void PointAt(std::initializer_list<std::string_view> keys, const Rect& area);
  void guideCallBack(const std::string& key);
  void TellGuide(bool success);

  shell::Shell& shell_;
  const FightSlot& fight_;
  MapData data_;
  StageFiles files_;
  const Ref<ChapterGifts> gifts_;
  const Ref<wordMap> worldMapUI_;
  const Ref<fbMap> fbUI_;
  const Ref<mainMap> mainMapUI_;
  const Ref<loadingUI> loadUI_;
  const Ref<playerListUI> pListUI_;
  const Ref<achieveInfUI> achieveUI_;

  base::TimerHandle turning_;
  base::Handle<> busy_;                               // while a stage opens
  Selection stage_;                                   // that is open, or was last
  Selection ranking_;                                 // likewise
  common::StagePlace pointedAt_;                      // by the tutorial
  std::string guideKey_;                              // whose result the tutorial waits for
  std::map<std::string, common::StagePlace> cookie_;  // where each player was last, by uid
};

}  // namespace map
