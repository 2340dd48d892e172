// wx_chat_fly_sdk_android.h
// The sharing extension of Android. Everything answers false elsewhere; what the extension reports
// is dispatched again from here.
#pragma once

#include "platform/app/device.h"
#include "platform/draw2d/texture/bitmap.h"
#include "platform/native/extension.h"

namespace device {

class WxChatFlySDKAndroid : public base::Dispatcher {
 public:
  using Text = std::string_view;
  using Picture = base::Ref<platform::draw2d::Bitmap>;
  static constexpr const char* Context_ID = "com.oru.ane.wxANE";

  WxChatFlySDKAndroid(const platform::app::DeviceFacts& facts,
                      const platform::native::Extensions& extensions);

  bool isSupported() const { return extension_ != nullptr; }
  bool wxChatinit(Text pwxappKey);
  bool isWXAppInstalled();
  bool openWXApp();
  // The scene codes are those of the extension: here 0 is the timeline and 1 a chat.
  bool sendTextContent(Text text, bool bText = false, int scene = 0);
  bool sendImageContent(Text imageThumbPath, Text imageName, Text text = "", int scene = 0,
                        bool isThumbImageAbsolute = false, bool isImageAbsolute = false);
  bool sendImageContentWithBitmapData(const Picture& imagethumb, const Picture& image,
                                      int scene = 1, double thumb1 = 0.1, double thumbNum2 = 0.5);
  bool sendLinkContent(Text title, Text webpageUrl, Text description, Text imageName,
                       int scene = 0);
  bool sendLinkContentWithBitmapData(Text title, Text webpageUrl, Text description,
                                     const Picture& image, int scene = 0);
  bool sendVideoContent(Text title, Text videoUrl, Text description, Text imageName, int scene = 0);
  bool sendMusicContent(Text title, Text musicUrl, Text musicDataUrl, Text description,
                        Text imageName, int scene = 0);

 private:
  bool Call(const char* function, std::initializer_list<base::Value> arguments);
  void OnStatus(base::Event& event);

  base::Ref<platform::native::Extension> extension_;
  std::string wxappKey_;
};

}  // namespace device
