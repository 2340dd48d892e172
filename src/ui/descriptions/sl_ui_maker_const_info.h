// sl_ui_maker_const_info.h
// What the user interface goes by, read where it stands: nobody sets anything here.
#pragma once

#include <string>

namespace core {
struct Ground;
}

namespace ui {

class SLUIMakerConstInfo {
 public:
  explicit SLUIMakerConstInfo(core::Ground& ground) : ground_(ground) {}

  // Stands before addresses that are not absolute: the chosen line of the server.
  std::string serverPrefix() const;
  std::string GetFullNetURL(const std::string& url) const;
  const std::string& PLATFORM_CURRENT() const;  // "ios", "android" or "pc"
  // Off on weak devices, and when the player wants it so: everything jumps to its end.
  bool switch_tween() const;

 private:
  core::Ground& ground_;
};

}  // namespace ui
