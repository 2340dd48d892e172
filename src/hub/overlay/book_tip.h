// book_tip.h
// Tells who left his first lesson where all lessons are: a line beside the book.
#pragma once

#include "hub/site.h"

namespace hub {

class BookTip : public Container {
 public:
  // It ends before `right`.
  BookTip(const Site& place, const Rect& book, double right);
};

}  // namespace hub
