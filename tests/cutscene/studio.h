// studio.h
// Plays cut-scenes that a test writes, without a stage, on a world that ticks.
//
//   Studio studio;
//   studio.Play(R"([{"id": 1, "action": "timeDelay", "time": 1}, …])");
//   studio.Step(30);
#pragma once

#include <fmt/format.h>

#include "core/ground.h"
#include "core/ground_options.h"
#include "cutscene/cutscenes.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "effects/effect_manager.h"
#include "platform/app/driver.h"
#include "stage/main_world_fun.h"
#include "tests/support/screen.h"
#include "tests/support/temporary.h"
#include "ui/sl_ui_maker.h"

struct Studio {
  Studio() {
    OpenScreen(ground, driver);
    ground.device.equipment.ReleaseLogo({}, 0);
    driver.Step(5);
    const auto size = ground.device.equipment.realSize();
    world.view->SetArea({0, 0, float(size.width), float(size.height)});
    world.scene.Start();
  }
  ~Studio() { world.Empty(); }

  void Write(const std::string& file, std::string_view text) {
    ground.files.storage().Write("res/film/" + file, text);
  }
  // `sources`: further entries of its list.
  bool Play(std::string_view steps, bool canSkip = true, const std::string& sources = "") {
    Write("taskList.cft", fmt::format(R"({{"list": {}}})", steps));
    Write("data", R"({"list": [{"name": "taskList", "url": "taskList.cft", "type": "obj"})" + sources + "]}");
    return Start(canSkip);
  }
  bool Start(bool canSkip = true) {
    ends = 0;
    order.clear();
    if (!films.PlayScript("res/film", canSkip, [this] { ++ends; })) return false;
    const auto& graph = film().graph;
    graph->Listen(cutscene::GuideActionManager::GUIDE_ACTION_UPDATE, [this, graph = graph.get()](auto&) {
      for (const auto& node : graph->guideActionListVec()) {
        int& known = completed_[node->id];
        if (known < node->completeTime) order += std::to_string(node->id) + " ";
        known = node->completeTime;
      }
    });
    completed_.clear();
    return true;
  }
  void Step(int frames = 1) {
    for (; frames > 0; --frames) {
      driver.time.workers.Settle();
      driver.Step();
    }
  }
  cutscene::GuideActionUseManager& film() { return *films.playing(); }
  const cutscene::GuideBaseActionModel& node(int id) { return *film().graph->getGuideActionWithId(id); }

  Temporary folder;
  platform::app::Driver driver;
  core::Ground ground{driver.app, NewPlayerIn(folder)};
  core::GameManager game{ground};
  ui::SLUIMaker maker{game};
  stage::MainWorldFun fights{game, maker};
  world::World& world = fights.world;
  effects::EffectManager effects{effects::Of(ground, world)};
  cutscene::Cutscenes films{fights, effects.particles};
  int ends = 0;
  std::string order;  // of the steps that are over

 private:
  std::map<int, int> completed_;
};
