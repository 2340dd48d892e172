// map.h
// The scene of a fight: its scenery, lights, music and camera, and the ground that carries or stops
// those who walk on it. One may be set aside, whole, while a cut-scene shows another.
//
//   world.map.Init("res/world/scene/arena1", {this, &Stage::OnMap});
//
//   map.cpp       loading and release
//   map_look.cpp  lights, music, colours, and blocks that go on for ever
//   ground.cpp    where one may step
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/events/callback.h"
#include "platform/draw3d/material/method.h"
#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"
#include "world/objects/display/display_object.h"
#include "world/resources/config.h"
#include "world/scene/forbidden_area.h"
#include "world/scene/height_area.h"
#include "world/scene/scene_line_set.h"

namespace world {

class World;

class Map : public base::Counted {
 public:
  static constexpr int INVALID_HEIGHT = -16777215;  // of ground that carries nobody
  using Step = world::Step;

  explicit Map(World& world);
  ~Map() override;

  // Loads the scene of a directory in place of the present one. `strongData` overrides what its
  // description says. One of the two is called, once, in a later frame; what failed is reported,
  // and then there is no scene.
  void Init(const std::string& url, base::Callback<> ready = {}, const base::Value& strongData = {},
            base::Callback<> failed = {});
  void Release();
  const std::string& url() const { return url_; }
  const base::Value& data() const { return data_; }  // the description, with the overrides
  bool ready() const { return ready_; }
  void SetVisible(bool visible);
  // The scene goes out of sight and out of the tick, with all objects of the world but the company,
  // and comes back as it was. In between another one may be loaded.
  void SetAside(const std::vector<base::Ref<DisplayObject>>& company = {});
  void BringBack();
  // False when no scene is set aside. `back` is called in a tick, once the first one is there again.
  bool AwaitScene(base::Callback<> back);

  // ---- For the objects that stand in it.
  void AddMaterialLightPicker(platform::draw3d::Material& material) const;
  void RemObjectLightPicker(platform::draw3d::Material& material) const;
  void AddShadows(platform::draw3d::Material& material) const;
  void RemShadows(platform::draw3d::Material& material) const;
  // On all scenery.
  void AddMethod(const base::Ref<platform::draw3d::Method>& method);
  void RemoveMethod(const base::Ref<platform::draw3d::Method>& method);
  // What a description's `methodArr` asks for.
  std::vector<base::Ref<platform::draw3d::Method>> MakeMethods(const base::Value& records) const;
  const base::Value& GetConfig(const DisplayObject& object) const;
  void PlayMusic(const std::string& file);
  // Gathers the first block at the hero, where the camera sees it, and puts it back.
  void Expose();
  void RestoreFromExpose();
  SceneLineSet sceneLineSet;

  // ---- Where one may step. `area` is the walker's own ground, `walker` his id.
  static constexpr int ALL_AREAS = -2;  // as `area`: he passes over what stands on the ground
  double weightFactor = 1, weightDefault = -5;  // gravity
  int AddHeightArea(const GroundArea& area, int height);
  void MoveHeightArea(int id, double x, double z);
  void DelHeightArea(int id);
  double GetHeight(double /*x*/, double /*z*/) const { return 0; }
  Step IsArrived(double x, double z, double fromX, double fromZ, int area = -1,
                 const std::string& walker = "");
  // As far along the straight line as he gets.
  Vector CoordAvaible(const Vector& from, const Vector& to, int area = -1,
                      const std::string& walker = "");

 private:
  struct HeightArea {
    int id;
    GroundArea area;
    int height;
  };
  // An endless scene consists of several, which follow the hero.
  struct Block {
    base::Ref<DisplayObject> main;
    std::vector<base::Ref<DisplayObject>> other;
  };
  struct Aside;

  template <class Call>
  void Try(Call call);
  void Fail();
  void LoadTerrain();
  void MakeTerrain(const base::Ref<platform::draw2d::Bitmap>& heights);
  void MakeLights();
  void MakeObjects();
  base::Ref<DisplayObject> MakeObject(const base::Value& entry, const std::string& id,
                                      const Vector& block);
  void OnObjectDone(const std::string& id);
  void LoadParticles();
  std::string FindMusic(const std::string& name) const;
  void Finish();
  void StartMusic();
  void StopMusic();
  std::vector<base::Ref<DisplayObject>> Scenery() const;
  void Recycle();
  bool MoveBlock(bool forward);

  World& world_;
  std::string url_;
  base::Value data_;
  base::Ref<Config> config_;  // while it loads
  base::Callback<> callback_, failed_;
  base::Handle<> waiting_;    // for the next step of loading
  int loads_ = 0;             // counts scenes, so that late answers are known
  int objectsLeft_ = 0;
  bool ready_ = false;

  base::Ref<platform::draw3d::LightPicker> lights_;
  base::Ref<platform::draw3d::Mesh> terrain_;  // none: the scenery is all the ground there is
  std::vector<Block> blocks_;
  std::vector<Vector> exposed_;
  std::string music_, noise_;
  base::Handle<> musicWaits_, ticks_;
  int tick_ = 0;

  std::vector<HeightArea> areas_;
  int lastArea_ = 0;
  ForbiddenArea forbidden_;
  std::vector<std::unique_ptr<Aside>> aside_;
};

}  // namespace world
