// piece.h
// A row or a small frame, made from a part of its screen's description:
//
//   {uiConfig: its items, mainConfig: their settings, refreshArr: what changes with its content}
#pragma once

#include <functional>

#include "core/names.h"
#include "ui/sl_ui_maker.h"

namespace guild {

using base::Ref;
using base::Value;
using core::Text;

class Piece : public platform::draw2d::Container {
 public:
  Piece(ui::SLUIMaker& maker, std::string_view name, const Value& config);
  ~Piece() override;

  // Goes through `refreshArr`: `change` writes into a copy of each entry what its item is to show.
  void Fill(const std::function<void(Text key, Value entry)>& change);
  void Set(Text key, std::initializer_list<std::pair<std::string_view, Value>> changes);
  // Does the finger lie on this item, and does it show?
  bool IsHit(Text key, const ui::ItemTouch& touch) const;

 private:
  const base::Weak<ui::SLUIMaker> maker_;  // may go before the last pieces
  const std::string module_;               // its own: a former row may still be on its way out
  const Value refreshArr_;
};

}  // namespace guild
