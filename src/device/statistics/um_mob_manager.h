// um_mob_manager.h
// The usage statistics' extension: one function for everything, told apart by a number.
#pragma once

#include <cstdint>

#include "platform/native/extension.h"

namespace device {

class UMMobClickAne {
 public:
  enum UpdateMode { UPDATE, FORCE_UPDATE, SILENT_UPDATE };

  explicit UMMobClickAne(const platform::native::Extensions& extensions)
      : extension_(extensions.Find("ane.ios.UMMobClickAne")) {}

  // Without the extension these do nothing.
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

class UMMobManager {
 public:
  explicit UMMobManager(const platform::native::Extensions& extensions) : ane_(extensions) {}

  using Text = std::string_view;
  void startWithAppkey(Text key) { ane_.UMMobClick_CallFun(1, key); }
  void updateOnlineConfig() { ane_.UMMobClick_CallFun(2); }
  void setLogSendInterval(double seconds = 10) { ane_.UMMobClick_CallFun(3, seconds); }
  void beginEvent(Text id) { ane_.UMMobClick_CallFun(4, id); }
  void endEvent(Text id) { ane_.UMMobClick_CallFun(5, id); }
  void startWithAppkeyAndChannelId(Text key, Text channel) {
    ane_.UMMobClick_CallFun(6, key, channel);
  }
  void beginLogPageView(Text page) { ane_.UMMobClick_CallFun(7, page); }
  void endLogPageView(Text page) { ane_.UMMobClick_CallFun(8, page); }
  void startSession() { ane_.UMMobClick_CallFun(9); }
  void event(Text id) { ane_.UMMobClick_CallFun(10, id); }
  void startWithAppkeyForDebugger(Text key) { ane_.UMMobClick_CallFun(11, key); }
  void eventWithLabel(Text id, Text label) { ane_.UMMobClick_CallFun(12, id, label); }
  void eventWithAccumulation(Text id, std::uint32_t count) {
    ane_.UMMobClick_CallFun(13, id, count);
  }
  void eventWithLabelAndAccumulation(Text id, Text label, std::uint32_t count) {
    ane_.UMMobClick_CallFun(14, id, label, count);
  }
  void resume() { ane_.UMMobClick_CallFun(16); }
  void pause() { ane_.UMMobClick_CallFun(17); }

 private:
  UMMobClickAne ane_;
};

}  // namespace device
