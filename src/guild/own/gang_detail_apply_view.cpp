#include "guild/own/gang_detail_apply_view.h"

namespace guild {

GangDetailApplyView::GangDetailApplyView(Desk& desk)
    : Panel(desk, ConstGang::gangDetailApply, "res/cfg/configGangDetailApply.cfg") {}

void GangDetailApplyView::init(const News& application) {
  release();
  application_ = application;
  Open();
}

void GangDetailApplyView::OnBuilt() {
  const std::string uid = application_.applicant;
  SetText("IDtext", "ID:" + uid);
  SetText("userName", application_.name);
  SetText("messegeText",
          application_.words.empty() ? desk_.text("defaultJoinGangTxt") : application_.words);
  // Slow answers for one applicant are not for the next.
  const auto isHis = [this, uid] { return isOpen() && application_.applicant == uid; };
  desk_.own->getOneMemberHeadPic(uid, {this, [this, isHis](const std::string& url) {
                                         if (isHis()) Set("headPic", {{"url", url}});
                                       }});
  desk_.own->getGangMemberDetailed(uid, {this, [this, isHis](const Value& details) {
    if (!isHis()) return;
    SetText("loginDaysText", std::to_string(details["days"].intOr(1)) + "天");
    SetText("recordText", std::to_string(details["now_g"].toInt() + 1) + "-" +
                              std::to_string(details["now_i"].toInt() + 1));
  }});
}

void GangDetailApplyView::OnTouch(const ui::ItemTouch& touch) {
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  const bool isWelcome = touch.key == "acceptBtn";
  if (isWelcome || touch.key == "refuseBtn") {
    desk_.Send(ConstGang::cmdTypeProcessingApplication,
               {{"auid", application_.applicant}, {"dt", isWelcome ? "0" : "1"}});
  }
  release();
}

}  // namespace guild
