#include "map/stage/sections.h"

#include <algorithm>

#include "base/text/text.h"
#include "common/rules/rules.h"
#include "platform/draw2d/text/measure.h"

namespace map {

using platform::draw2d::HAlign;
using protocol::Goods;

namespace {

constexpr const char* kFont = "Microsoft YaHei";
constexpr std::uint32_t kBrown = 0x7A5A2C, kGrey = 0x666666;

bool IsKnown(const MapData& data, const Value& entry) {
  if (entry.size() == 0) return false;  // a gap in the table
  const auto amount = core::Amount::Of(entry);
  return amount.kind == Goods::Item ? data.game.tables.item(amount.item).isRecord()
                                    : protocol::GoodsOf(amount.kind) != nullptr;
}

Ref<imageIcon> IconOf(ui::SLUIMaker& maker, const MapData& data, const Value& entry) {
  const auto icon = MakeRef<imageIcon>(maker, imageIcon::PROP);
  const auto amount = core::Amount::Of(entry);
  if (amount.kind == Goods::Item) {
    const Value& item = data.game.tables.item(amount.item);
    icon->setImgByPath_PNG("res/nomalRes/props/" + item["picID"].toText() + ".png");
  } else {
    icon->setImg(protocol::GoodsOf(amount.kind)->picture);
  }
  return icon;
}

Ref<TextField> Line(const Rect& box, const std::string& text, double size, std::uint32_t colour) {
  const double letters =
      platform::draw2d::FittingSize(text, {.size = size, .bold = true}, box.width);
  const auto line = MakeRef<TextField>(box.width, box.height, text, kFont, letters, colour, true);
  line->SetAlign(HAlign::Left);
  line->SetWordWrap(false);
  line->SetPosition(box.x, box.y);
  return line;
}

struct Grid {
  double x, step;
};
void Fill(ui::SLUIMaker& maker, GoodsIcons& goods, const char* title, Grid grid) {
  constexpr int kColumns = 5;
  if (goods.icons.empty()) return;
  goods.section = MakeRef<container>(maker, title);
  for (std::size_t i = 0; i < goods.icons.size(); ++i) {
    const auto& icon = goods.icons[i].icon;
    icon->SetPosition(grid.x + grid.step * double(i % kColumns),
                      15 + grid.step * double(i / kColumns));
    goods.section->Add(icon);
  }
}

double BelowIcons(const GoodsIcons& goods) {
  const auto& last = goods.icons.back().icon;
  return last->y() + last->frame().height + 15;
}

}  // namespace

GoodsIcons CostsOf(ui::SLUIMaker& maker, const MapData& data, const Value& stage) {
  GoodsIcons goods;
  for (const Value& entry : stage["cost"][0].items()) {
    if (!IsKnown(data, entry) || core::Amount::Of(entry).kind == Goods::Stamina) continue;
    goods.icons.push_back({entry, IconOf(maker, data, entry)});
    goods.icons.back().icon->setNum(entry["num"].toText());
  }
  Fill(maker, goods, container::CONSUME, {140, 95});
  if (goods.section) goods.section->setBackH(BelowIcons(goods));
  return goods;
}

GoodsIcons RewardsOf(ui::SLUIMaker& maker, const MapData& data, const Value& stage) {
  GoodsIcons goods;
  const auto shown = [&](const Value& entry) {
    return std::ranges::any_of(goods.icons, [&](const GoodsIcons::Entry& other) {
      const bool isItem = core::Amount::Of(entry).kind == Goods::Item;
      return other.entry["type"].toInt() == entry["type"].toInt() &&
             (!isItem || other.entry["id"].toText() == entry["id"].toText());
    });
  };
  const auto lists = stage["reword"].items();
  for (std::size_t i = 1; i < lists.size(); ++i) {
    for (const Value& entry : lists[i].items()) {
      if (!IsKnown(data, entry) || shown(entry)) continue;
      goods.icons.push_back({entry, IconOf(maker, data, entry)});
    }
  }
  Fill(maker, goods, container::AWARD, {140, 90});
  if (goods.section) goods.section->EndWith(data.text("maybeGet"), BelowIcons(goods));
  return goods;
}

Ref<container> AchievementsOf(ui::SLUIMaker& maker, const MapData& data, const Value& stage) {
  constexpr double kRow = 34;
  const auto records = stage["achievement"].items();
  if (records.empty()) return {};
  const auto section = MakeRef<container>(maker, container::ACHIEVEMENT);
  double y = 10;
  for (const Value& record : records) {
    const Value& demand = record["demand"];
    const bool done = demand.toBool() && data.player.Meets(demand);
    std::string text = record["info"].textOr("");
    if (!done && record["infoPro"].toBool()) {
      const double reached = common::LogicGetJudgeNum(data.player.record(), demand);
      text = base::ReplaceFirst(record["infoPro"].toText(), "[num]", base::NumberToText(reached));
    }
    section->Add(Line({140, y, 390, 26}, text, 22, kBrown));
    const auto line = PictureOf(maker, "line_610");
    line->SetWidth(480);
    line->SetPosition(130, y + 28);
    section->Add(line);
    if (done) {
      const auto tick = PictureOf(maker, "right");
      tick->SetScale(0.8);
      tick->SetPosition(560, y - 6);
      section->Add(tick);
    } else {
      section->Add(Line({546, y + 2, 80, 24}, data.text("notCom"), 18, kGrey));
    }
    y += kRow;
  }
  section->setBackH(std::max(60.0, y + 12));
  return section;
}

Ref<container> DeclarationOf(ui::SLUIMaker& maker, const Value& stage) {
  constexpr double kWide = 470, kTop = 15;
  const std::string text = stage["joinStr"].textOr("");
  if (text.empty()) return {};
  const auto section = MakeRef<container>(maker, container::JOIN);
  const auto field = MakeRef<TextField>(kWide, 10, "", kFont, 22, kBrown);
  field->SetAlign(HAlign::Left);
  field->SetAutoSize(TextField::AutoSize::FromLeft);
  field->SetHtml(text);
  field->SetPosition(140, kTop);
  section->Add(field);
  section->setBackH(std::max(80.0, field->height() + 2 * kTop));
  return section;
}

}  // namespace map
