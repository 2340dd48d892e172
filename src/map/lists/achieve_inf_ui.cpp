#include "map/lists/achieve_inf_ui.h"

#include <algorithm>

#include "base/text/text.h"
#include "common/rules/rules.h"
#include "platform/draw2d/text/measure.h"

namespace map {

using platform::draw2d::HAlign;

namespace {

constexpr const char* kRows = "infSp";
constexpr double kWide = 620, kRowWide = 510, kRowTall = 125, kGap = 5;

}  // namespace

bool HasAchieved(const Value& record, const Value& demand, const std::string& hero) {
  const Value failed = common::LogicGetJudgeObj(record, demand);
  const auto paths = failed.items();
  return std::none_of(paths.begin(), paths.end(), [&](const Value& path) {
    const auto steps = base::Split(path.text(), ".");
    return std::ranges::find(steps, hero) != steps.end();
  });
}

achieveInfUI::achieveInfUI(ui::SLUIMaker& maker, MapData& data)
    : baseMap(maker, "achieveInf", "res/nomalRes/uicfg/achievement.cfg"), data_(data) {}

void achieveInfUI::Open(const Value& achievements, const Value& roles) {
  achievements_ = achievements;
  roles_ = roles;
  if (!initFlag()) return init();
  refreshUI();
  show();
}

void achieveInfUI::release() {
  if (!initFlag()) return;
  maker_.RemoveClickCall(panel_.module());
  RemoveItem(kRows);
  if (infSp_) infSp_->Dispose();
  infSp_ = {};
  baseMap::release();
}

// ---- What it shows

void achieveInfUI::refreshUI() {
  RemoveItem(kRows);
  if (infSp_) infSp_->Dispose();
  infSp_ = MakeRef<Container>();
  double y = 0;
  for (const Value& achievement : achievements_.items()) {
    const auto row = RowOf(achievement);
    row->SetY(y);
    infSp_->Add(row);
    y += row->UnclippedBounds(row.get()).height + kGap;
  }
  constexpr double kAround = 152;  // the rows: their panel's frame, its title and as much below
  const double tall = std::clamp(y - kGap, 0.0, maker_.stageh() - kAround);
  const double top = int(-(tall + 60)) >> 1;
  Set("contain", {{"showHeight", tall}, {"y", top + 20}});
  AddItem(infSp_, kRows, Value::Record(), "contain");
  Set("back", {{"width", kWide}, {"height", tall + 60}, {"x", -kWide / 2}, {"y", top}});
  // They hang on the panel's upper edge.
  Set("title", {{"y", top - 46}});
  Set("close", {{"y", top - 24}});
}

Ref<Container> achieveInfUI::RowOf(const Value& achievement) const {
  constexpr int kColumns = 4;
  const auto row = MakeRef<Container>();
  row->Add(PanelOf(maker_, "back_light_all", kRowWide, kRowTall));
  const auto line = PictureOf(maker_, "line_610");
  line->SetWidth(kRowWide);
  line->SetY(38);
  row->Add(line);
  constexpr double kTitleWide = 450;
  const std::string info = achievement["info"].textOr("");
  const double letters =
      platform::draw2d::FittingSize(info, {.size = 21, .bold = true}, kTitleWide);
  const auto title =
      MakeRef<TextField>(kTitleWide, 30, info, "Microsoft Yahei", letters, 0x613E08, true);
  title->SetAlign(HAlign::Left);
  title->SetPosition(50, 6);
  row->Add(title);
  const auto heroes = roles_.items();
  for (int i = 0; i < int(heroes.size()); ++i) {
    const std::string hero = heroes[i].toText();
    const auto icon = MakeRef<imageIcon>(maker_, imageIcon::ROLE);
    icon->setImgTexture(getRoleTexture(hero));
    icon->SetComplete(HasAchieved(data_.player.record(), achievement["demand"], hero));
    if (!data_.player.heroes.OfType(hero).isAwake()) {
      icon->setGray();
      icon->SetAlpha(0.5);
    }
    icon->SetScale(0.8);
    icon->SetPosition(40 + 120 * (i % kColumns), 47 + 80 * (i / kColumns));
    row->Add(icon);
  }
  return row;
}

// ---- Closing

void achieveInfUI::OnShown() {
  const auto back = getBtnArea("back");
  maker_.SetContainClickCall(back, {this, [this](const Value&) { CloseMe(); }}, panel_.module());
}

void achieveInfUI::onTouch(const ui::ItemTouch& touch) {
  if (touch.type == ui::SLMouseEvent::TYPE_CLICK && touch.key == "close") CloseMe();
}

void achieveInfUI::CloseMe() {
  maker_.RemoveClickCall(panel_.module());
  Tell(CLOSE);
}

}  // namespace map
