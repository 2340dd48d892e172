// device_manager.h
// The layers of the picture, from back to front:
//
//   house stage   houseStelvoContain, houseScaleCtn *      the hub's scenery
//   base stage    baseStelvoContain                        effects behind the 3D scene
//   3D view
//   main stage    stelvoLayer0, houseTopLayer,             stick and buttons, the hub's overlay
//                 stelvoContain *, stelvoParticleContain * screens, their particles
//   classic       ctn, topCtn                              logo, busy sign, text entry
//
// Those with * are laid out in game units, the other ones in those of the surface. The classic
// layer is there from the start, all others from `Init` on.
//
// Dispatches "frame" each frame, before the stages advance.
#pragma once

#include "platform/app/application.h"
#include "platform/draw2d/tree/stage.h"
#include "platform/draw3d/view/view.h"

namespace device {

using platform::draw2d::Container;
using platform::draw2d::Stage2D;

class DeviceManager : public base::Dispatcher {
 public:
  explicit DeviceManager(platform::app::Application& app);

  // Builds the layers and calls back once, when all of them are there.
  void Init(base::Callback<> callback, platform::app::Size gameScale);

  // The classic layer: the application's container, and above it what must never be covered.
  base::Ref<Stage2D> classic;
  base::Ref<Container> ctn, topCtn;

  // The one 3D view, shared by hub, fights and cut-scenes.
  const base::Ref<platform::draw3d::View> view;
  // Off while its scene is not shown; its clocks run on.
  void SetRender3D(bool on) { view->enabled = on; }

  base::Ref<Stage2D> stelvo, baseStelvo, houseStelvo;
  base::Ref<Container> stelvoStage;  // root of the main stage
  base::Ref<Container> stelvoLayer0, houseTopLayer, stelvoContain, stelvoParticleContain;
  base::Ref<Container> baseStelvoContain;
  base::Ref<Container> houseStelvoContain, houseScaleCtn;

  // What is drawn, in order; the classic layer is not in this list. An index of -1 appends.
  int AddRender(const base::Ref<platform::app::Renderer>& renderer, int index = -1);
  void RemoveRender(const base::Ref<platform::app::Renderer>& renderer);
  base::Ref<platform::app::Renderer> GetRenderAt(int index) const;
  int GetRenderIndex(const base::Ref<platform::app::Renderer>& renderer) const;

  // Touches on the main and the house stage; the base stage keeps its own.
  bool touchable() const { return !stelvo || stelvo->touchable(); }
  void SetTouchable(bool on);

 private:
  base::Ref<Container> AddLayer(const base::Ref<Container>& root, const char* name,
                                platform::app::Size scale = {1, 1});

  platform::app::Application& app_;
  base::Scope scope_;
  base::Scope untouchable_;
};

}  // namespace device
