/*
 * Draws the view into a buffer of its own and blends that over the application's picture.
 * `Prepare` must come before `Draw`, since it stores the blend and whether anything shows. `Draw`
 * then fills `sight_`, from which `DrawSight` makes the draw list, the shadow map and the scene,
 * and `LayOver` puts the result in the window. Until all programs have been rehearsed, `Prepare`
 * sends small pictures down the same path, sharing `sight_` and `picture_`.
 */
#include "platform/draw3d/render/scene_renderer.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cassert>
#include <cmath>

#include "base/events/guarded.h"
#include "platform/app/application.h"
#include "platform/draw2d/gpu/sampling.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/render/shape/card_shape.h"

namespace platform::draw3d {
namespace {

using draw2d::gpu::FrameBuffer;
using draw2d::gpu::Sampling;
using draw2d::gpu::State;

constexpr float kThinnestOutline = 1.0f;  // pixels
constexpr int kRehearsalSide = 64;
constexpr float kShadowOffset = 1.5f;  // texels along a surface's normal

// `pixel.x` is the height of one pixel at distance 1: with projection[1][1] = 2 and 1000 rows it
// is 0.001, so a pixel covers 0.5 units at distance 500. The shadow values are stored as
// reciprocals where the use is a division. Without shadows those fields keep their defaults.
PictureBlock Describe(const Sight& sight, const std::optional<ShadowFrame>& shadows, int height) {
  PictureBlock block;
  block.toPicture = sight.projection * sight.view;
  block.eye = sight.cameraTransform[3];
  block.pixel = {2 / (sight.projection[1][1] * static_cast<float>(height)), kThinnestOutline, 0, 0};
  if (!shadows) return block;
  block.toShadow = shadows->toMap;
  block.shadow = {shadows->end, 1 / shadows->fade, 1.0f / ShadowFrame::kMapSize, 0};
  block.bias = {shadows->texel * kShadowOffset, 1 / shadows->depth,
                1 / (shadows->texel * ShadowFrame::kMapSize), 0};
  return block;
}

// Of a picture that may have `most` pixels; 0 = any number.
double ShareOfSides(double width, double height, double most) {
  // The root is there because both sides shrink: 2000 x 1000 with at most 500000 pixels gives 0.5,
  // hence 1000 x 500. It never enlarges.
  return most > 0 ? std::min(1.0, std::sqrt(most / (width * height))) : 1;
}

}  // namespace

SceneRenderer::SceneRenderer(Ref<View> view, app::Application& app)
    : view_(std::move(view)),
      app_(app),
      shadowMap_(FrameBuffer::Colour::None, FrameBuffer::Depth::Texture) {
  draw2d::gpu::Attach(app.graphics);
}

void SceneRenderer::Advance(double /*seconds*/) {
  view_->EndFrame();
  app_.loop.SetClearColour(view_->surfaceColor);
}

app::Preview SceneRenderer::Prepare(double blend) {
  blend_ = blend;
  // `ProgramsReady` stands first so that start-up goes on even while the view is disabled or
  // empty.
  const bool shows = ProgramsReady() && view_->enabled && !view_->scene->children().empty();
  const std::uint32_t newest = Material::lastNumber();  // nothing comes there without one
  // The old value counts too: the first picture after the view vanishes is also a change, or its
  // last image would stay.
  return {.changed = std::exchange(shows_, shows) || shows,  // something always moves there
          .grows = std::exchange(newestMaterial_, newest) != newest};
}

void SceneRenderer::Draw() {
  if (!shows_) return;
  const auto [x, y, width, height] = PlaceInWindow();
  // An empty area ends here, before `ShareOfSides` could divide by zero pixels.
  if (width <= 0 || height <= 0) return;
  // Taking the list out leaves it empty, so each arriving texture is bound here once, ahead of the
  // drawing.
  for (const auto& texture : std::exchange(view_->arriving, {})) {
    texture->Bind(Programs::kPicture, {.mipmaps = true});
  }
  view_->Show(sight_, static_cast<float>(blend_));
  [[maybe_unused]] const int programs = draw2d::gpu::Program::compiled();
  const double share = onProcessor_ ? ShareOfSides(width, height, view_->area().mostPixels) : 1;
  DrawSight(static_cast<int>(width * share), static_cast<int>(height * share));
  assert(programs == draw2d::gpu::Program::compiled());  // all were built at start-up
  LayOver();
  Count();
}

// True once everything is built and the rehearsal is over, which may be within this same call. A
// fresh build starts a new rehearsal. A failure is final: it is reported once and later calls
// return at the top.
bool SceneRenderer::ProgramsReady() {
  if (failed_) return false;
  try {
    if (programs_.Build()) {
      filters_.Build();
      painter_.poses = onProcessor_ = draw2d::gpu::DrawsOnProcessor();
      if (onProcessor_) draw2d::gpu::KeepMemoryAtHand();
      rehearsal_ = std::make_unique<Rehearsal>();
    }
    if (!rehearsal_) return true;
    Rehearse();
  } catch (const std::exception& problem) {
    failed_ = true;
    base::ReportError("3D", problem.what());
    Answer(problem.what());
  }
  return !failed_ && !rehearsal_;
}

// While there is nothing to show yet, one program a picture: what others show meanwhile goes on.
void SceneRenderer::Rehearse() {
  do {
    rehearsal_->Next().Show(sight_, 1);
    DrawSight(kRehearsalSide, kRehearsalSide);
  } while (!rehearsal_->done() && !view_->scene->children().empty());
  if (rehearsal_->done()) {
    picture_.Finish();
    filters_.Rehearse(picture_);
  }
  // `DrawSight` left another frame buffer bound, so the application's target comes back on both
  // ways out.
  app_.graphics.BindTarget();
  if (!rehearsal_->done()) return;
  rehearsal_.reset();
  Answer("");
}

// `onReady` is emptied before the call. If the callback throws, the handler in `ProgramsReady`
// therefore finds nothing left to call a second time.
void SceneRenderer::Answer(const std::string& error) {
  if (const auto answer = std::exchange(onReady, nullptr)) answer(error);
}

// As OpenGL counts it: from the bottom left.
app::Graphics::Viewport SceneRenderer::PlaceInWindow() const {
  const auto& area = view_->area();
  const auto pixels = [scale = app_.surface.pixelsPerUnit()](float units) {
    return static_cast<int>(std::lround(units * scale));
  };
  const auto surface = app_.graphics.viewport();
  const int width = pixels(area.width), height = pixels(area.height);
  // The area's y runs down from the top, so it is turned round: in a surface 1080 high at y 0, an
  // area at y 100 with height 200 starts at 780.
  return {surface.x + pixels(area.x), surface.y + surface.height - height - pixels(area.y), width,
          height};
}

void SceneRenderer::DrawSight(int width, int height) {
  list_.Build(sight_);
  billboards_.Clear();
  particles_.Clear();
  // Rows are gathered from all four lists before they are sent, and sent before anything is
  // painted.
  for (auto* pieces : {&list_.opaque, &list_.avatars, &list_.blended, &list_.topmost}) {
    billboards_.Join(*pieces, sight_);
    particles_.Join(*pieces, sight_);
  }
  billboards_.Send();
  particles_.Send();
  const auto shadows = FrameShadows(sight_, list_);
  values_.Write(Describe(sight_, shadows, height), list_, sight_);
  values_.Send();
  painter_.Clear();
  // Comes before `picture_.Bind`, as the shadow map binds a frame buffer of its own.
  if (shadows) DrawShadowMap();
  picture_.Bind(width, height);
  // Fully transparent, so that what lies behind the view remains where no piece is drawn.
  draw2d::gpu::ClearColour(0, 0, 0, 0);
  draw2d::gpu::ClearDepth();
  painter_.DrawScene(list_);
}

void SceneRenderer::DrawShadowMap() {
  shadowMap_.Bind(ShadowFrame::kMapSize, ShadowFrame::kMapSize);
  draw2d::gpu::ClearDepth();
  painter_.DrawShadows(list_);
  shadowMap_.BindDepth(Programs::kShadows);
  Sampling{.compare = true}.Bind(Programs::kShadows);
}

void SceneRenderer::LayOver() {
  picture_.Finish();
  if (!view_->filters.empty()) filters_.Prepare(view_->filters, picture_);
  app_.graphics.BindTarget();
  const auto [x, y, width, height] = PlaceInWindow();
  glViewport(x, y, width, height);
  // With equal sizes each pixel falls on one of the window's and needs no smoothing; a reduced
  // picture is stretched and does.
  const bool enlarges = width != picture_.width() || height != picture_.height();
  State{.blend = State::Blend::Alpha}.Apply();
  if (view_->filters.empty()) {
    picture_.BindColour(Programs::kPicture);
    Sampling{.smooth = enlarges}.Bind(Programs::kPicture);
    programs_.overlay().Use();
  } else {
    filters_.UseLast(enlarges);
  }
  glDrawArrays(GL_TRIANGLES, 0, 3);
  app_.graphics.BindTarget();
}

void SceneRenderer::Count() {
  Statistics& statistics = view_->statistics;
  rate_.Add(app_.time.clock.now());
  statistics.picturesPerSecond = rate_.perSecond;
  statistics.longestMs = rate_.longestMs;
  statistics.drawCalls = painter_.drawCalls;
  statistics.triangles = painter_.triangles;
  statistics.skinnedMeshes = values_.skinnedMeshes();
  statistics.particles = particles_.count();
  // The area is measured in squares of the picture's height: 0.5 at 1000 rows makes 500000 pixels.
  // The reduced height counts, not the window's.
  statistics.particlePixels =
      static_cast<int>(particles_.area() * float(picture_.height()) * float(picture_.height()));
  statistics.textureBytes = draw2d::Texture::bytesOnCard();
  statistics.geometryBytes = CardShape::bytes();
  statistics.programs = programs_.count() + filters_.count();
}

}  // namespace platform::draw3d
