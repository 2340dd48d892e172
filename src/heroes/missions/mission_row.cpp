#include "heroes/missions/mission_row.h"

#include <algorithm>

#include "base/text/text.h"
#include "protocol/goods.h"

namespace heroes {

namespace {

constexpr std::uint32_t kBrown = 0x694B17, kInk = 0x141B2D;
constexpr double kTitleSize = 25;

ui::Text PictureOf(ui::Text reward) {
  const protocol::GoodsRow* goods = protocol::GoodsOf(reward);
  return goods ? goods->picture : reward == "foods" ? "CIcon_food" : "";
}

Ref<Node> Face(ui::SLUIMaker& maker, const char* back, const char* word) {
  const auto face = MakeRef<Container>();
  face->Add(PictureAt(maker, back, {0, 0, 152, 54}));
  face->Add(PictureAt(maker, word, {40, 0, 72, 50}));
  return face;
}

}  // namespace

MissionRow::MissionRow(ui::SLUIMaker& maker)
    : maker_(maker),
      title_(LineAt({63, 0, 350, 44}, kTitleSize, "", kBrown, HAlign::Left)),
      caption_(LineAt({426, 0, 88, 44}, 20, "", kInk, HAlign::Left)),
      steps_(LineAt({63, 0, 489, 44}, 20, "", kInk, HAlign::Right)),
      claims_(Face(maker, "btn_b_220", "prize")),
      leads_(Face(maker, "btn_g_220", "goto")) {
  caption_->SetText("任务进度");
  const auto divider = PictureAt(maker, "cut_line_1", {0, 52, 4, 562});
  divider->SetDegrees(-90);
  button_->SetPosition(380, 75);
  button_->Add(claims_);
  button_->Add(leads_);
  for (const Ref<Node>& part :
       {PictureAt(maker, "back_light_all", {0, 0, 564, 151}), divider,
        PictureAt(maker, "award", {30, 78, 67, 43}), Ref<Node>(title_), Ref<Node>(caption_),
        Ref<Node>(steps_), Ref<Node>(rewards_), Ref<Node>(button_)}) {
    Add(part);
  }
}

void MissionRow::Show(const Value& mission, bool complete, common::MissionSteps steps) {
  // Long numbers push their caption to the left, and the title has the rest of the line.
  constexpr double kCaption = 90, kGap = 10;
  steps_->SetText(std::to_string(steps.now) + "/" + std::to_string(steps.goal));
  caption_->SetX(steps_->x() + steps_->textBounds().x - kCaption);
  title_->SetWidth(caption_->x() - kGap - title_->x());
  Write(*title_, mission["title"].textOr(""), kTitleSize);
  claims_->SetVisible(complete);
  leads_->SetVisible(!complete);
  ShowRewards(mission["reward"]);
}

// {"gameMoney": 150, "props": [["prop4", 1]]}
void MissionRow::ShowRewards(const Value& reward) {
  constexpr double kFirst = 124, kStep = 85, kRoom = 255;  // up to the button
  rewards_->DisposeAll();
  const std::size_t props = reward["props"].size();
  const double step = std::min(kStep, kRoom / double(reward.size() - (props > 0) + props));
  double x = kFirst - step;
  for (const auto& [key, what] : reward.entries()) {
    if (key != "props") AddReward(x += step, step, std::string(key), what);
    for (const Value& prop : key == "props" ? what.items() : std::span<const Value>()) {
      AddReward(x += step, step, prop[0].toText(), prop[1]);
    }
  }
}

// What no table knows keeps its frame empty. `way`: to the next one, whose count stands apart.
void MissionRow::AddReward(double x, double way, const std::string& id, const Value& num) {
  const Rect picture{x + 4, 73, 52, 52};
  rewards_->Add(PictureAt(maker_, "kuang_hui_50", {x, 70, 59, 59}));
  if (const ui::Text name = PictureOf(id); !name.empty()) {
    rewards_->Add(PictureAt(maker_, name, picture));
  }
  if (id.starts_with("prop")) {
    const auto icon = MakeRef<UrlImage>(maker_, picture);
    icon->Show(PropPicUrl(Value(base::ReplaceFirst(id, "prop", "")).toInt()));
    rewards_->Add(icon);
  }
  constexpr double kCountSize = 24, kRight = 64, kApart = 6;
  const double room = way - kApart;
  const auto count =
      LineAt({x + kRight - room, 56, room, 30}, kCountSize, kDigits, 0xFFFFFF, HAlign::Right);
  Write(*count, num.textOr("0"), kCountSize);
  rewards_->Add(count);
}

}  // namespace heroes
