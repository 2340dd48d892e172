/*
 * Keeps the tree of nodes and works out where each is shown between two frames. BeginFrame stores
 * the present placement in `last_` before the program moves things; Show then walks down the tree
 * and blends from `last_` to the present. `fresh_` marks a node without a usable last frame, and
 * from it downward the blend is 1. Parents own their children through Ref, while `parent_` is a
 * bare pointer that has to be cleared by hand.
 */
#include "platform/draw3d/scene/node.h"

#include <algorithm>
#include <cmath>

#include "base/properties/properties_builder.h"

namespace platform::draw3d {
namespace {

// What moved or turned further than this within one frame was placed anew.
constexpr float kFarthestMove = 300;
// The dot product of two unit quaternions is the cosine of half the angle between them, hence the
// division by 2: 100 degrees gives cos 50, about 0.64.
const float kFarthestTurn = std::cos(glm::radians(100.0f) / 2);

}  // namespace

Node::Node() = default;

Node::~Node() {
  // A child may live on through another Ref and must not point to a dead parent.
  for (const Ref<Node>& child : children_) child->parent_ = nullptr;
}

void Node::Add(const Ref<Node>& child) {
  // A ring would keep its nodes alive for good and make the walks up and down endless.
  if (child->Contains(*this)) throw std::logic_error("a node cannot stand below itself");
  // Must come before `parent_` is set, since it clears that. The child is fresh afterwards because
  // its last placement was relative to another parent.
  child->RemoveFromParent();
  child->parent_ = this;
  child->fresh_ = true;
  children_.push_back(child);
}

void Node::Remove(const Ref<Node>& child) {
  if (child && child->parent_ == this) child->RemoveFromParent();
}

void Node::RemoveFromParent() {
  if (!parent_) return;
  auto& row = std::exchange(parent_, nullptr)->children_;
  const auto place =
      std::find_if(row.begin(), row.end(), [&](auto& node) { return node.get() == this; });
  // Without this Ref, erasing the entry could destroy the node while its own method still runs.
  const Ref<Node> keep = *place;  // it may be the last one
  row.erase(place);
}

bool Node::Contains(const Node& node) const {
  for (const Node* at = &node; at; at = at->parent_) {
    if (at == this) return true;
  }
  return false;
}

Mat4 Node::SceneTransform() const {
  return parent_ ? parent_->SceneTransform() * transform() : transform();
}

Ref<Node> Node::Clone() const {
  Ref<Node> copy = CloneSelf();
  for (const Ref<Node>& child : children_) copy->Add(child->Clone());
  return copy;
}

Ref<Node> Node::CloneSelf() const {
  auto copy = base::MakeRef<Node>();
  CopyTo(*copy);
  return copy;
}

// Parent, children, `last_` and `fresh_` stay out, so a copy starts alone and fresh.
void Node::CopyTo(Node& copy) const {
  static_cast<Placement&>(copy) = *this;
  copy.name = name;
  copy.visible = visible;
  copy.zOffset = zOffset;
  copy.mouseEnabled = mouseEnabled;
  copy.mouseChildren = mouseChildren;
}

const base::PropertyTable& Node::properties() const {
  static const base::PropertyTable table = base::PropertyTable::Of<Node>("Node")
                                               .Number<&Node::x>("x")
                                               .Number<&Node::y>("y")
                                               .Number<&Node::z>("z")
                                               .Number<&Node::rotationX>("rotationX")
                                               .Number<&Node::rotationY>("rotationY")
                                               .Number<&Node::rotationZ>("rotationZ")
                                               .Number<&Node::scaleX>("scaleX")
                                               .Number<&Node::scaleY>("scaleY")
                                               .Number<&Node::scaleZ>("scaleZ")
                                               .Bool<&Node::visible>("visible");
  return table;
}

void Node::BeginFrame() {
  // A hidden node stays fresh and its children are not visited. When it appears again, its stale
  // `last_` is not used, nor are those below it.
  fresh_ = !visible;
  if (!visible) return;
  last_ = *this;
  Remember();
  for (const Ref<Node>& child : children_) child->BeginFrame();
}

Mat4 Node::ShownTransform(float blend) const { return ShownBelow(blend); }

// `blend` becomes 1 as soon as a node on the way down is shown without blending.
Mat4 Node::ShownBelow(float& blend) const {
  // The parent goes first, as it may raise `blend` to 1 for this node. Show has the same rule but
  // passes `blend` by value, so a fresh node does not affect its siblings.
  const Mat4 above = parent_ ? parent_->ShownBelow(blend) : Mat4(1);
  if (fresh_) blend = 1;
  return above * Between(blend);
}

void Node::Show(Sight& sight, const Mat4& parent, float blend) {
  if (!visible) return;
  if (fresh_) blend = 1;
  const Mat4 transform = parent * Between(blend);
  ShowSelf(sight, transform, blend);
  for (const Ref<Node>& child : children_) child->Show(sight, transform, blend);
}

Mat4 Node::Between(float blend) const {
  if (blend >= 1 || last_ == *this) return transform();
  const Quat from = TurnOf(last_.rotation());
  const Quat to = TurnOf(rotation());
  // A quaternion and its negative are the same turn, so the sign of the dot product is dropped. A
  // jump stops the blending of this node alone; children still blend within its space.
  const bool jumped = glm::distance(last_.position(), position()) > kFarthestMove ||
                      std::abs(glm::dot(from, to)) < kFarthestTurn;
  if (jumped) return transform();
  return TransformOf(glm::mix(last_.position(), position(), blend), glm::slerp(from, to, blend),
                     glm::mix(last_.scale(), scale(), blend), pivot);
}

}  // namespace platform::draw3d
