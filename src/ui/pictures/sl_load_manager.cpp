#include "ui/pictures/sl_load_manager.h"

#include "base/events/guarded.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "net/loads/texture_restore.h"
#include "platform/app/application.h"
#include "ui/pictures/sl_file_manager.h"
#include "ui/sl_ui_maker.h"

namespace ui {

void SLLoadManager::LoadPic(const std::string& url, const Answer& answer, const std::string&) {
  if (url.empty()) return answer(maker_.GetDefaultShow(), "");
  if (pictures_.empty()) {
    sweep_.Own(maker_.game.ground.app.time.frames.EveryFrames(kSweepFrames,
                                                              {this, &SLLoadManager::Sweep}));
  }
  Picture& picture = pictures_[url];
  ++picture.used;
  picture.clear = 0;
  if (const Ref<Texture> texture = picture.texture) return answer(texture, "");
  picture.waiting.push_back(answer);
  if (picture.number == 0) Load(url, picture.number = ++loads_);
}

void SLLoadManager::Load(const std::string& url, int number) {
  const auto finish = [=, this](std::vector<net::LoadEntry>& loaded) {
    Finish(url, number, loaded.front());
  };
  maker_.game.ground.loads.LoadBatchList({maker_.files.PictureLoad(url)}, {this, finish});
}

void SLLoadManager::Finish(const std::string& url, int number, const net::LoadEntry& loaded) {
  maker_.files.Keep(loaded);
  const auto found = pictures_.find(url);
  if (found == pictures_.end() || found->second.number != number) return;
  const auto waiting = std::exchange(found->second.waiting, {});
  Ref<Texture> texture = maker_.GetDefaultShow();
  if (loaded.error) {
    pictures_.erase(found);  // the next one tries again
  } else {
    texture = found->second.texture = Texture::Make(loaded.data.hostAs<Bitmap>());
    maker_.game.ground.textures.AddTextureBmd(texture, maker_.files.GetTrueURL(url));
  }
  for (const Answer& answer : waiting) {
    base::Guarded("picture " + url, [&] { answer(texture, loaded.errorInfo); });
  }
}

void SLLoadManager::BackPic(const std::string& url) {
  const auto found = pictures_.find(url);
  if (found != pictures_.end() && found->second.used > 0) --found->second.used;
}

void SLLoadManager::Sweep() {
  for (auto entry = pictures_.begin(); entry != pictures_.end();) {
    Picture& picture = entry->second;
    const bool idle = picture.texture && picture.used == 0 && ++picture.clear >= kSweeps;
    if (idle) maker_.game.ground.textures.DltTexture(picture.texture);
    entry = idle ? pictures_.erase(entry) : std::next(entry);
  }
  if (pictures_.empty()) sweep_.Clear();
}

void SLLoadManager::dispose() {
  for (const auto& [url, picture] : pictures_) {
    if (picture.texture) maker_.game.ground.textures.DltTexture(picture.texture);
  }
  pictures_.clear();
  sweep_.Clear();
}

}  // namespace ui
