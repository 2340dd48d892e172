#include "map/stage/hero_choice.h"

#include <algorithm>

namespace map {

namespace {

constexpr int kColumns = 4;
constexpr const char* kBubble = "roleTip";

}  // namespace

Ref<container> HeroChoice::Build(const Selection& stage, const Value& record) {
  suggest_ = record["suggest"];
  if (record["roles"].size() == 0) return {};
  auto& maker = panel_.maker();
  section_ = MakeRef<container>(maker, container::ROLE);
  for (const Value& key : record["roles"].items()) AddHero(stage, key.toText());
  const auto& last = heroes_.back().icon;
  section_->setBackH(last->y() + last->frame().height + 15);
  frame_ = PanelOf(maker, "select_all", 116, 110);
  frame_->SetVisible(false);
  section_->Add(frame_);
  bubble_ = Bubble::Make(panel_, kBubble, true);
  const auto back = std::ranges::find(heroes_, std::exchange(comesBack_, ""), &Candidate::key);
  curRole = back == heroes_.end() ? Best() : int(back - heroes_.begin());
  return section_;
}

void HeroChoice::AddHero(const Selection& stage, const std::string& key) {
  const Value& record = data_.player.progress.story()[common::StageKey(stage.place())];
  const bool isActivity = stage.group == MapData::kActivity;
  const bool won = isActivity || (stage.group != MapData::kHandedIn &&
                                  record["roles"][key]["winTimes"].toInt() > 0);
  const auto mark = isActivity ? imageIcon::NONE : won ? imageIcon::ROLE_DO : imageIcon::ROLE_UNDO;
  const auto icon = MakeRef<imageIcon>(panel_.maker(), imageIcon::ROLE, mark);
  icon->name = key;
  const bool usable = data_.player.heroes.OfType(key).isAwake();
  if (!usable) {
    icon->setGray();
    icon->SetAlpha(0.5);
  }
  const int place = int(heroes_.size());
  icon->SetPosition(150 + 120 * (place % kColumns), 18 + 120 * (place / kColumns));
  icon->setImgByPath_PNG("res/nomalRes/atlas/" + data_.game.tables.hero(key)["id"].textOr("none") +
                         ".png");
  section_->Add(icon);
  heroes_.push_back({key, icon, usable, won});
}

void HeroChoice::Release() {
  if (bubble_) {
    bubble_->Hide();
    panel_.RemoveItem(kBubble);
  }
  heroes_.clear();
  section_ = {};
  frame_ = {};
  bubble_ = {};
  curRole = -1;
}

bool HeroChoice::IsWeak(int place) const {
  const Value& suggested = suggest_[place];
  if (!suggested.isRecord()) return false;
  const core::Heroes& heroes = data_.player.heroes;
  const core::Worth worth = heroes.WorthOf(heroes.OfType(heroes_[place].key));
  const auto entries = suggested.entries();
  return std::any_of(entries.begin(), entries.end(), [&](const auto& entry) {
    return entry.value.toInt() > int(worth[entry.key].total());
  });
}

// One who has not won here goes first; among equals the first who is strong enough.
int HeroChoice::Best() const {
  const auto first = [&](bool newOnly, bool strongOnly) {
    for (int i = 0; i < int(heroes_.size()); ++i) {
      const Candidate& hero = heroes_[i];
      if (hero.usable && !(newOnly && hero.won) && !(strongOnly && IsWeak(i))) return i;
    }
    return -1;
  };
  for (const bool newOnly : {true, false}) {
    for (const bool strongOnly : {true, false}) {
      if (const int found = first(newOnly, strongOnly); found >= 0) return found;
    }
  }
  return -1;
}

void HeroChoice::ShowChoice() {
  if (curRole >= 0) selectRole(curRole);
}

bool HeroChoice::Tap(Point at) {
  if (!section_) return false;
  for (int i = 0; i < int(heroes_.size()); ++i) {
    if (!heroes_[i].icon->Holds(at)) continue;
    selectRole(i);
    return true;
  }
  return false;
}

void HeroChoice::selectRole(int place) {
  const Candidate& hero = heroes_[place];
  if (hero.usable) {
    frame_->SetPosition(hero.icon->x() - 13, hero.icon->y() - 10);
    frame_->SetVisible(true);
    curRole = place;
    isWeak_ = IsWeak(place);
    if (!isWeak_) return bubble_->Hide();
  } else {
    isWeak_ = false;
  }
  bubble_->Say(PictureOf(panel_.maker(), hero.usable ? "bubble_text" : "Text_role"));
  const int last = place - place % kColumns + kColumns - 1;  // of his row
  bubble_->ShowBehind(*heroes_[std::min(last, int(heroes_.size()) - 1)].icon);
}

void HeroChoice::OnBubble() {
  if (bubble_ && bubble_->isShown() && isWeak_) onHelp();
}

void HeroChoice::HideBubble() {
  if (bubble_) bubble_->Hide();
}

std::string HeroChoice::hero() const { return curRole < 0 ? "" : heroes_[curRole].key; }

Ref<Texture> HeroChoice::getRoleTexture(const std::string& hero) const {
  const auto found = std::ranges::find(heroes_, hero, &Candidate::key);
  return found == heroes_.end() ? nullptr : found->icon->getImgTexture();
}

}  // namespace map
