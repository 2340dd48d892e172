#include "shell/settings/heads/change_icon.h"

#include <cstdlib>

namespace shell {

ChangeIcon::ChangeIcon(ui::SLUIMaker& maker) : Dialog(maker, "res/cfg/IconChange.cfg") {
  cancelItem = "cancleChange";
}

void ChangeIcon::show(const std::string& present, int cost) {
  present_ = present;
  userHeadCost_ = cost;
  curUrl_.clear();
  if (!isOpen()) return Open();
  OnBuilt();
  Show();
}

void ChangeIcon::OnBuilt() {
  Set("needMoney", "text", std::to_string(std::abs(userHeadCost_)));
  Set("curIcon", "url", present_);
  Set("changeIcon", "url", curUrl_);
}

void ChangeIcon::SystemIconChange(const std::string& url, int id) {
  curUrl_ = url;
  headID_ = id;
  Set("changeIcon", "url", curUrl_);
}

void ChangeIcon::OnClick(std::string_view key) {
  constexpr std::pair<std::string_view, Answer> kAnswers[] = {{"okChange", TYPE_OK},
                                                              {"cancleChange", TYPE_CANCLE},
                                                              {"kuang_select", TYPE_SYSTEM},
                                                              {"kuang_shoot", TYPE_SHOOT}};
  for (const auto& [item, answer] : kAnswers) {
    if (key == item) return callback(answer);
  }
}

}  // namespace shell
