/*
 * Keeps one lesson on the screen in step with the tip of the controls. A new tip, a change in
 * whether it can be used, a switch between keys and touch, or `SetShown` leads to `Refresh`, which
 * takes down what stands and builds it anew. `Show` then chooses between a mere line and the veil
 * with its pointer, where opponents are halted as well. `canUse_` and `byKeys_` are the state that
 * the steps share.
 */
#include "hud/tutorial/lessons.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/app/input/pointer.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace hud {

using control::GameUserInputDevice;

namespace {

// An empty `box` means that the line is shown even to a player who touches, and that an arrow
// points instead of the hand.
constexpr struct Lesson {
  std::string_view tip, box, picture;  // of the button; without a box the line shows it
} kLessons[] = {{GameUserInputDevice::kStick, "joystickTip", ""},
                {"attack", "attackTip", "gongji0"},
                {"jump", "", "jump0"},
                {"attackK0", "attackKOTip", "jueji0"},
                {"help", "", "fangyu0"},
                {"wushuang", "wuShuangTip", "wushuang0"}};

const Lesson* Find(std::string_view tip) {
  const auto found = std::ranges::find(kLessons, tip, &Lesson::tip);
  return found == std::end(kLessons) ? nullptr : found;
}

}  // namespace

Lessons::Lessons(ui::SLUIMaker& maker, stage::GameCopyBase& stage,
                 const Ref<GameUserInputDevice>& hand, const Ref<control::Button>& pause)
    : maker_(maker), stage_(stage), hand_(hand), pause_(pause) {
  scope_.Own(hand->Listen(GameUserInputDevice::TIP, {this, [this](base::Event&) { Refresh(); }}));
  scope_.Own(stage.world.scene.Listen(world::WorldEvent::ENTER_FRAME,
                                      {this, [this](base::Event&) {
                                         // Compared with what the last `Refresh` found, so a frame
                                         // without a change rebuilds nothing.
                                         if (hand_->CanUse(hand_->tip()) != canUse_) Refresh();
                                       }}));
  auto& app = maker.game.ground.app;
  scope_.Own(app.keys.Listen({this, [this](platform::app::KeyEvent&) { SetByKeys(true); }}));
  // The veil listens at the same step with 10 and stops touches outside its holes; this one must
  // hear them before that, or such a touch would not count as the last input.
  constexpr int kBeforeTheVeil = 20;
  const auto touched = [this](platform::app::PointerEvent& event) {
    if (event.phase == platform::app::PointerPhase::Began) SetByKeys(false);
  };
  scope_.Own(app.pointers.Listen(platform::app::PointerStep::First, {this, touched}, kBeforeTheVeil));
}

Lessons::~Lessons() {
  // The layer holds the guide too, so letting go of `guide_` alone would not take it off the
  // screen.
  if (guide_) guide_->Dispose();
}

void Lessons::SetShown(bool shown) {
  if (std::exchange(isShown_, shown) != shown) Refresh();
}

void Lessons::SetByKeys(bool byKeys) {
  // Runs at key events and at the start of touches, so an unchanged value must not tear the lesson
  // down and build it again.
  if (std::exchange(byKeys_, byKeys) != byKeys) Refresh();
}

void Lessons::Refresh() {
  // Clears first, whatever comes next: opponents and stick are set free here, and `Show` holds
  // them again if the new lesson needs it. `line_` and `key_` may be empty, as a box may have
  // stood in their place.
  if (guide_) {
    guide_->CloseDrawVeil();
    guide_->ClosePopUpBox();
    if (line_) line_->Dispose();
    if (key_) key_->Dispose();
    line_ = {};
    key_ = {};
    LetOpponentsWait(false);
    LetHeroStand(false);
  }
  const std::string tip = hand_->tip();
  canUse_ = hand_->CanUse(tip);
  // `Show` and `ShowLine` use the row from `Find` without a check, so a tip that has no row must
  // end here.
  if (isShown_ && Find(tip) && !stage_.isOver()) Show(tip);
}

void Lessons::Show(const std::string& tip) {
  if (!guide_) {
    guide_ = MakeRef<MissionGuide>(maker_, stage_.world);
    maker_.game.ground.device.layers.stelvoContain->Add(guide_);
  }
  if (stage_.desk.caption) stage_.desk.caption("");  // one thing to read at a time
  // Leaves before the veil, so the fight goes on and the stick stays as `Refresh` left it.
  if (!canUse_) return ShowLine(tip);
  constexpr double kRoom = 14;  // round the button
  auto area = hand_->AreaOf(tip);
  // Still in surface units: an area at 100, 100 of 80 by 80 becomes one at 86, 86 of 108 by 108.
  area = {area.x - kRoom, area.y - kRoom, area.width + 2 * kRoom, area.height + 2 * kRoom};
  guide_->DrawItem("drawCircle", area);
  // The pause button can be touched but stays dark, as this cuts no hole in the mask.
  if (pause_->visible()) guide_->LetThrough(pause_->Bounds());
  guide_->StartDrawVeil();
  const std::string_view box = Find(tip)->box;
  const bool hasLine = byKeys_ || box.empty();
  hasLine ? ShowLine(tip) : guide_->StartPopUpBox(box);
  // Depends on the row and not on the last input: a row with a box gets the hand even when the
  // line stands in for that box.
  guide_->PointAtHole(box.empty() ? MissionGuide::Pointer::Arrow : MissionGuide::Pointer::Hand);
  LetOpponentsWait(true);
  // The stick stays live in its own lesson, which could not be done without it.
  LetHeroStand(tip != GameUserInputDevice::kStick);
}

void Lessons::ShowLine(const std::string& tip) {
  constexpr double kAboveBottom = 124, kNearer = 0.12;  // to the other side of the screen
  auto pictures = hand_->KeysOf(tip);
  // By touch, or where the tip has no keys, the row's own picture takes their place.
  if (!byKeys_ || pictures.empty()) pictures = {Find(tip)->picture};
  line_ = MakeRef<LessonLine>(maker_, stage_.world.text("LESSON_" + tip), pictures);
  const auto screen = maker_.game.ground.device.equipment.gameSize();
  const bool isLeft = tip == GameUserInputDevice::kStick;
  // On a screen 960 wide the stick's line is centred at 595.2 and the others at 364.8, away from
  // the control they speak of.
  const double middle = screen.width * (isLeft ? 0.5 + kNearer : 0.5 - kNearer);
  line_->SetPosition(std::floor(middle - line_->width() / 2), screen.height - kAboveBottom);
  guide_->Add(line_);
  line_->Snap();
  // With several keys there is no single cap to lay over the button, so the line alone has to do.
  if (byKeys_ && pictures.size() == 1) ShowKey(pictures.front(), hand_->AreaOf(tip));
}

// The button's own cap once more, larger and above the dark.
void Lessons::ShowKey(std::string_view picture, const platform::draw2d::Rect& button) {
  constexpr double kTall = 66;
  const Ref<Texture> cap = maker_.atlas.GetTexture(picture);
  if (!cap) return;
  const auto scale = maker_.game.ground.device.equipment.gameScale();
  key_ = MakeRef<Image>(cap);
  key_->SetScale(kTall / key_->height());
  // The button's area is in surface units and the guide in game units, hence the division. With a
  // scale of 1.5, a button at y 450 has its cap at 300 - 22 = 278.
  key_->SetPosition(button.x / scale.width - key_->width() / 4, button.y / scale.height - kTall / 3);
  guide_->Add(key_);
  key_->Snap();
}

void Lessons::LetOpponentsWait(bool wait) {
  // Acts on a change only, so a `Refresh` with nobody halted leaves the fighters' input alone.
  if (std::exchange(opponentsWait_, wait) == wait) return;
  for (const auto& placed : stage_.placements.all()) {
    world::SceneObject* fighter = placed->displayObj ? placed->displayObj->AsSceneObject() : nullptr;
    // Passes over placements that are no scene object, and fighters with no life left.
    if (!fighter || fighter->life() <= 0) continue;
    fighter->SetInputEnabled(!wait);
    if (wait) fighter->Stop();
  }
}

// Who reads with his thumb still on the stick would run past them.
void Lessons::LetHeroStand(bool stand) {
  if (std::exchange(heroStands_, stand) != stand) hand_->EnableJoystick(!stand);
}

}  // namespace hud
