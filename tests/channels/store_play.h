// store_play.h
// A store of a test's own, played by single words. Each answers with what followed: calls of the
// store's extension as they were made, "? address form" for requests, "-> OUTCOME data" for what
// the game hears.
//
//   StorePlay store("haima", "com.oru.ane.haima.HaimaExtension");
//   EXPECT_EQ(store.Do("login"), "login()");
//   EXPECT_EQ(store.Do("say IPAY_LOGIN_SUCCESS 77"), R"(-> LOGIN_SUCESS {"uin":"77"})");
#pragma once

#include <gtest/gtest.h>

#include <regex>

#include "base/text/text.h"
#include "channels/ane_api.h"
#include "platform/native/scripted_extension.h"
#include "tests/support/errors.h"
#include "tests/support/game.h"

struct StorePlay : base::Counted {
  using Value = base::Value;

  // `script` as for a scripted extension; its constants are those of all the store's classes.
  StorePlay(std::string type, const char* extension, const std::vector<const char*>& classes = {},
            const char* script = "{}")
      : type(std::move(type)),
        sdk(base::MakeRef<platform::native::ScriptedExtension>(test.driver.time.timers,
                                                               base::ParseJson(script))) {
    test.ground.extensions.Add(extension, sdk);
    for (const char* name : classes) test.ground.extensions.Add(name, sdk);
    test.driver.app.device.facts.platform = "android";
    api->callbackHandler = {this, &StorePlay::Hear};
    item = base::ParseJson(
        R"({"name":"一把钻石","price":6,"domainURL":"http://127.0.0.1/","serverID":"100",
            "serverName":"1.本地","propsid":"prop601","num":1,"uid":"10001","orusource":"build",
            "curName":"一把钻石","curBody":"info","isClient":true,"appPackName":"",
            "macAddress":"mac","nickName":"阿七"})");
    config = base::ParseJson(
        R"({"AppID":"A","AppKey":"K","AppName":"N","getTradeIDURL":"order",
            "userURL":"https://check.test/u","notify_url":"notify"})");
  }

  std::string Do(const std::string& words) {
    log.clear();
    std::vector<std::string> word;
    for (const auto part : base::Split(words, " ")) word.emplace_back(part);
    word.resize(3);
    const std::string rest = words.substr(std::min(words.size(), word[0].size() + 1));
    const std::string level = rest.substr(std::min(rest.size(), word[1].size() + 1));
    if (word[0] == "init") api->init({type, config, Value::Record({{"VersionsID", "build"}})});
    if (word[0] == "login") api->startLoad();
    if (word[0] == "logout") api->logout();
    if (word[0] == "exit") api->exit();
    if (word[0] == "forum") api->enterForumCenter();
    if (word[0] == "center") api->enterUserCenter();
    if (word[0] == "pay") api->startPay(item);
    if (word[0] == "forget") api->Forget();
    if (word[0] == "say") sdk->Status(word[1], level);
    if (word[0] == "reply") test.http->last().Reply(rest);
    if (word[0] == "fail") test.http->last().Fail("gone");
    if (word[0] == "wait") test.driver.Advance(std::stod(word[1]));
    if (word[0] == "life") {
      test.driver.app.lifecycle.Dispatch(word[1],
                                         level.empty() ? Value::List() : Value::List({level}));
    }
    Note();
    return base::Join(log, "\n");
  }
  // Pays as far as the store's own call.
  std::string Buy(const std::string& order = "order1") {
    EXPECT_EQ(Do("pay"), "? order");
    return Do("reply " + order);
  }

  void Hear(channels::AneEvent& event) {
    Note();
    log.push_back("-> " + std::string(event.aneType.substr(4)) +
                  (event.data.isNothing() ? "" : " " + base::WriteJson(event.data).value()));
  }
  void Note() {
    for (std::string& call : sdk->TakeCalls()) log.push_back(std::move(call));
    for (; seen < test.http->asked.size(); ++seen) {
      const auto& request = test.http->asked[seen]->request;
      if (request.address == "http://127.0.0.1/order") {
        log.push_back("? order");
        continue;
      }
      std::string line =
          "? " + std::regex_replace(request.address, std::regex("k=0\\.\\d+"), "k=#");
      for (const auto& [name, value] : request.form) line += " " + name + "=" + value;
      log.push_back(line);
    }
  }

  TestGame test;
  const std::string type;
  const base::Ref<platform::native::ScriptedExtension> sdk;
  base::Ref<channels::AneApi> api = base::MakeRef<channels::AneApi>(test.game);
  Value config, item;
  std::vector<std::string> log;
  std::size_t seen = 0;
};
