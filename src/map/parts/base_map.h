// base_map.h
// The base of the map's panels: a module of the UI maker that is built from one file. It tells the
// screen of the map what the player does, and knows nothing of it.
//
//   class fbMap : public baseMap {
//     explicit fbMap(ui::SLUIMaker& maker) : baseMap(maker, "fbMap", "res/nomalRes/uicfg/fuben.cfg") {}
//     void uiCallBack() override;                       // its items stand
//     void onTouch(const ui::ItemTouch& touch) override;
//   };
#pragma once

#include "map/map_event.h"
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
  ~baseMap() override;

  // Builds it, which shows it. Nothing while it stands.
  virtual void init();
  bool initFlag() const { return initFlag_; }
  bool isShown() const { return initFlag_ && maker_.GetModuleState(UI_KEY); }
  // It has come into sight, and nothing of it moves: its items are where they will stay.
  bool stands() const { return isShown() && stands_; }
  void show();  // by the tweens of the description
  virtual void hide();
  // The end, until the next `init`.
  virtual void release();

  // As if its cross was tapped.
  void PressClose() { onTouch({.key = "close", .type = ui::SLMouseEvent::TYPE_CLICK}); }

  // Of an item, in game units; empty when there is none.
  Rect getBtnArea(Text key) const { return maker_.GetItemArea(UI_KEY, key, -1, true); }
  // Changes items.
  void Set(Text key, std::initializer_list<std::pair<std::string_view, Value>> changes);
  void SetShown(std::initializer_list<Text> keys, bool visible);
  // Something that a panel's part has made; see `SLUIMaker::AddItemToModule`.
  void AddItem(const Ref<Node>& node, Text key, const Value& description = Value::Record(),
               Text child = "");
  void RemoveItem(Text key) { maker_.RemoveItemFromModule(UI_KEY, key); }
  ui::SLUIMaker& maker() const { return maker_; }

 protected:
  baseMap(ui::SLUIMaker& maker, std::string uiKey, std::string cfgPath);

  virtual void uiCallBack() {}
  virtual void onTouch(const ui::ItemTouch&) {}

  void Tell(std::string message);
  void TellTweenComplete();

  const Value& description() const;  // as the file has it

  bool stands_ = false;
  ui::SLUIMaker& maker_;
  std::string UI_KEY;
  const std::string cfgPath;

 private:
  void OnTouch(const ui::ItemTouch& touch) { onTouch(touch); }
  void OnBuilt();

  bool initFlag_ = false;
};

}  // namespace map
