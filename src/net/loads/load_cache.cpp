#include "net/loads/load_cache.h"

#include "base/text/bytes.h"
#include "platform/draw2d/texture/bitmap.h"

namespace net {
namespace {

// What is free again without it.
std::size_t BytesOf(const base::Value& value) {
  if (const auto bytes = value.bytes()) return bytes->size();
  const auto bitmap = value.hostAs<platform::draw2d::Bitmap>();
  if (!bitmap) return value.text().size();
  return bitmap->isShared() ? 0 : std::size_t{4} * bitmap->width() * bitmap->height();
}

}  // namespace

base::Value LoadCache::Find(const Key& key) {
  const auto known = places_.find(key);
  if (known == places_.end()) return {};
  entries_.splice(entries_.begin(), entries_, known->second);
  return entries_.front().second;
}

void LoadCache::Keep(const Key& key, const base::Value& value) {
  if (const auto known = places_.find(key); known != places_.end()) entries_.erase(known->second);
  entries_.emplace_front(key, value);
  places_[key] = entries_.begin();
  std::size_t all = 0;
  for (auto entry = entries_.begin(); entry != entries_.end();) {
    const std::size_t bytes = BytesOf(entry->second);
    all += bytes;
    const auto here = entry++;
    if (bytes == 0 || all <= kMostBytes) continue;
    places_.erase(here->first);
    entries_.erase(here);
  }
}

}  // namespace net
