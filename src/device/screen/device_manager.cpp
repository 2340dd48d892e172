/*
 * Builds the stages and the 3D view and puts them in drawing order. The constructor makes the
 * classic stage, so that something can be shown early; `Init` makes the others and appends them to
 * the loop's renderers from back to front. The layer members stay null until then. Listeners and
 * the timer for the callback belong to `scope_` and end with this object.
 */
#include "device/screen/device_manager.h"

#include <stdexcept>

#include "platform/draw3d/render/scene_renderer.h"

namespace device {

using platform::app::PointerStep;
using platform::app::Renderer;
using platform::draw2d::AnimationClock;

namespace {

constexpr double kFrame = 1.0 / base::Frames::kRate;  // seconds
constexpr float kFar = 50'000;
constexpr float kCameraDistance = 3500;

}  // namespace

DeviceManager::DeviceManager(platform::app::Application& app)
    : classic(base::MakeRef<Stage2D>("classic", app, PointerStep::ClassicNodes)),
      view(base::MakeRef<platform::draw3d::View>()),
      app_(app) {
  ctn = AddLayer(classic->root, "ctn");
  // Added after `ctn` and therefore above it.
  topCtn = AddLayer(classic->root, "topCtn");
  // Has a place of its own beside the list, so whatever `AddRender` appends stays out of its way.
  app_.loop.renderers.top = classic;
  // "frame" goes out before the animation clock advances. The clock moves by a fixed step, not by
  // the time measured.
  scope_.Own(app_.loop.BeforeStages({this, [this] {
                                       Dispatch("frame");
                                       AnimationClock::OfApplication().Advance(kFrame);
                                     }}));
}

base::Ref<Container> DeviceManager::AddLayer(const base::Ref<Container>& root, const char* name,
                                             platform::app::Size scale) {
  const auto layer = base::MakeRef<Container>();
  layer->name = name;
  layer->SetScaleX(scale.width);
  layer->SetScaleY(scale.height);
  // Children added later lie above earlier ones, so the order of the calls is the order of the
  // layers.
  root->Add(layer);
  return layer;
}

void DeviceManager::Init(base::Callback<> callback, platform::app::Size gameScale) {
  stelvo = base::MakeRef<Stage2D>("main", app_, PointerStep::MainStage);
  stelvoStage = stelvo->root;
  stelvoLayer0 = AddLayer(stelvoStage, "stelvoLayer0");
  houseTopLayer = AddLayer(stelvoStage, "houseTopLayer");
  stelvoContain = AddLayer(stelvoStage, "stelvoContain", gameScale);
  stelvoParticleContain = AddLayer(stelvoStage, "stelvoParticleContain", gameScale);

  baseStelvo = base::MakeRef<Stage2D>("base", app_, PointerStep::BaseStage);
  // The root itself serves as the layer, without any scale of its own.
  baseStelvoContain = baseStelvo->root;

  houseStelvo = base::MakeRef<Stage2D>("house", app_, PointerStep::HouseStage);
  houseStelvoContain = AddLayer(houseStelvo->root, "houseStelvoContain");
  houseScaleCtn = AddLayer(houseStelvo->root, "houseScaleCtn", gameScale);

  // Read once: the view's area is not adjusted here when the surface changes later.
  const platform::app::Size size = app_.surface.size();
  view->SetArea({0, 0, static_cast<float>(size.width), static_cast<float>(size.height)});
  view->camera()->lens.far = kFar;
  view->camera()->SetPosition({0, 0, -kCameraDistance});

  // The order of these four calls is the picture's, with the main stage last so that the screens
  // lie over the 3D view.
  AddRender(houseStelvo);
  AddRender(baseStelvo);
  AddRender(base::MakeRef<platform::draw3d::SceneRenderer>(view, app_));
  AddRender(stelvo);
  // Whoever waits hears it outside of this call.
  scope_.Own(app_.time.timers.After(0, std::move(callback)));
}

int DeviceManager::AddRender(const base::Ref<Renderer>& renderer, int index) {
  // Null is refused here, before it gets into the loop's list.
  if (!renderer) throw std::logic_error("非法的渲染器");
  return app_.loop.renderers.Insert(renderer, index);
}

void DeviceManager::RemoveRender(const base::Ref<Renderer>& renderer) {
  app_.loop.renderers.Remove(renderer.get());
}

base::Ref<Renderer> DeviceManager::GetRenderAt(int index) const {
  return app_.loop.renderers.at(index);
}

int DeviceManager::GetRenderIndex(const base::Ref<Renderer>& renderer) const {
  return app_.loop.renderers.indexOf(renderer.get());
}

void DeviceManager::SetTouchable(bool on) {
  // Earlier locks are released first, so repeated calls with false do not pile up and a single
  // true undoes them. Before `Init` there is no stage to lock, and such a call has no effect later
  // either.
  untouchable_.Clear();
  if (on || !stelvo) return;
  untouchable_.Own(stelvo->LockTouches("touchable"));
  untouchable_.Own(houseStelvo->LockTouches("touchable"));
}

}  // namespace device
