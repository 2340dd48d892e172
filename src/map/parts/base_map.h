// base_map.h
// The base of the map's panels. It tells the screen of the map what the player does, and knows
// nothing of it.
//
//   class fbMap : public baseMap {
//     explicit fbMap(ui::SLUIMaker& maker) : baseMap(maker, "fbMap", "res/nomalRes/uicfg/fuben.cfg") {}
//     void uiCallBack() override;                       // its items stand
//     void onTouch(const ui::ItemTouch& touch) override;
//   };
#pragma once

#include "map/map_event.h"
#include "ui/panel.h"
#include "ui/sl_ui_maker.h"

namespace map {

using base::MakeRef;
using base::Ref;
using base::Value;
using platform::draw2d::Container;
using platform::draw2d::Node;
using platform::draw2d::Point;
using platform::draw2d::Rect;
using platform::draw2d::Texture;
using ui::Text;

class baseMap : public base::Dispatcher {
 public:
  // Builds it, which shows it. Nothing while it stands.
  virtual void init();
  bool initFlag() const { return panel_.isOpen(); }
  bool isShown() const { return initFlag() && maker_.GetModuleState(panel_.module()); }
  // It has come into sight, and nothing of it moves: its items are where they will stay.
  bool stands() const { return isShown() && stands_; }
  void show();
  virtual void hide() { panel_.Hide(); }
  // The end, until the next `init`.
  virtual void release() { panel_.Close(); }

  // As if its cross was tapped.
  void PressClose() { onTouch({.key = "close", .type = ui::SLMouseEvent::TYPE_CLICK}); }

  // Of an item, in game units; empty when there is none.
  Rect getBtnArea(Text key) const { return maker_.GetItemArea(panel_.module(), key, -1, true); }
  Ref<Node> ItemOf(Text key) const { return maker_.GetItemByKey(panel_.module(), key); }
  // Changes items.
  void Set(Text key, ui::Panel::Changes changes) { panel_.Set(key, changes); }
  void SetShown(std::initializer_list<Text> keys, bool visible);
  // Something that a panel's part has made; see `SLUIMaker::AddItemToModule`.
  void AddItem(const Ref<Node>& node, Text key, const Value& description = Value::Record(),
               Text child = "");
  void RemoveItem(Text key) { maker_.RemoveItemFromModule(panel_.module(), key); }
  ui::SLUIMaker& maker() const { return maker_; }

 protected:
  baseMap(ui::SLUIMaker& maker, std::string uiKey, std::string cfgPath);

  virtual void uiCallBack() {}
  virtual void OnShown() { TellTweenComplete(); }  // it has come into sight
  virtual void onTouch(const ui::ItemTouch&) {}

  void Tell(std::string message);
  void TellTweenComplete();

  ui::SLUIMaker& maker_;
  ui::Panel panel_;
  bool stands_ = false;
};

}  // namespace map
