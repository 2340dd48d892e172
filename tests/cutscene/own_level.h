// own_level.h
// A level that a test writes, in the street of the first stage and with its opponents' classes.
//
//   OwnLevel level;
//   ASSERT_TRUE(level.SignIn());
//   ASSERT_TRUE(level.EnterOwn(R"({"monster": [{"like": "grunt", "id": "a", "x": 500}], "event": […]})"));
#pragma once

#include "base/codec/json.h"
#include "tests/cutscene/cinema.h"

struct OwnLevel : Cinema {
  using Value = base::Value;

  // `more`: of the level's other keys.
  bool EnterOwn(std::string_view gameLevel, std::string_view more = "{}") {
    Value level = base::ParseJson(ground.files.Read("res/world/gamelevel/level1/data")->view());
    const Value grunt = level["gameLevel"]["monster"][0].Clone();
    const Value keys = base::ParseJson(more), own = base::ParseJson(gameLevel);
    for (const auto& [key, value] : keys.entries()) level.Set(key, value);
    Value stage = level["gameLevel"];
    Value monsters = Value::List();
    for (const Value& given : own["monster"].items()) {
      Value record = given["className"].isNothing() ? grunt.Clone() : Value::Record();
      for (const char* key : {"x", "z", "areaID", "showType"}) record.Remove(key);
      for (const auto& [key, value] : given.entries()) record.Set(key, value);
      monsters.Push(record);
    }
    stage.Set("monster", monsters);
    stage.Set("event", own["event"]);
    Write("gamelevel/own/data", *base::WriteJson(level));
    return Enter("own");
  }
  void Write(const std::string& file, std::string_view text) {
    ground.files.storage().Write("res/world/" + file, text);
  }
  // "res/world/film", from a list of steps.
  void WriteFilm(std::string_view steps) {
    Write("film/data", R"({"list": [{"name": "taskList", "url": "taskList.cft", "type": "obj"}]})");
    Write("film/taskList.cft", "{\"list\": " + std::string(steps) + "}");
  }
  bool PlayFilm(std::string_view steps) {
    WriteFilm(steps);
    return fights.currentGame()->PlayScript("res/world/film", "film");
  }
  bool FilmEnds(double seconds) {
    return Until([this] { return !films.playing(); }, seconds / 60);
  }

  world::SceneObject* Find(const std::string& id) {
    return fights.world.scene.GetObject<world::SceneObject>(id);
  }
  void Do(std::string_view actions) {
    fights.currentGame()->events.DoActionArr(base::ParseJson(actions), {});
  }
};
