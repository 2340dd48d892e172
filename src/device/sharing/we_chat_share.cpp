#include "device/sharing/we_chat_share.h"

#include "base/events/guarded.h"
#include "base/numbers/rounding.h"
#include "base/text/text.h"
#include "device/sharing/file_utils.h"

namespace device {
namespace {

constexpr int kThumbnail = 85;

// The picture itself when it has few enough pixels, whatever its shape.
WeChatShare::Picture Thumbnail(const WeChatShare::Picture& picture) {
  if (!picture || picture->width() * picture->height() <= kThumbnail * kThumbnail) return picture;
  return FileUtils::transformBitmap(picture, kThumbnail, kThumbnail);
}

// The extension of Android reads colours the other way round.
WeChatShare::Picture RedForBlue(const WeChatShare::Picture& picture) {
  if (!picture) return picture;
  using Channel = platform::draw2d::Bitmap::Channel;
  const platform::draw2d::Rect all{0, 0, double(picture->width()), double(picture->height())};
  const auto copy = picture->Clone();
  copy->CopyChannel(*picture, all, {}, Channel::Red, Channel::Blue);
  copy->CopyChannel(*picture, all, {}, Channel::Blue, Channel::Red);
  return copy;
}

// The service's answer: 0 is good, anything else a failure.
int ResultOf(std::string_view level) {
  const double code = base::Trim(level).empty() ? NAN : base::TextToNumber(level);
  if (std::isnan(code)) return WeChatShare::RESULT_ERROR;
  return code == 0 ? WeChatShare::RESULT_SUCCESS : base::Cut(code);
}

}  // namespace

struct WeChatShare::Link {
  std::string_view title, url, description;
  Picture picture;
  int scene;
};

WeChatShare::WeChatShare(const platform::app::DeviceFacts& facts,
                         const platform::native::Extensions& extensions)
    : facts_(facts), android_(facts, extensions) {
  if (facts.ios()) ios_ = extensions.Find("com.oru.ane.wxChatSDK.WxChatFlySDK");
}

void WeChatShare::Share(std::string_view title, std::string_view shareUrl,
                        std::string_view description, const Picture& shareBmd,
                        base::Callback<int> shareCallBack, int scene) {
  if (weChatId.empty()) {
    if (onNoAppId) onNoAppId();
    return;
  }
  const int share = ++share_;
  Finish(RESULT_ERROR, std::move(shareCallBack));
  if (share != share_) return;  // whoever heard the failure has begun another one
  const bool sent = base::Guarded("share", [&] {
    Send({title, shareUrl, description, Thumbnail(shareBmd), scene});
  });
  if (!sent) Finish(RESULT_NOT_SUPPORTED);
}

void WeChatShare::Send(const Link& link) {
  if (facts_.ios()) return SendOnIos(link);
  if (facts_.android()) return SendOnAndroid(link);
  Finish(RESULT_NOT_SUPPORTED);
}

void WeChatShare::SendOnIos(const Link& link) {
  if (ios_) ios_->Call("wxChatinit", {weChatId});
  if (!ios_ || !ios_->Call("isSupported").toBool()) return Finish(RESULT_NOT_SUPPORTED);
  Await(*ios_, ios_->Call("sendLinkContentWithBitmapData",
                          {link.title, link.url, link.description, link.picture, link.scene})
                   .toBool());
}

void WeChatShare::SendOnAndroid(const Link& link) {
  if (shareByChannel) {
    const auto answer = [this, share = share_](bool good) {
      if (share == share_) Finish(good ? RESULT_SUCCESS : RESULT_ERROR);
    };
    return shareByChannel(link.title, link.description, {this, answer});
  }
  android_.wxChatinit(weChatId);
  if (!android_.isSupported()) return Finish(RESULT_NOT_SUPPORTED);
  // Chat and timeline have each other's number there.
  const int scene = link.scene == SHARE_TYPE_FRIENDS || link.scene == SHARE_TYPE_CIRCLE
                        ? 1 - link.scene
                        : link.scene;
  Await(android_, android_.sendLinkContentWithBitmapData(link.title, link.url, link.description,
                                                         RedForBlue(link.picture), scene));
}

void WeChatShare::Await(base::Dispatcher& wrapper, bool sent) {
  if (!sent) return Finish(RESULT_ERROR);
  waiting_ = wrapper.Listen("status", {this, &WeChatShare::OnStatus});
}

void WeChatShare::OnStatus(base::Event& event) {
  const auto& status = static_cast<platform::native::StatusEvent&>(event);
  Finish(status.code == "WxChatonResqEvent" ? ResultOf(status.level) : RESULT_ERROR);
}

void WeChatShare::Finish(int result, base::Callback<int> next) {
  waiting_.Cancel();
  const auto answer = std::exchange(answer_, std::move(next));
  base::Guarded("share answer", [&] { answer(result); });
}

}  // namespace device
