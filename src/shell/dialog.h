// dialog.h
// What the shell's dialogs share: a module of the maker that is built from a file, under a name of
// its own at each opening, and is then shown and hidden by the tween of its description.
//
//   class Accounts : public Dialog {
//     explicit Accounts(ui::SLUIMaker& maker) : Dialog(maker, "account_", "res/cfg/…") {}
//     void OnBuilt() override;
//     void OnClick(std::string_view key) override;
//   };
//
// Its description may have a closing tween, "hideCfg"; without one it is gone at once.
#pragma once

#include <string>
#include <string_view>

#include "ui/sl_ui_maker.h"

namespace shell {

class Dialog : public base::Host {
 public:
  // Once; a second call does nothing.
  void Open();
  void Show();
  void Hide();
  // The end. The next `Open` builds it anew.
  void Close();
  bool isOpen() const { return !moduleName_.empty(); }

  const base::PropertyTable& properties() const override { return Properties(); }
  static const base::PropertyTable& Properties();

 protected:
  Dialog(ui::SLUIMaker& maker, std::string prefix, std::string description);
  ~Dialog() override;

  const std::string& moduleName() const { return moduleName_; }
  // At the program's end the maker may go before a dialog that somebody still holds.
  bool makerStands() const { return bool(makerStands_); }
  virtual void OnBuilt() {}                  // its items stand
  virtual void OnClick(std::string_view) {}  // an item was clicked
  virtual void OnPress(std::string_view) {}  // a finger came down on one
  // What a tap beside it means, from its coming into sight until it is hidden.
  base::Callback<> tapBeside;
  // The back key touches this item, or without one beside the dialog.
  std::string_view cancelItem;

  base::Value description() const;  // as the file has it
  void Set(std::string_view key, std::string_view property, const base::Value& value);
  std::string TextOf(std::string_view key) const;
  bool isVisible(std::string_view key) const;

  ui::SLUIMaker& maker_;

 private:
  void OnTouch(const ui::ItemTouch& touch);
  void TweenEndCall();  // it has come into sight
  void OnBack(base::Event& key);
  ui::Rect shownArea() const;

  const base::Weak<ui::SLUIMaker> makerStands_;
  const std::string prefix_, description_;
  std::string moduleName_;  // "": not open
  base::Handle<> back_;
};

}  // namespace shell
