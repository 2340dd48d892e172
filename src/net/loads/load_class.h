// load_class.h
// Loads lists of bytes and pictures, one at a time or up to 30 side by side, and puts each result
// into its entry of the list. Equal loads under way at the same time share one transfer.
//
//   loads.LoadBatchList({loads.createUrlLoader("res/cfg/a.cfg", "a")},
//                       [](std::vector<LoadEntry>& entries) { Read(entries[0].data.bytes()); });
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/events/callback.h"
#include "base/time/time.h"
#include "base/value/value.h"
#include "platform/net/http.h"

namespace net {

enum class LoadKind {
  UrlLoader,        // bytes by address
  Loader,           // a picture by address; its bytes may come from the buffer
  LoaderLimit,      // a picture by address, never from the buffer
  LoaderLoadBytes,  // a picture from bytes at hand
};

struct LoadEntry {
  LoadKind loadType = LoadKind::UrlLoader;
  base::Value loadInfo;   // the address, or the bytes
  std::string resName;    // equal loads must have the same
  bool needBuff = false;  // keep the bytes for later loads

  // The result.
  base::Value data;  // bytes or a bitmap; none after an error
  bool error = false;
  std::string errorInfo;
};

class LoadClass {
 public:
  using OnComplete = base::Callback<const base::Value&>;
  using OnError = base::Callback<const std::string&>;
  using OnProgress = base::Callback<double>;  // 0 to 1
  using OnList = base::Callback<std::vector<LoadEntry>&>;

  LoadClass(base::Time& time, platform::net::Http& http);
  ~LoadClass();

  static LoadEntry createUrlLoader(std::string url, std::string resName = "",
                                   bool needBuff = false);
  static LoadEntry createLoader(std::string url, std::string resName = "", bool needBuff = false);
  static LoadEntry createLoaderLimit(std::string url, std::string resName = "");
  static LoadEntry createLoadBytes(base::Ref<base::Bytes> bytes, std::string resName = "");

  // One load. Bytes that are in the buffer come inside the call.
  void Load(const LoadEntry& entry, OnComplete onComplete, OnError onError,
            OnProgress onProgress = {});

  // Whole lists: one entry at a time, or 30. A list always completes; failed entries say so.
  void LoadResourceList(std::vector<LoadEntry> paramList, OnList onComplete,
                        OnProgress onProgress = {});
  void LoadBatchList(std::vector<LoadEntry> paramList, OnList onComplete,
                     OnProgress onProgress = {});

  // Bytes that were kept by `needBuff`.
  base::Ref<base::Bytes> getBuffer(std::string_view url) const;
  void clearBuffer(std::string_view url);

 private:
  class BaseUnit;
  class LoadList;

  void Start(BaseUnit& unit);
  void Fetch(BaseUnit& unit);
  void Take(BaseUnit& unit, const base::Ref<base::Bytes>& bytes);
  void Complete(BaseUnit& unit, const base::Value& data);
  void Fail(BaseUnit& unit, const std::string& text);
  void Forget(BaseUnit& unit);

  base::Time& time_;
  platform::net::Http& http_;
  std::vector<base::Ref<BaseUnit>> units_;  // those that run
  std::map<std::string, base::Ref<base::Bytes>, std::less<>> buffer_;
};

}  // namespace net
