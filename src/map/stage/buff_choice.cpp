#include "map/stage/buff_choice.h"

#include <algorithm>

#include "core/names.h"

namespace map {

using platform::draw2d::TextField;

namespace {

constexpr int kColumns = 4;
constexpr const char *kBubble = "buffTip", *kPhoto = "prop553", *kFlag = "prop555";

}  // namespace

Ref<container> BuffChoice::Build(const Value& record) {
  auto& maker = panel_.maker();
  const Value& items = data_.tables["propsCon"];
  for (const Value& id : record["buffProps"].items()) {
    const Value& item = items[id.toText()];
    if (!item.isRecord()) continue;
    const auto icon = MakeRef<imageIcon>(maker, imageIcon::BUFF, imageIcon::BUFF_SET);
    const int place = int(buffs_.size()), count = data_.getBuffNum(id.toText());
    icon->SetPosition(140 + 125 * (place % kColumns), 15 + 125 * (place / kColumns));
    icon->setImgByPath_PNG("res/nomalRes/props/" + item["picID"].toText() + ".png");
    icon->setNum(count > 0 ? std::to_string(count) : "");
    icon->setNotEnough(count <= 0);
    buffs_.push_back({id.toText(), icon, count});
  }
  if (buffs_.empty()) return {};
  section_ = MakeRef<container>(maker, container::BUFF);
  for (const Buff& buff : buffs_) section_->Add(buff.icon);
  section_->setBackH(buffs_.back().icon->y() + buffs_.back().icon->frame().height + 10);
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
  if (buff.icon->selected()) return buff.icon->setSelected(false);
  if (buff.item == kPhoto && Companions() <= 1) return Explain(index, FewHeroes);
  if (buff.item == kFlag) return AskGuild(index);
  buff.icon->setSelected(true);
}

// Two heroes are never in the picture.
int BuffChoice::Companions() const {
  const auto heroes = data_.roleAll["1"]["roles"].items();
  return int(std::ranges::count_if(heroes, [](const Value& hero) {
    const int id = hero["id"].toInt();
    return hero["state"].toInt() == 1 && id != 7 && id != 8;
  }));
}

void BuffChoice::AskGuild(std::size_t index) {
  const Value& guild = data_.roleAll["0"]["gang"]["id"];
  if (!guild.toBool()) return Explain(index, NoGuild);
  const Value callBack = Value::FunctionOf(
      [self = base::Weak<BuffChoice>(this), icon = buffs_[index].icon](auto arguments) {
        if (const auto keep = self.Lock()) keep->getBangCallBack(icon, arguments[0]);
        return Value();
      });
  data_.game.facade.DispatchEvent(core::ModuleConfige::map, core::ConstMap::cmdMap,
                                  Value::Record({{"type", core::ConstMap::sendGetBang},
                                                 {"gang_id", guild},
                                                 {"callBack", callBack}}));
}

// It decides the icon whose tap has asked, if that still stands.
void BuffChoice::getBangCallBack(const Ref<imageIcon>& icon, const Value& reply) {
  const auto found = std::ranges::find(buffs_, icon, &Buff::icon);
  if (found == buffs_.end()) return;
  const Value& members = reply["list_man"]["all"];
  if (members.isRecord() && members["num"].intOr(2) > 1) return icon->setSelected(true);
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
