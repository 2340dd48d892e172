/*
 * Carries a sliding panel with tabs and one list from opening to closing. init listens for changed
 * items and opens the panel; OnBuilt then makes the list and draws it, while a subclass supplies
 * the cells, the contents and what a choice does. Touches are offered to the list first and then
 * checked for help and close. A close only starts the slide out; once the panel is hidden, Leave
 * changes the state.
 */
#include "heroes/shared/goods_page.h"

#include "base/properties/properties_builder.h"
#include "core/player/player.h"
#include "ui/sl_ui_maker.h"
#include "ui/widgets/base/rect_value.h"

namespace heroes {

using core::Player;

namespace {

constexpr const char *kTabs = "MainSelectTab", *kList = "goods";

}  // namespace

GoodsPage::GoodsPage(core::GameManager& game, ui::SLUIMaker& maker, PropMsgBox& box, int state,
                     Text module, const char* description, int helpTopic)
    : BaseUi(game),
      maker_(maker),
      box_(&box),
      panel_(maker, *this, description, std::string(module)),
      state_(state),
      helpTopic_(helpTopic) {
  panel_.onBuilt = {this, &GoodsPage::OnBuilt};
  panel_.onTouch = {this, &GoodsPage::OnTouch};
  panel_.onHidden = {this, &GoodsPage::Leave};
}

const base::PropertyTable& GoodsPage::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<GoodsPage>("GoodsPage", &Node::Properties())
          .Method<&GoodsPage::changeTabCallBack>("changeTabCallBack", base::kData);
  return table;
}

// ---- From opening to closing

void GoodsPage::init() {
  opening.Own(game.player.Listen(Player::kItems, {this, &GoodsPage::refresh}));
  panel_.Open();
}

void GoodsPage::OnBuilt() {
  list_ = MakeRef<ui::CellList>(maker_, panel_.module(), kList);
  list_->make = [this] { return MakeCell(); };
  list_->fill = [this](Node& cell, int index) { FillCell(cell, index); };
  list_->chosen = {this, &GoodsPage::Choose};
  const Value area = ui::ValueOf(maker_.GetItemArea(panel_.module(), kList));
  if (const auto tabs = maker_.GetItemByKey(panel_.module(), kTabs)) {
    tabs->SetProperty("tabItemBlinkAreas", Value::List({area, area}));
  }
  SelectTab(tab());
  panel_.Show(Slide("showTween", true));
  Draw(true);
}

void GoodsPage::release() {
  box_->hide();
  // The member is emptied before Release runs, so a call that comes back meanwhile finds no list.
  if (list_) std::exchange(list_, {})->Release();
  panel_.Close();
}

void GoodsPage::Leave() {
  GetStateItem(state_)->clearStyle();
  SetState(core::STATE_HOUSE);
}

// It comes from the right edge and leaves there, however wide it is.
Value GoodsPage::Slide(const char* name, bool in) const {
  // On a stage 1200 wide, a panel of 500 comes in from x 1200 to 700 and goes out from 700 to
  // 1200. Without a known area both ends are 1200 and nothing moves.
  const auto area = maker_.GetModuleArea(panel_.module());
  const double out = STAGEW(), there = out - (area ? area->width : 0);
  Value tween = Value::Record();  // the description is shared
  for (const auto& [key, value] : panel_.description()[name].entries()) tween.Set(key, value);
  tween.Set("config", Value::List({Value::List({"x", in ? out : there, in ? there : out})}));
  return tween;
}

// ---- What it shows

void GoodsPage::Draw(bool fromTop) {
  // Items may change before the panel is built. There is no list to fill then, and OnBuilt draws
  // it in full later.
  if (list_) Fill(fromTop);
}

ui::CellList::Grid GoodsPage::GridOf(int columns, double scale) const {
  const Value& config = panel_.description()["listConfig"];
  const auto number = [&](const char* key) { return config[key].numberOr(0); };
  // The scale applies to the cell but not to the gap: a width of 100 at scale 0.5 with a gap of 10
  // gives a step of 60.
  return {.columns = columns,
          .stepX = number("propW") * scale + number("propSpaceW"),
          .stepY = number("propH") * scale + number("propSpaceH"),
          .top = number("upOffsetY"),
          .bottom = number("downOffsetY"),
          .showWidth = number("showW"),
          .showHeight = number("showH")};
}

void GoodsPage::SelectTab(int index) {
  maker_.CallItemFun(panel_.module(), kTabs, "SetSelectTab", {index});
}

// ---- Fingers

void GoodsPage::changeTabCallBack(const std::string&, const std::string& name) {
  // The name is a number as text: "1" selects DRUGS. It is stored before Draw, since Fill goes by
  // tab().
  tab() = Value(name).toInt();
  Draw(true);
}

void GoodsPage::OnTouch(const ui::ItemTouch& touch) {
  if (list_ && list_->OnTouch(touch)) return;
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  if (touch.key == "uiHelpBtn") ShowHelp(helpTopic_);
  if (touch.key == "close") panel_.Hide(Slide("hideTweenConfig", false));
}

}  // namespace heroes
