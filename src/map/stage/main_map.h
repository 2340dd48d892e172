// main_map.h
// A stage, to weigh up: what it costs, who may fight there, what he can take along and bring home.
// It shows and tells; the screen decides.
#pragma once

#include "map/stage/buff_choice.h"
#include "map/stage/hero_choice.h"
#include "map/stage/item_tip.h"
#include "map/stage/sections.h"
#include "map/stage/sweep.h"

namespace map {

class mainMap : public baseMap {
 public:
  // What it tells; see map_event.h. "showWar@0@2@1@prop4,prop5@0": the third stage with the second
  // hero and two items.
  static constexpr const char *CLOSE = "close", *SHOW_WAR = "showWar", *SHOW_MSG = "showMessage",
                              *SHOW_HELP = "showHelp", *SHOW_ACHIEVE = "showAchieve";

  mainMap(ui::SLUIMaker& maker, MapData& data);

  void Open(const Selection& stage);
  void Refresh();  // the player's record has changed
  void hide() override;
  void release() override;

  bool canTouch = true;
  void goBattle();  // as if the fight button were tapped
  std::string SendToGrow() { return heroes_.SendToGrow(); }
  Ref<Texture> getRoleTexture(const std::string& hero) const {
    return heroes_.getRoleTexture(hero);
  }

 private:
  void uiCallBack() override;
  void OnShown() override;

  // What it shows.
  void onRefreshLevel();
  void ShowStory();
  void ShowOther();
  void ShowTitle();
  void ShowContent();
  void AddSection(const Ref<container>& section);
  void releaseScroll();
  bool isStory() const;

  // Touches: of its items, of the content, of the whole screen.
  void onTouch(const ui::ItemTouch& touch) override;
  void OnContent(const ui::ItemTouch& touch);
  void OnScreen(const ui::ItemTouch& touch);
  void Explain(Point at);
  void Choose(Point at, bool reads);
  void GoSweep();
  void ScrollToDeclaration();

  MapData& data_;
  Selection stage_;
  Value record_;  // of the stage
  bool hideFlag_ = false;
  const char* nowScroll_ = "child_scroll";

  HeroChoice heroes_;
  const Ref<BuffChoice> buffs_;
  const Ref<Sweep> sweep_;
  Ref<Container> content_;
  double below_ = 0;  // where its next section comes
  Ref<container> heroSection_, buffSection_, achievements_, declaration_;
  GoodsIcons costs_, rewards_;
  Ref<ItemTip> tip_;
  std::optional<Point> began_;  // game units
  double pressed_ = 0;          // ms, when the finger came
};

}  // namespace map
