#include "device/sharing/wx_chat_fly_sdk_android.h"

#include "base/text/text.h"

namespace device {
namespace {

bool IsPng(std::string_view name) {
  return name.find(".png") != name.npos || name.find(".PNG") != name.npos;
}

std::string WithoutEnding(std::string_view name) {
  for (const char* ending : {".jpg", ".JPG", ".png", ".PNG"}) {
    if (name.find(ending) != name.npos) return base::ReplaceFirst(name, ending, "");
  }
  return std::string(name);
}

}  // namespace

WxChatFlySDKAndroid::WxChatFlySDKAndroid(const platform::app::DeviceFacts& facts,
                                         const platform::native::Extensions& extensions) {
  if (facts.android()) extension_ = extensions.Find(Context_ID);
  if (extension_) extension_->Listen("status", {this, &WxChatFlySDKAndroid::OnStatus});
}

bool WxChatFlySDKAndroid::Call(const char* function, std::initializer_list<base::Value> arguments) {
  return extension_ && extension_->Call(function, arguments).toBool();
}

void WxChatFlySDKAndroid::OnStatus(base::Event& event) {
  auto status = static_cast<platform::native::StatusEvent&>(event);  // a copy: sent on from here
  Dispatch(status);
}

bool WxChatFlySDKAndroid::wxChatinit(Text pwxappKey) {
  wxappKey_ = pwxappKey;
  return Call("wxChatInit", {wxappKey_});
}

bool WxChatFlySDKAndroid::isWXAppInstalled() { return Call("isWXAppInstalled", {wxappKey_}); }
bool WxChatFlySDKAndroid::openWXApp() { return Call("openWx", {wxappKey_}); }

bool WxChatFlySDKAndroid::sendTextContent(Text text, bool bText, int scene) {
  return Call("sendTextContent", {wxappKey_, text, bText, scene});
}

bool WxChatFlySDKAndroid::sendImageContent(Text imageThumbPath, Text imageName, Text text,
                                           int scene, bool isThumbImageAbsolute,
                                           bool isImageAbsolute) {
  const std::string name = isImageAbsolute ? std::string(imageName) : WithoutEnding(imageName);
  return Call("sendImageContent", {imageThumbPath, name, IsPng(imageName) ? "png" : "jpg", text,
                                   scene, isThumbImageAbsolute, isImageAbsolute});
}

bool WxChatFlySDKAndroid::sendImageContentWithBitmapData(const Picture& imagethumb,
                                                         const Picture& image, int scene,
                                                         double thumb1, double thumbNum2) {
  return Call("sendImageContentWithBitmapData", {imagethumb, image, scene, thumb1, thumbNum2});
}

bool WxChatFlySDKAndroid::sendLinkContent(Text title, Text webpageUrl, Text description,
                                          Text imageName, int scene) {
  return Call("sendLinkContent", {wxappKey_, title, webpageUrl, description, imageName, scene});
}

bool WxChatFlySDKAndroid::sendLinkContentWithBitmapData(Text title, Text webpageUrl,
                                                        Text description, const Picture& image,
                                                        int scene) {
  return Call("sendLinkContentWithBitmapData",
              {wxappKey_, title, webpageUrl, description, image, scene});
}

bool WxChatFlySDKAndroid::sendVideoContent(Text title, Text videoUrl, Text description,
                                           Text imageName, int scene) {
  return Call("sendVideoContent", {title, description, imageName, videoUrl, scene});
}

bool WxChatFlySDKAndroid::sendMusicContent(Text title, Text musicUrl, Text musicDataUrl,
                                           Text description, Text imageName, int scene) {
  return Call("sendMusicContent", {title, description, imageName, musicUrl, musicDataUrl, scene});
}

}  // namespace device
