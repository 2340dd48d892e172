// module_record.h
// What the maker keeps of a module: its container, its items by key, and where they take touches.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "platform/draw2d/tree/quad.h"
#include "ui/item_touch.h"
#include "ui/motion/passage.h"
#include "ui/widget.h"

namespace ui {

// Where an item takes touches.
struct ClickArea : base::Counted {
  std::string key;
  std::string newKey;                 // told instead of `key`, unless empty
  double x = 0, y = 0, w = 0, h = 0;  // in the module's container
  double rotation = 0;                // degrees, about the top left corner
  int evtPow = 0;                     // areas of a module are tried from the highest down
  bool stopEvent = false;             // the module's further areas are not tried
  Weak<Widget> touchCall;             // a widget that wants to hear of its touches
  TouchTypes eventType = TouchTypes::All();
  bool hide = false;        // the item is hidden
  bool disenabled = false;  // switched off by "event"
  bool child = false;       // leads into the child module of this name
  bool stale = false;       // which has another size now
  bool described = false;   // by "eventArea", whatever size the item has

  const std::string& told() const { return newKey.empty() ? key : newKey; }
};

// A picture by address that an item shows or waits for. A new address makes a new one, so that late
// answers find nobody.
struct ItemPicture : base::Counted {
  std::string url;
  std::string pngFormat;
  bool loaded = false;  // it has been asked for, and is to be given back
};

// One item of a module. The container of a child module is one, too, under the child's whole name.
struct ModuleItem : base::Counted {
  std::string key;
  Ref<Node> node;
  Ref<Container> scroll;   // of a scrolled item: what stands in the module
  Ref<Widget> scrollItem;  // and the scroll area, an SLScrollArea
  Ref<ClickArea> area;     // none: it takes no touches
  Ref<ItemPicture> picture;
  int contentAsked = 0;  // the number of its last request for content; 0: answered
  Passage passage;
  bool notRelease = false;    // belongs to the screen that added it
  bool readjustSize = false;  // takes the size of a picture that arrives

  // What callers get for its key, and what stands in the module.
  Ref<Node> found() const { return scrollItem ? Ref<Node>(scrollItem) : node; }
  Ref<Node> outer() const { return scroll ? Ref<Node>(scroll) : node; }
};

class ModuleRecord : public base::Host {
 public:
  std::string moduleName;
  bool initUI = false;      // built; before that it waits for its description
  bool uiInitOver = false;  // and the first build has ended
  bool scripted = false;    // its own description brings scripts
  Sender sender;
  TouchFun touchFun;
  base::Callback<> initEndCall;
  base::Callback<bool> passed;  // it has come into sight, or gone, with a tween or without

  // Containers: the module's own, and its two layers if it has them.
  Ref<Container> parent, backContain, contContain;
  bool disposeParent = false;  // the maker made it
  bool isTop = false;
  Ref<platform::draw2d::Quad> eventBack;

  // Items, in the order in which they came.
  std::vector<Ref<ModuleItem>> items;
  std::vector<Ref<ClickArea>> clickArea;  // the highest `evtPow` first

  // Its place among the modules.
  std::vector<std::string> child, tieModule;
  std::string parentKey;  // the module that holds this one; empty: none
  bool isChild() const { return !parentKey.empty(); }

  // Touches.
  int parentEvtPow = 0;
  bool stopEvent = false;
  bool isRunning = false;
  int shown = 0;  // in the order in which modules came into sight; 0: it is hidden
  bool canTouch = true;
  bool needEvent = false;
  Value touchCallParam;

  // Layout.
  bool resetBasePos = false;
  double resetPosWidth = 1, resetPosHeight = 1;
  double baseX = 0, baseY = 0;

  Passage passage;
  int number = 0;  // in the order in which modules were built

  // What data may change by a "#" and the name.
  const base::PropertyTable& properties() const override;

  // Where items stand.
  const Ref<Container>& content() const { return contContain ? contContain : parent; }

  ModuleItem* Find(Text key) const;
  // In place of an item of the same key.
  ModuleItem& Add(std::string key, Ref<Node> node);
  void Remove(ModuleItem& item);
  // Puts the click area of an item to its place among the others, also when its `evtPow` has
  // changed.
  void AddArea(const Ref<ClickArea>& area);

 private:
  std::unordered_map<std::string_view, ModuleItem*> byKey_;  // the keys are those of the items
};

}  // namespace ui
