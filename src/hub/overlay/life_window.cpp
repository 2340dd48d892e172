/*
 * Shows a window over the hub with the player's stamina, two countdowns and two buttons, and runs
 * the countdowns once a second. refreshLifeWin takes a fresh Stamina and either closes the window,
 * because nothing is missing, or builds it at need, writes the numbers and sets the counters for
 * the timer. A refill is first asked about in a message box, whose answer comes back to
 * MsgCallBack or lifeFillMsgCallBack; these close the window and, a few milliseconds later, call
 * onFill or onDiamonds. restoreLifeWin_ holds the whole picture and is also the sign that the
 * window is open.
 */
#include "hub/overlay/life_window.h"

#include "core/player/player.h"
#include "hub/sf_config.h"
#include "platform/draw2d/tree/quad.h"

namespace hub {

using platform::draw2d::Quad;

namespace {

// Places in the panel's own units, which Build scales by stage.s; the shade is laid over the full
// stage instead.
constexpr double kWidth = 560, kHeight = 240, kShade = 136.0 / 255;
constexpr double kButtons = 268, kButtonsY = 158, kButton = 120, kBetween = 20;
constexpr double kRequestAfterMs = 5, kDiamondsAfterMs = 10;  // the message box has closed by then
constexpr const char* kWhite = "青铃兄T白卡";
constexpr std::uint32_t kInk = 0x141B2D, kAmber = 0xFFB545;

// Changes the first place where the name stands; a text without it stays as it is.
void Replace(std::string& text, std::string_view name, int value) {
  const auto at = text.find(name);
  if (at != text.npos) text.replace(at, name.size(), std::to_string(value));
}

}  // namespace

// Built anew at each call, so that ConfirmFillLife judges by the account and clock of that moment
// and not by what the window showed on opening.
Stamina LifeWindow::stamina() const {
  const core::GameManager& game = board_.maker.game;
  return {game.player.account.data(), game.tables.pubinfo(), game.clock.GetTime()};
}

// With full stamina the message comes even if no window was open.
void LifeWindow::refreshLifeWin() {
  const Stamina stamina = this->stamina();
  if (stamina.isFull()) {
    hideLifeWin();
    return board_.maker.game.AddMsg(board_.text("lifeFillAllTip"));
  }
  // An open window keeps its nodes and only gets new numbers. The two lines with times are filled
  // and centred by the timer's tick.
  if (!restoreLifeWin_) Build();
  ShowNumbers(stamina);
  startTimeTL(stamina);
}

// ---- How it looks

void LifeWindow::Build() {
  const auto& stage = board_.stage;
  restoreLifeWin_ = MakeRef<Container>();
  restoreLifeWin_->name = "restoreLifeWin";
  const auto shade = MakeRef<Quad>(stage.width, stage.height, 0);
  shade->SetAlpha(kShade);
  restoreLifeWin_->Add(shade);
  panel_ = MakeRef<Container>();
  panel_->SetScale(stage.s);
  panel_->SetPosition((stage.width - kWidth * stage.s) / 2, (stage.height - kHeight * stage.s) / 2);
  restoreLifeWin_->Add(panel_);
  board_.top().Add(restoreLifeWin_);
  // The area is the whole stage, so a tap beside the two buttons arrives under this key.
  board_.areas.Set(SfConfig::LIFE_WIN,
                   {.eventArea = {0, 0, stage.width, stage.height}, .pow = HitArea::kRest});

  panel_->Add(board_.NewBack("back_edit_all", kWidth, kHeight));
  constexpr double kTitleWidth = 195, kTitleHeight = 46, kTitleY = 28;
  const auto title = board_.NewBack("back_light_all", kTitleWidth, kTitleHeight);
  title->SetPosition((kWidth - kTitleWidth) / 2, kTitleY);
  panel_->Add(title);
  const auto heart = board_.NewImage("xin2", title->x() + 12);
  heart->SetY(kTitleY + (kTitleHeight - heart->height()) / 2);
  panel_->Add(heart);
  life_ = AddLine(heart->x() + 60, heart->y(), 130, 32, kWhite, 0xFFFFFF);

  next_ = AddLine(0, 84, 110, 32, kWhite, kAmber);
  nextText_ = AddLine(0, 84, 200, 28, "", kInk, "后体力恢复1点");
  panel_->Add(board_.NewImage("line_490", (kWidth - 490) / 2, 122));
  need_ = AddLine(0, 128, 60, 28, "", kInk, "还需");
  all_ = AddLine(0, 128, 160, 32, kWhite, kAmber);
  allText_ = AddLine(0, 128, 200, 28, "", kInk, "后体力自动补满");

  const auto improve = AddButton(SfConfig::IMPROVE_LIFE, "btn_g_120", kButtons);
  improve->Add(board_.NewImage("promoteLimit", 9, 22));
  const auto fill = AddButton(SfConfig::FILL_LIFE, "btn_r_120", kButtons + kButton + kBetween);
  price_ = NewLine(90, 30, 30, "青铃兄T红卡");
  price_->SetPosition(7, 22);
  diamond_ = board_.NewImage("diamond", 0, 15);
  fill->Add(price_);
  fill->Add(diamond_);
  fill->Add(board_.NewImage("getFull", 18, 58));
  // hideLifeWin takes this back with an empty list, so the two calls belong together.
  board_.areas.Only({SfConfig::LIFE_WIN, SfConfig::IMPROVE_LIFE, SfConfig::FILL_LIFE});
}

// Needs panel_, and fills it from back to front in the order of the calls.
Ref<TextField> LifeWindow::AddLine(double x, double y, double width, double size, const char* font,
                                   std::uint32_t colour, std::string_view text) {
  const auto line = NewLine(width, size + 4, size, font, colour);
  line->SetPosition(x, y);
  line->SetText(text);
  panel_->Add(line);
  return line;
}

// The area is read once the back is in and the button hangs in the panel. Pictures that are added
// to the button later do not change the stored rectangle.
Ref<Container> LifeWindow::AddButton(std::string_view key, const char* back, double x) {
  const auto button = MakeRef<Container>();
  button->name = key;
  button->SetPosition(x, kButtonsY);
  button->Add(board_.NewImage(back));
  panel_->Add(button);
  board_.areas.Set(key, {.obj = button, .eventArea = button->Bounds()});
  return button;
}

void LifeWindow::ShowNumbers(const Stamina& stamina) {
  life_->SetText(std::to_string(stamina.tl) + "/" + std::to_string(stamina.maxTl));
  price_->SetText(std::to_string(stamina.price));
  // Both in the middle of the button.
  price_->SetX((kButton - price_->textWidth() - diamond_->width()) / 2);
  // Starts from the price's new x: a price 60 wide and a diamond 40 wide stand at 10 and 70 of the
  // 120.
  diamond_->SetX(price_->x() + price_->textWidth());
}

// Both lines in the middle, however long their times are.
void LifeWindow::PlaceLines() {
  constexpr double kGap = 6;
  for (const auto& line : {std::vector{next_, nextText_}, std::vector{need_, all_, allText_}}) {
    double x = kWidth / 2;
    // Half of each part with its gap goes off the middle. Parts 50 and 100 wide give 280 - 28 - 53
    // = 199, so they stand at 199 and 255.
    for (const auto& part : line) x -= (part->textWidth() + kGap) / 2;
    for (const auto& part : line) {
      part->SetX(x);
      part->Snap();
      x += part->textWidth() + kGap;
    }
  }
}

// ---- Time

void LifeWindow::startTimeTL(const Stamina& stamina) {
  intavalTime_ = stamina.intavalTime;
  oneTLTime_ = stamina.oneTLTime;
  allTLTime_ = stamina.allTLTime;
  // A refresh sets the counters right but keeps the running timer, or two of them would count at
  // once.
  if (seconds_.active()) return;
  seconds_ = board_.ground().app.time.timers.Every(1000, {this, &LifeWindow::restoreLifeTimeEvent},
                                                   {.first = 0});
}

void LifeWindow::restoreLifeTimeEvent() {
  // A point falls due on the tick after 0, which is already the first second of the next interval:
  // with 300 seconds the counter goes from 0 to 299, so points are 300 ticks apart.
  if (oneTLTime_ > 0) {
    --oneTLTime_;
  } else if (intavalTime_ > 0) {
    oneTLTime_ = intavalTime_ - 1;
    // Comes after the counter is set, for the point may lead to a refresh with newer times or
    // close the window.
    AddPoint();
  }
  allTLTime_ = std::max(0, allTLTime_ - 1);
  if (!restoreLifeWin_) return;  // that was the last one
  next_->SetText(MinutesText(oneTLTime_));
  all_->SetText(HoursText(allTLTime_));
  PlaceLines();
}

void LifeWindow::AddPoint() {
  core::GameManager& game = board_.maker.game;
  game.player.AddStamina(CreateDateString(game.clock.GetTime()));
}

// ---- The end of it

void LifeWindow::hideLifeWin() {
  // Makes a second call do nothing, so onClosed is told once for each opening.
  if (!restoreLifeWin_) return;
  disposeAll();
  for (const std::string_view key :
       {SfConfig::LIFE_WIN, SfConfig::IMPROVE_LIFE, SfConfig::FILL_LIFE}) {
    board_.areas.SetClick(key, false);
  }
  board_.areas.Only({});
  // The window is gone by now, so a listener that asks restoreLifeWinVis gets false.
  onClosed();
}

// Tells nobody and leaves the touch areas alone; that is hideLifeWin's part.
void LifeWindow::disposeAll() {
  seconds_.Cancel();
  if (restoreLifeWin_) restoreLifeWin_->Dispose();
  restoreLifeWin_.reset();
}

// ---- A refill

void LifeWindow::ConfirmFillLife() {
  core::GameManager& game = board_.maker.game;
  const Stamina stamina = this->stamina();
  // The limit is asked before the money, so nobody is sent to get diamonds for a refill he may not
  // have.
  if (stamina.bought >= stamina.limit) return game.AddMsg(board_.text("lifeFillTimesOver"));
  if (game.player.Owns(protocol::Goods::Diamonds) < stamina.price) {
    return game.AddMsg({.info = board_.text("lifeUserMoneyNo"),
                        .btns = {{"获取钻石", "取消"}},
                        .callBackFun = {this, &LifeWindow::lifeFillMsgCallBack}});
  }
  // A copy, whose placeholders are filled in; the next question needs them again.
  std::string question = board_.text("lifeSureFillAll");
  Replace(question, "@money@", stamina.price);
  Replace(question, "@buytimes@", stamina.boughtShown);
  Replace(question, "@toltimes@", stamina.limit);
  game.AddMsg({.info = question,
               .btns = {{"确定", "取消"}},
               .callBackFun = {this, &LifeWindow::MsgCallBack}});
}

void LifeWindow::MsgCallBack(const core::MsgAnswer& answer) {
  // Below 0 no button was used. Either button closes the window, but only the first one, 0, leads
  // to the request.
  if (answer.button < 0) return;
  hideLifeWin();
  if (answer.button == 0) scope_.Own(board_.After(kRequestAfterMs, {this, [this] { onFill(); }}));
}

void LifeWindow::lifeFillMsgCallBack(const core::MsgAnswer& answer) {
  // Here a refusal leaves the stamina window open.
  if (answer.button != 0) return;
  hideLifeWin();
  scope_.Own(board_.After(kDiamondsAfterMs, {this, [this] { onDiamonds(); }}));
}

}  // namespace hub
