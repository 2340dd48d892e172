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
  enum class Removed { Kept, Disposed };

  // On top, or before the child at `index`, counted after the node was taken out of here.
  void Add(const Ref<Node>& node);
  void AddAt(const Ref<Node>& node, int index);
  void Remove(const Ref<Node>& node, Removed what = Removed::Kept);
  void RemoveAt(int index, Removed what = Removed::Kept);
  void RemoveAll(Removed what = Removed::Kept);

  int count() const { return static_cast<int>(children_.size()); }
  Ref<Node> at(int index) const;
  Ref<Node> Find(std::string_view name) const;  // the first child of this name
  int indexOf(const Node* node) const;          // -1: no child
  bool Contains(const Node* node) const;        // itself or at any depth
  void SetIndex(const Ref<Node>& child, int index);
  void Swap(const Ref<Node>& one, const Ref<Node>& other);
  void SwapAt(int one, int other);
  // For loops that change nothing here.
  const std::vector<Ref<Node>>& children() const { return children_; }

  // On: everything below is drawn into one picture first, so that `Blend::Erase` takes away only
  // what stands in here.
  bool asLayer = false;

  void Dispose() override;
  Node* Hit(Point own) override;

 protected:
  Rect Measure() const override;
  void Paint(Painter& painter, const Look& look) const override;

 private:
  friend class Node;
  void Take(Node& child);  // out of the list
  void Tell(Node& node, Stage2D* stage);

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
