// gang_detail.h
// The player's own guild in three tabs: what it is, what goes on, and what has happened. Officers
// change it here; officer_actions.cpp has what they may do.
#pragma once

#include "guild/own/gang_detail_apply_view.h"
#include "guild/own/gang_mem_list_view.h"
#include "guild/parts/piece.h"
#include "ui/panel.h"
#include "ui/widgets/lists/cell_list.h"

namespace guild {

class GangDetail : public base::Host {
 public:
  enum View { Information, Activities, NewsLines, AllGuilds };

  explicit GangDetail(Desk& desk);

  // Opens once the guild's data are there. `view`: where to begin.
  void init(int view);
  void release();
  bool isOpen() const { return panel_.isOpen(); }
  // Out of sight while the list of all guilds is open, and back on its information.
  void sleep();
  void awake();
  // Asks for the guild's data anew, and shows them where the player is.
  void Renew();
  // The data have changed; see `ConstGang` for the parts.
  void refreshViewByKey(Text key);

  base::Callback<> closed, wantsAllGuilds;

  const base::PropertyTable& properties() const override;

 private:
  void OnBuilt();
  void OnHidden();
  void OnTouch(const ui::ItemTouch& touch);
  void OnButton(Text key);
  void changeTabCallBack(const std::string& bar, int tab);
  void refresh();
  void Begin();
  void SelectTab(int tab);
  void releaseLittleUi();

  // Information
  void refreshDetailUi();
  void ShowExperience(Text bar, Text fill, Text label);
  void refreshDetailInfo();
  void ShowBadge(int count);
  const Value& all() const { return desk_.own->data()["all"]; }
  const Value& data() const { return panel_.description()["data"]; }

  // Activities
  void refreshActiveUi();
  void AddActivity(int place, const Value& activity);
  void Letter(Value label, const Value& activity);
  void OnActivity(const ui::ItemTouch& touch);

  // News
  void refreshGangInfoUi();
  void ShowNews(const std::vector<News>& news);
  void FillNews(Piece& row, const News& news);
  void OnNews(int place);
  void HideWholeText();

  // What officers do
  void AskForCost(const char* what, std::string times, base::Callback<> confirmed);
  void AskForName();
  void AskForPicture();
  void AskForText();
  void Edit(Text node, Text child, const std::string& value);
  void RaiseLevel();
  void GiveWelfare();
  void OnWelfare(const core::MsgAnswer& answer);
  void WriteToAll();
  void WriteLetter(const std::string& begun);
  void AskForLetter(const std::string& text);

  Desk& desk_;
  ui::Panel panel_;
  const Ref<GangMemListView> members_;
  const Ref<GangDetailApplyView> application_;
  int view_ = Information;
  bool showsDeclaration_ = false;
  bool closing_ = false;  // for good, not for the list of all guilds
  Ref<platform::draw2d::Container> activityList_;
  std::vector<Ref<Piece>> activityRows_;
  Value activities_;
  Ref<ui::CellList> newsList_;
  std::vector<News> news_;
  int welfareLevel_ = 0;
};

}  // namespace guild
