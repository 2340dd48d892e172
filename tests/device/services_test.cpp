// The wrappers of the device's extensions: what they pass, what they answer, on each platform.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "device/reminders/push_notifications.h"
#include "device/statistics/talking_data_manager.h"
#include "device/statistics/umeng_manager.h"
#include "device/system/device_information.h"
#include "device/system/game_input_ane.h"
#include "device/system/orupubfun.h"
#include "platform/app/driver.h"
#include "platform/native/scripted_extension.h"
#include "tests/support/errors.h"

namespace device {
namespace {

using platform::native::ScriptedExtension;
using Calls = std::vector<std::string>;

// Checks the wrappers around the device's native extensions against scripted ones. Script
// registers an extension under the name by which a wrapper looks for it, answers from JSON and
// notes each call as text. A wrapper is built anew after the platform in facts is changed, and the
// noted calls show what it passed on that platform. TakeCalls empties the notes, so its place in a
// test decides which calls are compared.
struct ServicesTest : testing::Test {
  platform::app::Driver driver;
  platform::app::DeviceFacts& facts = driver.app.device.facts;
  platform::native::Extensions extensions;
  base::Random random{1};

  base::Ref<ScriptedExtension> Script(std::string_view id, std::string_view json = "{}") {
    auto extension = base::MakeRef<ScriptedExtension>(driver.time.timers, base::ParseJson(json));
    extensions.Add(id, extension);
    return extension;
  }
};

TEST_F(ServicesTest, GeneralServicesAnswerByPlatform) {
  const auto extension = Script("com.oru.ane.orupubfun", R"({"functions": {
      "oruGetSystemMemory": {"answer": "{\"totalMemory\":2048}"},
      "oruMoveToBack": {"answer": "ignored"},
      "oruGetCpuInfo": {"error": "no permission"}}})");

  // The extension is there, but on a desktop it is not asked. Some services then answer with a
  // text, while the phone's status throws.
  orupubfun desktop(facts, extensions);
  EXPECT_EQ(desktop.getSystemMemory(), "notSupport");
  EXPECT_ANY_THROW(desktop.getPhoneStatus());

  facts.platform = "android";
  orupubfun android(facts, extensions);
  EXPECT_EQ(android.getSystemMemory(), R"({"totalMemory":2048})");
  // What the extension returns here is dropped, but a failure below is handed on as the answer, in
  // its own words.
  EXPECT_EQ(android.moveToBack(), "");
  EXPECT_EQ(android.getCpuInfo(), "no permission");
  EXPECT_EQ(android.textFieldAlert("t").textOr(""), "notSupport");
  extension->TakeCalls();
  // The wrapper adds the flag and the number at the end itself; the caller gives six arguments and
  // the extension gets eight.
  android.alarmNotify(5000, "notify", "title", "content", 3, "app");
  EXPECT_EQ(extension->TakeCalls(),
            Calls{R"(oruAlarmNotify(5000,"notify","title","content",3,"app","FLAG_AUTO_CANCLE",)"
                  R"(2130837507))"});

  facts.platform = "ios";
  orupubfun ios(facts, extensions);
  Calls heard;
  // One status from the extension is told three times, under three names. Only the last carries
  // the text that was typed, so the first two add nothing to their names in the log.
  for (const char* type : {"change", "status", "oru_textFieldAlertEvent"}) {
    ios.Listen(type, [&](base::Event& event) {
      heard.push_back(event.type.text() + event.data.textOr(""));
    });
  }
  EXPECT_TRUE(ios.textFieldAlert("Name?").isNull());
  extension->Status("textAlertCallBack", "Ann");
  EXPECT_EQ(heard, (Calls{"change", "status", "oru_textFieldAlertEventAnn"}));
  // The wrapper keeps the code and level of the last status as one text.
  EXPECT_EQ(ios.type(), "e.code:textAlertCallBack  e.level:Ann");
}

TEST_F(ServicesTest, AFailedReadLeavesTheDeviceInformationInUse) {
  const ReportedErrors errors;
  const auto extension = Script("com.oru.deviceInformation", R"({"functions": {
      "getDeviceInformation_device": {"error": "busy"},
      "getIntDeviceOrientation_device": {"answer": 3}}})");
  facts.platform = "ios";
  DeviceInformation information(facts, extensions);
  // The failed read is reported and gives null. The extension is not given up for it: the next
  // question is answered.
  EXPECT_TRUE(information.getDeviceInformation().isNull());
  EXPECT_EQ(information.getIntDeviceOrientation(), 3);

  Calls networks;
  information.Listen("NetworkInfoChangeEvent",
                     [&](base::Event& event) { networks.push_back(event.data.textOr("")); });
  // The level says what kind of news it is and the code carries the network. The same network
  // twice is told once, and a status with another level is not about the network at all.
  extension->Status("NotReachable", "netWorkInfoChange");
  extension->Status("NotReachable", "netWorkInfoChange");
  extension->Status("ReachableViaWiFi", "other");
  EXPECT_EQ(networks, Calls{"NotReachable"});
  extension->TakeCalls();
  information.vibrate();
  EXPECT_EQ(extension->TakeCalls(), Calls{"VibrateDevice(0)"});
}

TEST_F(ServicesTest, RemindersAreNumberedAndCleared) {
  const auto alarms = Script("com.oru.ane.orupubfun");
  const auto notifications = Script("com.oru.ane.oruNotification");
  struct Planner {
    explicit Planner(ServicesTest& test)
        : services(test.facts, test.extensions),
          notifications(test.facts, test.extensions),
          push(test.facts, test.driver.clock, test.random, notifications, services) {}
    orupubfun services;
    OruNotification notifications;
    // Comes last because it refers to the two above it, which must exist before it and outlive it.
    PushNotifications push;
  };

  Planner desktop(*this);
  // On a desktop a reminder is accepted and gets its key, although no extension is called.
  for (int time : {120, 60, 180}) EXPECT_TRUE(desktop.push.AddPushMessage(time, "Come back"));
  EXPECT_EQ(alarms->TakeCalls(), Calls{});

  facts.platform = "android";
  Planner android(*this);
  EXPECT_EQ(alarms->TakeCalls().front(), "oruClearAlarmNotify(0)");  // of earlier runs
  // The later reminder is added first, so the badges below prove that the numbers follow the order
  // of adding and not of time: 0 for 120 seconds, 1 for 60.
  const auto later = android.push.AddPushMessage(120, "Come back");
  const auto sooner = android.push.AddPushMessage(60, "Full", "Stamina");
  EXPECT_EQ(android.push.GetPushMessage(*later)->badge, 0);
  EXPECT_EQ(android.push.GetPushMessage(*sooner)->badge, 1);
  // Seconds become milliseconds, 60 to 60000, and the title is used twice.
  EXPECT_EQ(alarms->TakeCalls().back(), R"(oruAlarmNotify(60000,"Stamina","Stamina","Full",1,"",)"
                                        R"("FLAG_AUTO_CANCLE",2130837507))");
  // 30 days are 2,592,000,000 ms, more than a signed 32-bit number can hold. The time is cut to
  // 2147483 whole seconds.
  android.push.AddPushMessage(30 * 86'400, "Come back");
  EXPECT_TRUE(alarms->TakeCalls().back().starts_with("oruAlarmNotify(2147483000,"));
  android.push.DltPushMessage();
  // Three alarms were set, and three are cleared in all: the second call finds none left.
  android.push.DltPushMessage();
  EXPECT_EQ(alarms->TakeCalls(),
            (Calls{"oruClearAlarmNotify(2)", "oruClearAlarmNotify(0)", "oruClearAlarmNotify(1)"}));
  // Replaces the answers while the wrapper is in use. A refused alarm gives no key, so the caller
  // can tell that there is no reminder.
  alarms->script = base::ParseJson(R"({"functions": {"oruAlarmNotify": {"error": "refused"}}})");
  EXPECT_FALSE(android.push.AddPushMessage(60, "Full"));

  facts.platform = "ios";
  Planner ios(*this);
  // As on the other phone, reminders of earlier runs go as soon as the planner is made.
  EXPECT_EQ(notifications->TakeCalls(), Calls{"cancelAllLocalNotifications()"});
  const std::string key = ios.push.AddPushMessage(60, "Full").value();
  const std::string name = ios.push.GetPushMessage(key)->name;
  // The key is cancelled before it is shown, so one key cannot stand for two reminders. The time
  // stays in seconds here, unlike the alarms.
  EXPECT_EQ(notifications->TakeCalls(),
            (Calls{"cancelLocalNotification(\"" + key + "\")",
                   "showNotification(\"Full\",\"Launch\",60,\"" + name + "\",\"" + key +
                       "\",0,\"res/sound/notifi.wav\")"}));
}

TEST_F(ServicesTest, StatisticsFollowTheApplication) {
  const auto usage = Script("ane.ios.UMMobClickAne");
  const auto play = Script("TalkingDataGA");
  NativeApplicationManager life(driver.app.lifecycle, driver.app.device);

  UmengManager desktop(facts, extensions, life);
  desktop.start();
  // The wrapper fills in the label itself, and it arrives as "1" in the fourth call below. The
  // three calls before it come from start.
  desktop.eventWithLabel("startPay_6");
  EXPECT_EQ(usage->TakeCalls(), Calls{});

  facts.platform = "ios";
  UmengManager umeng(facts, extensions, life);
  umeng.start();
  umeng.eventWithLabel("startPay_6");
  // Nobody calls the wrapper for these two. It hears of them through the application manager, as
  // call 17 for going and 16 for coming back.
  driver.app.lifecycle.SetMinimised(true);
  driver.app.lifecycle.SetMinimised(false);
  EXPECT_EQ(
      usage->TakeCalls(),
      (Calls{R"(UMMobClickCallFun(1,"9c01be7d24f6a3905b8e17d2",null,null,null))",
             "UMMobClickCallFun(3,10,null,null,null)", "UMMobClickCallFun(9,null,null,null,null)",
             R"(UMMobClickCallFun(12,"startPay_6","1",null,null))",
             "UMMobClickCallFun(17,null,null,null,null)",
             "UMMobClickCallFun(16,null,null,null,null)"}));

  TalkingDataManager talking(extensions, life);
  talking.start();
  // Set after the first start, which therefore still says channel. Coming back starts again and
  // reads the new value, shop.
  talking.paramObj = base::Value::Record({{"VersionsID", "shop"}});
  driver.app.lifecycle.SetMinimised(true);
  driver.app.lifecycle.SetMinimised(false);
  EXPECT_EQ(play->TakeCalls(),
            (Calls{R"(start("6E1F98D2B07A5C43E9D1082FA6B47C0E","channel"))", "pause()",
                   R"(start("6E1F98D2B07A5C43E9D1082FA6B47C0E","shop"))"}));

  const ReportedErrors errors;  // a failure ends here: no payment suffers from it
  usage->script = base::ParseJson(R"({"functions": {"UMMobClickCallFun": {"error": "full"}}})");
  // Nothing is compared afterwards: an exception that got out of this call would fail the test.
  umeng.eventWithLabel("endPay_6");
}

TEST_F(ServicesTest, AGamePadIsReadThroughItsExtension) {
  GameInputAne nothing(extensions);
  // No extension is registered yet. Init must bear that, and each question then has a plain
  // answer: no support, and 0 for a key.
  nothing.Init();
  EXPECT_FALSE(nothing.IsSupport());
  EXPECT_EQ(nothing.getValueByKey(GameInputAne::HANDCONTROLAINT), 0);

  const auto extension = Script("com.oru.gameInputIos", R"({"functions": {
      "IsSupport": {"answer": true}, "getValueByKey": {"answer": 0.5}}})");
  // A second object is needed, made once the extension is there.
  GameInputAne pad(extensions);
  pad.Init();
  EXPECT_TRUE(pad.IsSupport());
  EXPECT_EQ(pad.getValueByKey(GameInputAne::HANDCONTROLAINT), 0.5);
  Calls heard;
  pad.Listen("status", [&](base::Event& event) {
    // The cast relies on what is sent as status being a StatusEvent, which carries code and level.
    const auto& status = static_cast<platform::native::StatusEvent&>(event);
    heard.push_back(status.code + " " + status.level);
  });
  // The level connect is passed on as connectStatus. Of the statuses sent, the one with an empty
  // code and the one with another level are dropped, and after Release nothing is heard, which
  // leaves two.
  extension->Status("yes", "connect");
  extension->Status("", "connect");
  extension->Status("no", "connect");
  extension->Status("yes", "other");
  pad.Release();
  extension->Status("yes", "connect");
  EXPECT_EQ(heard, (Calls{"yes connectStatus", "no connectStatus"}));
}

}  // namespace
}  // namespace device
