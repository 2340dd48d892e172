/*
 * Runs one layer through a picture: BeginFrame counts it, Advance sends the frame event and then
 * moves the clock, Prepare gathers the tree into the painter, Draw finishes that painter. Prepare
 * makes the painter at its first call, so it has to come before Draw. Pointer events go to the
 * router, together with whether a lock is held. Sizes, drawing and search share unit(), which
 * turns surface units into stage units.
 */
#include "platform/draw2d/tree/stage.h"

#include <algorithm>

#include "platform/app/application.h"
#include "platform/draw2d/gpu/context.h"
#include "platform/draw2d/paint/card_painter.h"
#include "platform/draw2d/texture/arrivals.h"

namespace platform::draw2d {

Stage2D::Stage2D(std::string name, app::Application& app, app::PointerStep step)
    : name(std::move(name)),
      root(MakeRef<Container>()),
      app_(&app),
      classic_(step == app::PointerStep::ClassicNodes),
      pointers_(*root) {
  // The nodes keep a plain pointer to their stage, which Advance compares with this one.
  Container::SetStage(*root, this);
  gpu::Attach(app.graphics);
  const auto listener = [this](app::PointerEvent& event) {
    if (classic_) {
      pointers_.Press(event, locks_.on());
    } else {
      pointers_.Touch(app_->pointers, event, locks_.on());
    }
  };
  scope_.Own(app.pointers.Listen(step, {this, listener}));
}

// Without an application unit() is 1 by 1, size() gives the size passed here, and no pointer
// events are listened for.
Stage2D::Stage2D(app::Size size) : root(MakeRef<Container>()), size_(size), pointers_(*root) {
  Container::SetStage(*root, this);
}

// Others may hold the root longer than the stage lives, so the tree must let go of its pointer to
// it.
Stage2D::~Stage2D() { Container::ForgetStage(*root); }

app::Size Stage2D::unit() const {
  return app_ && classic_ ? app_->surface.gameScale() : app::Size{1, 1};
}

// A surface 1600 wide with a game scale of 2 makes the stage 800 units wide.
app::Size Stage2D::size() const {
  const app::Size surface = app_ ? app_->surface.size() : size_;
  return {surface.width / unit().width, surface.height / unit().height};
}

// A node that is in the list already is not added again, or it would hear one frame twice.
void Stage2D::HearFrames(Node& node) {
  const Weak<Node> one(&node);
  if (std::find(hearFrames_.begin(), hearFrames_.end(), one) == hearFrames_.end()) {
    hearFrames_.push_back(one);
  }
}

void Stage2D::BeginFrame() { ++frame_; }

void Stage2D::Advance(double seconds) {
  // Nodes that have died, moved to another stage or lost their frame listeners leave the list
  // here, before anyone is called.
  std::erase_if(hearFrames_, [&](const Weak<Node>& node) {
    return !node || node->stage_ != this || !node->hasListener(event::kFrame);
  });
  // The list may grow meanwhile; who comes now hears the next frame.
  for (std::size_t i = 0, count = hearFrames_.size(); i < count; ++i) {
    // The strong reference keeps the node alive while its listeners run. The stage is compared
    // again because an earlier listener may have taken the node out. Going by index survives a
    // list that moves in memory as it grows.
    const Ref<Node> node = hearFrames_[i].Lock();
    if (node && node->stage_ == this) node->Dispatch(event::kFrame);
  }
  clock.Advance(seconds);
}

app::Preview Stage2D::Prepare(double between) {
  if (classic_) Arrivals::all().BringOne();  // there is one such stage, in every picture
  if (!painter_) {
    painter_ = std::make_unique<CardPainter>();
    painter_->skipsCovered = true;
  }
  Gather(*painter_, between);
  return {.changed = painter_->changed(), .covers = painter_->covers()};
}

void Stage2D::Draw() { painter_->Finish(); }

void Stage2D::Gather(CardPainter& painter, double between) const {
  Look look = painter.Begin();
  // Maps stage units to the painter's pixels: 1600 pixels for 800 units is a scale of 2.
  look.matrix = Matrix::Scale(painter.width() / width(), painter.height() / height());
  look.between = between;
  root->Draw(painter, look);
}

int Stage2D::drawCalls() const { return painter_ ? painter_->drawCalls() : 0; }

void Stage2D::Find(std::string_view nameOrText, std::vector<app::Found>& found) const {
  const auto visit = [&](const auto& self, const Node& node, bool visible) -> void {
    // A hidden parent makes everything below it hidden too. Hidden nodes are still reported, with
    // the flag false.
    visible = visible && node.visible();
    const std::string text = node.shownText();
    if (!nameOrText.empty() && (node.name == nameOrText || text == nameOrText)) {
      const Rect area = node.Bounds();
      const app::Size scale = unit();
      found.push_back({name,
                       node.name,
                       node.properties().className(),
                       text,
                       {area.x * scale.width, area.y * scale.height, area.width * scale.width,
                        area.height * scale.height},
                       visible});
    }
    const auto* container = dynamic_cast<const Container*>(&node);
    if (!container) return;
    for (const Ref<Node>& child : container->children()) self(self, *child, visible);
  };
  visit(visit, *root, true);
}

}  // namespace platform::draw2d
