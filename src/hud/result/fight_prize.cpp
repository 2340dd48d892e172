#include "hud/result/fight_prize.h"

#include <algorithm>

#include "base/text/safe_path.h"
#include "core/ground.h"
#include "net/loads/cnet.h"
#include "platform/draw2d/text/measure.h"
#include "protocol/goods.h"

namespace hud {

using platform::draw2d::Bitmap;

namespace {

constexpr int kStart = 340;                  // from the board's left edge
constexpr int kBox = 80, kText = 30;         // a cell, and its amount below
constexpr int kWide = 90, kTall = 110;
constexpr int kColumns = 3, kRows = 2;       // for which the board has room
constexpr int kZoom = 5;                     // frames for each cell

struct Size {
  double width, height;
};
constexpr Size kUsual{64, 64}, kMoney{54, 54};

// Of a picture in the sheets; all others are files.
std::optional<Size> SizeInSheets(std::string_view name) {
  if (name == "EXP") return Size{59, 40};
  if (name == "icon_ZH" || name == "Rewards_gong" || name == "Rewards_EXP") return kUsual;
  const bool isMoney = std::ranges::any_of(protocol::kGoods, [&](const protocol::GoodsRow& goods) {
    return goods.isOwned && goods.picture == name;
  });
  return isMoney ? std::optional(kMoney) : std::nullopt;
}

}  // namespace

FightPrize::FightPrize(Sheet& sheet, const Value& prizes, base::Callback<> done)
    : ResultPanel(sheet, Afterwards::Leaves, std::move(done)) {
  Piece(Line(260, 30, 25, "获得奖励"), sheet.CentreX(650) + kStart, sheet.CentreY(190) - 40);
  awaited_ = 1 + static_cast<int>(prizes.size());
  for (const auto& [name, amount] : prizes.entries()) {
    const auto known = SizeInSheets(name);
    const auto file = base::SafeName(name);
    if (known) {
      AddCell(sheet.picture(name), known->width, known->height, amount);
      Answered();
    } else if (!file) {
      Answered();
    } else {
      sheet.ground().net.LoadPhoto(
          "res/nomalRes/props/" + *file + ".png",
          {this,
           [this, amount](const Value& picture, const net::Request&) {
             AddCell(Texture::Make(picture.hostAs<Bitmap>()), kUsual.width, kUsual.height, amount);
             Answered();
           }},
          {this, [this](const std::string&, const net::Request&) { Answered(); }});
    }
  }
  Answered();
}

void FightPrize::Answered() {
  if (--awaited_ > 0) return;
  Arrange();
  Play();
}

// More than the board has room for are smaller.
void FightPrize::Arrange() {
  const auto scaleOf = [&](int columns) {
    const int rows = (static_cast<int>(cells_.size()) + columns - 1) / columns;
    return std::min({1.0, double(kColumns) / columns, double(kRows) / std::max(rows, 1)});
  };
  columns_ = kColumns;
  while (scaleOf(columns_ + 1) > scaleOf(columns_)) ++columns_;
  scale_ = scaleOf(columns_);
  for (const Cell& cell : cells_) cell.amount->SetFontSize(cell.amount->fontSize() * scale_);
}

void FightPrize::AddCell(const Ref<Texture>& picture, double width, double height,
                         const Value& amount) {
  const std::string number = amount.toText();
  const double letters = platform::draw2d::FittingSize(number, {.size = 28}, kBox);
  cells_.push_back({Piece(MakeRef<Image>(sheet_.picture("kuang_hui_50")), 0, 0, false),
                    Piece(MakeRef<Image>(picture), 0, 0, false),
                    Piece(Line(kBox, kText, letters, number), 0, 0, false), width, height});
}

bool FightPrize::Step(int frame) {
  const std::size_t index = (frame - 1) / kZoom;
  const int step = (frame - 1) % kZoom;
  if (index == cells_.size()) return false;
  if (step == 0) sheet_.PlaySound("res/sound/fight_prize.mp3");
  ShowCell(index, kZoom - step);
  return true;
}

void FightPrize::Complete() {
  for (std::size_t i = 0; i < cells_.size(); ++i) ShowCell(i, 1);
}

// So many times its size, with its lower right corners where they will be.
void FightPrize::ShowCell(std::size_t index, int zoom) {
  const Cell& cell = cells_[index];
  const int column = static_cast<int>(index) % columns_, row = static_cast<int>(index) / columns_;
  const double x = sheet_.CentreX(650) + kStart + column * kWide * scale_;
  const double y = sheet_.CentreY(190) + row * kTall * scale_;
  const auto place = [&](Node& node, double left, double top, double width, double height) {
    const bool appears = !node.visible();
    node.SetVisible(true);
    node.SetWidth(width * scale_ * zoom);
    node.SetHeight(height * scale_ * zoom);
    node.SetPosition(x + (left - width * (zoom - 1)) * scale_,
                     y + (top - height * (zoom - 1)) * scale_);
    if (appears) node.Snap();
  };
  place(*cell.frame, 0, 0, kBox, kBox);
  place(*cell.picture, int(kBox - cell.width) / 2, int(kBox - cell.height) / 2, cell.width,
        cell.height);
  place(*cell.amount, 0, kBox, kBox, kText);
}

}  // namespace hud
