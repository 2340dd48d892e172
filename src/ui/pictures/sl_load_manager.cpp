#include "ui/pictures/sl_load_manager.h"

namespace ui {

void SLLoadManager::LoadPic(const std::string& url, const Answer& answer, const std::string&) {
  answer({}, "no picture at " + url);
}

void SLLoadManager::BackPic(const std::string&) {}

}  // namespace ui
