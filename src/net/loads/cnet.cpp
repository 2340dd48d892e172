#include "net/loads/cnet.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "platform/draw2d/texture/picture.h"

namespace net {
namespace {

using platform::draw2d::DecodePicture;
using platform::draw2d::Picture;
using platform::net::Response;

constexpr int kShortestWait = 3000;   // ms; shorter wishes are not heard
constexpr int kLongestLoad = 60'000;  // ms; a picture may take longer as long as it comes

// Who gets bytes or a picture may change or release them; a picture's pixels are copied only then.
base::Value CacheClone(const base::Value& value) {
  if (const auto bytes = value.bytes()) return bytes->Clone();
  if (const auto bitmap = value.hostAs<platform::draw2d::Bitmap>()) return bitmap->Clone();
  return value;
}

}  // namespace

// One request, with all who joined it.
struct CNet::CNetItem : base::Counted {
  Request urlRequest;
  Type type = TYPE_TEXT;
  unsigned style = 0;
  int id = 0;
  int delay = 0;
  std::vector<Ok> callBack;
  std::vector<Err> errorCallBack;
  std::vector<base::Callback<int, const Request&>> progressFun;

  void Join(Ok ok, Err err, base::Callback<int, const Request&> progress) {
    callBack.push_back(std::move(ok));
    errorCallBack.push_back(std::move(err));
    if (progress) progressFun.push_back(std::move(progress));
  }
  bool Loads(const Key& key) const { return urlRequest.address == key.first && type == key.second; }
  // Also to those who join while others are told.
  void TellProgress(int percent) const {
    for (std::size_t i = 0; i < progressFun.size(); ++i) {
      const auto call = progressFun[i];
      base::Guarded("progress of a load", [&] { call(percent, urlRequest); });
    }
  }
};

struct CNet::CLoader {
  base::Ref<CNetItem> netInfo;  // none: idle
  base::Handle<> work;          // the transfer, then the decoding
  int firstByteMs = 10'000;
};

CNet::CNet(base::Time& time, platform::net::Http& http, platform::storage::Files& files,
           int threadCount)
    : time_(time), http_(http), files_(files) {
  for (int i = 0; i < threadCount + 1; ++i) netLoaders_.push_back(std::make_unique<CLoader>());
}

CNet::~CNet() {
  for (const auto& loader : netLoaders_) loader->work.Cancel();
}

int CNet::LoadURL(Request request, Type type, Ok ok, Err err, LoadOptions options) {
  if (!ok || !err) return 0;
  unsigned style = options.style.value_or(0);
  if (style & STYLE_DOMAIN) request.address = domainUrl_ + request.address;
  if (style & STYLE_LOADER) style &= ~(STYLE_CACHE | STYLE_ATTACH);

  const Key key(request.address, type);
  if (const base::Value cached = style & STYLE_CACHE ? cache_.Find(key) : base::Value();
      !cached.isNone()) {
    ok(CacheClone(cached), request);
    return -1;
  }
  if (CNetItem* equal = style & STYLE_ATTACH ? FindEqual(key) : nullptr) {
    equal->style |= style & STYLE_CACHE;
    if (!(style & STYLE_ATTACHNOCLONE)) equal->style &= ~STYLE_ATTACHNOCLONE;
    equal->Join(std::move(ok), std::move(err), std::move(options.progress));
    return -1;
  }

  const auto item = base::MakeRef<CNetItem>();
  item->urlRequest = std::move(request);
  item->type = type;
  item->style = style;
  item->id = ++netLoadId_;
  item->delay = options.delay;
  item->Join(std::move(ok), std::move(err), std::move(options.progress));
  netLoadQueue_.insert(style & STYLE_HEAD ? netLoadQueue_.begin() : netLoadQueue_.end(), item);
  NetLoadNextURL();
  return item->id;
}

CNet::CNetItem* CNet::FindEqual(const Key& key) const {
  for (const auto& loader : netLoaders_) {
    if (loader->netInfo && loader->netInfo->Loads(key)) return loader->netInfo.get();
  }
  for (const auto& item : netLoadQueue_) {
    if (item->Loads(key)) return item.get();
  }
  return nullptr;
}

int CNet::LoadLocal(std::string_view path, Type type, unsigned style, Ok ok, Err err,
                    LoadOptions options) {
  if (!options.style) options.style = style;
  return LoadURL({.address = ResetLocalURL(path)}, type, std::move(ok), std::move(err),
                 std::move(options));
}

int CNet::LoadText(std::string_view path, Ok ok, Err err, LoadOptions options) {
  return LoadLocal(path, TYPE_TEXT, 0, std::move(ok), std::move(err), std::move(options));
}

int CNet::LoadBinary(std::string_view path, Ok ok, Err err, LoadOptions options) {
  return LoadLocal(path, TYPE_BINARY, 0, std::move(ok), std::move(err), std::move(options));
}

int CNet::LoadPhoto(std::string_view path, Ok ok, Err err, LoadOptions options) {
  return LoadLocal(path, TYPE_PHOTO, STYLE_ATTACH | STYLE_CACHE, std::move(ok), std::move(err),
                   std::move(options));
}

// Gives each idle loader the first request that fits it.
void CNet::NetLoadNextURL() {
  for (const auto& loader : netLoaders_) {
    if (loader->netInfo) continue;
    const bool single = loader == netLoaders_.back();
    const auto next = std::find_if(
        netLoadQueue_.begin(), netLoadQueue_.end(),
        [&](const auto& item) { return single == ((item->style & STYLE_SINGLE) != 0); });
    if (next == netLoadQueue_.end()) continue;
    loader->netInfo = *next;
    netLoadQueue_.erase(next);
    Load(*loader);
  }
}

void CNet::Load(CLoader& loader) {
  const CNetItem& item = *loader.netInfo;
  if (item.delay >= kShortestWait) loader.firstByteMs = item.delay;
  Request request = item.urlRequest;
  request.firstByteMs = loader.firstByteMs;
  if (item.type == TYPE_PHOTO) {
    request.leastSpeed = platform::net::kLeastDownload;
  } else if (request.totalMs == 0) {
    request.totalMs = kLongestLoad;
  }
  loader.work = http_.Fetch(
      std::move(request), [this, &loader](const Response& response) { Decode(loader, response); },
      [&loader](std::int64_t received, std::int64_t total) {
        loader.netInfo->TellProgress(total > 0 ? static_cast<int>(received * 100 / total) : 0);
      });
}

void CNet::Decode(CLoader& loader, const Response& response) {
  if (!response.ok) return NetIOError(loader, response.error);
  switch (loader.netInfo->type) {
    case TYPE_TEXT:
      return NetCompleteLoad(loader, response.bytes->view());
    case TYPE_BINARY:
      return NetCompleteLoad(loader, response.bytes);
    case TYPE_PHOTO:
      loader.work =
          DecodePicture(time_.workers, response.bytes, [this, &loader](const Picture& picture) {
            if (!picture.bitmap) return NetIOError(loader, picture.error);
            NetCompleteLoad(loader, picture.bitmap);
          });
  }
}

void CNet::NetCompleteLoad(CLoader& loader, const base::Value& result) {
  // Idle before the callbacks run: what they ask for can start at once.
  const base::Ref<CNetItem> item = std::exchange(loader.netInfo, nullptr);
  const bool cached = item->style & STYLE_CACHE;
  const bool copied = item->style & STYLE_ATTACH && !(item->style & STYLE_ATTACHNOCLONE);
  if (cached) cache_.Keep({item->urlRequest.address, item->type}, result);
  item->TellProgress(100);
  for (const Ok& ok : item->callBack) {
    const bool last = &ok == &item->callBack.back();
    const base::Value own = cached || (copied && !last) ? CacheClone(result) : result;
    base::Guarded("answer of a load", [&] { ok(own, item->urlRequest); });
  }
  NetLoadNextURL();
}

void CNet::NetIOError(CLoader& loader, const std::string& text) {
  const base::Ref<CNetItem> item = std::exchange(loader.netInfo, nullptr);
  for (const Err& err : item->errorCallBack) {
    base::Guarded("error of a load", [&] { err(text, item->urlRequest); });
  }
  item->TellProgress(100);
  NetLoadNextURL();
}

int CNet::KillURL(int id) {
  for (const auto& loader : netLoaders_) {
    if (!loader->netInfo || loader->netInfo->id != id) continue;
    loader->work.Cancel();
    NetIOError(*loader, "User Cancel");
    return 1;
  }
  return std::erase_if(netLoadQueue_, [&](const auto& item) { return item->id == id; }) > 0;
}

void CNet::CleanQueue() { netLoadQueue_.clear(); }

}  // namespace net
