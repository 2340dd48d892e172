#include "map/stage/buff_choice.h"

#include <algorithm>

#include "map/proxy_map.h"

namespace map {

using platform::draw2d::TextField;

namespace {

constexpr int kColumns = 4;
constexpr const char *kBubble = "buffTip", *kPhoto = "prop553", *kFlag = "prop555";

}  // namespace

Ref<container> BuffChoice::Build(const Value& record) {
  auto& maker = panel_.maker();
  for (const Value& id : record["buffProps"].items()) {
    const Value& item = data_.game.tables.item(id.toText());
    if (!item.isRecord()) continue;
    const auto icon = MakeRef<imageIcon>(maker, imageIcon::BUFF, imageIcon::BUFF_SET);
    icon->name = id.toText();
    const int place = int(buffs_.size()), count = data_.player.items.Count(id.toText());
    icon->SetPosition(140 + 125 * (place % kColumns), 15 + 125 * (place / kColumns));
    icon->setImgByPath_PNG("res/nomalRes/props/" + item["picID"].toText() + ".png");
    icon->setNum(count > 0 ? std::to_string(count) : "");
    icon->SetNotEnough(count <= 0);
    buffs_.push_back({id.toText(), icon, count});
  }
  if (buffs_.empty()) return {};
  section_ = MakeRef<container>(maker, container::BUFF);
  for (const Buff& buff : buffs_) section_->Add(buff.icon);
  const auto& last = buffs_.back().icon;
  constexpr double kBelow = 25;  // the tick of a chosen one
  section_->EndWith(data_.text("holdToRead"), last->y() + last->frame().height + kBelow);
  bubble_ = Bubble::Make(panel_, kBubble, false);
  return section_;
}

void BuffChoice::Release() {
  if (bubble_) {
    bubble_->Hide();
    panel_.RemoveItem(kBubble);
  }
  buffs_.clear();
  section_ = {};
  bubble_ = {};
}

bool BuffChoice::Tap(Point at) {
  for (std::size_t i = 0; i < buffs_.size(); ++i) {
    if (!buffs_[i].icon->Holds(at)) continue;
    selectBuff(i);
    return true;
  }
  return false;
}

void BuffChoice::selectBuff(std::size_t index) {
  const Buff& buff = buffs_[index];
  if (buff.count <= 0) return;
  if (buff.icon->selected()) return buff.icon->SetSelected(false);
  if (buff.item == kPhoto && Companions() <= 1) return Explain(index, FewHeroes);
  if (buff.item == kFlag) return AskGuild(index);
  buff.icon->SetSelected(true);
}

// Two heroes are never in the picture.
int BuffChoice::Companions() const {
  return int(std::ranges::count_if(data_.player.heroes.all(), [](const core::Hero& hero) {
    return hero.isAwake() && hero.id != 7 && hero.id != 8;
  }));
}

void BuffChoice::AskGuild(std::size_t index) {
  const std::string guild = data_.player.account.guild();
  if (guild.empty()) return Explain(index, NoGuild);
  const auto answer = [this, icon = buffs_[index].icon](const core::Reply& reply) {
    getBangCallBack(icon, reply);
  };
  data_.server().GetBang(guild, {this, answer});
}

// It decides the icon whose tap has asked, if that still stands.
void BuffChoice::getBangCallBack(const Ref<imageIcon>& icon, const core::Reply& reply) {
  const auto found = std::ranges::find(buffs_, icon, &Buff::icon);
  if (found == buffs_.end() || reply.kind == core::Reply::Refused) return;
  const Value& members = reply.data["list_man"]["all"];
  if (members.isRecord() && members["num"].intOr(2) > 1) return icon->SetSelected(true);
  Explain(found - buffs_.begin(), SmallGuild);
}

void BuffChoice::Explain(std::size_t index, Lack lack) {
  constexpr double kWide = 170, kTall = 56;
  const auto text = MakeRef<TextField>(kWide, kTall, data_.text("buffTip" + std::to_string(lack)),
                                       "Microsoft YaHei", 20, 0x141B2D, true);
  bubble_->Say(text);
  bubble_->ShowOver(*buffs_[index].icon, int(index) % kColumns);
}

std::vector<std::string> BuffChoice::Chosen() const {
  std::vector<std::string> chosen;
  for (const Buff& buff : buffs_) {
    if (buff.icon->selected()) chosen.push_back(buff.item);
  }
  return chosen;
}

const imageIcon* BuffChoice::IconAt(Point at) const {
  for (const Buff& buff : buffs_) {
    if (buff.icon->Holds(at)) return buff.icon.get();
  }
  return nullptr;
}

std::string BuffChoice::ItemAt(Point at) const {
  const auto found = std::ranges::find(buffs_, IconAt(at), [](const Buff& buff) {
    return static_cast<const imageIcon*>(buff.icon.get());
  });
  return found == buffs_.end() ? "" : found->item;
}

}  // namespace map
