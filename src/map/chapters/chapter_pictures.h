// chapter_pictures.h
// The pictures of the chapters: each has a map and its name. They are decoded beside the frames:
// those of the chapter that is shown first, then its neighbours', so that a turn finds them ready.
#pragma once

#include <map>
#include <string>

#include "base/events/callback.h"
#include "base/value/value.h"
#include "core/ground.h"
#include "platform/draw2d/texture/texture.h"

namespace map {

class ChapterPictures : public base::Counted {
 public:
  using Texture = platform::draw2d::Texture;

  // One that cannot be had is empty and counts as loaded.
  struct Pictures : base::Counted {
    base::Ref<Texture> map, title;
    int awaited = 2;
  };

  // `arrived` hears of a chapter when both of its pictures are there.
  ChapterPictures(core::Ground& ground, base::Callback<int> arrived)
      : ground_(ground), arrived_(std::move(arrived)) {}

  // `chapters`: the table of stages.
  void Want(const base::Value& chapters, int chapter);
  // Null until both are there.
  base::Ref<Pictures> Find(int chapter) const;
  // Keeps those of one chapter.
  void DropAllBut(int chapter);

 private:
  using Place = base::Ref<Texture> Pictures::*;
  void Load(const base::Value& chapters, int chapter);
  void Load(const std::string& folder, const base::Value& name, int chapter, Place place);

  core::Ground& ground_;
  const base::Callback<int> arrived_;
  std::map<int, base::Ref<Pictures>> pictures_;
};

}  // namespace map
