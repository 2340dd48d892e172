// container.h
// A node that holds others, from back to front. A missing child or index answers none and changes
// nothing. Adding a child that stands elsewhere moves it.
#pragma once

#include <string_view>
#include <vector>

#include "platform/draw2d/tree/node.h"

namespace platform::draw2d {

class Container : public Node {
 public:
  // What somebody still holds of its children stands nowhere then.
  ~Container() override;

  // On top, or before the child at `index`, counted after the node was taken out of here.
  void Add(const Ref<Node>& node);
  void AddAt(const Ref<Node>& node, int index);
  // Out, to be used again; what is not needed any more is disposed instead.
  void Remove(const Ref<Node>& node);
  void RemoveAt(int index) { Remove(at(index)); }
  void RemoveAll();
  void DisposeAll();

  int count() const { return static_cast<int>(children_.size()); }
  Ref<Node> at(int index) const;
  Ref<Node> Find(std::string_view name) const;  // the first child of this name
  int indexOf(const Node* node) const;          // -1: no child
  bool Contains(const Node* node) const;        // itself or at any depth
  void SetIndex(const Ref<Node>& child, int index);
  void Swap(const Ref<Node>& one, const Ref<Node>& other) {
    SwapAt(indexOf(one.get()), indexOf(other.get()));
  }
  void SwapAt(int one, int other);
  // For loops that change nothing here.
  const std::vector<Ref<Node>>& children() const { return children_; }

  // On: everything below is drawn into one picture first, so that `Blend::Erase` takes away only
  // what stands in here.
  bool asLayer = false;

  void Dispose() override;

 protected:
  Rect Measure() const override;
  void Paint(Painter& painter, const Look& look) const override;

 private:
  friend class Node;
  friend class Stage2D;
  friend class QuietTree;
  Rect ExtentIn(const Matrix& space) const override;
  Node* HitContent(Point own) override;
  void PaintChildren(Painter& painter, const Look& look) const;

  static void SetStage(Node& node, Stage2D* stage);
  static void ForgetStage(Node& node);  // it is gone, and nobody is told
  static void Tell(Node& node);

  std::vector<Ref<Node>> children_;
};

// While one stands, nodes may be taken out and put back without a word: when it goes, only those
// that ended on another stage hear of it. For measuring and sorting.
class QuietTree {
 public:
  QuietTree();
  ~QuietTree();
  QuietTree(const QuietTree&) = delete;
  QuietTree& operator=(const QuietTree&) = delete;
};

}  // namespace platform::draw2d
