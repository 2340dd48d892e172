// picture_use.h
// The one picture by address that a widget shows at a time. Its use is given back with the next one
// and at the end; an answer that comes later than that is not heard.
#pragma once

#include <string>

#include "ui/pictures/sl_load_manager.h"
#include "ui/sl_ui_maker.h"

namespace ui {

class PictureUse {
 public:
  explicit PictureUse(SLUIMaker& maker) : maker_(&maker) {}
  ~PictureUse() { Drop(); }
  PictureUse(const PictureUse&) = delete;
  PictureUse& operator=(const PictureUse&) = delete;

  // `owner` is the widget that holds this. The answer may come inside the call.
  void Load(base::Counted* owner, const std::string& url, SLLoadManager::Answer answer);
  void Drop();

 private:
  base::Weak<SLUIMaker> maker_;  // at the program's end it may go first
  std::string url_;              // empty: none
  int request_ = 0;
};

}  // namespace ui
