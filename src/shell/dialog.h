// dialog.h
// What the shell's dialogs share: a panel that takes the back key and a tap beside it.
//
//   class Accounts : public Dialog {
//     explicit Accounts(ui::SLUIMaker& maker) : Dialog(maker, "res/cfg/…") {}
//     void OnBuilt() override;
//     void OnClick(std::string_view key) override;
//   };
#pragma once

#include <string>
#include <string_view>

#include "ui/panel.h"
#include "ui/sl_ui_maker.h"

namespace shell {

class Dialog : public base::Host {
  ui::Panel panel_;  // before what belongs to it

 public:
  // Once; a second call does nothing, unless its file could not be had.
  void Open() { panel_.Open(); }
  void Show();
  void Hide();
  // The end. The next `Open` builds it anew.
  void Close();
  void Leave();  // the same, after it has gone out of sight as its file says
  bool isOpen() const { return panel_.isOpen(); }

  base::Scope& opening = panel_.opening;  // what it waits for until it is closed

 protected:
  Dialog(ui::SLUIMaker& maker, std::string description);
  ~Dialog() override { Close(); }

  const std::string& moduleName() const { return panel_.module(); }
  bool makerStands() const { return panel_.makerStands(); }
  virtual void OnBuilt() {}                  // its items stand
  virtual void OnShown() {}                  // it has come into sight
  virtual void OnHidden() {}                 // it has gone
  virtual void OnClick(std::string_view) {}  // an item was clicked
  virtual void OnPress(std::string_view) {}  // a finger came down on one
  // What a tap beside it means, from its coming into sight until it is hidden.
  base::Callback<> tapBeside;
  // The back key touches this item, or without one beside the dialog.
  std::string_view cancelItem;

  const base::Value& description() const { return panel_.description(); }  // as the file has it
  void Set(std::string_view key, std::string_view property, const base::Value& value) {
    panel_.Set(key, {{property, value}});
  }
  void SetLine(std::string_view key, const std::string& text, const ui::Panel::Line& line) {
    panel_.SetLine(key, text, line);
  }
  std::string TextOf(std::string_view key) const;
  bool isVisible(std::string_view key) const;

  ui::SLUIMaker& maker_;

 private:
  void OnTouch(const ui::ItemTouch& touch);
  void HearBackKey();  // already while it comes into sight
  void HearTapBeside();
  void OnBack(base::Event& key);
  void StopListening();
  ui::Rect shownArea() const;

  base::Handle<> back_;
  bool leaves_ = false;
};

}  // namespace shell
