// um_mob_click_ane.h
// The extension of the usage statistics. Without it these calls do nothing.
#pragma once

#include "platform/native/extension.h"

namespace device {

class UMMobClickAne {
 public:
  enum UpdateMode { UPDATE, FORCE_UPDATE, SILENT_UPDATE };

  explicit UMMobClickAne(const platform::native::Extensions& extensions)
      : extension_(extensions.Find("ane.ios.UMMobClickAne")) {}

  // One function for everything, told apart by its first number.
  void UMMobClick_CallFun(int code, const base::Value& a = nullptr, const base::Value& b = nullptr,
                          const base::Value& c = nullptr, const base::Value& d = nullptr) {
    if (extension_) extension_->Call("UMMobClickCallFun", {code, a, b, c, d});
  }
  void upDate_android(int type = UPDATE, bool onlyWifi = false, bool debug = false) {
    if (extension_) extension_->Call("uMUpdate", {type, onlyWifi, debug});
  }
  void upDate_ios(std::string_view title = "自动更新", std::string_view cancle = "取消",
                  std::string_view ok = "确定") {
    if (extension_) extension_->Call("UMUpdateForIOS", {title, cancle, ok});
  }

 private:
  base::Ref<platform::native::Extension> extension_;
};

}  // namespace device
