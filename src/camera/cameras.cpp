// The camera classes by the names that levels use.
#include "camera/camera_fight.h"
#include "camera/camera_heng.h"
#include "camera/camera_parkour.h"
#include "camera/camera_point.h"
#include "camera/camera_shoot.h"
#include "camera/camera_watch.h"
#include "world/world.h"

namespace camera {

// Stores factories, not cameras: each call of an entry makes a new camera for this world. They
// hold the world by reference, so it must outlive them.
void AddCameras(world::World& world) {
  // The null pointer only tells the lambda which T to make; it is never read.
  const auto add = [&]<class T>(const char* name, T*) {
    world.scene.cameras[name] = [&world] { return base::MakeRef<T>(world); };
  };
  add("Camera", (Camera*)nullptr);
  add("CameraFight", (CameraFight*)nullptr);
  add("CameraHeng", (CameraHeng*)nullptr);
  add("CameraParkour", (CameraParkour*)nullptr);
  add("CameraPoint", (CameraPoint*)nullptr);
  add("CameraShoot", (CameraShoot*)nullptr);
  add("CameraWatch", (CameraWatch*)nullptr);
}

}  // namespace camera
