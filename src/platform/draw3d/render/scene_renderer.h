// scene_renderer.h
// Draws a view as one layer of the application's picture.
//
//   auto renderer = MakeRef<SceneRenderer>(view, app);
//   renderer->onReady = [](const std::string& error) { ... };
//   app.loop.renderers.Insert(renderer);
//
// The view has a frame buffer of its own, with smooth edges, and is laid over what is there. Only
// this class knows when that has fewer pixels than the window.
#pragma once

#include <functional>
#include <string>

#include "platform/app/picture/graphics.h"
#include "platform/app/picture/renderer.h"
#include "platform/draw2d/gpu/smooth_buffer.h"
#include "platform/draw3d/render/filters/filter_painter.h"
#include "platform/draw3d/render/picture_rate.h"
#include "platform/draw3d/render/pieces/piece_painter.h"
#include "platform/draw3d/render/programs/rehearsal.h"
#include "platform/draw3d/view/view.h"

namespace platform::app {
class Application;
}  // namespace platform::app

namespace platform::draw3d {

class SceneRenderer : public app::Renderer {
 public:
  SceneRenderer(Ref<View> view, app::Application& app);

  // Called once, within the first pictures: every program exists and has drawn. With a text when
  // this graphics card cannot do it; then the view stays empty.
  std::function<void(const std::string& error)> onReady;

  // Otherwise than by itself, which goes by the graphics card: see PosedShapes.
  void SetPoses(bool poses) { painter_.poses = poses; }

  void BeginFrame() override { view_->BeginFrame(); }
  void Advance(double seconds) override;
  app::Preview Prepare(double blend) override;
  void Draw() override;

 private:
  bool ProgramsReady();
  void Rehearse();
  void Answer(const std::string& error);
  app::Graphics::Viewport PlaceInWindow() const;
  void DrawSight(int width, int height);
  void DrawShadowMap();
  void LayOver();
  void Count();

  const Ref<View> view_;
  app::Application& app_;
  bool failed_ = false;
  bool onProcessor_ = false;
  bool shows_ = false;  // the picture that was prepared
  double blend_ = 1;
  std::uint32_t newestMaterial_ = 0;  // of the last picture
  std::unique_ptr<Rehearsal> rehearsal_;  // while it lasts

  Programs programs_;
  Sight sight_;
  DrawList list_;
  PieceValues values_;
  BillboardRows billboards_;
  ParticleRows particles_;
  PiecePainter painter_{programs_, values_, billboards_, particles_};
  draw2d::gpu::FrameBuffer shadowMap_;
  draw2d::gpu::SmoothBuffer picture_;
  FilterPainter filters_;
  PictureRate rate_;
};

}  // namespace platform::draw3d
