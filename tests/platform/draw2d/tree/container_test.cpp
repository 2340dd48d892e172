// The tree itself: order, moves, events of the stage, and the end of nodes from inside their own
// callbacks.
#include "platform/draw2d/tree/container.h"

#include <gtest/gtest.h>

#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

Ref<Container> Named(const char* name) {
  auto node = MakeRef<Container>();
  node->name = name;
  return node;
}

std::string Order(const Container& box) {
  std::string names;
  for (const auto& child : box.children()) names += child->name;
  return names;
}

struct Tree : testing::Test {
  const Ref<Stage2D> stage = MakeRef<Stage2D>(app::Size{400, 300});
  const Ref<Container> a = Named("a"), b = Named("b"), c = Named("c");
  std::string log;

  // Logs "+a" when node a is told of kAdded and "-a" for kRemoved. All noted nodes write to one
  // string, so the tests can check the order of events across nodes as well as their number.
  void Note(const Ref<Node>& node) {
    for (const base::Name type : {event::kAdded, event::kRemoved}) {
      node->Listen(type, [this](base::Event& event) {
        const auto* who = static_cast<Node*>(event.target);
        log += (event.type == event::kAdded ? '+' : '-') + who->name;
      });
    }
  }
};

TEST_F(Tree, IndicesCountAfterTheNodeWasTakenOut) {
  Container& root = *stage->root;
  for (const auto& node : {a, b, c}) root.Add(node);
  root.Add(a);  // to the top
  EXPECT_EQ(Order(root), "bca");
  // The index counts in the list without the moved node: "bca" less b is "ca", and place 1 in that
  // gives "cba".
  root.AddAt(b, 1);
  EXPECT_EQ(Order(root), "cba");
  root.SetIndex(a, 0);
  EXPECT_EQ(Order(root), "acb");
  root.Swap(a, b);
  EXPECT_EQ(Order(root), "bca");
  // An index out of range, a negative one or a node that is no child here leaves the order as it
  // is, without a throw.
  root.SwapAt(0, 7);
  root.RemoveAt(-1);
  root.Remove(MakeRef<Container>());
  EXPECT_EQ(Order(root), "bca");
  EXPECT_EQ(root.Find("c"), c);
  EXPECT_FALSE(root.at(3));
  // Adding to a new parent takes the node out of its old one. Contains() still finds b, since it
  // looks below the direct children.
  a->Add(b);
  EXPECT_EQ(Order(root), "ca");
  EXPECT_TRUE(root.Contains(b.get()));
  // b already stands inside a, so this would close a ring; it has to throw before anything is
  // relinked.
  EXPECT_THROW(b->Add(a), std::logic_error);
}

TEST_F(Tree, TellsTheParentFirstAndOnlyWhatHasChanged) {
  a->Add(b);
  b->Add(c);
  for (const auto& node : {a, b, c}) Note(node);
  stage->root->Add(a);
  EXPECT_EQ(log, "+a+b+c");
  log.clear();
  // From b to the root and on to a, c has a stage before and after, so neither move is logged.
  stage->root->Add(c);  // stays on the stage
  a->Add(c);
  {
    // While this scope lasts b leaves and returns, which comes to no change, and c leaves for
    // good. Of the three steps only "-c" is left to tell.
    const QuietTree measuring;
    b->RemoveFromParent();
    EXPECT_FALSE(b->stage());
    stage->root->Add(b);
    c->RemoveFromParent();
  }
  EXPECT_EQ(log, "-c");
  log.clear();
  a->RemoveFromParent();
  EXPECT_EQ(log, "-a");
}

TEST_F(Tree, ListenersMayChangeTheTree) {
  a->Add(b);
  Note(b);
  // a hears of the stage before b does and takes b out in between, so b gets neither a "+" nor a
  // "-".
  a->Listen(event::kAdded, [&](base::Event&) { b->RemoveFromParent(); });
  stage->root->Add(a);
  EXPECT_EQ(log, "");  // it never stood on the stage
  // Disposing again from inside the removal that Dispose() itself set off must not recurse or
  // fail, nor may the second call below.
  a->Listen(event::kRemoved, [&](base::Event&) { a->Dispose(); });
  a->Dispose();
  a->Dispose();
  EXPECT_EQ(stage->root->count(), 0);
}

TEST_F(Tree, DisposeEndsWhatIsBelow) {
  a->Add(b);
  b->Add(c);
  stage->root->Add(a);
  Note(c);
  int frames = 0;
  c->Listen(event::kFrame, [&](base::Event&) { ++frames; });
  stage->Advance(1);
  a->Dispose();
  stage->Advance(1);
  EXPECT_EQ(frames, 1);
  EXPECT_EQ(log, "-c");
  EXPECT_FALSE(c->parent());
  EXPECT_FALSE(c->hasListener(event::kFrame));
}

TEST_F(Tree, WhatIsHeldOutlivesItsParentAndItsStage) {
  // The parent is a temporary and dies at the end of the statement. The fixture's reference keeps
  // a alive, and its link upwards must be cleared, or SetX() would report to a dead parent.
  MakeRef<Container>()->Add(a);
  EXPECT_FALSE(a->parent());
  a->SetX(5);
  a->Add(b);
  MakeRef<Stage2D>(app::Size{40, 30})->root->Add(a);
  EXPECT_FALSE(a->parent());
  EXPECT_FALSE(b->stage());
  b->SetX(5);
  Note(b);
  stage->root->Add(a);
  EXPECT_EQ(log, "+b");
}

TEST_F(Tree, FramesAreHeardOnlyOnAStage) {
  int frames = 0;
  a->Listen(event::kFrame, [&](base::Event&) {
    ++frames;
    // The node leaves the stage while the stage is handing out the frame, so the second Advance()
    // below no longer reaches it.
    a->RemoveFromParent();
  });
  stage->Advance(1);
  EXPECT_EQ(frames, 0);
  stage->root->Add(a);
  stage->Advance(1);
  stage->Advance(1);
  EXPECT_EQ(frames, 1);
}

}  // namespace
}  // namespace platform::draw2d
