// base_ui.h
// The base of every screen.
//
//   class Shop : public core::BaseUi {
//    public:
//     explicit Shop(core::GameManager& game) : BaseUi(game) {}
//     void init() override;
//     void release() override;
//   };
#pragma once

#include "core/patterns/game_calls.h"

namespace core {

class BaseUi : public CUi, protected GameCalls {
 public:
  explicit BaseUi(GameManager& game) : GameCalls(game) {}

 protected:
  // The room that the screen has, in game units.
  int STAGEW() const;
  int STAGEH() const;

  // How many of an item there are in a list or record of {id, num}; "7" and 7 are the same item.
  static int GetPropsNum(const base::Value& id, const base::Value& items);
};

}  // namespace core
