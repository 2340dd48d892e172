// game.h
// The whole game up to the core, on a clock and a net that a test drives. Rooms above put their
// screens into `game` and look at them through `driver`.
//
//   TestGame test;
//   test.game.Module(ModuleConfige::shop).Ui<Shop>();
//   test.game.SetState(core::STATE_SHOP);
//   test.driver.Tap({100, 50});
#pragma once

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/ground_options.h"
#include "core/names.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/app/driver.h"
#include "protocol/constants.h"
#include "tests/support/net/scripted_http.h"
#include "tests/support/screen.h"

struct TestGame {
  platform::app::Driver driver;
  ScriptedHttp* http = new ScriptedHttp;  // belongs to the ground
  core::Ground ground{driver.app,
                      {.http = std::unique_ptr<platform::net::Http>(http),
                       .sound = platform::media::Mixer::Output::Clock}};
  core::GameManager game{ground};

  ~TestGame() { ground.records.Clear(); }

  void Start() { OpenScreen(ground, driver); }

  // Game calls that are under way: one, as they go in order.
  std::vector<base::Ref<ScriptedHttp::Asked>> calls() const {
    std::vector<base::Ref<ScriptedHttp::Asked>> calls;
    for (const auto& asked : http->asked) {
      const bool isCall = asked->request.address.find(protocol::phpLogic) != std::string::npos;
      if (isCall && asked->active()) calls.push_back(asked);
    }
    return calls;
  }
  static std::string FieldOf(const platform::net::Request& request, std::string_view name) {
    for (const auto& [field, value] : request.form) {
      if (field == name) return value;
    }
    return "(no " + std::string(name) + ")";
  }
  // What the running call was told.
  base::Value payload() const {
    const std::string info = FieldOf(calls().at(0)->request, "info").substr(32);
    return base::ParseJson(base::DecodeBase64(info, protocol::BASE64_CHARS_Encode));
  }
  // Answers it with this JSON.
  void Answer(std::string_view json) {
    base::Bytes reply(json);
    base::Deflate(reply);
    calls().at(0)->Reply(reply.view());
  }
};
