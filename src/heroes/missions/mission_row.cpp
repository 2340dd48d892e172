#include "heroes/missions/mission_row.h"

#include <algorithm>

#include "base/text/text.h"
#include "protocol/goods.h"

namespace heroes {

namespace {

constexpr std::uint32_t kBrown = 0x694B17, kInk = 0x141B2D;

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
      title_(LineAt({63, 0, 350, 44}, 25, "", kBrown, HAlign::Left)),
      steps_(LineAt({516, 0, 65, 44}, 20, "", kInk, HAlign::Left)),
      claims_(Face(maker, "btn_b_220", "prize")),
      leads_(Face(maker, "btn_g_220", "goto")) {
  const auto caption = LineAt({426, 0, 88, 44}, 20, "", kInk, HAlign::Left);
  caption->SetText("任务进度");
  const auto divider = PictureAt(maker, "cut_line_1", {0, 52, 4, 562});
  divider->SetDegrees(-90);
  button_->SetPosition(380, 75);
  button_->Add(claims_);
  button_->Add(leads_);
  for (const Ref<Node>& part :
       {PictureAt(maker, "back_light_all", {0, 0, 564, 151}), divider,
        PictureAt(maker, "award", {30, 78, 67, 43}), Ref<Node>(title_), Ref<Node>(caption),
        Ref<Node>(steps_), Ref<Node>(rewards_), Ref<Node>(button_)}) {
    Add(part);
  }
}

void MissionRow::Show(const Value& mission, bool complete, common::MissionSteps steps) {
  title_->SetText(mission["title"].textOr(""));
  steps_->SetText(std::to_string(steps.now) + "/" + std::to_string(steps.goal));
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
    if (key != "props") AddReward(x += step, std::string(key), what.toInt());
    for (const Value& prop : key == "props" ? what.items() : std::span<const Value>()) {
      AddReward(x += step, prop[0].toText(), prop[1].toInt());
    }
  }
}

// What no table knows keeps its frame empty.
void MissionRow::AddReward(double x, const std::string& id, int num) {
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
  const auto count = LineAt({x - 40, 56, 104, 30}, 24, kDigits, 0xFFFFFF, HAlign::Right);
  count->SetText(std::to_string(num));
  rewards_->Add(count);
}

}  // namespace heroes
