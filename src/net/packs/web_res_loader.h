// web_res_loader.h
// Makes sure that resource files are on the device: finds out which packs are missing and has them
// downloaded.
//
//   if (packs.load(files, {.loadEndCall = go, .errorCall = tell})) go();
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "net/packs/pack_res_load.h"

namespace net {

class WebResLoader {
 public:
  using ErrorCall = base::Callback<const PackError&>;

  WebResLoader(PackResLoad& packs, const platform::storage::Files& files)
      : packs_(packs), files_(files) {}

  // The tables "resAll" and "packAllNew". Without them every question below is an error.
  void init(base::Value resList, base::Value packList);
  void release();

  // The packs to download so that every file is here with its right size, small ones first. A path
  // may name a folder, whose size is that of all files in it. One that the tables don't know is
  // reported and left out. Nothing without tables, which `errorCall` then hears inside the call.
  std::optional<std::vector<std::string>> getLoadQue(const std::vector<std::string>& names,
                                                     const ErrorCall& errorCall = {}) const;
  // False also when the tables cannot tell.
  bool isFileExist(const std::vector<std::string>& names) const;

  // True: everything is here and no callback follows. False: the callbacks tell how it ends.
  bool load(const std::vector<std::string>& names, PackCalls calls);
  // Stops its downloads silently.
  void stopLoad() { packs_.StopCfgPacks(); }

 private:
  bool isHere(const std::string& name, std::int64_t size) const;

  PackResLoad& packs_;
  const platform::storage::Files& files_;
  bool initialised_ = false;
};

}  // namespace net
