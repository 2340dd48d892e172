// picture_use.h
// The one picture by address that a widget shows at a time. Its use is given back with the next one
// and at the end; an answer that comes later than that is not heard.
#pragma once

#include <string>

#include "ui/pictures/sl_load_manager.h"

namespace ui {

class PictureUse {
 public:
  explicit PictureUse(SLLoadManager& pictures) : pictures_(pictures) {}
  ~PictureUse() { Drop(); }
  PictureUse(const PictureUse&) = delete;
  PictureUse& operator=(const PictureUse&) = delete;

  // `owner` is the widget that holds this. The answer may come inside the call.
  void Load(base::Counted* owner, const std::string& url, SLLoadManager::Answer answer);
  void Drop();

 private:
  SLLoadManager& pictures_;
  std::string url_;  // empty: none
  int request_ = 0;
};

}  // namespace ui
