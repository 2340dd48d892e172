// view.h
// The screens of all modules and how they lie above each other.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/mvc/cui.h"

namespace core {

// One module's screen and whether it is shown.
class ViewItem {
 public:
  enum State { STATE_CLOSE, STATE_WORK, STATE_SLEEP };

  ViewItem(std::string name, base::Ref<CUi> ui, int pow)
      : name(std::move(name)), ui(std::move(ui)), pow(pow) {}

  const std::string name;
  const base::Ref<CUi> ui;
  const int pow;

  State state() const { return state_; }
  // Tells the screen; it has the new state also when it failed on the way.
  void SetState(State state);

 private:
  void Close();

  State state_ = STATE_CLOSE;
};

class View {
 public:
  // Shown screens stand in this container, which holds nothing else.
  explicit View(base::Ref<platform::draw2d::Container> contain) : contain_(std::move(contain)) {}

  bool hasUi(std::string_view name) const { return uiMap_.contains(name); }
  // The first screen of a name counts. False when one of the two is missing.
  bool registerUi(std::string_view name, const base::Ref<CUi>& ui, int pow = 0);
  // Null when there is none.
  ViewItem* retrieveUi(std::string_view name);

  // Unknown names are ignored by all that follow. A screen that is shown already is refreshed.
  void showUi(std::string_view name);
  void hideUi(std::string_view name, bool sleep = false);
  void refreshUi(std::string_view name);
  void removeUi(std::string_view name);

 private:
  base::Ref<platform::draw2d::Container> contain_;
  std::map<std::string, ViewItem, std::less<>> uiMap_;
  std::vector<ViewItem*> showUIArr_;  // from bottom to top, as in the container
};

}  // namespace core
