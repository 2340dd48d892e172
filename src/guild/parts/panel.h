// panel.h
// The base of the guild's screens: a module of the UI maker, built from one file. It comes into sight
// by the tween of its "mainConfig" and goes by that of "hideTween"; both may call `tweenCallBack`.
#pragma once

#include "guild/desk.h"

namespace guild {

class Panel : public base::Host {
 public:
  ~Panel() override;

  bool isOpen() const { return open_; }
  // The end, until it is opened anew.
  virtual void release();

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 protected:
  using Changes = std::initializer_list<std::pair<std::string_view, Value>>;

  Panel(Desk& desk, Text module, std::string file);

  void Open();
  void Show();
  void Hide();
  virtual void OnBuilt() {}   // its items stand
  virtual void OnHidden() {}  // it has gone out of sight
  virtual void OnTouch(const ui::ItemTouch&) {}
  virtual void OnTab(int) {}  // the player has chosen another one

  void Set(Text key, Changes changes);
  void SetText(Text key, const std::string& text) { Set(key, {{"text", text}}); }
  void SetShown(Text key, bool shown) { Set(key, {{"visible", shown}}); }
  // What the file has for its screen.
  const Value& description() const;
  const Value& data() const { return description()["data"]; }
  // A question of which the description tells text, buttons and more.
  core::Message MessageOf(const Value& box) const;

  Desk& desk_;
  const std::string module_;

 private:
  void Built();
  void Touched(const ui::ItemTouch& touch) { OnTouch(touch); }
  void tweenCallBack(const std::string& which);
  void changeTabCallBack(const Value& tabs, const Value& tab) { OnTab(tab.toInt()); (void)tabs; }

  const std::string file_;
  bool open_ = false;
};

}  // namespace guild
