#include "net/packs/res_loader.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "base/text/text.h"
#include "base/value/value_path.h"

namespace net {

using base::Value;

namespace {

// A configuration table tells about itself under these keys; all others are files.
bool IsFile(const std::string& key) {
  return key != "fileName" && key != "finished" && key != "ver";
}

// A screen that fails stops no download.
template <class Slot, class... Args>
void Call(const Slot& slot, const Args&... args) {
  if (slot) base::Guarded("screen of a download", [&] { slot(args...); });
}

}  // namespace

struct ResLoader::ResLoadItem : base::Counted {
  std::vector<std::string> cfgNameArr;
  Value cfg;  // the group's table: given, or merged from the named groups
  CallBack callBack;
  ResUi uiType = ResUi::Panel;
  double startPro = 0;
};

ResLoader::ResLoader(WebResLoader& files) : files_(files) {}
ResLoader::~ResLoader() = default;

void ResLoader::LoadByResCfgName(std::vector<std::string> names, CallBack callBack, ResUi uiType,
                                 double startPro) {
  const auto item = base::MakeRef<ResLoadItem>();
  item->cfgNameArr = std::move(names);
  item->callBack = std::move(callBack);
  item->uiType = uiType;
  item->startPro = startPro;
  Ask(item);
}

void ResLoader::LoadByResCfg(Value cfg, CallBack callBack, ResUi uiType, double startPro) {
  const auto item = base::MakeRef<ResLoadItem>();
  item->cfg = std::move(cfg);
  item->callBack = std::move(callBack);
  item->uiType = uiType;
  item->startPro = startPro;
  Ask(item);
}

void ResLoader::Ask(Item item) {
  if (!item->callBack) return;
  askList_.push_back(std::move(item));
  Serve();
}

void ResLoader::Serve() {
  if (curAskItem_ || askList_.empty()) return;
  curAskItem_ = std::move(askList_.front());
  askList_.pop_front();
  if (!packAllCfg_.isRecord() || !resAllCfg_.isRecord()) return GetTables();
  if (curAskItem_->cfg.isRecord()) return LoadFiles();
  if (curAskItem_->cfgNameArr.empty()) return Answer({CODE_SUCCESS});
  GetGroups();
}

template <class Method>
auto ResLoader::ForThis(Method method) {
  return [this, item = curAskItem_, method](const auto&... args) {
    if (curAskItem_ == item) (this->*method)(args...);
  };
}

void ResLoader::ShowBusy() {
  busy_.Cancel();
  if (slots.HoldLoadTip) busy_ = slots.HoldLoadTip();
}

void ResLoader::GetTables() {
  if (!slots.FetchTables) return Answer({CODE_MIS_PACKCFG});
  ShowBusy();
  slots.FetchTables({"packAllNew", "resAll"}, {this, ForThis(&ResLoader::OnTables)});
}

void ResLoader::OnTables(const Value& tables) {
  busy_.Cancel();
  if (!tables[0].isRecord() || !tables[1].isRecord()) return Answer({CODE_MIS_PACKCFG});
  packAllCfg_ = tables[0];
  resAllCfg_ = tables[1];
  files_.init(resAllCfg_, packAllCfg_);
  askList_.push_back(std::move(curAskItem_));  // those who came meanwhile go first
  Serve();
}

void ResLoader::GetGroups() {
  ShowBusy();
  slots.FetchTables(curAskItem_->cfgNameArr, {this, ForThis(&ResLoader::OnGroups)});
}

void ResLoader::OnGroups(const Value& tables) {
  busy_.Cancel();
  const std::vector<std::string>& names = curAskItem_->cfgNameArr;
  ResResult missing{CODE_MIS_CFG};
  Value cfg = Value::Record();
  for (std::size_t i = 0; i < names.size(); ++i) {
    if (tables[i].isRecord()) {
      base::path::Merge(cfg, tables[i].Clone());
    } else {
      missing.misCfg.push_back(names[i]);
    }
  }
  if (!missing.misCfg.empty()) return Answer(missing);
  curAskItem_->cfg = cfg;
  LoadFiles();
}

void ResLoader::LoadFiles() {
  // The files get their places in the cache's own table, where the download looks them up.
  base::path::Merge(resAllCfg_, curAskItem_->cfg);
  std::vector<std::string> resList = curAskItem_->cfg.keys();
  std::erase_if(resList, [](const std::string& key) { return !IsFile(key); });

  int code = CODE_SUCCESS;
  const auto packs = files_.getLoadQue(resList, [&](const PackError& error) { code = error.id; });
  if (!packs || packs->empty()) return Answer({code});
  const bool behindScreen = curAskItem_->uiType == ResUi::LoadingScreen || !slots.ShowPanel;
  if (behindScreen) return LoadBehindScreen(resList);
  panelItem_ = curAskItem_;
  Call(slots.ShowPanel, resList);
}

void ResLoader::LoadBehindScreen(const std::vector<std::string>& resList) {
  Call(slots.ShowPct, curAskItem_->startPro);
  const bool here =
      files_.load(resList, {.loadEndCall = {this, ForThis(&ResLoader::OnLoaded)},
                            .errorCall = {this, ForThis(&ResLoader::OnError)},
                            .totalProgressCall = {this, ForThis(&ResLoader::OnBytes)}});
  if (here) OnLoaded();
}

void ResLoader::OnBytes(std::int64_t received, std::int64_t total) {
  const double start = curAskItem_->startPro;
  const double part = total > 0 ? std::min(1.0, double(received) / double(total)) : 0;
  Call(slots.ShowPct, start + part * (100 - start));
}

void ResLoader::OnError(const PackError& error) {
  Call(slots.HidePct, 0);
  Answer({error.id});
}

void ResLoader::OnLoaded() {
  Call(slots.HidePct, 1);
  Answer({CODE_SUCCESS});
}

void ResLoader::OnPanel(const std::string& message) {
  const Item item = panelItem_;
  if (!item) return;
  const std::string verb = message.substr(0, message.find('@'));
  int code = verb == "close" ? CODE_CLOSE : CODE_SUCCESS;
  if (verb == "close" || verb == "Sure") {
    panelItem_ = nullptr;
    Call(slots.HidePanel);
  } else if (verb == "error") {
    code = Value(message.substr(std::min(verb.size() + 1, message.size()))).toInt();
  } else {
    return;
  }
  if (item == curAskItem_) Answer({code});
}

void ResLoader::Answer(const ResResult& result) {
  busy_.Cancel();
  const Item item = std::exchange(curAskItem_, nullptr);
  if (!item) return;
  base::Guarded("answer of a resource group", [&] { item->callBack(result); });
  Serve();
}

void ResLoader::release() {
  files_.stopLoad();
  askList_.clear();
  curAskItem_ = panelItem_ = nullptr;
  packAllCfg_ = resAllCfg_ = {};
  busy_.Cancel();
  Call(slots.ReleasePanel);
}

}  // namespace net
