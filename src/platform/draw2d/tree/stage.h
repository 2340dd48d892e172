// stage.h
// One layer of the picture: a tree of nodes with its animation clock and its touches. The house,
// base and main stages and the classic layer are all of this class.
//
//   auto main = MakeRef<Stage2D>("main", app, app::PointerStep::MainStage);
//   app.loop.renderers.Insert(main);
//   main->root->Add(panel);
#pragma once

#include <memory>

#include "base/life/holds.h"
#include "platform/app/picture/renderer.h"
#include "platform/draw2d/motion/animation_clock.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/pointer_router.h"

namespace platform::app {
class Application;
}

namespace platform::draw2d {

class CardPainter;

class Stage2D : public app::Renderer {
 public:
  // Takes its size and its pointers from the application. A stage of `PointerStep::ClassicNodes`
  // counts in game units and tells its nodes of presses and clicks; the others count in surface
  // units and tell of touches.
  Stage2D(std::string name, app::Application& app, app::PointerStep step);
  // On its own, without pointers: for trees that are only measured.
  explicit Stage2D(app::Size size);
  ~Stage2D() override;

  const std::string name;
  const Ref<Container> root;
  AnimationClock clock;

  double width() const { return size().width; }
  double height() const { return size().height; }

  // Touches pass while nobody holds a lock. What ends meanwhile is cancelled.
  base::Handle<> LockTouches(std::string owner) { return locks_.Take(std::move(owner)); }
  bool touchable() const { return !locks_.on(); }
  // All that are down, oldest first; behind them those that rest.
  const Touches& touches() const { return pointers_.touches(); }
  // However long this finger rests, no other takes over from it.
  void KeepTouch(int id) { pointers_.Keep(id); }
  // The topmost node at a point, as a touch would find it; the root when there is none.
  Ref<Node> NodeAt(Point onStage) const { return pointers_.NodeAt(onStage); }

  void BeginFrame() override;
  void Advance(double seconds) override;
  app::Preview Prepare(double between) override;
  void Draw() override;
  void Find(std::string_view nameOrText, std::vector<app::Found>& found) const override;

  // All that a picture shows of this stage, for a painter that then finishes.
  void Gather(CardPainter& painter, double between) const;
  // Of the last picture.
  int drawCalls() const;

 private:
  friend class Node;
  friend class Container;
  app::Size size() const;
  app::Size unit() const;  // in surface units
  void HearFrames(Node& node);

  app::Application* app_ = nullptr;
  app::Size size_;
  bool classic_ = false;
  int frame_ = 0;
  base::Holds locks_;
  PointerRouter pointers_;
  std::vector<Weak<Node>> hearFrames_;
  std::unique_ptr<CardPainter> painter_;
  base::Scope scope_;
};

}  // namespace platform::draw2d
