// item_types.h
// What the "type" of an item stands for. A type is one function that makes its node; the builder
// puts it into the module and applies the description to it.
#pragma once

#include <string>

#include "ui/module_record.h"

namespace ui {

// One item that is being built.
struct ItemMaking {
  SLUIMaker& maker;
  ModuleRecord& module;
  Value description;
  std::string key;

  const Value& operator[](Text name) const { return description[name]; }
  // A method of the module's sender that the description names; none when there is none.
  Value callback(Text name) const;
  // A format as the description writes it: one that is named, or a format. None when there is none.
  Value format(Text name) const;
  // A used one or a new one, not started. Throws for a class that nobody registered.
  Ref<Widget> widget(Text classPath) const;
  // As a size of the item `of`.
  double size(Text name, const Node& of) const;
  double place(Text name, const Node& of) const;  // "x" or "y"
};

struct ItemType {
  // Makes and starts it. None: there is nothing to show.
  Ref<Node> (*make)(const ItemMaking& making);
  // What is left to do once it stands in its module, and once all items do.
  void (*stand)(const ItemMaking& making, ModuleItem& item) = nullptr;
  void (*finish)(const ItemMaking& making, ModuleItem& item) = nullptr;
  bool special = false;  // takes touches unless "event" says otherwise, and hears them itself
  bool fixed = false;    // stands as it was made: the description is not applied to it
};

// Null for a type that is none.
const ItemType* ItemTypeOf(Text name);

// Those of pictures, texts and buttons, and those that are made of several things.
const ItemType* SimpleItemType(Text name);
const ItemType* CompositeItemType(Text name);

}  // namespace ui
