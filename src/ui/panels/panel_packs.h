// panel_packs.h
// The resource packs that a panel needs before it is built: lists of {url, key, ver, size,
// dsavepath}, loaded one after another. What the device has in the same version is left out.
#pragma once

#include <deque>

#include "ui/widget.h"

namespace ui {

class PanelPacks : public base::Counted {
 public:
  explicit PanelPacks(SLUIMaker& maker) : maker_(maker) {}

  // `done` hears whether every list came; it is not called when the last one failed, which the
  // player is told. Panels wait for each other. `showPct`: with the loading screen.
  using Done = base::Callback<bool>;
  void Load(const Value& lists, bool showPct, const Done& done);
  void HidePct();  // the loading screen, if it is ours

 private:
  struct Step {  // for one panel
    Value lists;
    bool showPct;
    Done done;
    std::size_t list = 0;
    bool missed = false;  // some list could not be had
  };
  void LoadNextPack();
  void LoadPackOK(const Value& packs);
  void LoadError();
  void NextList();
  void Finish(bool loaded);
  // The loading screen, unless somebody else shows it.
  void ShowPct(std::initializer_list<base::Value> arguments);

  SLUIMaker& maker_;
  std::deque<Step> steps_;  // the first one runs
  int shown_ = 0;           // our call that shows the loading screen
};

}  // namespace ui
