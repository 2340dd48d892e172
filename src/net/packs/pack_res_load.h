// pack_res_load.h
// Downloads resource packs and unpacks them into the storage folder: one request at a time, one
// pack after another, each from the first mirror that serves it whole.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/events/callback.h"
#include "base/numbers/random.h"
#include "base/time/time.h"
#include "net/packs/pack_file.h"
#include "net/packs/pack_table.h"
#include "platform/net/http.h"
#include "platform/storage/files.h"

namespace net {

enum PackCode {
  CODE_SUCCESS,
  CODE_MIS_CFG,        // no resource table, or it lacks a file
  CODE_MIS_PACK,       // the pack table lacks a pack
  CODE_PACK_LOAD_ERR,  // the transfer failed
  CODE_PACK_ERR,       // the pack is not what the tables say, or could not be written
  CODE_MIS_PACKCFG,    // no pack table
  CODE_PACK_OUTTIME,   // the server fell silent
};

struct PackError {
  PackCode id = CODE_SUCCESS;
  std::string msg;  // for the player
  std::string url;  // of the last attempt; "" when nothing was begun
};

// Who hears of a download, and its rules.
struct PackCalls {
  base::Callback<> loadEndCall = {};                // every pack is done
  base::Callback<const PackError&> errorCall = {};  // a pack failed on all mirrors
  // Bytes of the current pack so far and in all, its number from 1, the number of packs.
  base::Callback<std::int64_t, std::int64_t, int, int> progressCall = {};
  // Bytes of all packs so far and in all.
  base::Callback<std::int64_t, std::int64_t> totalProgressCall = {};
  int timeOutTime = 10'000;  // ms to wait for the first byte
  bool errorBreak = true;    // the first failed pack ends the request; else it is left out
};

class PackResLoad {
 public:
  PackResLoad(base::Time& time, platform::net::Http& http, platform::storage::Files& files,
              std::string_view platForm, base::Random random);
  ~PackResLoad();

  void init(base::Value resList, base::Value packList);
  const PackTable& tables() const { return tables_; }

  // Packs by their ids in the pack table. Files of a list are written only when their sizes are
  // those of the resource table. A missing table, and an empty request while nothing runs, are
  // answered inside the call.
  void LoadCfgPack(std::vector<std::string> resourceIDArr, PackCalls calls);

  // Packs by address, without mirrors or sizes.
  struct Source {
    std::string url;
    std::int64_t size = 0;       // expected, for the progress
    std::string dsavepath = "";  // where a pack of one file goes
  };
  void LoadPackStart(std::vector<Source> resourceUrlArr, PackCalls calls);

  // Ends all requests silently; the tables stay.
  void dispose();
  // The same for packs by their ids: panels, which name addresses, go on with theirs.
  void StopCfgPacks();

  // Takes the lines for the error log; the core fills it in.
  std::function<void(const std::string&)> PushErrMsg;

 private:
  struct Pack;
  struct PackResItem;
  using Item = base::Ref<PackResItem>;
  using PackFiles = std::optional<std::vector<PackFile>>;

  void Queue(std::vector<Pack> packs, PackCalls calls, bool byId = false);
  bool runs(const Item& item) const { return !queue_.empty() && queue_.front() == item; }
  // The way of a pack: fetched, read, saved, and on to the next; or to another mirror.
  void LoadPack(const Item& item);
  void Take(const Item& item, const platform::net::Response& response);
  void Save(const Item& item, const std::shared_ptr<PackFiles>& files);
  void NextPack(const Item& item);
  void TryNextMirror(const Item& item, PackCode code);
  void GiveUp(const Item& item, PackCode code);
  void Complete(const Item& item);
  void End();
  void Report(const PackCalls& calls, PackCode code, const std::string& url);
  void Log(const std::string& text);

  base::Time& time_;
  platform::net::Http& http_;
  platform::storage::Files& files_;
  PackTable tables_;
  base::Random random_;
  std::deque<Item> queue_;  // the first one runs
};

}  // namespace net
