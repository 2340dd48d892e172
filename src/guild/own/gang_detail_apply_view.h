// gang_detail_apply_view.h
// Somebody who asks to be let in: who he is, and what he says. Any tap closes it; two decide.
#pragma once

#include "guild/desk.h"
#include "ui/panel.h"

namespace guild {

class GangDetailApplyView : public base::Host {
 public:
  explicit GangDetailApplyView(Desk& desk);

  void init(const News& application);
  void release() { panel_.Close(); }

 private:
  void OnBuilt();
  void OnTouch(const ui::ItemTouch& touch);

  Desk& desk_;
  ui::Panel panel_;
  News application_;
};

}  // namespace guild
