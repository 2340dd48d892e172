/*
 * Drives a share through two scripted native extensions, one for iOS and one for Android, and
 * checks both ends of it. The arguments of the native send call land in `sent`, and the numbers
 * handed back to the caller land in `results`. A share stays open until a status event, a newer
 * share or an error ends it, so the tests send those events by hand and read the results after
 * each step. The last test covers the helper that decodes XML files and writes thumbnails.
 */
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "device/sharing/file_utils.h"
#include "device/sharing/we_chat_share.h"
#include "platform/native/scripted_extension.h"
#include "tests/support/errors.h"

namespace device {
namespace {

using platform::draw2d::Bitmap;
using platform::native::ScriptedExtension;

struct ShareTest : testing::Test {
  base::ManualClock clock;
  base::Time time{clock};
  platform::app::DeviceFacts facts;
  platform::native::Extensions extensions;
  base::Ref<ScriptedExtension> ios = base::MakeRef<ScriptedExtension>(
      time.timers, base::ParseJson(R"({"functions": {"isSupported": {"answer": true}}})"));
  base::Ref<ScriptedExtension> android = base::MakeRef<ScriptedExtension>(
      time.timers, base::ParseJson(R"({"functions": {"wxChatInit": {"answer": true}}})"));
  std::vector<base::Value> sent;
  std::vector<int> results;

  ShareTest() {
    extensions.Add("com.oru.ane.wxChatSDK.WxChatFlySDK", ios);
    extensions.Add("com.oru.ane.wxANE", android);
    const auto send = base::Value::FunctionOf([this](std::span<const base::Value> arguments) {
      sent.assign(arguments.begin(), arguments.end());
      return true;
    });
    for (const auto& extension : {ios, android}) {
      // Set has to reach the script itself, so this value must refer to the same record and not to
      // a copy.
      base::Value functions = extension->script["functions"];
      functions.Set("sendLinkContentWithBitmapData", base::Value::Record({{"answer", send}}));
    }
  }
  base::Callback<int> Note() {
    return [this](int result) { results.push_back(result); };
  }
  void Share(WeChatShare& share, const base::Ref<Bitmap>& picture = {}) {
    share.Share("Title", "https://a.example", "Text", picture, Note());
  }
  // Empties the list as it reads it, so each check sees only what came since the one before.
  std::vector<int> Heard() { return std::exchange(results, {}); }
};
using Results = std::vector<int>;

TEST_F(ShareTest, NeedsAnIdAndAPhone) {
  WeChatShare share(facts, extensions);
  int told = 0;
  share.onNoAppId = [&] { ++told; };
  Share(share);
  EXPECT_EQ(told, 1);
  // Without an id only onNoAppId is called. The callback of the share stays unanswered.
  EXPECT_EQ(Heard(), Results{});
  share.weChatId = "wx0123456789abcdef";
  Share(share);
  EXPECT_EQ(Heard(), Results{WeChatShare::RESULT_NOT_SUPPORTED});
}

TEST_F(ShareTest, EachShareIsAnsweredOnce) {
  facts.platform = "ios";
  WeChatShare share(facts, extensions);
  share.weChatId = "wx0123456789abcdef";
  for (const auto& [code, level, result] : {std::tuple{"WxChatonResqEvent", "0", 1},
                                            {"WxChatonResqEvent", "-2", -2},
                                            {"WxChatonResqEvent", "what", -102},
                                            {"WxChatonResqEvent", "", -102},
                                            {"other", "0", -102}}) {
    Share(share);
    ios->Status(code, level);
    // The share is over by now, so this success must add no second result.
    ios->Status(code, "0");
    EXPECT_EQ(Heard(), Results{result}) << code << " " << level;
  }
  EXPECT_TRUE(sent[3].isNull());  // no picture
  EXPECT_EQ(sent[4].toInt(), 1);

  Share(share);
  Share(share);  // the first one is over
  // The second share ends the first with -102 inside the call and then waits for its own status.
  EXPECT_EQ(Heard(), Results{-102});
  ios->Status("WxChatonResqEvent", "0");
  EXPECT_EQ(Heard(), Results{1});

  // Who hears of a failure may try again at once: the last one wins.
  share.Share("Title", "https://a.example", "Text", {}, [&](int) { Share(share); });
  // Two shares now report to Note, this one and the one begun from the failed callback. One gets
  // -102, the other stays open for the status below.
  Share(share);
  EXPECT_EQ(Heard(), Results{-102});
  ios->Status("WxChatonResqEvent", "0");
  EXPECT_EQ(Heard(), Results{1});

  const ReportedErrors errors;
  ios->script = base::ParseJson(R"({"functions": {"wxChatinit": {"error": "not installed"}}})");
  Share(share);
  EXPECT_EQ(Heard(), Results{-101});
}

TEST_F(ShareTest, AndroidHasItsOwnColoursAndScenes) {
  facts.platform = "android";
  WeChatShare share(facts, extensions);
  share.weChatId = "wx0123456789abcdef";
  Share(share, base::MakeRef<Bitmap>(100, 50, 0xFF102030));
  const auto picture = sent[4].hostAs<Bitmap>();
  EXPECT_EQ(picture->width(), 100);  // few enough pixels
  // Red and blue change places, while alpha and green stay.
  EXPECT_EQ(picture->Get(0, 0), 0xFF302010);
  // Android takes one argument more before the picture, so picture and scene are at 4 and 5, not
  // at 3 and 4 as on iOS.
  EXPECT_EQ(sent[5].toInt(), 0);

  Share(share, base::MakeRef<Bitmap>(200, 100, 0xFF102030));
  EXPECT_EQ(sent[4].hostAs<Bitmap>()->width(), 85);
  EXPECT_EQ(sent[4].hostAs<Bitmap>()->height(), 42);

  WeChatShare::Answer answer;
  share.shareByChannel = [&](std::string_view, std::string_view, WeChatShare::Answer given) {
    answer = std::move(given);
  };
  Share(share);
  // Drops what the earlier shares were told when later ones ended them.
  Heard();
  answer(true);
  answer(true);
  EXPECT_EQ(Heard(), Results{1});
}

TEST_F(ShareTest, FilesOfOtherLanguagesAreRead) {
  platform::storage::Files files(time);
  // These two bytes are one character in GBK. They are not valid UTF-8, as C4 would need a second
  // byte from 80 to BF, so the forced reading below fails.
  files.storage().Write("a.xml", std::string_view("<a n=\"\xC4\xE3\"/>"));
  FileUtils utils(files);
  EXPECT_EQ(utils.readXml("a.xml")->attribute("n").textOr(""), "你");
  EXPECT_FALSE(utils.readXml("a.xml", "utf-8"));

  const auto path = utils.writeBitmapDataToLocal(
      base::MakeRef<Bitmap>(300, 100), {.isThumb = true, .limitWidth = 150, .limitHeight = 150});
  EXPECT_TRUE(path.ends_with("res/wxChat/wxChatShareThumb.jpg")) << path;
}

}  // namespace
}  // namespace device
