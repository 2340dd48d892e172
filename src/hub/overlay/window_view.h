// window_view.h
// The overlay as it is: its parts, and the finger that finds them. Scenery, money and most buttons
// lie behind the hero, cards and menu before him.
#pragma once

#include "hub/overlay/awake_bar.h"
#include "hub/overlay/chat_msg_line.h"
#include "hub/overlay/corner_buttons.h"
#include "hub/overlay/feature_cards.h"
#include "hub/overlay/head_picture.h"
#include "hub/overlay/life_window.h"
#include "hub/overlay/overlay.h"
#include "hub/overlay/side_buttons.h"
#include "hub/overlay/top_bar.h"

namespace shell {
class Shell;
}

namespace hub {

// Many of the overrides only pass the call to the part that owns the matter, so look for state
// such as money or lives there and not here. These one-line calls use their part without a null
// check: it has to exist before the first of them arrives.
class WindowView : public Overlay {
 public:
  WindowView(shell::Shell& shell, HouseData& data, const StageSize& stage);
  // An owner can call disposeAll before the destructor does, so it has to bear a second run.
  // Called from here, it is this class's version that runs, even if a derived class overrides it.
  ~WindowView() override { disposeAll(); }

  void initTopLayer() override;
  void initBtns() override { buttons_->initBtns(); }
  void refreshXSCbtn(const Rect& area) override;
  bool ShowBookTip() override;

  void refreshTopCenter(std::int64_t gold, std::int64_t diamonds, std::int64_t stamina) override {
    topBar_->refreshTopCenter(gold, diamonds, stamina);
  }
  void refreshVIP() override { topBar_->refreshVIP(); }
  void refreshHead(const std::string& url, int level, int state) override {
    head_->refreshHead(url, level, state);
  }
  void refreshLevel(int level) override { head_->refreshLevel(level); }
  void refreshCornerIcon(std::string_view key, int num) override {
    // The count of tasks goes to the side buttons and every other key to the corner buttons;
    // another count for the side buttons would need its own branch here.
    key == SfConfig::TASK_BTN ? sides_->ShowTaskCount(num) : buttons_->refreshCornerIcon(key, num);
  }
  void refreshActivBtn(const std::string& url) override { sides_->refreshActivBtn(url); }
  void refreshTaskBtn(const Value& task) override { sides_->refreshTaskBtn(task); }
  void refreshChatTextLine(const std::string& text) override { chat_->refreshChatTextLine(text); }
  void refreshAwakeSpr(double percent) override { awake_->refreshAwakeSpr(percent); }
  void releaseAwakeSpr() override { awake_->releaseAwakeSpr(); }
  void ShowAwakeSpr(bool on) override { awake_->SetShown(on); }

  void refreshLifeWin() override;
  bool restoreLifeWinVis() const override { return life_->restoreLifeWinVis(); }
  void ConfirmFillLife() override { life_->ConfirmFillLife(); }

  void LoadingVis(bool on) override;
  void guideSprVis(bool on) override;
  void setUIBtnAlpha(double alpha) override;
  void chatroomVis(bool on) override;
  void cardScrollTouchable(bool on) override { cards_->SetTouchable(on); }
  void ShowCards(bool on) override {
    cards_->SetVisible(on);
    // The guide follows the cards through its alpha. It may be null, while the cards are used
    // unchecked.
    if (guideSpr_) guideSpr_->SetAlpha(on ? 1 : 0);
  }
  void ShowTop(bool on) override;

  void setBtnVis(std::string_view key, bool on) override;
  std::optional<Rect> getRectangle(std::string_view key) const override;
  void cardScrollNowShow(int card) override { cards_->Show(card); }

  void disposeAll() override;

 private:
  void AddBackground();
  void AddGuide();
  void HideBookTip();

  // A press begins and ends on a button, or in the hero's zone.
  void OnTouchFun(base::Event& event);
  void Begin(Point at);
  void End(Point at);
  std::string LetGo();  // gives what was pressed
  std::string KeyAt(Point at) const;
  void handleTouch(const std::string& key);
  void CloseMenu();
  void OnBack(base::Event& key);  // closes the menu or the window of stamina
  bool Unlocked(const std::string& key) const;
  void Cover();
  void Send(const Order& order) { dispatchEventFun(order); }

  // Members are built from here down and destroyed from the bottom up, so the board is there
  // before the parts and goes after them.
  Board board_;
  Ref<Container> scenery_;  // all that belongs to nobody else
  Ref<Image> loadingIm_;
  Ref<Container> guideSpr_, bookTip_;
  Rect book_;  // where it is seen
  Ref<HeadPicture> head_;
  Ref<TopBar> topBar_;
  Ref<CornerButtons> buttons_;
  Ref<FeatureCards> cards_;
  Ref<SideButtons> sides_;
  Ref<LifeWindow> life_;
  Ref<AwakeBar> awake_;
  Ref<ChatMsgLine> chat_;

  // In spite of its name this is no flag but a string, like the keys that KeyAt returns.
  std::string isTouchBeganKey_;
  Point startPos_;
  // As the last member it is destroyed first, while the parts above are still held; a member added
  // below it would be gone before it.
  base::Scope scope_;
};

}  // namespace hub
