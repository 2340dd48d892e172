#include "hud/game_copy_fight_ui.h"

#include "control/special/game_user_input_catch.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "hud/hud.h"
#include "hud/tutorial/lesson_line.h"
#include "hud/tutorial/rings.h"
#include "net/loads/cnet.h"
#include "stage/actions/actions.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "writing/level/controls.h"
#include "writing/level/objects.h"
#include "writing/level/screen.h"

namespace hud {

using stage::EventContext;
using world::SceneObject, world::WorldEvent;

GameCopyFightUI::GameCopyFightUI(Hud& hud, const Ref<world::Config>& level,
                                 const world::FightOrder& order)
    : GameCopyBase(hud.fights.desk, level, order),
      isOverHuan_(config()["isOverHuan"].boolOr(true)),
      house_(hud),
      maker_(hud.maker) {
  AddActions();
}

// ---- Loading

bool GameCopyFightUI::InitUI() {
  FlyingName::Prepare(desk.game.ground);
  const auto build = [this](const Ref<Texture>& head) {
    if (hud_ || !contain->parent()) return;
    BuildHud(head);
    InitDiffuse();
  };
  desk.game.ground.net.LoadPhoto(
      order.hero.headPic,
      {this,
       [build](const Value& head, const net::Request&) {
         build(Texture::Make(head.hostAs<platform::draw2d::Bitmap>()));
       }},
      {this, [build](const std::string&, const net::Request&) { build({}); }});
  return false;
}

void GameCopyFightUI::BuildHud(const Ref<Texture>& head) {
  const auto ownsPress = [this] {
    return !isPaused_ && !isInScript() && !(revive_ && revive_->isOffered());
  };
  hud_ = MakeRef<FightHud>(
      maker_, *this, head,
      AutoFight::Options{.hero = [this] { return hero(); }, .ownsPress = ownsPress});
  const auto press = [this](const Ref<control::Button>& button, auto call) {
    button->Listen(world::ButtonEvent::MOUSE_DOWN, {this, [call](base::Event&) { call(); }});
  };
  press(hud_->pauseButton, [this] { PressPause(); });
  press(hud_->cameraButton, [this] { ClickCamera(); });
}

// A hero without a special mode has no gauge.
void GameCopyFightUI::OnHeroReady() {
  hud_->wuShuang->SetVisible(hero()->wushuangTime > 0);
  TakeControls();
}

// Those that he has now: with the special mode's button if its gauge stands. A lesson about others
// is over.
void GameCopyFightUI::TakeControls() {
  world::InputDriver& input = *hero()->input();
  hud_->wuShuang->visible() ? input.EnableButton("wushuang", {}) : input.DisableButton("wushuang");
  // A level that takes him from the AI ends its lead, but what the player has switched on stays.
  if (hud_->autoFight && hud_->autoFight->isOn()) hero()->SetAutoFight(true);
  const bool byKeys = lessons_ && lessons_->byKeys();
  if (lessons_) lessons_->SetShown(false);  // nobody waits for it any more
  lessons_ = {};
  const auto hand = hero()->input().as<control::GameUserInputDevice>();
  if (!hand || !order.brief.needsHints()) return;
  lessons_ = MakeRef<Lessons>(maker_, *this, hand, hud_->pauseButton);
  lessons_->SetByKeys(byKeys);
  ShowLessons();
}

// Not over a film, nor while he is asked whether he stands up.
void GameCopyFightUI::ShowLessons() {
  const bool isAsked = revive_ && revive_->isOffered();
  if (lessons_) lessons_->SetShown(contain->visible() && !isAsked);
}

void GameCopyFightUI::PictureFly(std::function<void()> done) {
  pictureFly_ = MakeRef<hud::PictureFly>(maker_, order, base::Callback<>(std::move(done)));
  pictureFly_->Start();
}

void GameCopyFightUI::InitFinish() {
  FollowHero();
  auto& app = desk.game.ground.app;
  watching_.Own(app.time.frames.EveryFrame({this, &GameCopyFightUI::WatchOver}));
  watching_.Own(app.lifecycle.Listen("deactivate", {this, [this](base::Event&) { OnAway(); }}));
  GameCopyBase::InitFinish();
  if (!app.lifecycle.active()) OnAway();
}

void GameCopyFightUI::ShowUI() {
  if (contain->visible()) return;
  GameCopyBase::ShowUI();
  if (hud_) hud_->SetShown(true);
  if (revive_) revive_->Hold(false);
  ShowLessons();
}

void GameCopyFightUI::HideUI() {
  if (!contain->visible()) return;
  GameCopyBase::HideUI();
  if (hud_) hud_->SetShown(false);
  if (revive_) revive_->Hold(true);
  ShowLessons();
}

void GameCopyFightUI::OnEnterFrame() {
  GameCopyBase::OnEnterFrame();
  if (hud_) hud_->Tick(*this);
}

void GameCopyFightUI::Release() {
  following_.Cancel();
  watching_.Clear();
  if (gamePause_) gamePause_->Release();
  if (revive_) revive_->Close();
  if (pictureFly_) pictureFly_->Release();
  gameOverSp_ = {};
  GameCopyBase::Release();
}

void GameCopyFightUI::ReleaseUI() {
  if (hud_ && hud_->autoFight) hud_->autoFight->Switch(false);
  hud_ = {};
  lessons_ = {};
  HideTask();
  world.view->filters.clear();  // a lost fight was grey
  house_.backMapEffect->Release();
}

// ---- What the HUD follows

void GameCopyFightUI::FollowHero() {
  if (!hero()) return;
  CountLeft();
  const auto follow = [&](const char* event, auto call) {
    following_.Own(hero()->Listen(event, {this, [this, call](base::Event& heard) {
                                            if (hud_) call(heard);
                                          }}));
  };
  constexpr int kFirst = 1000;  // before the level and all others
  following_.Own(hero()->Listen(WorldEvent::DIE, {this, &GameCopyFightUI::OnFallen}, kFirst));
  follow(WorldEvent::COMBOHIT, [this](base::Event& event) {
    if (!isShowComboHit_) return;
    maxComboHit_ = std::max(maxComboHit_, event.data.toInt());
    hud_->combo->SetComboHit(event.data.toInt());
  });
  follow(WorldEvent::SCORE, [this](base::Event& event) { hud_->SetScore(event.data.toNumber()); });
  follow(WorldEvent::HITED, [this](base::Event&) { OnLife(); });
  follow(WorldEvent::CHANGE_LIFE, [this](base::Event&) { OnLife(); });
  follow(WorldEvent::WUSHUANG_POWER, [this](base::Event& event) {
    hud_->wuShuang->OnPower(*hero(), event.data.toNumber());
  });
  follow(WorldEvent::WUSHUANGMINUS, [this](base::Event&) { hud_->wuShuang->OnSpecialMode(*hero()); });
  follow(WorldEvent::PROP_SCORE, [this](base::Event& event) {
    hud_->numbers.Create(FloatingDigits::Score, event.data.toNumber(), Over(*hero()));
  });
  following_.Own(world.scene.Listen(
      WorldEvent::INPRISION,
      {this, [this](base::Event& event) {
         const auto* jailed = world.scene.GetObject<SceneObject>(event.data.toText());
         if (!jailed || !hud_) return;
         CountLeft();
         hud_->numbers.Create(FloatingDigits::Score, control::GameUserInputCatch::kScore,
                              Over(*jailed));
       }}));
}

// In stages where all are to be caught.
void GameCopyFightUI::CountLeft() {
  const auto catcher = hero()->input().as<control::GameUserInputCatch>();
  if (catcher && hud_) hud_->SetLeft(catcher->left());
}

void GameCopyFightUI::OnLife() {
  hud_->life->SetPercent(hero()->maxLife() > 0 ? hero()->life() / hero()->maxLife() : 0);
}

// The top of his body, on the HUD.
platform::draw2d::Point GameCopyFightUI::Over(const SceneObject& object) const {
  const auto body = object.bound().value_or(common::Box());
  const double top = object.y() + body.center.y + body.size.y / 2;
  return contain->ToLocal(world.OnSurface({object.x(), top, object.z()}));
}

void GameCopyFightUI::ShowLife(SceneObject& fighter) {
  fighter.SetShowLife(true, {.bar = maker_.atlas.GetTexture("pro_r"),
                             .back = maker_.atlas.GetTexture("pro_bla"),
                             .container = hud_->plates,
                             .smallest = placements.minMonsterLife,
                             .largest = placements.maxMonsterLife});
}

void GameCopyFightUI::OnHited(SceneObject& object, const world::Blow& blow) {
  GameCopyBase::OnHited(object, blow);
  if (!hud_) return;
  const bool isHero = &object == hero().get();
  if (!isHero && isShowLife_) ShowLife(object);
  constexpr int kPoints = 3;
  for (int i = 0; i < kPoints && !isHero && !blow.buffer; ++i) {
    hud_->powerPoints.CreatePowerPoint(object);
  }
  if (object.noHitedLife) return;
  hud_->numbers.Create(isHero ? FloatingDigits::HeroHurt : FloatingDigits::Hurt, -blow.life,
                       Over(object));
}

// ---- Actions of its own

template <class Kind, class Call>
void GameCopyFightUI::Extend(Call more) {
  const auto usual = stage::Actions::Find(Kind::kTitle.name);
  SetActionFun(Kind::kTitle.name, [=, this](const Value& action, const EventContext& context) {
    if (usual) usual(*this, action, context);
    if (hud_) more(base::Read<Kind>(action), context);
  });
}

void GameCopyFightUI::AddActions() {
  using namespace writing;
  Listen(WorldEvent::COMPLETE, {this, [this](base::Event& event) {
    auto* fighter = world.scene.GetObject<SceneObject>(event.data["target"].textOr(""));
    const bool always = fighter && fighter->showLifeMode == SceneObject::SHOW_LIFE_MODE_ALLWAYS;
    if (always && hud_) ShowLife(*fighter);
  }});
  Extend<ShowTimer>([this](const auto& action, auto&) { hud_->timerShow->Show(action.time); });
  Extend<HideTimer>([this](const auto&, auto&) { hud_->timerShow->Hide(); });
  Extend<AddTime>([this](const auto& action, auto&) {
    events.AddTime(action.eventID, hud_->timerShow->AddTime(action.time));
  });
  Extend<ShowStartTimer>([this](const auto& action, auto&) { hud_->startTimer->Show(action.time); });
  Extend<writing::BossTips>([this](const auto&, auto&) { hud_->bossTips->Play(); });
  Extend<ShowBossLife>([this](const auto& action, const EventContext& context) {
    SceneObject* boss = stage::Actions::Fighter(*this, action.id, context);
    if (boss) hud_->ShowBossLife(*boss);
  });
  Extend<HideBossLife>([this](const auto&, auto&) { hud_->HideBossLife(); });
  Extend<BackMapPlayEffect>([this](const auto&, auto&) {
    house_.backMapEffect->ActionShowImageEffect("res/world/effect/backImageEffect/11.atf");
  });
  Extend<BackMapHideEffect>([this](const auto&, auto&) {
    house_.backMapEffect->ActionHideImageEffect();
  });
  const auto gauge = [this](bool on) {
    return [this, on](const OfButton& action, auto&) {
      if (action.buttonID == "wushuang") hud_->wuShuang->SetVisible(on);
    };
  };
  Extend<SetUserInput>([this](const auto&, auto&) {
    if (hero()) TakeControls();
  });
  Extend<EnableButton>(gauge(true));
  Extend<DisableButton>(gauge(false));
  Extend<LifeChange>([this](const auto& action, const EventContext& context) {
    if (!hero() || !stage::Actions::Fighter(*this, action.id, context)) return;
    if (paramLife_ == 0) return;  // he falls, and is not healed
    const auto kind = paramLife_ < 0 ? FloatingDigits::HeroHurt : FloatingDigits::Life;
    hud_->numbers.Create(kind, paramLife_, Over(*hero()));
  });
  Extend<ShowTitlesEffect>([this](const auto& action, auto&) {
    const bool isTask = !action.buttonID.empty();
    if (desk.caption) desk.caption(isTask ? "" : action.text);
    isTask ? ShowTask(action.text, action.buttonID) : HideTask();
  });
  Extend<ShowCameraBut>([this](const auto& action, auto&) {
    cameraButActionArr_ = action.cameraAction;
    cameraButClick_ = 0;
    contain->Add(hud_->cameraButton);
  });
  Extend<HideCameraBut>([this](const auto&, auto&) { contain->Remove(hud_->cameraButton); });
}

void GameCopyFightUI::ShowTask(std::string_view line, const std::string& button) {
  constexpr int kRead = 180;                          // ticks
  constexpr double kBesideIt = 190, kAboveEdge = 72;  // stick and buttons; its upper side
  HideTask();
  const auto screen = desk.game.ground.device.equipment.gameSize();
  const auto bar = MakeRef<LessonLine>(maker_, line);
  bar->SetScale(std::min(1.0, (screen.width - 2 * kBesideIt) / bar->width()));
  bar->SetPosition((screen.width - bar->width()) / 2, screen.height - kAboveEdge);
  contain->Add(bar);
  bar->Snap();
  line_ = bar;
  RingButton(button);
  if (hud_->autoFight) hud_->autoFight->Rest(true);
  world.delay.DelayCall(kRead, [self = base::Weak<GameCopyFightUI>(this), shown = line_] {
    const auto stage = self.Lock();
    if (stage && shown.Lock()) stage->HideTask();
  });
}

void GameCopyFightUI::HideTask() {
  for (auto* part : {&rings_, &line_}) {
    if (const auto shown = std::exchange(*part, {}).Lock()) shown->Dispose();
  }
  if (hud_ && hud_->autoFight) hud_->autoFight->Rest(false);
}

void GameCopyFightUI::RingButton(const std::string& id) {
  const auto hand = hero() ? hero()->input().as<control::GameUserInputDevice>() : nullptr;
  if (!hand) return;
  const auto& buttons = desk.game.ground.device.layers.stelvoLayer0;
  const auto area = hand->AreaOf(id);
  const auto middle = buttons->ToLocal(area.center());
  const auto rings = MakeRings(middle, middle.x - buttons->ToLocal({area.x, area.y}).x);
  buttons->AddAt(rings, 0);  // its key lies over them
  rings_ = rings;
}

// Each press plays the next list, over and over.
void GameCopyFightUI::ClickCamera() {
  const std::size_t lists = cameraButActionArr_.size();
  if (lists > 0) events.DoActionArr(cameraButActionArr_[cameraButClick_++ % lists], {});
}

}  // namespace hud
