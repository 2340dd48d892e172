// module_record.h
// What the maker keeps of a module: its container, its items by key, and where they take touches.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/draw2d/tree/quad.h"
#include "ui/item_touch.h"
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
  base::Weak<Widget> touchCall;       // a widget that wants to hear of its touches
  TouchTypes eventType = TouchTypes::All();
  bool hide = false;        // the item is hidden
  bool disenabled = false;  // switched off by "event"

  const std::string& told() const { return newKey.empty() ? key : newKey; }
};

// A picture by address that an item shows or waits for.
struct ItemPicture {
  std::string url;
  std::string pngFormat = "bgra";
  bool loaded = false;  // it has been asked for
};

// One item of a module. A child module's container is an item of its parent, under the child's
// name.
struct ModuleItem : base::Counted {
  std::string key;
  base::Ref<platform::draw2d::Node> node;
  base::Ref<platform::draw2d::Container> scroll;  // of a scrolled item: what stands in the module
  base::Ref<Widget> scrollItem;                   // and the scroll area, an SLScrollArea
  base::Ref<ClickArea> area;                      // none: it takes no touches
  std::unique_ptr<ItemPicture> picture;
  std::string tweenKey;       // of the tween that runs on it
  bool notRelease = false;    // belongs to the screen that added it
  bool ownsTexture = false;   // its picture was made for it alone
  bool readjustSize = false;  // takes the size of a picture that arrives
};

struct ModuleRecord : base::Host {
  std::string moduleName;
  bool initUI = false;      // built; before that it waits for its description
  bool uiInitOver = false;  // and the first build has ended
  base::Weak<base::Host> sender;
  TouchFun touchFun;
  base::Callback<> initEndCall;

  // Containers: the module's own, and its two layers if it has them.
  base::Ref<platform::draw2d::Container> parent, backContain, contContain;
  bool disposeParent = false;  // the maker made it
  bool isTop = false;
  base::Ref<platform::draw2d::Quad> eventBack;
  double parentScaleX = 1, parentScaleY = 1;

  // Items, in the order in which they came.
  std::vector<base::Ref<ModuleItem>> items;
  std::unordered_map<std::string_view, ModuleItem*> byKey;  // the keys are those of the items
  std::vector<base::Ref<ClickArea>> clickArea;              // the highest `evtPow` first

  // Its place among the modules.
  std::vector<std::string> child, tieModule;
  std::string parentKey;  // the module that holds this one; empty: none
  bool isChild() const { return !parentKey.empty(); }

  // Touches.
  int parentEvtPow = 0;
  bool stopEvent = false;
  bool isRunning = false;
  bool canTouch = true;
  bool needEvent = false;
  base::Value touchCallParam;

  // Layout.
  bool resetBasePos = false;
  double resetPosWidth = 1, resetPosHeight = 1;
  double baseX = 0, baseY = 0;

  std::string tweenKey;  // of the tween that shows or hides it

  // What data may change by a "#" and the name.
  const base::PropertyTable& properties() const override;

  ModuleItem* Find(std::string_view key) const {
    const auto found = byKey.find(key);
    return found == byKey.end() ? nullptr : found->second;
  }
};

}  // namespace ui
