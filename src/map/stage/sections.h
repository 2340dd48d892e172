// sections.h
// The blocks of a stage's panel that only tell: what it costs, what it may bring, what there is to
// achieve, and what is special about it.
#pragma once

#include <vector>

#include "map/map_data.h"
#include "map/parts/image_icon.h"

namespace map {

// Icons of costs or rewards, each with the entry that it shows.
struct GoodsIcons {
  Ref<container> section;  // null: there is nothing to show
  struct Entry {
    Value entry;  // {type, id, num}
    Ref<imageIcon> icon;
  };
  std::vector<Entry> icons;
};

// Without stamina, which stands on the fight button.
GoodsIcons CostsOf(ui::SLUIMaker& maker, const MapData& data, const Value& stage);
// Each kind once; the first list is granted anyway and not shown.
GoodsIcons RewardsOf(ui::SLUIMaker& maker, const MapData& data, const Value& stage);
// Null where there are none.
Ref<container> AchievementsOf(ui::SLUIMaker& maker, const MapData& data, const Value& stage);
Ref<container> DeclarationOf(ui::SLUIMaker& maker, const Value& stage);

}  // namespace map
