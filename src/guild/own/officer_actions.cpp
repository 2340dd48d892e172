// What officers do for their guild: its name, emblem and words, its level, gifts and letters.
#include "base/text/text.h"
#include "guild/own/gang_detail.h"
#include "guild/parts/question.h"

namespace guild {

namespace {

constexpr const char* kNameSigns = "a-zA-Z0-9一-龥";
constexpr int kLongestText = 100, kLongestLetter = 300;

}  // namespace

// The price grows with each change; beyond the end of its list it is free.
void GangDetail::AskForCost(const char* what, std::string times, base::Callback<> confirmed) {
  const std::string key = std::string("change") + what;
  const int count = desk_.own->data()["record"][times].toInt();
  const std::int64_t cost = desk_.rules()[key + "Cost"][count].toInt64();
  const int type = desk_.rules()[key + "CostType"].toInt();
  const std::string currency = desk_.texts()["costType"][type].textOr("");
  const auto* goods = protocol::GoodsOf(desk_.texts()["costKey"][type].text());
  const std::int64_t owned = goods ? desk_.game.player.Owns(goods->kind) : 0;
  std::string text =
      desk_.text(key + "Tip") + desk_.texts()[key + "Cost"][cost == 0 ? 0 : 1].textOr("");
  text = base::ReplaceFirst(text, "@costMoney@", std::to_string(cost) + currency);
  text = base::ReplaceFirst(text, "@userMoney@", std::to_string(owned) + currency);
  Confirm(desk_.game, text, std::move(confirmed));
}

void GangDetail::Edit(Text node, Text child, const std::string& value) {
  desk_.server()->Edit(node, child, value);
}

void GangDetail::AskForName() {
  if (!desk_.own->isOfficer()) return;
  const std::string former = all()["name"].textOr("");
  const auto typed = [this, former](const std::string& name, bool confirmed) {
    if (!confirmed || name == former) return;
    const std::size_t length = base::Utf16Length(name);
    if (length < 2 || length > desk_.rules()["maxGangName"].toUInt32()) {
      return desk_.game.AddMsg(desk_.text("noGangNameTip"));
    }
    AskForCost("Name", "nameChangTimes", {this, [this, name] { Edit("all", "name", name); }});
  };
  desk_.game.ShowInputTextBox({.callBack = panel_.opening.Guard(typed),
                               .text = former,
                               .maxChars = desk_.rules()["maxGangName"].toInt(),
                               .restrict = kNameSigns,
                               .prompt = desk_.text("namePrompt")});
}

void GangDetail::AskForPicture() {
  if (!desk_.own->isOfficer()) return;
  const auto change = [this] {
    const int count = desk_.rules()["maxGangPicNum"].toInt();
    Edit("all", "pic", std::to_string(desk_.all->FreePicture(count, all()["pic"].toInt())));
  };
  // None that another guild has, if there is one: that takes the list of all.
  const auto look = [this, change] { desk_.all->getAllGangData(panel_.opening.Guard(change)); };
  AskForCost("Pic", "picChangTimes", {this, look});
}

void GangDetail::AskForText() {
  if (!desk_.own->isOfficer()) return;
  const bool isDeclaration = showsDeclaration_;
  const std::string former =
      (isDeclaration ? all()["info"] : desk_.own->data()["sel"]["tip"]).textOr("");
  const auto typed = [this, isDeclaration, former](const std::string& text, bool confirmed) {
    if (!confirmed || text == former) return;
    const std::string value = text.empty() ? desk_.text("defaultNDTxt") : text;
    isDeclaration ? Edit("all", "info", value) : Edit("sel", "tip", value);
  };
  desk_.game.ShowInputTextBox(
      {.callBack = panel_.opening.Guard(typed),
       .text = former,
       .multiline = true,
       .maxChars = kLongestText,
       .prompt = desk_.text(isDeclaration ? "declarationPrompt" : "noticePrompt")});
}

void GangDetail::RaiseLevel() {
  const Value& needed = desk_.rules()["expArr"];
  const int level = all()["level"].toInt();
  if (desk_.own->data()["sel"]["exp"].numberOr(0) < needed[level].numberOr(0)) {
    return desk_.game.AddMsg(desk_.text(
        "levelExpTip",
        "大王您所在的帮派还没有达到帮派升级的条件哦！您可以通过参与踢馆，帮派活动中的山神供奉，"
        "排名挑战（帮主可发起）获得帮派升级所需的帮派经验！"));
  }
  if (desk_.own->checkMemberJob() != ConstGang::LEADER) {
    return desk_.game.AddMsg(
        desk_.text("levelLeaderTip", "大王您不是帮主不能升级帮派哦，快提醒帮主来升级帮派吧！！"));
  }
  if (int(needed.size()) - 1 <= level) {
    return desk_.game.AddMsg(
        desk_.text("levelMostTip", "大王您的帮派已是最高级别了，不能升级了！！"));
  }
  constexpr int kUsualChannel = 23;
  const int channel = desk_.rules()["channel"].toInt();
  desk_.server()->RaiseLevel(channel ? channel : kUsualChannel);
}

// ---- Gifts for all below him

void GangDetail::GiveWelfare() {
  if (!desk_.own->isOfficer()) return desk_.game.AddMsg(desk_.text("noWelfareTip"));
  if (desk_.own->getCanGiveWelfareNum() == 0) {
    return desk_.game.AddMsg(desk_.text("welfareNobodyTip", "没有可以发福利的成员"));
  }
  const Value& box = data()["welfareMsgBoxConfig"];
  core::Message message = MessageOf(box);
  message.info = base::ReplaceFirst(message.info, "@number@",
                                    std::to_string(desk_.own->getCanGiveWelfareNum()));
  std::vector<std::string> options;
  for (const Value& option : box["options"].items()) options.push_back(option.toText());
  message.options = std::move(options);
  message.defOption = welfareLevel_;
  message.callBackFun = {this, &GangDetail::OnWelfare};
  desk_.game.AddMsg(std::move(message));
}

void GangDetail::OnWelfare(const core::MsgAnswer& answer) {
  if (answer.button != 0) return;
  welfareLevel_ = std::max(answer.option, 0);
  desk_.server()->GiveWelfare(welfareLevel_);
}

// ---- A letter to everybody

void GangDetail::WriteToAll() {
  if (!desk_.own->isOfficer()) return desk_.game.AddMsg(desk_.text("noSendEmail"));
  if (all()["num"].toInt() < 2) return desk_.game.AddMsg(desk_.text("sendEmailError"));
  WriteLetter("");
}

void GangDetail::WriteLetter(const std::string& begun) {
  const base::Callback<const std::string&> written =
      panel_.opening.Guard([this](const std::string& text) { AskForLetter(text); });
  if (desk_.writeLetter.filled()) {
    return desk_.writeLetter(desk_.text("sendEmailTitle"), begun, written);
  }
  const auto typed = [written](const std::string& text, bool confirmed) {
    if (confirmed) written(text);
  };
  desk_.game.ShowInputTextBox({.callBack = panel_.opening.Guard(typed),
                               .text = begun,
                               .multiline = true,
                               .maxChars = kLongestLetter});
}

void GangDetail::AskForLetter(const std::string& text) {
  if (text.empty()) return desk_.game.AddMsg(desk_.text("sendEmailNone"));
  const Value& cost = desk_.rules()["emailNeed"][0];
  const auto again = panel_.opening.Guard([this, text] { WriteLetter(text); });
  const auto send = [this, text, again] {
    desk_.server()->WriteToAll(desk_.text("sendEmailTitle"), text, again);
  };
  Confirm(desk_.game, WithCost(desk_.text("sendEmailTip"), cost, desk_.texts()), {this, send});
}

}  // namespace guild
