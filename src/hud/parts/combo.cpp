#include "hud/parts/combo.h"

#include "ui/pictures/sl_texture_atlas.h"

namespace hud {

namespace {

constexpr int comboHitNumMin = 3, kMost = 999, kLeap = 6;

}  // namespace

Combo::Combo(ui::SLUIMaker& maker)
    : comBoHitContainer_(MakeRef<Container>()),
      hit_(MakeRef<DigitTxt>("青铃兄弟D黑", 60)),
      comBo_(MakeRef<Image>(maker.atlas.GetTexture("combo"))),
      ganTan_(MakeRef<Image>(maker.atlas.GetTexture("mark_r"))),
      ganTan1_(MakeRef<Image>(maker.atlas.GetTexture("mark_r"))) {
  touchable = false;
  for (const Ref<Node>& part :
       {Ref<Node>(hit_), Ref<Node>(comBo_), Ref<Node>(ganTan_), Ref<Node>(ganTan1_)}) {
    comBoHitContainer_->Add(part);
  }
  Add(comBoHitContainer_);
  SetVisible(false);
}

void Combo::SetComboHit(int count) {
  comboHitNum_ = count;
  counting_ = true;
  if (count > 0) return;
  comboHitCurrentNum_ = 0;
  SetVisible(false);
}

// It swells in one tick, shrinks in two, and counts on in the fourth.
void Combo::Tick() {
  if (!counting_) return;
  constexpr double kPop[] = {1.2, 1.1, 1};
  if (frameRate_ < 3) return comBoHitContainer_->SetScale(kPop[frameRate_++]);
  frameRate_ = 0;
  CountOn();
}

void Combo::CountOn() {
  const int gap = comboHitNum_ - comboHitCurrentNum_;
  counting_ = gap != 0;
  if (gap < 0) {
    comboHitCurrentNum_ = 0;
  } else if (comboHitNum_ >= comboHitNumMin && comboHitCurrentNum_ < comboHitNumMin) {
    comboHitCurrentNum_ = comboHitNumMin;
  } else {
    comboHitCurrentNum_ += gap >= kLeap ? gap / 2 : std::min(gap, 1);
  }
  SetVisible(comboHitCurrentNum_ >= comboHitNumMin && comboHitCurrentNum_ <= kMost);
  if (!visible()) return;
  hit_->SetDigit(comboHitCurrentNum_);
  ganTan_->SetVisible(comboHitCurrentNum_ >= 10);
  ganTan1_->SetVisible(comboHitCurrentNum_ >= 100);
  comBo_->SetX(hit_->width());
  ganTan_->SetX(comBo_->x() + comBo_->width());
  ganTan1_->SetX(ganTan_->x() + ganTan_->width());
  const double middleX = (comBo_->x() + comBo_->width()) / 2, middleY = comBo_->height() / 2;
  comBoHitContainer_->SetPivot(middleX, middleY);
  comBoHitContainer_->SetPosition(middleX, middleY);
  comBoHitContainer_->Snap();
}

}  // namespace hud
