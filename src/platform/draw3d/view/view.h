// view.h
// The window into the 3D world: a scene, the camera that looks at it, and its place on the surface.
// One view is made at start and shared by hub, fights and cut-scenes. It needs no graphics card:
// `render/` draws what it holds.
#pragma once

#include "platform/draw3d/view/camera.h"
#include "platform/draw3d/view/filter.h"

namespace platform::draw2d {
class Texture;
}

namespace platform::draw3d {

// Of the last picture.
struct Statistics {
  double picturesPerSecond = 0;  // mean of the last second
  double longestMs = 0;          // between two pictures of the last second
  int drawCalls = 0;
  int triangles = 0;
  int skinnedMeshes = 0;
  int particles = 0;
  int particlePixels = 0;  // that they blend, by estimate
  std::size_t textureBytes = 0;
  std::size_t geometryBytes = 0;
  int programs = 0;
};

class View : public base::Counted {
 public:
  struct Area {  // surface units, y down; may lie partly off the surface
    float x = 0, y = 0, width = 1136, height = 640;
    // Where the processor draws, its picture has no more of them and fills the area enlarged. 0: as
    // many as the window has there.
    int mostPixels = 0;
    float aspect() const { return width > 0 && height > 0 ? width / height : 1; }
  };

  View();
  ~View() override;

  const Ref<Node> scene;

  // A new one is shown without blending.
  const Ref<Camera>& camera() const { return camera_; }
  void SetCamera(Ref<Camera> camera);

  const Area& area() const { return area_; }
  void SetArea(const Area& area);

  bool enabled = true;             // whether it is drawn; its clocks run on
  std::uint32_t surfaceColor = 0;  // behind everything, also behind the 2D stages
  bool blending = true;            // false: pictures show the plain frame
  std::vector<Ref<Filter>> filters;  // for the whole picture, in order

  // Between a point of the scene and the surface, counted from the view's left and top edge, as the
  // camera stands in the present frame.
  Projected Project(Vec3 point) const;
  Vec3 Unproject(Projected place) const;

  // A frame of the program opens and ends; the free-running animations advance at its end.
  void BeginFrame();
  void EndFrame();
  // What a picture shows; `blend` from 0, the last frame, to 1, the present one.
  void Show(Sight& sight, float blend) const;

  // Brought to the graphics card with the next picture, so that nothing waits for them later.
  std::vector<Ref<draw2d::Texture>> arriving;

  Statistics statistics;  // written by the renderer

 private:
  Ref<Camera> camera_;
  Area area_;
};

}  // namespace platform::draw3d
