/*
 * Keeps children in drawing order and passes extent, touches and painting on to them. Adding and
 * removing set `stage_` throughout the subtree at once, while `told_` keeps the stage that a node
 * last heard of. Tell evens the two out and calls the handlers, after the tree itself is in order.
 * A QuietTree puts those calls off until the outermost one on its thread goes. Painting runs
 * forwards through the children and touches run backwards, so what is drawn last is hit first.
 */
#include "platform/draw2d/tree/container.h"

#include <algorithm>
#include <stdexcept>

#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

// Nodes whose change of stage nobody has heard of yet.
struct Quiet {
  int depth = 0;
  std::vector<Ref<Node>> moved;
};

Quiet& quiet() {
  thread_local Quiet quiet;
  return quiet;
}

// Parents come before their children. The list holds references, so handlers may change the tree
// while Tell walks through it.
void Collect(const Ref<Node>& node, std::vector<Ref<Node>>& all) {
  all.push_back(node);
  const auto* container = dynamic_cast<const Container*>(node.get());
  if (!container) return;
  for (const Ref<Node>& child : container->children()) Collect(child, all);
}

// Glows and shadows reach beyond the extent of what casts them, in pixels.
constexpr double kGlow = 128;

Rect WithGlow(const Rect& rect) {
  return {rect.x - kGlow, rect.y - kGlow, rect.width + 2 * kGlow, rect.height + 2 * kGlow};
}

}  // namespace

// ---- The tree

Container::~Container() {
  // `parent_` is a plain pointer: in a child that outlives this container it would point at freed
  // memory.
  for (const Ref<Node>& child : children_) child->parent_ = nullptr;
}

void Container::Add(const Ref<Node>& node) { AddAt(node, count()); }

void Container::AddAt(const Ref<Node>& node, int index) {
  if (!node) return;
  if (node->parent_ == this) return SetIndex(node, index);
  const auto* inner = dynamic_cast<const Container*>(node.get());
  if (inner && inner->Contains(this)) throw std::logic_error("a container cannot hold itself");
  // The argument may refer to the very element that RemoveFromParent erases.
  const Ref<Node> keep = node;
  const QuietTree moving;  // a node that stays on the stage hears nothing
  node->RemoveFromParent();
  // The node is out by now and no longer counted: among three others, index 9 becomes 3, which is
  // on top.
  children_.insert(children_.begin() + std::clamp(index, 0, count()), keep);
  keep->parent_ = this;
  SetStage(*keep, stage_);
  // Only a node that comes back to the same container before it heard of leaving goes on gliding.
  // From elsewhere, its former place belongs to other coordinates.
  if (keep->left_ != this || keep->told_ != stage_) keep->Snap();
  Resized();
  Tell(*keep);
}

void Container::Remove(const Ref<Node>& node) {
  if (!node || node->parent_ != this) return;
  const Ref<Node> keep = node;
  children_.erase(children_.begin() + indexOf(node.get()));
  // Lets AddAt recognise a child that comes back.
  keep->left_ = this;
  keep->parent_ = nullptr;
  SetStage(*keep, nullptr);
  Resized();
  Tell(*keep);
}

void Container::RemoveAll() {
  const Ref<Node> self(this);
  // A copy, since Remove erases from the vector and handlers may change it too. A child that has
  // left by then is passed over.
  const auto all = children_;
  for (auto child = all.rbegin(); child != all.rend(); ++child) Remove(*child);
}

void Container::DisposeAll() {
  const Ref<Node> self(this);
  const auto all = children_;
  for (auto child = all.rbegin(); child != all.rend(); ++child) (*child)->Dispose();
}

Ref<Node> Container::at(int index) const {
  return index >= 0 && index < count() ? children_[std::size_t(index)] : Ref<Node>();
}

Ref<Node> Container::Find(std::string_view name) const {
  for (const Ref<Node>& child : children_) {
    if (child->name == name) return child;
  }
  return {};
}

int Container::indexOf(const Node* node) const {
  const auto found = std::find_if(children_.begin(), children_.end(),
                                  [&](const Ref<Node>& child) { return child.get() == node; });
  return found == children_.end() ? -1 : static_cast<int>(found - children_.begin());
}

bool Container::Contains(const Node* node) const {
  while (node && node != this) node = node->parent_;
  return node == this;
}

void Container::SetIndex(const Ref<Node>& child, int index) {
  const int from = indexOf(child.get());
  if (from < 0) return;
  const auto begin = children_.begin();
  // The child moves and the others close the gap: from 1 to 3, A B C D becomes A C D B.
  const int to = std::clamp(index, 0, count() - 1);
  if (from < to) std::rotate(begin + from, begin + from + 1, begin + to + 1);
  if (to < from) std::rotate(begin + to, begin + from, begin + from + 1);
}

void Container::SwapAt(int one, int other) {
  if (at(one) && at(other)) std::swap(children_[std::size_t(one)], children_[std::size_t(other)]);
}

void Container::Dispose() {
  const Ref<Node> keep(this);
  // Takes the whole subtree off the stage first, so the children are no longer on it when they are
  // disposed one by one.
  Node::Dispose();
  DisposeAll();
}

// ---- Events of the stage

void Container::SetStage(Node& node, Stage2D* stage) {
  // A subtree shares one stage: if the node has it, all below have it too.
  if (node.stage_ == stage) return;
  node.stage_ = stage;
  // These are frame numbers of another stage and could equal one of the new stage by chance. On
  // return to the stage it last heard of they stay valid, and so does a glide.
  if (stage && stage != node.told_) node.changed_ = node.snapped_ = node.resized_ = -1;
  auto* container = dynamic_cast<Container*>(&node);
  if (!container) return;
  for (const Ref<Node>& child : container->children_) SetStage(*child, stage);
}

void Container::ForgetStage(Node& node) {
  node.stage_ = node.told_ = nullptr;
  auto* container = dynamic_cast<Container*>(&node);
  if (!container) return;
  for (const Ref<Node>& child : container->children_) ForgetStage(*child);
}

// Tells the node and all below it where they stand now, unless they know.
void Container::Tell(Node& node) {
  if (node.told_ == node.stage_) return;
  if (quiet().depth > 0) {
    quiet().moved.emplace_back(&node);
    return;
  }
  std::vector<Ref<Node>> all;
  Collect(Ref<Node>(&node), all);
  for (const Ref<Node>& one : all) {
    // A handler called earlier in this loop may have moved this node and had it told already.
    if (one->told_ == one->stage_) continue;
    const bool left = one->told_ != nullptr;
    one->told_ = one->stage_;
    if (left) {
      one->OnRemoved();
      one->Dispatch(event::kRemoved);
    }
    // The handlers of the removal may have moved it again; that move then sees to the telling.
    if (!one->told_ || one->told_ != one->stage_) continue;
    if (one->hearsFrames_) one->stage_->HearFrames(*one);
    one->OnAdded();
    one->Dispatch(event::kAdded);
  }
}

QuietTree::QuietTree() { ++quiet().depth; }

QuietTree::~QuietTree() {
  if (--quiet().depth > 0) return;
  // Emptied before anyone is told, because handlers may open a QuietTree of their own. A node that
  // was queued twice is told once: the second time, Tell finds both stages equal.
  const auto moved = std::exchange(quiet().moved, {});
  for (const Ref<Node>& node : moved) Container::Tell(*node);
}

// ---- What it shows

Rect Container::Measure() const {
  Rect all;
  for (const Ref<Node>& child : children_) {
    all = all.Union(child->VisibleExtentIn(child->now_.matrix()));
  }
  return all;
}

Rect Container::ExtentIn(const Matrix& space) const {
  const Rect& own = content();
  // Turning the box around everything would give a bigger box than needed, so otherwise each child
  // is measured through the combined matrix.
  if (space.upright()) return space.Extent(own);
  Rect all;
  for (const Ref<Node>& child : children_) {
    all = all.Union(child->VisibleExtentIn(space * child->now_.matrix()));
  }
  return all.width > 0 || all.height > 0 ? all : space.Extent(own);
}

Node* Container::HitContent(Point own) {
  if (!content().Contains(own)) return nullptr;
  for (auto child = children_.rbegin(); child != children_.rend(); ++child) {
    Node& node = **child;
    if (!node.visible_ || !node.touchable) continue;
    const Matrix inverse = node.now_.matrix().Inverse();
    if (inverse.a == 0 && inverse.b == 0) continue;  // squeezed into a line
    Node* hit = node.HitAt(inverse * own);
    if (!hit) continue;
    // The first child that is hit decides. Even when neither it nor this container may answer,
    // nothing behind it is asked.
    if (childrenTouchable) return hit;
    return selfTouchable ? this : nullptr;
  }
  return nullptr;
}

void Container::Paint(Painter& painter, const Look& look) const {
  if (children_.empty()) return;
  // What has changed in this frame may still show where it was.
  const bool rests = resized_ != frame() || look.between == 1;
  // At rest, a content of 100 by 50 at (10, 10) counts as 356 by 306 at (-118, -118). While it may
  // still glide, the whole clip counts, so nothing is left out too early.
  const Rect extent = rests ? WithGlow(look.matrix.Extent(content())) : look.clip->box();
  if (extent.Intersect(look.clip->box()).empty()) return;
  if (!asLayer) return PaintChildren(painter, look);
  // Limits the layer to what can show. The look points at this local, which therefore has to live
  // until EndLayer.
  const ClipArea area(look.clip, extent, {});
  Look whole = look;
  whole.clip = &area;
  PaintChildren(painter, painter.BeginLayer(whole));
  painter.EndLayer();
}

void Container::PaintChildren(Painter& painter, const Look& look) const {
  for (const Ref<Node>& child : children_) child->Draw(painter, look);
}

}  // namespace platform::draw2d
