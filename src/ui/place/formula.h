// formula.h
// A layout expression, read once: arithmetic, and what it refers to.
//
//   %(stageW-640)/2        the width of the stage
//   @title.x@ + 6          another item; "@shop.title.x@" of another module
//   @title.center@         in the middle of it
//   stageCenterX           in the middle of the stage
//   #shop.width#           the container of a module
//
// Values are bound, never pasted into the text: what a player typed is not read again.
#pragma once

#include <string>
#include <vector>

#include "base/numbers/expression.h"

namespace ui {

struct Formula {
  struct Reference {
    enum Kind { StageWidth, StageHeight, StageCenterX, StageCenterY, Item, Container } kind;
    std::string module, key, property;  // of items and containers; no module: the one at hand
  };

  explicit Formula(std::string_view text);

  base::Expression expression;
  std::vector<Reference> references;  // in the order in which their values are bound
  bool fixed = false;                 // speaks of a place: nothing is added to it
};

}  // namespace ui
