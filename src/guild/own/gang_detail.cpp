#include "guild/own/gang_detail.h"

#include <algorithm>

#include "base/properties/properties_builder.h"
#include "base/text/safe_path.h"
#include "base/text/text.h"
#include "core/ground.h"
#include "guild/cmd_gang.h"
#include "platform/draw2d/text/measure.h"
#include "ui/modules/modules.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/widgets/base/touch_place.h"

namespace guild {

using ui::SLMouseEvent;

namespace {

constexpr const char* kActivities = "activityRows";

// Of the letters of a whole piece of news, which grows upwards: a very long one has smaller ones,
// so that it begins below the top of the screen.
double SizeOfWhole(const std::string& text) {
  constexpr double kWidth = 848, kLeading = 4, kHighest = 440, kSmallest = 10;
  const auto height = [&](double size) {
    return platform::draw2d::Measure(text, {.size = size, .leading = kLeading}, kWidth).height;
  };
  double size = 24;
  while (size > kSmallest && height(size) > kHighest) --size;
  return size;
}

}  // namespace

GangDetail::GangDetail(Desk& desk)
    : desk_(desk),
      panel_(desk.maker, *this, "res/cfg/configGangDetail.cfg",
             std::string(ConstGang::gangDetailModule)),
      members_(MakeRef<GangMemListView>(desk)),
      application_(MakeRef<GangDetailApplyView>(desk)) {
  panel_.onBuilt = {this, &GangDetail::OnBuilt};
  panel_.onHidden = {this, &GangDetail::OnHidden};
  panel_.onTouch = {this, &GangDetail::OnTouch};
}

const base::PropertyTable& GangDetail::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<GangDetail>("GangDetail")
          .Method<&GangDetail::changeTabCallBack>("changeTabCallBack", base::kData);
  return table;
}

// ---- Coming and going

void GangDetail::init(int view) {
  view_ = view;
  desk_.own->getMyGangData(desk_.gangId(), {this, &GangDetail::refresh}, true);
}

void GangDetail::refresh() { panel_.isBuilt() ? Begin() : panel_.Open(); }

// With what was asked for, which counts once.
void GangDetail::Begin() {
  ShowBadge(desk_.own->getNowGangApplyNum());
  refreshDetailUi();
  const int view = std::exchange(view_, Information);
  if (view == AllGuilds) return wantsAllGuilds();
  if (view != Information) SelectTab(view);
}

void GangDetail::OnBuilt() {
  newsList_ = MakeRef<ui::CellList>(desk_.maker, ui::Modules::ChildName(panel_.module(), "news"),
                                    "child_gangDetail");
  newsList_->make = [this] {
    return MakeRef<Piece>(desk_.maker, "gangDetailInfoShowBar", data()["infoConfig"]);
  };
  newsList_->fill = [this](platform::draw2d::Node& row, int place) {
    FillNews(static_cast<Piece&>(row), news_[std::size_t(place)]);
  };
  newsList_->chosen = {this, &GangDetail::OnNews};
  Begin();
}

void GangDetail::release() {
  closing_ = showsDeclaration_ = false;
  releaseLittleUi();
  activityRows_.clear();
  activityList_.reset();
  activities_ = Value();
  if (newsList_) std::exchange(newsList_, {})->Release();
  news_.clear();
  welfareLevel_ = 0;
  desk_.own->releseData();
  panel_.Close();
}

void GangDetail::releaseLittleUi() {
  members_->release();
  application_->release();
  HideWholeText();
}

void GangDetail::sleep() {
  releaseLittleUi();
  desk_.maker.HideSLModuleUI(panel_.module());
}

void GangDetail::awake() {
  SelectTab(Information);
  panel_.Show();
}

void GangDetail::OnHidden() {
  if (std::exchange(closing_, false)) closed();
}

void GangDetail::refreshViewByKey(Text key) {
  if (!panel_.isBuilt()) return;
  if (key == ConstGang::gangWhole) {  // the leader has raised its level
    if (!desk_.rules()["lvlUpCheck"].toBool())
      desk_.game.AddMsg(desk_.text("levelUpTip", "恭喜大王您的帮派升级成功"));
    return init(Information);
  }
  if (key == ConstGang::gangDetailInfoList) {
    refreshDetailUi();
    return refreshGangInfoUi();
  }
  if (key == ConstGang::gangMemberList) members_->refresh();
  refreshDetailUi();
}

void GangDetail::Renew() {
  const auto show = [this] {
    if (!panel_.isBuilt()) return;
    const Value tab = desk_.maker.CallItemFun(panel_.module(), "MainSelectTab", "GetSelectTab");
    if (tab.toInt() == NewsLines) refreshGangInfoUi();
    members_->refresh();
    refreshDetailUi();
    ShowBadge(tab.toInt() == NewsLines ? 0 : desk_.own->getNowGangApplyNum());
  };
  desk_.own->Renew(desk_.gangId(), {this, show});
}

// ---- Tabs

void GangDetail::SelectTab(int tab) {
  desk_.maker.CallItemFun(panel_.module(), "MainSelectTab", "SetSelectTab", {tab});
  changeTabCallBack("", tab);
}

void GangDetail::changeTabCallBack(const std::string&, int tab) {
  HideWholeText();
  if (tab == Information) refreshDetailUi();
  if (tab == Activities) refreshActiveUi();
  if (tab != NewsLines) return;
  ShowBadge(0);
  refreshGangInfoUi();
}

void GangDetail::OnTouch(const ui::ItemTouch& touch) {
  if (touch.type == SLMouseEvent::TYPE_UP || touch.type == SLMouseEvent::TYPE_UP_OUT)
    HideWholeText();
  if ((newsList_ && newsList_->OnTouch(touch)) || touch.type != SLMouseEvent::TYPE_CLICK) return;
  touch.key == kActivities ? OnActivity(touch) : OnButton(touch.key);
}

void GangDetail::OnButton(Text key) {
  static constexpr std::pair<std::string_view, void (GangDetail::*)()> kButtons[] = {
      {"refreshBt", &GangDetail::AskForPicture},    {"gangPicBack", &GangDetail::AskForPicture},
      {"name_change", &GangDetail::AskForName},     {"pen", &GangDetail::AskForName},
      {"noticeTextEvent", &GangDetail::AskForText}, {"noticePen", &GangDetail::AskForText},
      {"Btn_ganglvUp", &GangDetail::RaiseLevel},    {"Btn_welfare", &GangDetail::GiveWelfare},
      {"Btn_email", &GangDetail::WriteToAll}};
  for (const auto& [name, act] : kButtons) {
    if (name == key) return (this->*act)();
  }
  if (key == "help") return desk_.game.ShowHelp(31);
  if (key == "Btn_memberList") return members_->init();
  if (key == "Btn_gangList") return wantsAllGuilds();
  if (key == "Btn_notice" || key == "Btn_declaration") {
    showsDeclaration_ = key == "Btn_declaration";
    return refreshDetailInfo();
  }
  if (key == "close") {
    closing_ = true;
    panel_.Hide();
  }
}

// ---- Information

void GangDetail::refreshDetailUi() {
  const int level = all()["level"].toInt();
  constexpr ui::Panel::Line kName{.top = 41, .width = 236, .letters = 46};  // up to the pen
  panel_.SetLine("gang_name", all()["name"].textOr(""), kName);
  constexpr ui::Panel::Line kLeader{.top = 170, .width = 196, .letters = 28};
  panel_.SetLine("masterName", all()["mastname"].textOr(""), kLeader);
  const std::string room = desk_.rules()["totleNum"][level].textOr("?");
  panel_.Set("memberNumText", {{"text", all()["num"].textOr("0") + "/" + room}});
  panel_.Set("contributionNumText", {{"text", std::to_string(desk_.own->contribution())}});
  panel_.Set("gangPic", {{"url", desk_.own->getGangPic()}});
  ShowExperience("levelNumText", "jingyantiaolv", "exp");
  ShowExperience("levelNumText2", "jingyantiaolv2", "exp2");
  for (const Value& item : data()["detailInfoCfg"]["refreshArr"].items()) {
    panel_.Set(item["key"].text(), {{"visible", desk_.own->isOfficer()}});
  }
  refreshDetailInfo();
}

// Experience gathers until the leader raises the level; the bar ends at its frame.
void GangDetail::ShowExperience(Text levelKey, Text fill, Text label) {
  constexpr double kWhole = 165;
  const int level = all()["level"].toInt();
  const double owned = desk_.own->data()["sel"]["exp"].numberOr(0);
  const double needed = desk_.rules()["expArr"][level].numberOr(0);
  const double share = needed > 0 ? std::clamp(owned / needed, 0.0, 1.0) : 1;
  panel_.Set(levelKey, {{"text", std::to_string(level + 1) + "级"}});
  panel_.Set(fill, {{"width", std::max(kWhole * share, 1.0)}, {"visible", share > 0}});
  panel_.Set(label, {{"text", base::NumberToText(owned) + "/" + base::NumberToText(needed)}});
}

// The chosen tag hangs lower.
void GangDetail::refreshDetailInfo() {
  const Value& text = showsDeclaration_ ? all()["info"] : desk_.own->data()["sel"]["tip"];
  panel_.Set("noticeText", {{"text", text.textOr("")}});
  panel_.Set("noticeArea", {{"resetScroll", true}});
  const Value& places = data()["noticeTags"];
  for (const Text key : {"Btn_notice", "notice", "Btn_declaration", "declaration"}) {
    const bool isChosen = (key.find("eclaration") != key.npos) == showsDeclaration_;
    const Value& place = places[isChosen ? "chosen" : "other"];
    const Value& y = place[key.starts_with("Btn_") ? "tag" : "word"];
    panel_.Set(key, {{"alpha", place["alpha"]}, {"y", y}});
  }
}

void GangDetail::ShowBadge(int count) {
  const int shown = desk_.own->isOfficer() ? count : 0;
  panel_.Set("applyBadge", {{"visible", shown > 0}});
  panel_.Set("applyNum", {{"text", std::to_string(shown)}, {"visible", shown > 0}});
}

// ---- Activities

void GangDetail::refreshActiveUi() {
  panel_.Set("noneActive", {{"visible", false}});
  const auto show = [this](const Value& activities) {
    activities_ = activities;
    panel_.Set("noneActive", {{"visible", activities.size() == 0}});
    if (!activityList_) activityList_ = MakeRef<platform::draw2d::Container>();
    for (std::size_t i = 0; i < activities.size(); ++i) AddActivity(int(i), activities[i]);
    desk_.maker.AddItemToModule(
        ui::Modules::ChildName(panel_.module(), "activities"), activityList_,
        Value::Record({{"key", kActivities}, {"noResetBase", true}, {"event", true}}),
        "child_activity");
  };
  desk_.own->getGangActiveData({this, show});
}

void GangDetail::AddActivity(int place, const Value& activity) {
  const Value& config = data()["activeBarConfig"];
  if (place >= int(activityRows_.size())) {
    const auto row = MakeRef<Piece>(desk_.maker, "gangActiveBarInfo", config);
    row->SetY(config["spaceH"].toNumber() * place);
    activityRows_.push_back(row);
    activityList_->Add(row);
  }
  const int openLevel = activity["openLevel"].toInt();
  const bool isOpenNow = all()["level"].toInt() + 1 >= openLevel;
  const bool hasBoth = activity["leftFlag"].toBool() && activity["rightFlag"].toBool();
  activityRows_[std::size_t(place)]->Fill([&](Text key, Value entry) {
    if (key == "activeName") {
      entry.Set("url", activity["url"].textOr(""));
      for (const char* side : {"width", "height"}) {
        if (activity[side].toNumber() > 0) entry.Set(side, activity[side]);
      }
    }
    if (key == "activeBasicInfo") entry.Set("text", activity["info"].textOr(""));
    const bool isLeft = key.starts_with("left"), isRight = key.starts_with("right");
    if (isLeft || isRight) {
      const std::string flag = isLeft ? "leftFlag" : "rightFlag";
      const bool isShown = isOpenNow && activity[flag].toBool();
      entry.Set("visible", isShown);
      if (key != flag)
        entry.Set("y", config["buttonY"][!hasBoth ? "alone" : isLeft ? "upper" : "lower"]);
      if (isShown && key == flag) Letter(entry, activity);
    }
    if (key == "activeBasicDes") {
      const std::string level = desk_.texts()["openLevelCfg"][openLevel - 1].textOr("");
      entry.Set("text", base::ReplaceFirst(desk_.text("openActiveTip"), "@level@", level));
      entry.Set("visible", !isOpenNow);
    }
  });
}

// What stands on a button: one of our pictures, else one that is on this device, else "ok".
void GangDetail::Letter(Value label, const Value& activity) {
  const std::string flag = label["key"].toText();
  const bool isOurs = desk_.maker.fun.GetTexture(activity[flag].text()) != nullptr;
  const auto path = base::SafePath::Parse(activity[flag + "url"].textOr(""));
  if (isOurs || !path || !desk_.game.ground.files.Exists(path->text())) {
    label.Set("className", isOurs ? activity[flag] : Value("ok_g"));
    return;
  }
  label.Set("url", path->text());
  label.Set("width", activity[flag + "width"]);
  label.Set("height", activity[flag + "height"]);
}

void GangDetail::OnActivity(const ui::ItemTouch& touch) {
  const auto at = ui::PlaceOn(*activityList_, desk_.maker, touch.x, touch.y);
  const auto row = std::ranges::find_if(activityRows_, [&](const auto& each) {
    return each->Bounds(activityList_.get()).Contains(at);
  });
  if (row == activityRows_.end()) return;
  const Value activity = activities_[row - activityRows_.begin()];
  const int limit = activity["limit"].toInt();
  const Value& count = desk_.gang()[activity["activeName"].textOr("")];
  if (limit > 0 && count.toInt() >= limit) {
    return desk_.game.AddMsg("今天参加该活动的次数已经达到上限~明天再来吧~");
  }
  const Value& event = (*row)->IsHit("rightBtn", touch)  ? activity["rightEvent"]
                       : (*row)->IsHit("leftBtn", touch) ? activity["leftEvent"]
                                                         : Value::None();
  const Value goal = activity["activeId"];
  if (event.text() == "enterWar") {
    return OpenActivity(desk_.game, goal.textOr(""));
  }
  if (event.text() != "enterActive") return;
  if (!goal.isRecord()) return desk_.game.AddMsg(desk_.text("noNickNameTip"));
  closing_ = true;
  panel_.Hide();
  desk_.game.ShowCallCbUI(goal["name"].textOr(""), goal["data"].Clone());
}

// ---- News

// For officers with those who have asked to be let in since the guild was opened.
void GangDetail::refreshGangInfoUi() {
  const auto ask = [this] { desk_.own->getInfoData({this, &GangDetail::ShowNews}); };
  desk_.own->getMyGangData(desk_.gangId(), {this, ask}, desk_.own->isOfficer());
}

void GangDetail::ShowNews(const std::vector<News>& news) {
  news_ = news;
  const Value& grid = data()["infoConfig"];
  newsList_->Show({.columns = 1,
                   .stepX = grid["width"].toNumber(),
                   .stepY = grid["spaceH"].toNumber(),
                   .showWidth = grid["width"].toNumber(),
                   .showHeight = grid["showH"].toNumber()},
                  int(news_.size()));
}

void GangDetail::FillNews(Piece& row, const News& news) {
  const Value& colours = data()["infoConfig"]["colorConfig"];
  row.Fill([&](Text key, Value entry) {
    if (key == "timeText") entry.Set("text", news.time);
    if (key != "infoText") return;
    entry.Set("color", colours[news.applicant.empty() ? "normal" : "special"]);
    entry.Set("text", news.shown);
  });
}

// An application opens; of a line that was cut the whole is shown until the next touch.
void GangDetail::OnNews(int place) {
  const News& news = news_[std::size_t(place)];
  if (!news.applicant.empty()) return application_->init(news);
  if (news.shown == news.text) return;
  panel_.Set("wholeText", {{"text", news.text}, {"fontSize", SizeOfWhole(news.text)}});
  panel_.Set("wholeTextBack", {{"height", "@wholeText.height@+32"}});
  panel_.Set("wholeTextFrame", {{"visible", true}, {"y", "358-@wholeText.height@"}});
}

void GangDetail::HideWholeText() { panel_.Set("wholeTextFrame", {{"visible", false}}); }

}  // namespace guild
