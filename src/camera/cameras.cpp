// The camera classes by the names that levels use.
#include "camera/camera_fight.h"
#include "camera/camera_point.h"
#include "world/world.h"

namespace camera {

void AddCameras(world::World& world) {
  const auto add = [&]<class T>(const char* name, T*) {
    world.scene.cameras[name] = [&world] { return base::MakeRef<T>(world); };
  };
  add("Camera", (Camera*)nullptr);
  add("CameraFight", (CameraFight*)nullptr);
  add("CameraPoint", (CameraPoint*)nullptr);
}

}  // namespace camera
