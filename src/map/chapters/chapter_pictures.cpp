#include "map/chapters/chapter_pictures.h"

#include "base/text/safe_path.h"
#include "platform/app/application.h"
#include "platform/storage/files.h"

namespace map {

using base::Ref;
using base::Value;

void ChapterPictures::Want(const Value& chapters, int chapter) {
  for (const int each : {chapter, chapter - 1, chapter + 1}) Load(chapters, each);
}

void ChapterPictures::Load(const Value& chapters, int chapter) {
  const Value& record = chapters["group" + std::to_string(chapter)];
  if (!record.isRecord() || pictures_.contains(chapter)) return;
  pictures_[chapter] = base::MakeRef<Pictures>();
  Load("res/map/levelMap/", record["picId"], chapter, &Pictures::map);
  Load("res/map/gamelevelicon/", record["namePicId"], chapter, &Pictures::title);
}

void ChapterPictures::Load(const std::string& folder, const Value& name, int chapter, Place place) {
  const auto arrive = [this, chapter, place, pictures = base::Weak<Pictures>(pictures_[chapter])](
                          const Ref<Texture>& texture) {
    const auto waiting = pictures.Lock();
    if (!waiting) return;  // dropped meanwhile
    (*waiting).*place = texture;
    if (--waiting->awaited == 0) arrived_(chapter);
  };
  const auto decode = [this, arrive](const Ref<base::Bytes>& bytes) {
    const auto texture = std::make_shared<Ref<Texture>>();
    *texture = Texture::Load(ground_.app.time.workers, bytes,
                             [self = base::Weak<ChapterPictures>(this), arrive,
                              texture](const std::string& error) {
                               if (self) arrive(error.empty() ? *texture : nullptr);
                             });
  };
  const std::string file = base::SafeName(name.textOr("")).value_or("none");
  ground_.files.ReadAsync(folder + file, {this, decode});
}

Ref<ChapterPictures::Pictures> ChapterPictures::Find(int chapter) const {
  const auto found = pictures_.find(chapter);
  return found != pictures_.end() && found->second->awaited == 0 ? found->second : nullptr;
}

void ChapterPictures::DropAllBut(int chapter) {
  std::erase_if(pictures_, [&](const auto& each) {
    return each.first != chapter || each.second->awaited > 0;
  });
}

}  // namespace map
