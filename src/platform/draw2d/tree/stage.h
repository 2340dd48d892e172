// stage.h
// One layer of the picture: a tree of nodes with its animation clock and its touches. The house,
// base and main stages and the classic layer are all of this class.
//
//   auto main = MakeRef<Stage2D>("main", app, app::PointerStep::MainStage);
//   app.loop.renderers.Insert(main);
//   main->root->Add(panel);
#pragma once

#include "base/holds.h"
#include "platform/app/pointer.h"
#include "platform/app/renderer.h"
#include "platform/draw2d/motion/animation_clock.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/touch.h"

namespace platform::app {
class Application;
}

namespace platform::draw2d {

class Stage2D : public app::Renderer {
 public:
  // Takes its size and its touches from the application. A stage of `PointerStep::ClassicNodes`
  // counts in game units and tells its nodes of presses and clicks; the others tell of touches.
  Stage2D(std::string name, app::Application& app, app::PointerStep step);
  // On its own: for trees that are only measured.
  explicit Stage2D(app::Size size);
  ~Stage2D() override;

  const std::string name;
  const Ref<Container> root;
  AnimationClock clock;

  // In the root's units.
  double width() const;
  double height() const;

  // Touches pass while nobody holds a lock. One that is taken during a touch swallows its end.
  base::Handle<> LockTouches(std::string owner) { return locks_->Take(std::move(owner)); }
  bool touchable() const { return !locks_->on(); }
  // All that are down, oldest first, and the hovering mouse.
  const Touches& touches() const { return touches_; }

  // The topmost node at a point, as a touch would find it; the root when there is none.
  Ref<Node> NodeAt(Point onStage) const;

  void BeginFrame() override;
  void Advance(double seconds) override;
  void Draw(double between) override;
  void Find(std::string_view nameOrText, std::vector<app::Found>& found) const override;

 private:
  friend class Node;
  friend class Container;
  void OnPointer(app::PointerEvent& event);

  app::Application* app_ = nullptr;
  app::Size size_;
  app::PointerStep step_ = app::PointerStep::MainStage;
  int frame_ = 0;
  Ref<base::Holds> locks_;
  Touches touches_;
  std::vector<Weak<Node>> frameListeners_;
  base::Scope scope_;
};

}  // namespace platform::draw2d
