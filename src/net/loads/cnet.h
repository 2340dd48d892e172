// cnet.h
// The pool through which the game fetches everything by address: texts, bytes and pictures, from
// servers and from files. Eight requests run side by side. Those marked STYLE_SINGLE, which are the
// game-server calls, run one after another in a channel of their own.
//
//   net.LoadPhoto("res/hero.png", {this, &Card::ShowHead}, {this, &Card::ShowNobody});
//   net.LoadURL({.address = "reg.php"}, TYPE_BINARY, ok, err, {.style = STYLE_DOMAIN});
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/events/callback.h"
#include "base/time/time.h"
#include "base/value/value.h"
#include "net/loads/load_cache.h"
#include "platform/net/http.h"
#include "platform/storage/files.h"

namespace net {

using platform::net::Request;

// What `ok` receives: a text, bytes, or a picture (`value.hostAs<draw2d::Bitmap>()`). Each who
// asked may change and release what it got.
enum Type : int { TYPE_TEXT, TYPE_BINARY, TYPE_PHOTO };

enum Style : unsigned {
  STYLE_DIRECT = 1,           // makes no difference
  STYLE_HEAD = 2,             // to the front of the queue
  STYLE_PROGRESS = 4,         // makes no difference: who gives a progress callback is told
  STYLE_SINGLE = 8,           // one after another, in order
  STYLE_CACHE = 16,           // kept in memory while there is room, and answered from there
  STYLE_ATTACH = 32,          // joins an equal request that waits or runs
  STYLE_LOADER = 64,          // neither of the two
  STYLE_DOMAIN = 128,         // the address follows the chosen server line
  STYLE_ATTACHNOCLONE = 256,  // all who joined share what came
};

struct LoadOptions {
  std::optional<unsigned> style = {};  // bits of Style; else those usual for the call
  base::Callback<int, const Request&> progress = {};  // per cent, at last 100
  // Wait for the first byte, in ms. Below 3000 it is that of the loader's last request.
  int delay = 10'000;
};

class CNet {
 public:
  using Ok = base::Callback<const base::Value&, const Request&>;
  using Err = base::Callback<const std::string&, const Request&>;  // what went wrong

  CNet(base::Time& time, platform::net::Http& http, platform::storage::Files& files,
       int threadCount);
  ~CNet();

  // The server line that STYLE_DOMAIN puts before an address; it ends in "/".
  void SetDomainUrl(std::string line) { domainUrl_ = std::move(line); }
  const std::string& domainUrl() const { return domainUrl_; }

  // The number of the request; 0, and no callback follows, when `ok` or `err` is missing; -1 when
  // it was answered inside this call from the cache, or joined another request.
  int LoadURL(Request request, Type type, Ok ok, Err err, LoadOptions options = {});

  // The same for a local path, looked up by `ResetLocalURL`. Equal pictures are loaded once and
  // kept.
  int LoadText(std::string_view path, Ok ok, Err err, LoadOptions options = {});
  int LoadBinary(std::string_view path, Ok ok, Err err, LoadOptions options = {});
  int LoadPhoto(std::string_view path, Ok ok, Err err, LoadOptions options = {});
  // The address of the file, the downloaded one before the shipped one; else the text as it is.
  std::string ResetLocalURL(std::string_view path) const { return files_.Address(path); }

  // 1 when the request was found. One that runs ends with the error "User Cancel" for all who
  // joined it; one that waits goes silently.
  int KillURL(int id);
  // What was kept: the files may be others now.
  void Forget() { cache_ = {}; }
  // Drops silently all that wait.
  void CleanQueue();

 private:
  struct CNetItem;
  struct CLoader;
  using Key = std::pair<std::string, Type>;

  CNetItem* FindEqual(const Key& key) const;
  int LoadLocal(std::string_view path, Type type, unsigned style, Ok ok, Err err,
                LoadOptions options);
  void NetLoadNextURL();
  void Load(CLoader& loader);
  void Decode(CLoader& loader, const platform::net::Response& response);
  void NetCompleteLoad(CLoader& loader, const base::Value& result);
  void NetIOError(CLoader& loader, const std::string& text);

  base::Time& time_;
  platform::net::Http& http_;
  platform::storage::Files& files_;
  std::string domainUrl_;
  int netLoadId_ = 0;
  std::deque<base::Ref<CNetItem>> netLoadQueue_;
  std::vector<std::unique_ptr<CLoader>> netLoaders_;  // the last is the channel of STYLE_SINGLE
  LoadCache cache_;
};

}  // namespace net
