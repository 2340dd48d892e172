// gang_detail_apply_view.h
// Somebody who asks to be let in: who he is, and what he says. Any tap closes it; two decide.
#pragma once

#include "guild/parts/panel.h"

namespace guild {

class GangDetailApplyView : public Panel {
 public:
  explicit GangDetailApplyView(Desk& desk);

  void init(const News& application);

 private:
  void OnBuilt() override;
  void OnTouch(const ui::ItemTouch& touch) override;

  News application_;
};

}  // namespace guild
