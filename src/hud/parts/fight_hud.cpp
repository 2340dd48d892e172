#include "hud/parts/fight_hud.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace hud {

namespace {

constexpr double kHead = 128, kEdge = 10;

Ref<Container> AddTo(const Ref<Container>& contain) {
  const auto layer = MakeRef<Container>();
  layer->touchable = false;
  contain->Add(layer);
  return layer;
}

}  // namespace

FightHud::FightHud(ui::SLUIMaker& maker, const stage::GameCopyBase& stage,
                   const Ref<Texture>& picture, AutoFight::Options options)
    : plates(AddTo(stage.contain)),
      numbers(stage.contain),
      powerPoints(stage.world, maker.atlas.GetTexture("bai")),
      bossTips(MakeRef<BossTips>(maker)),
      contain_(stage.contain),
      maker_(maker),
      size_(maker.game.ground.device.equipment.gameSize()),
      canPause_(!stage.order.brief.isFirstFight && !stage.order.brief.look.noRetreat) {
  const world::Look& look = stage.order.brief.look;
  const auto add = [&](const auto& part, double x, double y) {
    part->SetPosition(x, y);
    stage.contain->Add(part);
    return part;
  };
  constexpr std::uint32_t kNobody = 0xFF24365C;
  head = add(MakeRef<Image>(picture ? picture : Texture::OfColour(kNobody)), kEdge, kEdge);
  head->SetWidth(kHead);
  head->SetHeight(kHead);
  head->touchable = false;
  const double right = kEdge + kHead + kEdge;
  life = add(MakeRef<Bar>(maker, "pro_r_192", look.lifeBar), right, 25);
  wuShuang = add(MakeRef<Gauge>(maker, look.specialBar), right, life->y() + life->height() + 5);
  scoreTxt = add(MakeRef<DigitTxt>("青铃兄弟D黄", 45), 0, kEdge);
  SetScore(0);
  combo = add(MakeRef<Combo>(maker), size_.width - 280, size_.height / 2 - 100);

  const control::TouchGround ground{maker.game.ground.app, maker.game.ground.device.layers,
                                    stage.contain};
  MakeButtons(ground);
  timerShow = MakeRef<StageTimer>(maker, stage.world.constants, size_.width - kEdge,
                                  pauseButton->y() + pauseButton->height());
  stage.contain->Add(timerShow);
  goSign = MakeRef<GoSign>(maker, size_.width);
  stage.contain->Add(goSign);
  startTimer = MakeRef<StartTimer>(stage.world.constants, size_.width / 2, size_.height / 2);
  stage.contain->Add(startTimer);
  if (!look.noAutoFight) {
    options.hasText = stage.config()["autoFightTextIsVisible"].toInt() == 1;
    options.canListen = !look.deafAutoFight;
    autoFight = MakeRef<AutoFight>(maker, ground, std::move(options));
  }
  const Ref<Container>& screen = maker.game.ground.device.layers.stelvoContain;
  screen->AddAt(bossTips, screen->indexOf(contain_.get()) + 1);
}

void FightHud::MakeButtons(const control::TouchGround& ground) {
  const auto button = [&](const char* name, const char* look) {
    const auto made = MakeRef<control::Button>(ground, maker_.atlas.GetTexture(look),
                                               maker_.atlas.GetTexture(look));
    made->name = name;
    return made;
  };
  pauseButton = button("pause", "btn_pause_75");
  pauseButton->SetPosition(size_.width - pauseButton->width() - 30, 30);
  contain_->Add(pauseButton);
  cameraButton = button("camera", "cameraPic");  // shown when a level asks for it
  cameraButton->SetPosition(head->x() + kEdge, head->y() + kHead + kEdge);
  cameraButton->activeRect = platform::draw2d::Rect{-15, -15, 30, 30};
}

FightHud::~FightHud() { bossTips->Dispose(); }

void FightHud::SetScore(double score) {
  scoreTxt->SetDigit(score);
  scoreTxt->SetX((size_.width - scoreTxt->width()) / 2);
  scoreTxt->Snap();
}

void FightHud::SetLeft(int left) {
  constexpr double kBelowClock = 48;
  if (!left_) {
    left_ = MakeRef<LeftCount>(maker_, size_.width - kEdge, timerShow->y() + kBelowClock);
    contain_->Add(left_);
  }
  left_->Set(left);
}

void FightHud::SetShown(bool shown) {
  pauseButton->SetShown(shown && canPause_);
  cameraButton->SetShown(shown);
  if (autoFight) autoFight->SetShown(shown);
}

void FightHud::ShowBossLife(world::SceneObject& boss) {
  HideBossLife();
  bossLife_ = MakeRef<BossLife>(maker_, boss);
  bossLife_->SetPosition(life->x() + life->width() + 70, life->y() + 30);
  contain_->Add(bossLife_);
}

void FightHud::HideBossLife() {
  if (bossLife_) bossLife_->Dispose();
  bossLife_ = {};
}

void FightHud::Tick(const stage::GameCopyBase& stage) {
  wuShuang->Tick();
  combo->Tick();
  timerShow->Tick();
  startTimer->Tick();
  goSign->Tick(stage);
  if (autoFight) autoFight->Tick();
  numbers.Tick();
  powerPoints.Tick();
  bossTips->Tick();
  if (bossLife_) bossLife_->Tick();
}

}  // namespace hud
