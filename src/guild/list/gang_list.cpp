#include "guild/list/gang_list.h"

#include "base/text/text.h"
#include "core/ground.h"
#include "guild/parts/question.h"
#include "platform/draw2d/text/measure.h"

namespace guild {

GangList::GangList(Desk& desk)
    : desk_(desk),
      panel_(desk.maker, *this, "res/cfg/configGangList.cfg",
             std::string(ConstGang::gangListModule)),
      card_(MakeRef<GangListDetailView>(desk)) {
  panel_.onBuilt = {this, &GangList::OnBuilt};
  panel_.onTouch = {this, &GangList::OnTouch};
  panel_.onHidden = [this] { closed(); };
}

void GangList::init() { desk_.all->getAllGangData({this, &GangList::refresh}); }

void GangList::Renew() { desk_.all->Renew({this, &GangList::refresh}); }

// The guilds are others now: what was found among the former ones says nothing any more.
void GangList::refresh() {
  found_.reset();
  if (!panel_.isBuilt()) return panel_.Open();
  ShowMembership();
  ShowRows(false);
}

void GangList::release() {
  card_->release();
  if (list_) std::exchange(list_, {})->Release();
  found_.reset();
  desk_.all->releseData();
  panel_.Close();
}

void GangList::ShowMembership() {
  const bool isMember = !desk_.gangId().empty();
  for (const Value& item : data()["hideUiConfig"].items()) {
    panel_.Set(item["key"].text(), {{"visible", item["owner"].toBool() == isMember}});
  }
  if (isMember) panel_.Set("ownPic", {{"url", desk_.own->getGangPic()}});
}

void GangList::OnBuilt() {
  ShowMembership();
  list_ = MakeRef<ui::CellList>(desk_.maker, panel_.module(), "child_gangList");
  list_->make = [this] {
    return MakeRef<Piece>(desk_.maker, "gangListShowBar", data()["unionInfoBarConfig"]);
  };
  list_->fill = [this](platform::draw2d::Node& row, int place) {
    FillRow(static_cast<Piece&>(row), At(place));
  };
  list_->chosen = {this, [this](int place) { Choose(At(place).id); }};
  ShowRows(true);
  OfferNews();
}

// ---- Rows

const GuildRow& GangList::At(int place) const {
  return desk_.all->rows()[std::size_t(found_ ? (*found_)[std::size_t(place)] : place)];
}

void GangList::ShowRows(bool fromTop) {
  const int all = int(desk_.all->rows().size());
  const int count = found_ ? int(found_->size()) : all;
  panel_.Set("noneUnion", {{"visible", all == 0}});
  panel_.Set("noneSearchGang", {{"visible", all > 0 && count == 0}});
  const Value& grid = data()["unionInfoConfig"];
  list_->Show({.columns = 1,
               .stepX = grid["width"].toNumber(),
               .stepY = grid["spaceY"].toNumber(),
               .showWidth = grid["showW"].toNumber(),
               .showHeight = grid["showH"].toNumber()},
              count, fromTop);
  if (fromTop && !found_) ScrollToOwn();
}

// Who belongs to one of the lower guilds sees it at once, and who stands round it.
void GangList::ScrollToOwn() {
  const GuildRow* own = desk_.all->Find(desk_.gangId());
  const auto scroll = desk_.maker.GetModuleScrollItem(panel_.module(), "child_gangList");
  if (!own || !scroll) return;
  const Value& grid = data()["unionInfoConfig"];
  const double row = grid["spaceY"].toNumber(), window = grid["showH"].toNumber();
  const double end = window - row * double(desk_.all->rows().size());
  const double lowest = window - row * (desk_.all->myGangRank(own->id) + 2);  // and the next one
  if (lowest < 0) scroll->SetProperty("itemY", std::max(lowest, end));
}

void GangList::FillRow(Piece& row, const GuildRow& guild) {
  constexpr int kMedals = 3;
  const bool hasMedal = guild.rank < kMedals;
  const bool isOwn = guild.id == desk_.gangId();
  const bool isApplied = desk_.gangId().empty() && desk_.gang()["apply"].textOr("") == guild.id;
  const Value& room = desk_.rules()["totleNum"][guild.level];
  row.Fill([&](Text key, Value entry) {
    if (key == "gangPic") entry.Set("url", guild.url);
    if (key == "medal") {
      if (hasMedal)
        entry.Set("className", entry["classNameStr"].textOr("") + std::to_string(guild.rank + 1));
      entry.Set("visible", hasMedal);
    }
    if (key == "gangName") {
      constexpr double kLetters = 28, kRoom = 186;  // up to the level
      entry.Set("text", guild.name);
      entry.Set("fontSize",
                platform::draw2d::FittingSize(guild.name, {.size = kLetters, .bold = true}, kRoom));
    }
    if (key == "gangNum") entry.Set("text", std::to_string(guild.members) + "/" + room.textOr("?"));
    if (key == "gangLevel") entry.Set("text", std::to_string(guild.level + 1) + "级");
    if (key == "gangRank") {
      entry.Set("text", std::to_string(guild.rank + 1));
      entry.Set("visible", !hasMedal);
    }
    if (key == "ownBack" || key == "markOwn") entry.Set("visible", isOwn);
    if (key == "markApplied") entry.Set("visible", isApplied);
  });
}

void GangList::Choose(const std::string& id) {
  if (!isNamed()) return desk_.shell.setUserName->init({this, [this, id] { Choose(id); }});
  id == desk_.gangId() ? panel_.Hide() : card_->init(id);
}

// ---- Buttons

void GangList::OnTouch(const ui::ItemTouch& touch) {
  if ((list_ && list_->OnTouch(touch)) || touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  if (touch.key == ConstGang::createGang) return OnMainButton();
  if (touch.key == "findUnion") return Search();
  if (touch.key == "help") return desk_.game.ShowHelp(32);
  if (touch.key == "close") panel_.Hide();
}

// Opens a guild, or settles what its rank has brought.
void GangList::OnMainButton() {
  core::GameManager& game = desk_.game;
  if (!desk_.gangId().empty()) {
    const bool isLeader = desk_.own->checkMemberJob() == ConstGang::LEADER;
    if (!isLeader) {
      return game.AddMsg(desk_.text("rewardLeaderTip", "大王不是帮主哦~去提醒帮主来结算奖励吧~"));
    };
    if (!desk_.rules()["rewardCheck"].toBool()) {
      return game.AddMsg(desk_.text("rewardLaterTip", "大王别心急嘛，还不到结算时间哦~"));
    }
    return desk_.server()->SettleRank();
  }
  if (!isNamed()) return desk_.shell.setUserName->init({this, &GangList::OnMainButton});
  const int vipLevel = desk_.rules()["makeVip"].toInt();
  if (game.player.account.vip() < vipLevel) {
    return game.AddMsg(
        base::ReplaceFirst(desk_.text("createVipTip", "大王只有vip@level@以上才能够创建帮会哦~"),
                           "@level@", std::to_string(vipLevel)));
  }
  AskForName();
}

void GangList::AskForName() {
  core::Message message = MessageOf(data()["createMsgBoxConfig"]);
  message.info =
      base::ReplaceFirst(message.info, "@cost@", desk_.rules()["makeNeed"][0]["num"].textOr("0"));
  message.callBackFun = {this, &GangList::createGangCallBack};
  desk_.game.AddMsg(std::move(message));
}

void GangList::createGangCallBack(const core::MsgAnswer& answer) {
  if (answer.button != 0) return;
  const std::size_t length = base::Utf16Length(answer.input);
  if (length < 2 || length > desk_.rules()["maxGangName"].toUInt32()) {
    return desk_.game.AddMsg(desk_.text("noGangNameTip"));
  }
  const int picture = desk_.all->FreePicture(desk_.rules()["maxGangPicNum"].toInt());
  desk_.server()->Found(answer.input, picture);
}

void GangList::Search() {
  core::Message message = MessageOf(data()["searchMsgBoxConfig"]);
  const auto search = [this](const core::MsgAnswer& answer) {
    if (answer.button != 0) return;
    found_.reset();
    if (!answer.input.empty()) found_ = desk_.all->Search(answer.input);
    ShowRows(true);
  };
  message.callBackFun = panel_.opening.Guard(search);
  desk_.game.AddMsg(std::move(message));
}

// The own guild has come among the first three: shall the others hear of it?
void GangList::OfferNews() {
  constexpr int kFamous = 3;
  const std::string id = desk_.gangId();
  if (id.empty() || desk_.gang()["PBC"].toInt() == 0 || desk_.all->myGangRank(id) >= kFamous)
    return;
  const std::string cost = desk_.rules()["pubCost"][0]["num"].textOr("0");
  const auto answer = [this](const core::MsgAnswer& given) {
    if (given.button >= 0) desk_.server()->TellOfRank(given.button == 0);  // else he is asked again
  };
  const std::string question = desk_.text(
      "famousTip", "恭喜大王，本帮已进入全服前三名，是否花费@cost@钻石向其他帮派的小伙伴炫耀一下~");
  desk_.game.AddMsg({.info = base::ReplaceFirst(question, "@cost@", cost),
                     .btns = {{"确定|1", "取消|1"}},
                     .callBackFun = {this, answer}});
}

}  // namespace guild
