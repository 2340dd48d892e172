// card_path.h
// The way on which the cards of a ring stand: a row of slots, each with a place and a look. A card
// between two slots is on its way to the one before.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "platform/draw2d/geometry.h"

namespace ui {

// Where a corner of a card goes, counted from the card's top left one. Vertices: top left, top
// right, bottom left, bottom right.
struct CardCorner {
  int vertex = 0;
  double x = 0, y = 0;
};

// How a card is drawn.
struct SLCardShowData {
  platform::draw2d::Point centre;
  double scale = 1, alpha = 1;
  double transformScale = 0;  // the share of the way from the first slot (0) to the last one (1)

  SLCardShowData Between(const SLCardShowData& other, double share) const;
};

class CardPath {
 public:
  struct Slot {
    double x = 0, y = 0;  // of the card's centre
    double scale = 1, alpha = 1;
    std::optional<int> pow = {};             // higher ones are drawn above; none: earlier slots are
    std::vector<CardCorner> transform = {};  // below 0: from the right and the bottom edge
  };
  struct Forward {  // where a card goes from the first slot, when the cards do not go round
    double scale = 1.2, alpha = 0;
  };

  void Set(std::vector<Slot> slots, Forward forward);
  bool empty() const { return slots_.empty(); }
  int count() const { return int(slots_.size()); }
  const Slot& operator[](int slot) const { return slots_[std::size_t(slot)]; }
  bool bends() const;  // slots have corners of their own

  // Cards that leave the first slot go on by half a card.
  void SetExit(double cardWidth, double cardHeight);
  // In a slot, or the share `phi` of the way to the one before.
  SLCardShowData At(int slot, double phi, bool circle) const;
  // The slot beside another one; round the ring, or held at its first one.
  int Neighbour(int slot, int step, bool circle) const;

  // The way from the first slot to the last one: 1 to larger numbers, -1 to smaller ones.
  platform::draw2d::Point direction() const;

 private:
  SLCardShowData Look(int slot) const;

  std::vector<Slot> slots_;
  SLCardShowData forward_{.scale = 1.2, .alpha = 0};
};

}  // namespace ui
