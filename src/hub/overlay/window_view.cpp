/*
 * Puts the flat parts of the hub together, hands refreshes on to them and turns touches into
 * orders. A touch goes from OnTouchFun to Begin, which remembers the key under the finger, and to
 * End, which makes a swipe over the hero or a tap of it; handleTouch then acts by itself or passes
 * the key on with Send. The parts share board_, whose areas hold what can be touched. Cover has to
 * follow whenever the menu or the stamina window opens or closes, because the cards hear touches
 * on their own.
 */
#include "hub/overlay/window_view.h"

#include "core/actions/back_key.h"
#include "device/device.h"
#include "hub/overlay/book_tip.h"
#include "platform/draw2d/tree/touch.h"
#include "shell/shell.h"

namespace hub {

using platform::draw2d::Touch, platform::draw2d::TouchEvent, platform::draw2d::TouchPhase;

namespace {

constexpr int kAboveAll = 1000;
// What the tutorial calls two things that are no buttons.
constexpr std::string_view kNextHero = "model_next", kFrontCard = "cardNowShow";

}  // namespace

// ---- Building

WindowView::WindowView(shell::Shell& shell, HouseData& data, const StageSize& stage)
    : board_{{shell.maker, data, stage}},
      scenery_(MakeRef<Container>()),
      buttons_(MakeRef<CornerButtons>(board_)),
      cards_(MakeRef<FeatureCards>(board_)),
      sides_(MakeRef<SideButtons>(board_, [this] { return buttons_->isSeen(); })),
      life_(MakeRef<LifeWindow>(board_)),
      awake_(MakeRef<AwakeBar>(board_)),
      chat_(MakeRef<ChatMsgLine>(board_, shell.slots)) {
  // The scenery goes in first, so that head and bar stand before it.
  AddBackground();
  board_.back().Add(scenery_);
  head_ = MakeRef<HeadPicture>(board_);
  board_.back().Add(head_);
  // Begins 228 units to the right of the head's place, so the head must be there already.
  topBar_ = MakeRef<TopBar>(board_, head_->x() + (128 + 100) * stage.s);
  board_.back().Add(topBar_);
  chat_->initUI(board_.ground().device.equipment.gameSize().height);
  chat_->onTap = {this, [this] { openChat(); }};
  // Asked anew each time, since the window comes and goes.
  chat_->isCovered = [this] { return life_->restoreLifeWinVis(); };
}

// It covers the screen. What of it is cut off leaves the lamp and the carpet where the hero stands.
void WindowView::AddBackground() {
  constexpr Point kCarpet{232.0 / 1136, 550.0 / 640};
  const auto& stage = board_.stage;
  const auto back = board_.NewImage("house_bg");
  // Without a texture there is no size to divide by, and the scenery does without it.
  if (!back->texture()) return;
  back->SetBlend(platform::draw2d::Blend::None);
  // The larger of the two ratios leaves no side bare; the other side is then too long.
  back->SetScale(std::max(stage.width / back->width(), stage.height / back->height()));
  // The overhang is shared out by the carpet's place in the picture. A back 1400 wide on a stage
  // of 1136 has 264 too many: about 54 go at the left and 210 at the right.
  back->SetPosition((stage.width - back->width()) * kCarpet.x,
                    (stage.height - back->height()) * kCarpet.y);
  scenery_->Add(back);
}

void WindowView::initTopLayer() {
  const auto& stage = board_.stage;
  board_.areas.Set(SfConfig::CLICK_AREA,
                   {.eventArea = {60 * stage.sx, 230 * stage.sy, 340 * stage.sx, 328 * stage.sy}});
  const auto arrow = board_.NewImage("changeHero");
  arrow->SetScale(stage.s);
  const double head = 128 * stage.s;
  arrow->SetPosition(head + 20 * stage.s, head - arrow->height());
  scenery_->Add(arrow);
  board_.areas.Set(
      SfConfig::CHANGE_ARROW,
      {.obj = arrow,
       .eventArea = {arrow->x(), arrow->y() - 10, arrow->width() + 10, arrow->height() + 30},
       .pow = 1});
  loadingIm_ = board_.NewImage("loading", 150 * stage.sx, stage.height - 300 * stage.sy);
  scenery_->Add(loadingIm_);

  AddGuide();
  cards_->Init();
  // Reads the flag when the cards ask, so the tutorial may set it at a later time.
  cards_->isAwaited = [this] { return waitsForCard; };
  cards_->onSettled = {this, [this] { cardScrollMoveEnd(); }};
  cards_->onChoose = {this, &WindowView::handleTouch};
  // The order for a refill leaves here, after the player's yes. A tap on the same key in
  // handleTouch only asks him.
  life_->onFill = {this, [this] { Send({.key = SfConfig::FILL_LIFE}); }};
  // Goes the way of a tap on the diamonds in the top bar, menu and all.
  life_->onDiamonds = {this, [this] { handleTouch(std::string(SfConfig::USER_MONEY)); }};
  life_->onClosed = {this, [this] {
                       Cover();
                       onLifeWinClosed();
                     }};
  if (board_.data.BtnsState()) initBtns();
  // scope_ holds this and the back key, and disposeAll clears it.
  scope_.Own(board_.ground().device.layers.houseStelvo->root->Listen(
      platform::draw2d::event::kTouch, {this, &WindowView::OnTouchFun}));
  scope_.Own(board_.maker.game.backKey.Over({this, &WindowView::OnBack}));
}

// An arrow on each side of the hero and a word below him, on a player's first visit.
void WindowView::AddGuide() {
  const std::string uid = board_.data.uid();
  // A record means that this player had the guide before. guideSpr_ then stays null, and whoever
  // uses it has to ask first.
  if (board_.data.GetUserState(uid).isRecord()) return;
  board_.data.SetUserState(uid, Value::Record({{"show", true}}));
  const auto& stage = board_.stage;
  constexpr double kHero = 230, kWidth = 450, kWordY = 88, kAboveBook = -34;
  guideSpr_ = MakeRef<Container>();
  guideSpr_->touchable = false;
  guideSpr_->SetVisible(false);
  guideSpr_->SetPosition(kHero * stage.sx - kWidth / 2 * stage.s, stage.height - 170 * stage.sy);
  guideSpr_->SetScale(stage.s);
  const auto left = board_.NewImage("changeArrow", 0, kAboveBook);
  const auto right = board_.NewImage("changeArrow", kWidth, kAboveBook);
  // Mirrored about its own place, it reaches back from kWidth, so both arrows lie within the
  // width.
  right->SetScaleX(-1);
  const auto word = board_.NewImage("slideChange", 0, kWordY);
  word->SetX((kWidth - word->width()) / 2);
  for (const auto& part : {left, right, word}) guideSpr_->Add(part);
  board_.top().Add(guideSpr_);
  constexpr double kRoom = 12;  // round an arrow, for the thumb
  for (const auto& [key, arrow] :
       {std::pair(SfConfig::HERO_LEFT, left), std::pair(SfConfig::HERO_RIGHT, right)}) {
    // Measured in the units of the top layer, so only after the guide has been placed in it. The
    // areas stay deaf until guideSprVis turns them on together with the picture.
    const Rect seen = arrow->Bounds(&board_.top());
    const double room = kRoom * stage.s;
    board_.areas.Set(key, {.eventArea = {seen.x - room, seen.y - room, seen.width + 2 * room,
                                         seen.height + 2 * room},
                           .pow = 1,
                           .isClick = false});
  }
}

// Before everything else that can be touched; it sleeps below the open menu.
void WindowView::refreshXSCbtn(const Rect& area) {
  // Kept so that a change of the menu can call this again with the same place and have isClick
  // worked out anew.
  book_ = area;
  const bool isAwake = !area.empty() && !buttons_->isOpen();
  board_.areas.Set(SfConfig::XSC_Btn, {.eventArea = area, .pow = kAboveAll, .isClick = isAwake});
}

bool WindowView::ShowBookTip() {
  // One tip at a time, and none without a book to point at.
  if (book_.empty() || bookTip_) return false;
  constexpr double kShownMs = 8000;
  const auto shop = board_.areas.PlaceOf(SfConfig::BAOXIANG_BTN);
  bookTip_ = MakeRef<BookTip>(board_, book_, shop ? shop->x : board_.stage.width);
  board_.top().Add(bookTip_);
  // A touch may take the tip away sooner; HideBookTip then finds nothing to do.
  scope_.Own(board_.After(kShownMs, {this, &WindowView::HideBookTip}));
  return true;
}

void WindowView::HideBookTip() {
  if (const auto tip = std::exchange(bookTip_, {})) tip->Dispose();
}

void WindowView::disposeAll() {
  HideBookTip();
  // Listeners and timers go before the parts they would call.
  scope_.Clear();
  cards_->disposeAll();
  sides_->disposeAll();
  life_->disposeAll();
  buttons_->disposeAll();
  awake_->releaseAwakeSpr();
  chat_->Release();
  for (const Ref<Container>& part :
       {Ref<Container>(topBar_), Ref<Container>(head_), guideSpr_, scenery_}) {
    if (part) part->Dispose();
  }
  // Comes last, since the areas hold on to nodes of the parts above.
  board_.areas.Clear();
}

// ---- Fingers

std::string WindowView::KeyAt(Point at) const { return board_.areas.checkClickObj(at); }

void WindowView::OnTouchFun(base::Event& event) {
  // Only the first finger of an event counts.
  const Touch& touch = TouchEvent::Of(event).touches.front();
  if (touch.phase == TouchPhase::Began) Begin(touch.position);
  if (touch.phase == TouchPhase::Ended) End(touch.position);
  if (touch.phase == TouchPhase::Cancelled) LetGo();
}

void WindowView::Begin(Point at) {
  HideBookTip();
  // Lets go of a button still held from a touch that had no end.
  LetGo();
  const std::string key = KeyAt(at);
  // Nothing is remembered in these cases, so the End of this touch finds an empty key and does
  // nothing.
  if (!board_.data.isInFront() || (key == SfConfig::MORE_BTN && buttons_->isBusy())) return;
  startPos_ = at;
  isTouchBeganKey_ = key;
  board_.areas.ResetShowFun(key, true);
}

std::string WindowView::LetGo() {
  board_.areas.ResetShowFun(isTouchBeganKey_, false);
  // Hands the key over and forgets it, so one touch cannot be ended twice.
  return std::exchange(isTouchBeganKey_, "");
}

void WindowView::End(Point at) {
  const std::string key = LetGo();
  if (key.empty()) return;
  const bool isArrow = key == SfConfig::HERO_LEFT || key == SfConfig::HERO_RIGHT;
  // A tap has to end on the key it began on; a finger that slides off a button calls it off.
  const bool isTap = key == KeyAt(at);
  // The hero's zone sends even a short touch with both its points, and leaves it to the listener
  // to tell tap from swipe. An arrow that is merely tapped goes to handleTouch.
  if (key == SfConfig::CLICK_AREA || (isArrow && !isTap)) {  // a swipe may begin on an arrow
    CloseMenu();
    Send({.key = SfConfig::CLICK_AREA, .start = startPos_, .end = at});
  } else if (isTap) {
    handleTouch(key);
  }
}

void WindowView::CloseMenu() {
  buttons_->HideMoreBtns();
  chat_->SetBubbleTextLineVisible(true);
  // Both this and Cover ask whether the menu is open, so they come after it has been hidden.
  refreshXSCbtn(book_);
  Cover();
}

void WindowView::OnBack(base::Event& key) {
  const bool isLifeOpen = life_->restoreLifeWinVis();
  // With nothing to close, the key is not stopped and goes on to others.
  if (!board_.data.isInFront() || (!isLifeOpen && !buttons_->isOpen())) return;
  key.Stop();
  // One press closes one thing, the stamina window before the menu.
  isLifeOpen ? life_->hideLifeWin() : CloseMenu();
}

void WindowView::handleTouch(const std::string& key) {
  // MORE_BTN is left out because OnMore must find the menu as it was to turn it over.
  if (key != SfConfig::MORE_BTN) CloseMenu();
  if (key == SfConfig::MORE_BTN) {
    chat_->SetBubbleTextLineVisible(!buttons_->OnMore());
    refreshXSCbtn(book_);
  } else if (key == SfConfig::CHANGE_ARROW || key == SfConfig::HERO_LEFT) {
    // Stands in for a finger that went 140 units to the right; the other arrow sends the same way
    // back.
    Send({.key = SfConfig::CLICK_AREA, .start = Point{10, 10}, .end = Point{150, 10}});
  } else if (key == SfConfig::HERO_RIGHT) {
    Send({.key = SfConfig::CLICK_AREA, .start = Point{150, 10}, .end = Point{10, 10}});
  } else if (key == SfConfig::LIFE_WIN) {
    // The area behind this key fills the stage, so this is a tap beside the window's buttons.
    life_->hideLifeWin();
  } else if (key == SfConfig::IMPROVE_LIFE) {
    board_.maker.game.AddMsg(board_.text("improveLifeBtnTip"));
  } else if (key == SfConfig::FILL_LIFE) {
    life_->ConfirmFillLife();
  } else if (!Unlocked(key)) {
    board_.maker.game.AddMsg(board_.data.LockedText(key));
  } else {
    // The task alone brings data with it, the `act` of its present record.
    Send({.key = key, .data = key == SfConfig::TASK_BTN ? sides_->task()["act"] : Value()});
  }
  // Needed once more, for OnMore changes the menu without going through CloseMenu.
  Cover();
}

// Of the buttons; cards look after themselves.
bool WindowView::Unlocked(const std::string& key) const {
  // The head has no lock of its own and follows that of ROLE_BTN. Keys not named here count as
  // open.
  if (key == SfConfig::HEAD) return cards_->isUnlocked(SfConfig::ROLE_BTN);
  if (key == SfConfig::ACTIVITY) return cards_->isUnlocked(key);
  if (key == SfConfig::MOVIE_BTN || key == SfConfig::COLLECT_BTN) return buttons_->canClick(key);
  return true;
}

// All stages hear a touch: what lies behind a menu or a window must not turn the cards.
void WindowView::Cover() { cards_->SetCovered(buttons_->isOpen() || life_->restoreLifeWinVis()); }

// ---- What shows

void WindowView::refreshLifeWin() {
  life_->refreshLifeWin();
  Cover();
}

void WindowView::LoadingVis(bool on) {
  // There is none before initTopLayer.
  if (loadingIm_) loadingIm_->SetVisible(on);
}

void WindowView::guideSprVis(bool on) {
  if (guideSpr_) guideSpr_->SetVisible(on);
  for (const auto& arrow : {SfConfig::HERO_LEFT, SfConfig::HERO_RIGHT}) {
    board_.areas.SetClick(arrow, on);
  }
}

void WindowView::setUIBtnAlpha(double alpha) {
  // While the stamina window is open, the buttons behind it stay as they are.
  if (life_->restoreLifeWinVis()) return;
  // Before the sides, which ask buttons_->isSeen() when they decide whether to pulse.
  buttons_->SetAlpha(alpha);
  sides_->SetAlpha(alpha);
  alpha > 0 ? cards_->Wake() : CloseMenu();
  if (alpha == 0) HideBookTip();
}

// Other screens keep the bubble; the line would run across their panels.
void WindowView::chatroomVis(bool on) {
  if (!life_->restoreLifeWinVis()) chat_->SetBubbleTextLineVisible(on);
}

void WindowView::ShowTop(bool on) {
  head_->SetVisible(on);
  topBar_->SetShown(on);
  chat_->setVisible(on);
  // By alpha, because visibility belongs to guideSprVis: coming back must not show a guide that
  // was turned off there.
  if (guideSpr_) guideSpr_->SetAlpha(on ? 1 : 0);
  // No member keeps the arrow, so it is found through its touch area.
  const HitArea* arrow = board_.areas.Find(SfConfig::CHANGE_ARROW);
  if (arrow && arrow->obj) arrow->obj->SetVisible(on);
}

// ---- The tutorial

void WindowView::setBtnVis(std::string_view key, bool on) {
  HitArea* area = board_.areas.Find(key);
  // A key without an area is passed over, as with buttons that have not been made yet.
  if (!area) return;
  if (on) buttons_->PointAt(key);
  // Touch and picture change together, so that a hidden button takes no taps.
  area->isClick = on;
  if (area->obj) area->obj->SetVisible(on);
}

std::optional<Rect> WindowView::getRectangle(std::string_view key) const {
  const auto area = key == kFrontCard  ? cards_->GetCardArea()
                    : key == kNextHero ? board_.areas.PlaceOf(SfConfig::CLICK_AREA)
                                       : board_.areas.PlaceOf(key);
  if (!area) return std::nullopt;
  // Areas are in surface units and the tutorial wants game units: at a scale of 1.5, an x of 300
  // becomes 200.
  const auto scale = board_.ground().device.equipment.gameScale();
  return Rect{area->x / scale.width, area->y / scale.height, area->width / scale.width,
              area->height / scale.height};
}

}  // namespace hub
