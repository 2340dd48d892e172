// we_chat_share.h
// Shares a link with a title, a description and a small picture. Each share is answered once; a new
// one ends the one before it, which then counts as failed.
#pragma once

#include <functional>
#include <string>

#include "device/sharing/wx_chat_fly_sdk_android.h"

namespace device {

class WeChatShare : public base::Counted {
 public:
  enum Scene { SHARE_TYPE_FRIENDS, SHARE_TYPE_CIRCLE, SHARE_TYPE_KEEP };  // chat, timeline, kept
  enum Result {
    RESULT_SUCCESS = 1,
    RESULT_ERROR_NOMAL = -1,  // down to -5: the service's own answers
    RESULT_ERROR_USR_CANCEL = -2,
    RESULT_ERROR_SEND_FAIL = -3,
    RESULT_ERROR_AUTH_DENY = -4,
    RESULT_ERROR_UNSUPPORT = -5,
    RESULT_NOT_SUPPORTED = -101,  // no way to share here
    RESULT_ERROR = -102,          // refused
  };
  using Picture = WxChatFlySDKAndroid::Picture;

  WeChatShare(const platform::app::DeviceFacts& facts,
              const platform::native::Extensions& extensions);

  // The build's own id at the service, from the operator's configuration. Without one a share only
  // calls `onNoAppId`, which tells the player.
  std::string weChatId;
  std::function<void()> onNoAppId;

  // Some store channels share by themselves; their build fills this. It answers whether it worked.
  using Answer = base::Callback<bool>;
  std::function<void(std::string_view title, std::string_view description, Answer)> shareByChannel;

  // Without a picture the link goes alone.
  void Share(std::string_view title, std::string_view shareUrl, std::string_view description,
             const Picture& shareBmd, base::Callback<int> shareCallBack,
             int scene = SHARE_TYPE_CIRCLE);

 private:
  struct Link;
  void Send(const Link& link);
  void SendOnIos(const Link& link);
  void SendOnAndroid(const Link& link);
  void Await(base::Dispatcher& wrapper, bool sent);
  void OnStatus(base::Event& event);
  // Answers the share under way; the next one takes its place.
  void Finish(int result, base::Callback<int> next = {});

  const platform::app::DeviceFacts& facts_;
  base::Ref<platform::native::Extension> ios_;
  WxChatFlySDKAndroid android_;
  int share_ = 0;  // counts them
  base::Callback<int> answer_;
  base::Handle<> waiting_;
};

}  // namespace device
