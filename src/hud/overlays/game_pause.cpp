/*
 * Builds the pause screen on first use, then shows and hides the same sheet. ShowUI either starts
 * the frames or goes to Load, which comes back to ShowUI once the name's picture is there. Each
 * frame first lets the name fly in, then swings the title and fades in the buttons. A choice goes
 * to the callback and nothing is hidden here on that account: the owner calls HideUI.
 */
#include "hud/overlays/game_pause.h"

#include <cmath>
#include <numbers>

#include "base/text/safe_path.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "net/loads/cnet.h"
#include "platform/draw2d/tree/touch.h"

namespace hud {

using platform::draw2d::Touch, platform::draw2d::TouchEvent, platform::draw2d::TouchPhase;

namespace {

constexpr double kStretch = 1.5, kTitleX = 725, kTitleY = 170, kWide = 225, kGap = 65;
constexpr int kHold = 30;  // frames

}  // namespace

GamePause::GamePause(ui::SLUIMaker& maker, const world::FightOrder& order, bool canComment,
                     base::Callback<Answer> callBack)
    : maker_(maker), order_(order), canComment_(canComment), callBack_(std::move(callBack)) {}

void GamePause::ShowUI() {
  // Set even while the picture is still loading: it then records that the player wants the screen.
  if (std::exchange(shown_, true)) return;
  if (!sheet_) return Load();
  sheet_->SetVisible(true);
  sheet_->parent()->Add(sheet_);  // above what came since
  name_->Start();
  // Buttons and counters start afresh, so each showing repeats the whole entrance.
  buttonSp_->SetAlpha(0);
  stopFrame_ = titleFrame_ = 0;
  frames_ = sheet_->EveryFrame({this, &GamePause::OnFrame});
}

void GamePause::HideUI() {
  shown_ = false;
  frames_.Cancel();
  if (sheet_) sheet_->SetVisible(false);
}

void GamePause::Release() {
  HideUI();
  if (sheet_) sheet_->Dispose();
  sheet_ = {};
}

// The story brings the name of its chapter. Other stages share a picture, or name their own.
void GamePause::Load() {
  constexpr char kShared[] = "slc";
  const auto build = [this](const Ref<Texture>& name) {
    if (name) Build(name);
    // Lowers the flag as well, because ShowUI would otherwise return at once.
    if (!std::exchange(shown_, false)) return;  // the player has gone on meanwhile
    // For a story without a name this calls back while ShowUI is still running.
    name ? ShowUI() : callBack_(Answer::Unavailable);
  };
  const world::Banner& banner = order_.brief.banner;
  if (order_.type == protocol::GameType::Story) return build(banner.name);
  // One request is enough. If the screen was hidden and shown again meanwhile, shown_ is true once
  // more and the pending picture opens it.
  if (std::exchange(loading_, true)) return;
  // A banner file that does not pass as a plain name falls back to the shared picture.
  const auto own = base::SafeName(banner.file);
  maker_.game.ground.net.LoadPhoto(
      "res/nomalRes/fight/" + own.value_or(kShared) + ".png",
      {this,
       [build](const Value& picture, const net::Request&) {
         build(Texture::Make(picture.hostAs<platform::draw2d::Bitmap>()));
       }},
      {this, [this, build](const std::string&, const net::Request&) {
         // After a failure the next ShowUI may try again.
         loading_ = false;
         build({});
       }});
}

void GamePause::Build(const Ref<Texture>& name) {
  sheet_ = MakeRef<Sheet>(maker_);
  // Hidden until ShowUI, as the player may have gone on while it loaded.
  sheet_->SetVisible(false);
  name_ = std::make_unique<FlyingName>(*sheet_, order_, name, kStretch);
  buttonSp_ = MakeRef<Container>();
  sheet_->Add(buttonSp_);
  title_ = MakeRef<Container>();
  title_->touchable = false;
  const auto bubble = MakeRef<Image>(sheet_->picture("bubble"));
  bubble->SetWidth(264);
  bubble->SetHeight(66);
  title_->Add(bubble);
  const auto word = MakeRef<Image>(sheet_->picture("warPause"));
  word->SetPosition(40, -20);
  title_->Add(word);
  buttonSp_->Add(title_);
  MoveTitle();
  title_->Snap();
  // Two buttons of 225 with a gap of 65 make a row 515 wide. The height is 500 of 640 in
  // proportion, so 562.5 on a screen 720 high.
  const double x = sheet_->CentreX(2 * kWide + kGap), y = 500.0 * sheet_->gameHeight / 640;
  const double goon = x + kWide + kGap;
  AddButton(Answer::Withdraw, "btn_b_220", "withdraw", x, y);
  AddButton(Answer::Goon, "btn_g_220", "goon", goon, y);
  if (canComment_) AddButton(Answer::Tucao, "TC_face", "", goon + kWide + 140, y - 10);
}

void GamePause::AddButton(Answer answer, const char* back, const char* word, double x, double y) {
  const auto button = MakeRef<Container>();
  button->name = *word ? word : back;
  button->SetPosition(x, y);
  // The button itself gets the touch, whichever of its pictures lies under the finger.
  button->childrenTouchable = false;
  const auto plate = MakeRef<Image>(sheet_->picture(back));
  if (*word) plate->SetWidth(kWide);
  button->Add(plate);
  if (*word) {
    const auto caption = MakeRef<Image>(sheet_->picture(word));
    caption->SetPosition(62, -9);
    button->Add(caption);
  }
  // The finger must come and go on it.
  button->Listen(platform::draw2d::event::kTouch,
                 {this, [this, answer, node = button.get()](base::Event& event) {
                    const Touch& touch = TouchEvent::Of(event).touches.front();
                    const bool isOn = node->HitAt(node->ToLocal(touch.position));
                    // Lifting the finger elsewhere chooses nothing, nor does a touch that ends
                    // after the screen was hidden.
                    if (touch.phase == TouchPhase::Ended && isOn && shown_) callBack_(answer);
                  }});
  buttonSp_->Add(button);
}

void GamePause::OnFrame() {
  if (name_->FlyIn()) return;
  MoveTitle();
  // From here on only the title still moves.
  if (stopFrame_ == kHold) return;
  ++stopFrame_;
  name_->Blink();
  buttonSp_->SetAlpha(buttonSp_->alpha() + 0.03);
  if (stopFrame_ < kHold) return;
  // Thirty blinks end with the number dark, and thirty steps of 0.03 bring the buttons only to
  // 0.9. Both are therefore set to full here.
  name_->Stand();
  buttonSp_->SetAlpha(1);
}

// It swings a little, down and to the right.
void GamePause::MoveTitle() {
  constexpr int kPeriod = 38;
  // The phase runs from 0 up to pi in 38 frames, so the sine rises and falls once. The shift goes
  // from 1.5 to 4.5, reached at frame 19, and back.
  const double phase = ++titleFrame_ % kPeriod / 19.0 * std::numbers::pi / 2;
  const double way = 5 * (0.3 + 0.6 * std::sin(phase));
  // The title's place is meant for 1136 by 640; half of any difference keeps it at the same
  // distance from the centre.
  const double x = kTitleX + (sheet_->gameWidth - 1136) / 2.0;
  const double y = kTitleY + (sheet_->gameHeight - 640) / 2.0;
  title_->SetPosition(x + way, y + way);
}

}  // namespace hud
