// orupubfun.h
// The device's general extension: memory, phone status, notifications, alarms, the store's page.
// Operations with a platform answer "notSupport" elsewhere, and the extension's error text when it
// fails. The others throw where there is no extension.
//
// Everything the extension reports is dispatched as "change" and as its own "status"; the answer of
// `textFieldAlert` also as "oru_textFieldAlertEvent", its data the answer's text.
#pragma once

#include "platform/app/device.h"
#include "platform/native/extension.h"

namespace device {

class orupubfun : public base::Dispatcher {
 public:
  static constexpr const char* NET_WIFI = "ReachableViaWiFi";
  static constexpr const char* NET_3G = "ReachableViaWWAN";
  static constexpr const char* NET_NO = "NotReachable";
  static constexpr const char* FLAG_AUTO_CANCLE = "FLAG_AUTO_CANCLE";  // goes when tapped
  static constexpr const char* FLAG_NO_CLEAR = "FLAG_NO_CLEAR";
  static constexpr const char* ORUPUB_TEXTALERTEVENT = "textAlertCallBack";
  static constexpr int kIcon = 2130837507;  // of the application's package
  enum Identifier { ANDROID_ID, ANDROID_MACADDRESS, ANDROID_SERIALNUM, ANDROID_IMSIS };

  orupubfun(const platform::app::DeviceFacts& facts,
            const platform::native::Extensions& extensions);

  bool isSupportIOS() const { return facts_.ios(); }
  bool isSupportAndroid() const { return facts_.android(); }
  bool isSupported() const { return facts_.phone(); }

  // On iOS; null, and the answer comes as an event.
  base::Value textFieldAlert(std::string_view title, std::string_view message = "",
                             std::string_view cancleButton = "确定",
                             std::string_view otherButton = "取消");

  // On Android.
  std::string moveToBack();
  std::string getNetWorkInf();
  std::string getCpuInfo();
  std::string getSystemMemory();  // JSON: "totalMemory", "availMemory" in megabytes
  std::string getSDCardInfo();
  std::string showGame(int time, std::string_view appID);
  std::string loadFile(std::string_view fileName, int size);
  std::string showNotification(std::string_view notify, std::string_view title,
                               std::string_view content, int notifyId,
                               std::string_view auto_cancle = FLAG_AUTO_CANCLE, int icon = kIcon);
  std::string clearNotification(int notifyId);
  // `time` in milliseconds from now.
  std::string alarmNotify(int time, std::string_view notify, std::string_view title,
                          std::string_view content, int notifyId, std::string_view appId,
                          std::string_view auto_cancle = FLAG_AUTO_CANCLE, int icon = kIcon);
  std::string ClearlarmNotify(int notifyId = 0);
  std::string setSceenMode(std::string_view mode);

  // Wherever the extension is.
  std::string setNetworkListener();
  std::string installApk(std::string_view filePath);
  std::string unInstallApk(std::string_view appId);
  std::string getAndroidAddress();
  std::string getAndroidID(Identifier type);
  std::string getApkInfo();
  std::string sendApp();
  std::string getPhoneStatus();  // JSON: "MODEL"
  std::string gotoShop(std::string_view appStoreId = "");

  // The last status, as text.
  const std::string& type() const { return type_; }

 private:
  using Arguments = std::initializer_list<base::Value>;
  std::string Call(const char* function, Arguments arguments = {});
  std::string AskAndroid(const char* function, Arguments arguments = {});
  std::string TellAndroid(const char* function, Arguments arguments = {});
  void OnStatus(base::Event& event);

  const platform::app::DeviceFacts& facts_;
  base::Ref<platform::native::Extension> extension_;
  std::string type_;
};

}  // namespace device
