// node.h
// A place in the 3D scene; meshes, billboards, lights and cameras are nodes. Position, turn and
// scale are plain members: write them, and the next picture shows it.
//
// The program moves nodes 30 times a second and the display draws more often, so a picture shows
// each node between its last two frames. A node that has just appeared, was placed anew (`Snap`) or
// jumped is shown where it is.
#pragma once

#include <string>
#include <vector>

#include "base/properties/properties.h"
#include "platform/draw3d/scene/space.h"

namespace platform::draw3d {

using base::Ref;
class Sight;

class Node : public base::Host, public Placement {
 public:
  Node();
  ~Node() override;

  std::string name;
  bool visible = true;  // hides everything below it too
  float zOffset = 0;    // blended things are drawn from far to near by distance - zOffset
  // Kept for those who set them; nothing is picked in the 3D scene.
  bool mouseEnabled = false, mouseChildren = false;

  // A child that has a parent leaves it and keeps its own numbers.
  void Add(const Ref<Node>& child);
  void Remove(const Ref<Node>& child);  // an absent one changes nothing
  void RemoveFromParent();
  Node* parent() const { return parent_; }
  Node& root() { return parent_ ? parent_->root() : *this; }
  const std::vector<Ref<Node>>& children() const { return children_; }
  bool Contains(const Node& node) const;  // at any depth, itself included

  // From this node's space to the scene's, as it stands in the present frame.
  Mat4 SceneTransform() const;
  Vec3 scenePosition() const { return Vec3(SceneTransform()[3]); }

  // "I placed it anew": this frame's pictures show it and all below it without blending.
  void Snap() { fresh_ = true; }

  // A copy with copies of all below it. Meshes share geometry and materials, and each gets an
  // animator of its own.
  Ref<Node> Clone() const;

  const base::PropertyTable& properties() const override;

  // ---- For the view and the renderer.

  // Keeps the present state of all that is visible here as the one to blend from.
  void BeginFrame();
  // True while there is no last frame to blend from.
  bool fresh() const { return fresh_; }
  // From this node's space to the scene's; `blend` from 0, the last frame, to 1, the present one.
  Mat4 ShownTransform(float blend) const;
  // Enters what is visible here into `sight`, which holds the picture's camera and moment.
  void Show(Sight& sight, const Mat4& parent, float blend);

 protected:
  virtual Ref<Node> CloneSelf() const;  // without children
  virtual void Remember() {}            // this node's own share of BeginFrame
  virtual void ShowSelf(Sight&, const Mat4& /*transform*/, float /*blend*/) {}
  void CopyTo(Node& copy) const;  // what every node has

 private:
  Mat4 ShownBelow(float& blend) const;
  Mat4 Between(float blend) const;  // the local transform between the last two frames

  Node* parent_ = nullptr;
  std::vector<Ref<Node>> children_;
  Placement last_;  // in the last frame
  bool fresh_ = true;
};

}  // namespace platform::draw3d
