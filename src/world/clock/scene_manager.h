// scene_manager.h
// The world's clock, and the registry of all its objects. A tick, 30 times a second:
//
//   1. each object moves, in the order in which it was registered
//   2. delayed calls
//   3. "scene_frame": camera, level script, fight AI, HUD, in the order in which they came
//   4. name plates and life bars find their places
//
// The world stands still while the player has paused it (`Pause`), and while anybody holds it for a
// span of his own (`holds`): a hit stop, a change of scene.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/life/holds.h"
#include "world/neighbours.h"
#include "world/resources/config.h"
#include "world/world_event.h"

namespace world {

class World;
struct FightOrder;

class SceneManager : public EventSource {
 public:
  static constexpr char OBJECTTYPE_ROLE[] = "role", OBJECTTYPE_EFFECT[] = "effect",
                        OBJECTTYPE_SCENE[] = "scene", OBJECTTYPE_GAME[] = "gamelevel";
  static std::string GetResourcePath(std::string_view kind, std::string_view name);

  explicit SceneManager(World& world);
  ~SceneManager() override;

  // ---- Objects. One that takes the id of another releases it.
  void AddObject(const base::Ref<DisplayObject>& object);
  void RemoveObject(const std::string& id, double keepSeconds = 30'000'000);
  void Clear();
  DisplayObject* GetObject(const std::string& id) const;
  template <class T>
  T* GetObject(const std::string& id) const {
    return dynamic_cast<T*>(GetObject(id));
  }
  // Calls `visit(DisplayObject&)` in order of registration. Objects may come and go meanwhile; new
  // ones are not visited. A visit that answers false ends the round.
  template <class Visit>
  void Each(Visit visit) const;
  std::size_t count() const { return byId_.size(); }
  // Out of registry and tick, in their order, and back again: all but the company.
  std::vector<base::Ref<DisplayObject>> SetAside(
      const std::vector<base::Ref<DisplayObject>>& company);
  void BringBack(const std::vector<base::Ref<DisplayObject>>& objects);

  // ---- The clock.
  void Start();
  void Stop();
  void Tick();  // one, if the world runs
  void Pause();
  void Restore();
  base::Holds& holds() { return *holds_; }
  bool paused() const { return pause_; }
  bool held() const { return pause_ || holds_->on(); }
  bool running() const { return started_ && !held(); }
  double GetTimer() const { return timer_; }  // ms, of the ticks alone
  int currentFrame = 1;

  // ---- The running stage.
  using MakeStage = std::function<base::Ref<RunningStage>(const base::Ref<Config>& level,
                                                          const FightOrder& order)>;
  // Stage classes by the names that levels use; the empty name serves for all others.
  std::map<std::string, MakeStage, std::less<>> stages;
  void EnterCopy(const std::string& levelPath, const FightOrder& order);
  void LeaveScene();  // ends its pauses and holds with it
  const base::Ref<RunningStage>& currentGame() const { return game_; }
  base::Scope* subscriptions() override { return &subscriptions_; }

  // ---- The camera; there may be none at any time.
  using MakeCamera = std::function<base::Ref<StageCamera>()>;
  std::map<std::string, MakeCamera, std::less<>> cameras;
  void SetCamera(const std::string& className, const base::Value& config);
  void ClearCamera();
  const base::Ref<StageCamera>& camera() const { return camera_; }

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  base::Value ObjectOf(const std::string& id) const;  // as scripts have it
  bool Refuses(const base::Value& level);
  void Compact();
  void JoinFrames();

  World& world_;
  std::vector<base::Ref<DisplayObject>> objects_;  // empty places are those of removed ones
  std::map<std::string, DisplayObject*, std::less<>> byId_;
  mutable int rounds_ = 0;  // under way

  base::Ref<base::Holds> holds_ = base::MakeRef<base::Holds>();
  bool started_ = false, pause_ = false;
  double pauseTimeStamp_ = 0, timer_ = 0;
  base::Ref<RunningStage> game_;
  base::Scope subscriptions_;
  base::Ref<StageCamera> camera_;
};

template <class Visit>
void SceneManager::Each(Visit visit) const {
  ++rounds_;
  const std::size_t count = objects_.size();
  for (std::size_t i = 0; i < count && i < objects_.size(); ++i) {
    const base::Ref<DisplayObject> object = objects_[i];  // a visit may remove it
    if (object && !visit(*object)) break;
  }
  --rounds_;
}

}  // namespace world
