#include "ui/pictures/sl_texture_atlas.h"

#include <algorithm>

#include "core/game_manager.h"
#include "core/ground.h"
#include "net/files/cookie.h"
#include "net/loads/texture_restore.h"
#include "platform/app/application.h"
#include "protocol/constants.h"
#include "ui/pictures/sl_file_manager.h"
#include "ui/sl_ui_maker.h"

namespace ui {

// ---- Loading

void SLTextureAtlas::LoadSource(const std::string& name, const Value& pairs, const Answer& answer) {
  const auto has = [&](const Value& pair) { return Has(pair); };
  if (std::ranges::all_of(pairs.items(), has)) return answer(name, true, "");
  requests_.push_back({name, pairs, answer});
  if (!loading_) Next();
}

// With another sheet it is another atlas.
bool SLTextureAtlas::Has(const Value& pair) const {
  const auto found = atlases_.find(pair[0]["url"].text());
  return found != atlases_.end() && found->second.sheet == pair[1]["url"].text();
}

void SLTextureAtlas::Next() {
  loading_ = false;
  if (requests_.empty()) return;
  loading_ = true;
  const Request request = std::move(requests_.front());
  requests_.pop_front();
  std::vector<net::LoadEntry> files;  // picture and sheet in turn
  for (const Value& pair : request.pairs.items()) {
    if (Has(pair)) continue;
    files.push_back(maker_.files.PictureLoad(pair[0]["url"].textOr("")));
    files.push_back(maker_.files.BytesLoad(pair[1]["url"].textOr("")));
  }
  const auto take = [=, this](std::vector<net::LoadEntry>& loaded) {
    const std::string error = Build(loaded);
    request.answer(request.name, error.empty(), error);
    Next();
  };
  maker_.game.ground.loads.LoadBatchList(files, {this, take});
}

// Why there is none, or "".
std::string SLTextureAtlas::Build(const std::vector<net::LoadEntry>& files) {
  // Kept together or not at all: a Wi-Fi that wants a sign-in answers with its own page, and only a
  // picture tells.
  const bool isWhole = std::ranges::none_of(files, &net::LoadEntry::error);
  for (net::LoadEntry file : files) {
    file.error = !isWhole;
    maker_.files.Keep(file);
  }
  for (const net::LoadEntry& file : files) {
    if (file.error) return "加载文件" + file.loadInfo.toText() + "失败，" + file.errorInfo;
  }
  for (std::size_t i = 0; i + 1 < files.size(); i += 2) {
    const net::LoadEntry &picture = files[i], &sheet = files[i + 1];
    const Ref<Texture> texture = Texture::Make(picture.data.hostAs<Bitmap>());
    maker_.game.ground.textures.AddTextureBmd(texture, maker_.files.GetTrueURL(picture.resName));
    SetTextureAtlas(base::MakeRef<Atlas>(texture, sheet.data.bytes()->view()), picture.resName);
    atlases_.find(picture.resName)->second.sheet = sheet.resName;
  }
  return "";
}

int SLTextureAtlas::SetSource(Text pictureKey, Text sheetKey, const Ref<base::Bytes>& picture,
                              const Ref<base::Bytes>& sheet) {
  if (pictureKey.empty() || sheetKey.empty() || !picture || !sheet) return 0;
  const Ref<Texture> texture = Texture::Load(maker_.game.ground.app.time.workers, picture, {},
                                             {.file = std::string(pictureKey)});
  SetTextureAtlas(base::MakeRef<Atlas>(texture, sheet->view()), pictureKey);
  atlases_.find(pictureKey)->second.sheet = sheetKey;
  maker_.game.ground.textures.AddTextureAtf(texture, std::string(pictureKey));
  return 1;
}

int SLTextureAtlas::SetTextureAtlas(const Ref<Atlas>& atlas, Text key) {
  if (!atlas) return 1;
  const bool replaces = atlases_.contains(key);
  dieposeOne(key);
  atlases_.emplace(key, Entry{atlas});
  // A picture that somebody has got already stays the answer for its name.
  for (const std::string& name : atlas->List()) names_[name].atlas = key;
  if (!replaces) return 0;
  // A picture that has moved to another sheet went with this one's former names.
  for (const auto& [other, entry] : atlases_) {
    for (const std::string& name : entry.atlas->List()) names_.try_emplace(name, Named{other, {}});
  }
  return 0;
}

// ---- Pictures

Ref<Texture> SLTextureAtlas::GetTexture(Text name) {
  const auto found = names_.find(name);
  if (found == names_.end()) return {};
  if constexpr (protocol::localDebug) Count(name);
  Named& named = found->second;
  if (!named.texture) named.texture = atlases_.find(named.atlas)->second.atlas->Get(name);
  return named.texture;
}

// For those who lay out the sheets: how often each picture is asked for.
void SLTextureAtlas::Count(Text name) const {
  net::Cookie& cookie = maker_.game.ground.cookie;
  Value store = cookie.baseCookie();
  if (!store["sluimaker_textureAtlas_arr"].isRecord()) {
    store.Set("sluimaker_textureAtlas_arr", Value::Record());
  }
  Value counts = store["sluimaker_textureAtlas_arr"];
  const std::string key = "GetTexture_" + std::string(name);
  counts.Set(key, counts[key].toInt() + 1);
  cookie.FlushCookie();
}

void SLTextureAtlas::Forget() {
  for (auto& [key, entry] : atlases_) entry.sheet.clear();
}

void SLTextureAtlas::dieposeOne(Text key) {
  const auto found = atlases_.find(key);
  if (found == atlases_.end()) return;
  const auto ended = atlases_.extract(found);
  const Ref<Atlas>& atlas = ended.mapped().atlas;
  for (const std::string& name : atlas->List()) names_.erase(name);
  maker_.game.ground.textures.DltTexture(atlas->texture());
}

void SLTextureAtlas::dispose() {
  while (!atlases_.empty()) dieposeOne(std::string(atlases_.begin()->first));
}

}  // namespace ui
