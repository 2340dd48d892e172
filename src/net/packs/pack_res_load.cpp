#include "net/packs/pack_res_load.h"

#include <fmt/format.h>

#include "base/events/guarded.h"
#include "net/packs/pack_file.h"

namespace net {
namespace {

using platform::net::Response;

constexpr std::int64_t kLargestPack = 1 << 30;

const char* TextOf(PackCode code) {
  switch (code) {
    case CODE_SUCCESS:
      return "加载成功";
    case CODE_MIS_CFG:
      return "缺少资源配置resCfg，请联系客服";
    case CODE_MIS_PACK:
      return "资源包列表中缺少资源包，请联系客服";
    case CODE_PACK_LOAD_ERR:
      return "加载资源包失败,请重试";
    case CODE_PACK_ERR:
      return "加载的资源包与配置不符，请联系客服";
    case CODE_MIS_PACKCFG:
      return "无法获取资源包列表配置";
    case CODE_PACK_OUTTIME:
      return "加载超时，稍后请重新尝试";
  }
  return "";
}

}  // namespace

struct PackResLoad::Pack {
  std::vector<std::string> urls;  // one for each mirror; none: nobody knows the pack
  std::int64_t size = 0;
  std::string dsavepath;
  bool listed = false;  // the resource table knows the sizes of its files
};

// One request: its packs, and how far it has come.
struct PackResLoad::PackResItem : base::Counted {
  std::vector<Pack> packs;
  PackCalls calls;
  std::int64_t total = 0;
  bool byId = false;  // the packs stand in the pack table

  std::size_t pack = 0;
  std::size_t mirror = 0;
  std::int64_t packBytes = 0;  // received of this pack
  std::int64_t allBytes = 0;   // and of all
  base::Handle<> work;

  const Pack& current() const { return packs[pack]; }
  std::string url() const { return current().urls.empty() ? "" : current().urls[mirror]; }

  void TellProgress(std::int64_t received, std::int64_t size) {
    allBytes += received - packBytes;
    packBytes = received;
    calls.progressCall(received, size, static_cast<int>(pack) + 1, static_cast<int>(packs.size()));
    calls.totalProgressCall(allBytes, total);
  }
};

PackResLoad::PackResLoad(base::Time& time, platform::net::Http& http,
                         platform::storage::Files& files, std::string_view platForm,
                         base::Random random)
    : time_(time), http_(http), files_(files), tables_(platForm), random_(random) {}

PackResLoad::~PackResLoad() { dispose(); }

void PackResLoad::init(base::Value resList, base::Value packList) {
  tables_.resList = std::move(resList);
  tables_.packList = std::move(packList);
}

void PackResLoad::LoadCfgPack(std::vector<std::string> resourceIDArr, PackCalls calls) {
  if (!tables_.resList.isRecord()) return Report(calls, CODE_MIS_CFG, "");
  if (!tables_.packList.isRecord()) return Report(calls, CODE_MIS_PACKCFG, "");
  std::vector<Pack> packs;
  for (const std::string& id : resourceIDArr) {
    const base::Value& pack = tables_.packList[id];
    const std::string path = pack["dsavepath"].textOr("");
    packs.emplace_back();
    if (!pack.isRecord()) continue;
    packs.back() = {tables_.UrlsOf(pack), tables_.PackSize(pack), path, !IsOneFile(path)};
  }
  Queue(std::move(packs), std::move(calls), true);
}

void PackResLoad::LoadPackStart(std::vector<Source> resourceUrlArr, PackCalls calls) {
  std::vector<Pack> packs;
  for (Source& source : resourceUrlArr) {
    packs.push_back({{std::move(source.url)}, source.size, std::move(source.dsavepath)});
  }
  Queue(std::move(packs), std::move(calls));
}

void PackResLoad::Queue(std::vector<Pack> packs, PackCalls calls, bool byId) {
  const auto item = base::MakeRef<PackResItem>();
  item->byId = byId;
  for (const Pack& pack : packs) item->total += pack.size;
  item->packs = std::move(packs);
  item->calls = std::move(calls);
  queue_.push_back(item);
  if (queue_.size() == 1) LoadPack(item);
}

void PackResLoad::LoadPack(const Item& item) {
  if (item->pack == item->packs.size()) return Complete(item);
  if (item->current().urls.empty()) return GiveUp(item, CODE_MIS_PACK);
  item->packBytes = 0;
  item->work = http_.Fetch(
      {.address = item->url() + "?" + base::NumberToText(random_.next()),
       .firstByteMs = item->calls.timeOutTime,
       .leastSpeed = platform::net::kLeastDownload,
       .maxBytes = kLargestPack},
      [this, item](const Response& response) { Take(item, response); },
      [item](std::int64_t received, std::int64_t size) { item->TellProgress(received, size); });
}

void PackResLoad::Take(const Item& item, const Response& response) {
  if (!response.ok) {
    Log(item->url() + "|" + response.error);
    const bool silent = response.error == platform::net::kTimeOut;
    return TryNextMirror(item, silent ? CODE_PACK_OUTTIME : CODE_PACK_LOAD_ERR);
  }
  // The workers read it and, when the tables have been asked about its files, unpack and write it.
  const auto files = std::make_shared<PackFiles>();
  item->work =
      time_.workers.Run([files, bytes = response.bytes,
                         path = item->current().dsavepath] { *files = ReadPack(*bytes, path); },
                        [this, item, files] { Save(item, files); });
}

void PackResLoad::Save(const Item& item, const std::shared_ptr<PackFiles>& files) {
  if (!*files) return TryNextMirror(item, CODE_PACK_ERR);
  if (item->current().listed) {
    for (PackFile& file : **files) file.size = tables_.FileSize(tables_.resList[file.path]);
  }
  const auto trouble = std::make_shared<std::string>();
  item->work = time_.workers.Run(
      [files, trouble, storage = files_.storage()]() mutable {
        *trouble = WritePack(storage, std::move(**files));
      },
      [this, item, trouble] {
        if (trouble->empty()) return NextPack(item);
        if (PushErrMsg) PushErrMsg(*trouble);
        TryNextMirror(item, CODE_PACK_ERR);
      });
}

void PackResLoad::TryNextMirror(const Item& item, PackCode code) {
  item->allBytes -= item->packBytes;  // what came in vain is no progress
  if (item->mirror + 1 == item->current().urls.size()) return GiveUp(item, code);
  ++item->mirror;
  LoadPack(item);
}

void PackResLoad::GiveUp(const Item& item, PackCode code) {
  Report(item->calls, code, item->url());
  if (!runs(item)) return;
  item->calls.errorBreak ? End() : NextPack(item);
}

void PackResLoad::NextPack(const Item& item) {
  ++item->pack;
  item->mirror = 0;
  LoadPack(item);
}

void PackResLoad::Complete(const Item& item) {
  base::Guarded("end of a download", [&] { item->calls.loadEndCall(); });
  if (runs(item)) End();
}

void PackResLoad::End() {
  queue_.front()->work = {};  // it holds the item too
  queue_.pop_front();
  if (!queue_.empty()) LoadPack(Item(queue_.front()));
}

void PackResLoad::dispose() {
  for (const Item& item : std::exchange(queue_, {})) item->work.Cancel();
}

void PackResLoad::StopCfgPacks() {
  const bool stops = !queue_.empty() && queue_.front()->byId;
  std::erase_if(queue_, [](const Item& item) {
    if (item->byId) item->work.Cancel();
    return item->byId;
  });
  if (stops && !queue_.empty()) LoadPack(Item(queue_.front()));
}

void PackResLoad::Report(const PackCalls& calls, PackCode code, const std::string& url) {
  const PackError error{code, TextOf(code), url};
  base::Guarded("error of a download", [&] { calls.errorCall(error); });
  Log(fmt::format("{}|errorID:{}|{}", url, static_cast<int>(code), error.msg));
}

void PackResLoad::Log(const std::string& text) {
  if (PushErrMsg) PushErrMsg("PackResLoad 加载出错：curLoadURL:" + text);
}

}  // namespace net
