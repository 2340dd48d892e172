// panel.h
// A dialog or a screen that a file describes: built, shown, changed and closed.
//
//   class Bag : public core::BaseUi {
//     ui::Panel panel_{maker, *this, "res/cfg/configBag.cfg", "bag"};
//   };
//   panel_.onBuilt = {this, &Bag::Fill};
//   panel_.Open();
//   panel_.Set("gold", {{"text", 5110}});
//
// The file says how it comes into sight ("mainConfig.tweenCfg") and how it goes
// ("hideTweenConfig"); without a tween it is there or gone at once. A closed panel is silent,
// whatever was on its way.
#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "ui/item_touch.h"
#include "ui/widget.h"

namespace ui {

class SLUIMaker;

class Panel : public base::Counted {
 public:
  using Changes = std::initializer_list<std::pair<std::string_view, Value>>;

  // `owner`: whose methods the file may name. Without a `module` each opening has a name of its
  // own.
  Panel(SLUIMaker& maker, base::Host& owner, std::string file, std::string module = "");
  ~Panel() override;

  base::Callback<> onBuilt;            // its items stand
  base::Callback<> onShown, onHidden;  // it has come into sight, or gone
  TouchFun onTouch;
  base::Scope opening;  // what it listens to and waits for, until it is closed

  // Once; a second call does nothing, unless the file could not be had.
  void Open();
  // By tweens of the caller's, else by those of the file.
  void Show(const Value& tween = {});
  void Hide(const Value& tween = {});
  void Close();  // the end, until it is opened anew

  bool isOpen() const { return isOpen_; }
  bool isBuilt() const { return isBuilt_; }
  const std::string& module() const { return module_; }  // for the maker's other calls
  const Value& description() const;                      // as the file has it

  void Set(Text key, Changes changes);
  // One line of bold text. Where it would be longer than `width` its letters are smaller, and it
  // keeps its middle.
  struct Line {
    double top, width;  // `top` and `letters` as the file has them
    double letters;     // their size
  };
  void SetLine(Text key, const std::string& text, const Line& line);
  SLUIMaker& maker() const { return maker_; }
  // At the program's end the maker may go before a panel that somebody still holds.
  bool makerStands() const { return bool(makerStands_); }

 private:
  void Built();
  void Passed(bool shown);

  SLUIMaker& maker_;
  const Weak<SLUIMaker> makerStands_;
  const Sender owner_;
  const std::string file_;
  const bool isNamed_;
  std::string module_;
  bool isOpen_ = false, isBuilt_ = false;
};

}  // namespace ui
