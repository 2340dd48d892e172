#include "device/system/orupubfun.h"

#include <stdexcept>

namespace device {
namespace {

constexpr const char* kNotSupported = "notSupport";

// What a failed call says is its answer.
template <class Call>
std::string TextOf(Call&& call) {
  try {
    return call();
  } catch (const std::exception& error) {
    return error.what();
  }
}

}  // namespace

orupubfun::orupubfun(const platform::app::DeviceFacts& facts,
                     const platform::native::Extensions& extensions)
    : facts_(facts) {
  if (isSupported()) extension_ = extensions.Find("com.oru.ane.orupubfun");
  if (extension_) extension_->Listen("status", {this, &orupubfun::OnStatus});
}

std::string orupubfun::Call(const char* function, Arguments arguments) {
  if (!extension_) throw std::runtime_error("this device has no services");
  return extension_->Call(function, arguments).textOr("");
}

std::string orupubfun::AskAndroid(const char* function, Arguments arguments) {
  if (!isSupportAndroid()) return kNotSupported;
  return TextOf([&] { return Call(function, arguments); });
}

std::string orupubfun::TellAndroid(const char* function, Arguments arguments) {
  if (!isSupportAndroid()) return kNotSupported;
  return TextOf([&] {
    Call(function, arguments);
    return std::string();
  });
}

base::Value orupubfun::textFieldAlert(std::string_view title, std::string_view message,
                                      std::string_view cancleButton, std::string_view otherButton) {
  if (!isSupportIOS()) return kNotSupported;
  const std::string error = TextOf([&] {
    Call("showFieldAlert", {title, message, cancleButton, otherButton});
    return std::string();
  });
  return error.empty() ? base::Value(nullptr) : base::Value(error);
}

std::string orupubfun::moveToBack() { return TellAndroid("oruMoveToBack"); }
std::string orupubfun::getNetWorkInf() { return AskAndroid("oruCheckNetWork"); }
std::string orupubfun::getCpuInfo() { return AskAndroid("oruGetCpuInfo"); }
std::string orupubfun::getSystemMemory() { return AskAndroid("oruGetSystemMemory"); }
std::string orupubfun::getSDCardInfo() { return AskAndroid("oruGetSDCardInfo"); }

std::string orupubfun::showGame(int time, std::string_view appID) {
  return TellAndroid("oruShowGame", {time, appID});
}

std::string orupubfun::loadFile(std::string_view fileName, int size) {
  return TellAndroid("oruLoadFile", {fileName, size});
}

std::string orupubfun::showNotification(std::string_view notify, std::string_view title,
                                        std::string_view content, int notifyId,
                                        std::string_view auto_cancle, int icon) {
  return TellAndroid("oruShowNotification", {notify, title, content, notifyId, auto_cancle, icon});
}

std::string orupubfun::clearNotification(int notifyId) {
  return TellAndroid("oruClearNotification", {notifyId});
}

std::string orupubfun::alarmNotify(int time, std::string_view notify, std::string_view title,
                                   std::string_view content, int notifyId, std::string_view appId,
                                   std::string_view auto_cancle, int icon) {
  return TellAndroid("oruAlarmNotify",
                     {time, notify, title, content, notifyId, appId, auto_cancle, icon});
}

std::string orupubfun::ClearlarmNotify(int notifyId) {
  return TellAndroid("oruClearAlarmNotify", {notifyId});
}

std::string orupubfun::setSceenMode(std::string_view) {
  return isSupportAndroid() ? Call("oruSetSceenMode") : kNotSupported;
}

std::string orupubfun::setNetworkListener() { return Call("oruNetworkChangeInit"); }
std::string orupubfun::installApk(std::string_view path) { return Call("installApk", {path}); }
std::string orupubfun::unInstallApk(std::string_view appId) {
  return Call("unInstallApk", {appId});
}
std::string orupubfun::getAndroidAddress() { return Call("getAndroidAddress"); }
std::string orupubfun::getAndroidID(Identifier type) {
  return Call("getAndroidID", {static_cast<int>(type)});
}
std::string orupubfun::getApkInfo() { return Call("getApkInfo"); }
std::string orupubfun::sendApp() { return Call("sendApp"); }
std::string orupubfun::getPhoneStatus() { return Call("getPhoneStatus"); }
std::string orupubfun::gotoShop(std::string_view id) { return Call("gotoShop", {id}); }

void orupubfun::OnStatus(base::Event& event) {
  auto status = static_cast<platform::native::StatusEvent&>(event);  // a copy: sent on from here
  type_ = "e.code:" + status.code + "  e.level:" + status.level;
  Dispatch("change");
  Dispatch(status);
  if (status.code == ORUPUB_TEXTALERTEVENT) Dispatch("oru_textFieldAlertEvent", status.level);
}

}  // namespace device
