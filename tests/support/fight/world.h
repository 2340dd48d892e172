// world.h
// A fight world on a clock that the test drives: flat ground, and a small role made in code, without
// files or a graphics card.
//
//   TestWorld test;
//   auto hero = test.Add("hero", "master", {0, 0, 0});
//   auto grunt = test.Add("grunt", "monster", {50, 0, 0});
//   hero->PlayAction("attack0", {.times = 0});
//   test.Tick(3);
#pragma once

#include "base/codec/json.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/shape/primitives.h"
#include "script/script.h"
#include "tests/support/hand_time.h"
#include "tests/support/temporary.h"
#include "world/objects/master.h"
#include "world/objects/monster.h"
#include "world/world.h"

// Holds what a test presses.
class HandDriver : public world::InputDriver {
 public:
  // Kept as a plain pointer that Release clears; the driver does not own the object.
  void SetTarget(world::SceneObject* target) override { this->target = target; }
  void Start() override { active = true; }
  void Stop() override { active = false; }
  void Release() override {
    active = false;
    target = nullptr;
  }
  bool isActive() const override { return active; }
  // Conditions on anything but "attack" fail. With attack at 1, "attack > 0" holds; an empty list
  // holds too.
  bool Check(std::span<const world::Condition> conditions) override {
    return std::all_of(conditions.begin(), conditions.end(), [&](const world::Condition& one) {
      return one.attri == "attack" && world::Compare(attack, one.op, one.value);
    });
  }
  // Forgets the press whatever the conditions were, so a test must set `attack` again for the next
  // blow.
  void ClearCheck(std::span<const world::Condition>) override { attack = 0; }
  // Notes whether the blow hit, for the test to read, and leaves the rest to the caller by
  // returning false.
  bool ProcessHitAction(bool hit, const world::FrameRecord&) override {
    hasHit = hit;
    return false;
  }

  world::SceneObject* target = nullptr;
  bool active = false, hasHit = false;
  double attack = 0;
};

// Builds a whole fight world from parts that the test owns: a clock, a temporary folder, scripts
// and a seeded random source. The constructor gives the world its settings, makes the role
// "fighter" and starts the scene; after that, Add puts objects in and Tick moves the clock.
// Nothing happens on its own between calls. The world is the last member because it is built from
// the others, and it is also the first to be destroyed.
struct TestWorld {
  HandTime time;
  Temporary folder;
  platform::storage::Files files{time, {folder.path("application"), folder.path("storage")}};
  script::Script scripts{{.steps = 1'000'000}};
  base::Random random{1};
  world::World world;

  // The frame time is handed to the world alone; Tick still advances the clock by kFrameMs.
  explicit TestWorld(double frameTime = base::Frames::kRate)
      : world({.time = time,
               .files = files,
               .view = base::MakeRef<platform::draw3d::View>(),
               .scripts = scripts,
               .random = random,
               .frameTime = frameTime}) {
    world.fight.SetFightConfig(base::ParseJson(R"({"allAttri":["attack","defence"],
        "other":["blood"],"killScore":"100","hitScore":"blood","wushuangAttri":["attack"],
        "wushuangValueAttack":"2","wushuangValueDefence":"1","wushuangAddAtk":0.5,
        "wushuangGlobalFrameRate":"1","wushuangFrameRate":"2","comboHitTime":30,
        "clearComboHitTime":60,"goldCombitTime":15,"lieTime":5})"));
    // As written, the formula takes defence from attack; with the values that Add gives, 30 and
    // 10, that is 20.
    world.fight.SetSkillConfig(base::ParseJson(R"({"default_attack":{"rules":[],
        "formula":"attack.attack-defence.defence"},"default_defence":{"rules":[]}})"));
    MakeFighter();
    world.scene.Start();
    time.Advance(1);  // ticks come between the test's steps
  }

  // The blow of attack0 sits in frame 2 of 0 to 5. Its area goes from 0 to 90 in x and from -40 to
  // 40 in z, so a fighter 50 ahead, whose body covers 25 to 75, is inside it. The victim is sent
  // to "hit", and the other actions are there for falls, throws and death.
  void MakeFighter() {
    Role("fighter", R"({
        "readySide":{"frames":4,"playerMove":1,"playerControlMove":true},
        "fastRun":{"frames":4,"playerMove":1,"playerControlMove":true},
        "attack0":{"frames":6,"at":{"2":{"attack_area":[{"x":0,"y":0,"z":-40,"width":90,"height":80,
            "depth":80}],"attack_trigger":[{"id":"playaction","target":"enemy","action":"hit",
            "angle":"line","angle1":180,"move":10,"moveAccele":2}]}}},
        "hit":{"frames":6,"playerMove":1},
        "jump":{"frames":40,"playerMove":1}, "jump1":{"frames":3,"playerMove":1},
        "pickUpThrow":{"frames":40,"playerMove":1}, "pickUpThrow_1":{"frames":40,"playerMove":1},
        "die":{"frames":3,"playerMove":1,"hurt":false}, "lie":{"frames":2,"hurt":false}})");
  }

  // Actions as {name: {frames, playerMove, …, at: {frame: fight record}}}. Each frame can be hit.
  void Role(const std::string& name, std::string_view actions) {
    using base::Value;
    // The body is 50 wide and deep around the object's position and 100 high from the ground, the
    // same box as the mesh.
    const Value body = base::ParseJson(
        R"({"x":-25,"y":0,"z":-25,"width":50,"height":100,"depth":50})");
    Value baseAct = Value::Record();
    auto clips = base::MakeRef<platform::draw3d::ClipSet>(1);
    // One key that serves both joints in every clip: the figure keeps its pose, and just the count
    // of frames matters.
    const platform::draw3d::Clip::Track still{{{1, 0, 0, 0}}, {{0, 0, 0}}};
    const Value records = base::ParseJson(actions);
    for (const auto& [action, given] : records.entries()) {
      Value record = given, show = Value::List();
      const int frames = given["frames"].toInt();
      for (int i = 0; i < frames; ++i) {
        // `at` names just the frames where something happens; the others get an empty record. For
        // attack0 this makes six entries, of which the one at index 2 also has the attack.
        const Value at = given["at"][std::to_string(i)];
        Value fight = at.isRecord() ? at : Value::Record();
        // Without "hurt":false, each frame gets the body as its defence area, in place of one that
        // `at` may have given. "die" and "lie" get none, so a fallen fighter offers nothing to
        // hit.
        if (given["hurt"].boolOr(true)) fight.Set("defence_area", Value::List({body}));
        show.Push(Value::Record({{"fight", fight}}));
      }
      // The given fields stay in the record, and the frames are added to them.
      record.Set("show", show);
      baseAct.Set(std::string(action), record);
      // The clip has as many frames as the record and one track for each of the skeleton's two
      // joints; these numbers must stay in step.
      clips->Add(base::MakeRef<platform::draw3d::Clip>(
          std::string(action), frames, true, std::vector{still, still}));
    }
    Value data = base::ParseJson(R"({"bound":{"x":0,"y":50,"z":0,"radius":120},
        "fight":{"meshBound":{"x":-25,"y":0,"z":-25,"width":50,"height":100,"depth":50}}})");
    data.Set("baseAct", baseAct);
    auto model = base::MakeRef<world::ResourceData>();
    model->role = base::MakeRef<world::RoleDescriptor>(data);
    model->type = world::ANIMATION_SKELETON;
    model->mesh.push_back({"body",
                           base::MakeRef<platform::draw3d::Geometry>(
                               platform::draw3d::Box(50, 100, 50)),
                           clips,
                           base::MakeRef<platform::draw3d::Skeleton>(
                               "figure", std::vector<platform::draw3d::Joint>{{"root"},
                                                                              {"middle", 0}})});
    // Stored under the name that Add passes to SetURL, so a role must be made before an object
    // uses it. Using a name again puts the new role in its place.
    world.resources.Set(name, model);
  }

  // Values, driver, place and role are set before the object enters the scene. Each call also
  // ticks the whole world once, so objects added earlier are a frame further on: after a hero and
  // a grunt, the hero has had two ticks.
  template <class T = world::SceneObject>
  base::Ref<T> Add(const std::string& id, const std::string& group, const common::Vector& at,
                   const std::string& role = "fighter") {
    auto object = base::MakeRef<T>(world);
    object->id = id;
    object->SetGroupID(group);
    object->attack = object->attackOrg = 30;
    object->defence = object->defenceOrg = 10;
    object->crit = 0;
    object->maxLifeOrg = 100;
    object->SetMaxLife(100);
    object->SetLife(100);
    object->SetInput(base::MakeRef<HandDriver>());
    object->SetPosition(at);
    object->SetURL(role);
    world.scene.AddObject(object);
    Tick();  // the model arrives in a later frame
    return object;
  }

  // Goes frame by frame instead of in one leap, and lets the scripts rest after each, so their
  // limit of steps does not add up over a long run. Tick(0) does nothing.
  void Tick(int ticks = 1) {
    for (int i = 0; i < ticks; ++i) {
      time.Advance(base::Frames::kFrameMs);
      scripts.Rest();
    }
  }
};
