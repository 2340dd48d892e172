// sl_load_manager.h
// Pictures by address: one texture for each, counted, and freed some time after its last user.
#pragma once

#include <string>

#include "base/events/callback.h"
#include "platform/draw2d/texture/texture.h"

namespace ui {

class SLLoadManager {
 public:
  // The texture, and why there is none: "" when all is well. May come inside the call.
  using Answer = base::Callback<const base::Ref<platform::draw2d::Texture>&, const std::string&>;

  void LoadPic(const std::string& url, const Answer& answer, const std::string& pngFormat = "bgra");
  // Each use is given back once, also one whose picture has not come yet.
  void BackPic(const std::string& url);
  void dispose() {}
};

}  // namespace ui
