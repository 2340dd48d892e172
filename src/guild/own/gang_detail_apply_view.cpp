#include "guild/own/gang_detail_apply_view.h"

namespace guild {

GangDetailApplyView::GangDetailApplyView(Desk& desk)
    : desk_(desk),
      panel_(desk.maker, *this, "res/cfg/configGangDetailApply.cfg",
             std::string(ConstGang::gangDetailApply)) {
  panel_.onBuilt = {this, &GangDetailApplyView::OnBuilt};
  panel_.onTouch = {this, &GangDetailApplyView::OnTouch};
}

void GangDetailApplyView::init(const News& application) {
  release();
  application_ = application;
  desk_.OpenAbove(panel_, {this, &GangDetailApplyView::release});
}

void GangDetailApplyView::OnBuilt() {
  const std::string &uid = application_.applicant, &words = application_.words;
  panel_.Set("IDtext", {{"text", "ID:" + uid}});
  panel_.Set("userName", {{"text", application_.name}});
  panel_.Set("messegeText", {{"text", words.empty() ? desk_.text("defaultJoinGangTxt") : words}});
  // Slow answers for one applicant are not for the next.
  const auto showHead = [this](const std::string& url) { panel_.Set("headPic", {{"url", url}}); };
  desk_.own->getOneMemberHeadPic(uid, panel_.opening.Guard(showHead));
  const auto showPast = [this](const Stranger& stranger) {
    const std::string chapter = std::to_string(stranger.chapter + 1),
                      stage = std::to_string(stranger.stage + 1);
    const bool hasWon = stranger.chapter >= 0 && stranger.stage >= 0;
    panel_.Set("loginDaysText", {{"text", std::to_string(stranger.days) + "天"}});
    panel_.Set("recordText",
               {{"text", hasWon ? chapter + "-" + stage : desk_.text("noRecord", "1-1")}});
  };
  desk_.own->getGangMemberDetailed(uid, panel_.opening.Guard(showPast));
}

void GangDetailApplyView::OnTouch(const ui::ItemTouch& touch) {
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  const bool isWelcome = touch.key == "acceptBtn";
  if (isWelcome || touch.key == "refuseBtn") {
    desk_.server()->AnswerApplication(application_.applicant, isWelcome);
  }
  release();
}

}  // namespace guild
