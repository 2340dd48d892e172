// chapter_gifts.h
// What a chapter gives once: for having won everywhere, then for the best grade everywhere. Who has
// both is asked to tell his friends.
#pragma once

#include "core/patterns/game_calls.h"
#include "map/map_data.h"
#include "platform/draw2d/texture/bitmap.h"

namespace map {

class ChapterGifts : public base::Counted, protected core::GameCalls {
 public:
  explicit ChapterGifts(const MapData& data) : GameCalls(data.game), data_(data) {}

  // The next one that is due, or why it is not.
  void showS(int chapter);

 private:
  // What waits in its chest for the best grades.
  std::string SecondOf(int chapter) const;
  void Share(int chapter);
  void SharePicture(int chapter, const base::Ref<platform::draw2d::Bitmap>& picture);

  const MapData& data_;
};

}  // namespace map
